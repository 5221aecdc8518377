/*
 * Joins the steps of an enhancement in one dialog. usePromotion supplies the employee to show and
 * the news, and the price is asked for that shown employee, so it still belongs to the old tier
 * while an outcome is held back. The tier then decides whether the ways to promote or the skill
 * exchange appear. Both hand the quote they displayed back to the hook, together with
 * refreshQuote, so the request is made at the price the player saw.
 */
import { HIGHEST_PROMOTION_TIER } from '../../../rules/staff/promotion.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import { useEnhancementQuote } from '../promotionAndSkillSwapPrice.ts';
import { refreshStaff } from '../serverRequestsAboutStaff.ts';
import { PromotionOptions } from './PromotionOptions.tsx';
import './promotion.css';
import { PromotionScene } from './PromotionScene.tsx';
import { SkillSwap } from './SkillSwap.tsx';
import { type PromotionOutcome, usePromotion } from './usePromotion.ts';

/**
 * The satisfies clause makes the compiler demand a text for each outcome, while as const keeps the
 * values as literal keys.
 */
const newsTexts = {
  promoted: 'enh_card_success',
  failed: 'enh_manual_fail',
  refused: 'enh_request_error',
  swapped: 'enh_swap_success',
  'not-swapped': 'enh_swap_fail',
} as const satisfies Record<PromotionOutcome, TextKey>;

interface Props {
  readonly employee: StaffRecord;
  readonly onClose: () => void;
}

/** Lets the player promote an employee, or exchange one of their skills after the fourth and last promotion. */
export const EnhancementModal = ({ employee, onClose }: Props) => {
  const isOnline = useServerOnline();
  // runEnhancementOnce keeps an id in this list while its request runs, so the buttons also lock
  // for a request that was begun outside this dialog.
  const isPending = useStaffStore(({ enhancementPendingIds }) => enhancementPendingIds.includes(employee.hired_id));
  const { shown, before, news, reached, promote, swap } = usePromotion(employee);
  const { quote, quoteError, refreshQuote } = useEnhancementQuote(
    shown.server_instance_id,
    shown.enhancement_tier,
    shown.skill_reroll_count,
    isOnline,
  );
  // If the save lacks the latest promotion, the server's price doesn't fit. So the staff is first loaded from the server.
  const retry = () => refreshStaff().then(refreshQuote, refreshQuote);
  // When the server has answered, the sound still holds back the outcome. As before stays set
  // until the reveal, the buttons remain locked that long. A skill exchange leaves before null and
  // relies on isPending.
  const isBusy = isPending || before !== null;
  const isGood = news === 'promoted' || news === 'swapped';
  // A dash means that no valid price came, the loading text that the answer is still on its way.
  const shared = { employee: shown, quote, noQuote: quoteError ? '—' : t('hc_loading'), isBusy };
  return (
    <Dialog label={`${t('stf_promote_btn')} · ${getEmpName(employee)}`} className="promotion" onDismiss={onClose}>
      <PromotionScene employee={shown} isWaiting={before !== null} news={news} reached={reached} />
      <section className="promotion-deeds">
        <CloseButton aria-label={t('enh_cancel')} onClick={onClose} />
        <div className="promotion-news" role="status">
          {news && <p className={isGood ? 'success' : 'error'}>{t(newsTexts[news])}</p>}
          {quoteError && !isBusy && (
            <p className="error">
              {t('enh_quote_error')}{' '}
              <button type="button" className="quiet" onClick={retry}>
                {t('hc_retry')}
              </button>
            </p>
          )}
        </div>
        {shown.enhancement_tier < HIGHEST_PROMOTION_TIER ? (
          <PromotionOptions {...shared} onPromote={(by, offered) => promote(by, { quote: offered, refreshQuote })} />
        ) : (
          <SkillSwap {...shared} onSwap={(skillId, offered) => swap(skillId, { quote: offered, refreshQuote })} />
        )}
      </section>
    </Dialog>
  );
};
