import { useEffect, useState } from 'react';
import { ROLE_ICON } from '../looks/staffLook.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAuthorityStore, useEconomyEnabled, useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { Backdrop } from './Backdrop.tsx';
import { describeContractError } from './employmentContracts.ts';
import { GradeChances } from './GradeChances.tsx';
import { MULTI_DRAW_COUNT } from './gachaResultsAsShown.ts';
import { ROLE_TEXTS_AND_BACKGROUNDS, recruitableRoles } from './gradeAndRoleLooks.ts';
import {
  canRecruitNow,
  markPendingHiringsOutdated,
  recruitEmployees,
  refreshPendingContracts,
  retryHiring,
  selectRole,
  useRecruitment,
} from './recruitmentStore.ts';
import './select.css';

const milesIcon = '/images/icons/menu/milieage.png';

const RoleTabs = () => {
  const { role, isDrawing } = useRecruitment();
  return (
    <div className="roles" role="tablist">
      {recruitableRoles.map((each) => (
        <button
          key={each}
          type="button"
          role="tab"
          aria-selected={each === role}
          disabled={isDrawing}
          onClick={() => each !== role && void selectRole(each)}
        >
          <span aria-hidden>{ROLE_ICON[each]}</span>
          {t(ROLE_TEXTS_AND_BACKGROUNDS[each].text)}
        </button>
      ))}
    </div>
  );
};

const withCode = (text: string, code: string | null): string => (code ? `${text} (${code})` : text);

/** Shows why the player can't recruit anybody at the moment. */
const Status = () => {
  const { pool, isPendingKnown, hasPendingFailed, requestError, contractError } = useRecruitment();
  const isOnline = useServerOnline();
  const isReady = useEconomyEnabled();
  const syncError = useAuthorityStore(({ status }) => status.errorCode);
  const miles = usePlayerStore((player) => player.specialCurrency);
  const isLoading = (pool === null && requestError === null) || (!isPendingKnown && !hasPendingFailed && isOnline);
  return (
    <div className="status" role="status">
      {isLoading && <p>{t('cp_loading')}</p>}
      {!isReady && <p className="warning">{withCode(t('gacha_sync_required'), syncError)}</p>}
      {!isOnline && <p className="warning">{t('srv_action_locked')}</p>}
      {miles < 1 && <p className="warning">{t('gacha_no_miles')}</p>}
      {requestError && <p className="warning">{withCode(t('gacha_request_failed'), requestError)}</p>}
      {contractError && <p className="warning">{describeContractError(contractError)}</p>}
      {hasPendingFailed && (
        <p className="warning">
          {t('gacha_pending_contract_error')}{' '}
          <button type="button" className="quiet" disabled={!isOnline} onClick={() => void refreshPendingContracts()}>
            {t('hc_retry')}
          </button>
        </p>
      )}
    </div>
  );
};

const UnfinishedContracts = () => {
  const { pending, isDrawing, contractingPendingId } = useRecruitment();
  const isReady = useEconomyEnabled();
  if (pending.length === 0 || isDrawing) return null;
  const isBlocked = contractingPendingId !== null || !isReady;
  return (
    <section className="unfinished">
      <h3>{t('gacha_pending_contract_title')}</h3>
      {pending.map((id) => (
        <ServerButton
          key={id}
          className="quiet"
          wish="POST /v1/employees/hire-contract"
          whom={id}
          disabled={isBlocked}
          onClick={() => void retryHiring(id)}
        >
          {t('gacha_pending_contract_retry')}
        </ServerButton>
      ))}
    </section>
  );
};

const DrawButton = ({ count }: { readonly count: 1 | 5 }) => {
  const isPossible = useRecruitment(canRecruitNow);
  const miles = usePlayerStore((player) => player.specialCurrency);
  return (
    <ServerButton
      className={count === 1 ? 'quiet' : 'primary'}
      wish="POST /v1/gacha/roll"
      disabled={!isPossible || miles < count}
      onClick={() => void recruitEmployees(count)}
    >
      <img src={milesIcon} alt="" />
      {t(count === 1 ? 'gacha_draw_single_label' : 'gacha_draw_multi_label')}
    </ServerButton>
  );
};

/**
 * Shows the roles to choose from, the buttons that draw employees by lot, and the player's miles. If somebody couldn't be hired,
 * the player can try again here.
 */
export const RoleSelectScreen = ({ onClose }: { readonly onClose: () => void }) => {
  const role = useRecruitment((recruitment) => recruitment.role);
  const isDrawing = useRecruitment((recruitment) => recruitment.isDrawing);
  const miles = usePlayerStore((player) => player.specialCurrency);
  const isOnline = useServerOnline();
  const [isRateOpen, setIsRateOpen] = useState(false);
  useEffect(() => {
    if (isOnline) void refreshPendingContracts();
    else markPendingHiringsOutdated();
  }, [isOnline]);
  return (
    <section className="select-screen">
      <Backdrop source={ROLE_TEXTS_AND_BACKGROUNDS[role].recruitment} />
      <div className="panel">
        <h2 key={role}>{fill(t('gacha_recruit_title'), { role: t(ROLE_TEXTS_AND_BACKGROUNDS[role].text) })}</h2>
        <RoleTabs />
        <Status />
        <UnfinishedContracts />
        <div className="draws" aria-busy={isDrawing}>
          <DrawButton count={1} />
          <DrawButton count={MULTI_DRAW_COUNT} />
        </div>
        <button type="button" className="rates" aria-expanded={isRateOpen} onClick={() => setIsRateOpen(true)}>
          {t('gacha_rate_info_btn')}
        </button>
      </div>
      <b className="purse" title={t('hud_contract_mile')}>
        <img src={milesIcon} alt={t('hud_contract_mile')} />
        {formatNumber(miles)}
      </b>
      <CloseButton aria-label={t('gacha_close')} onClick={onClose} />
      {isRateOpen && <GradeChances onClose={() => setIsRateOpen(false)} />}
    </section>
  );
};
