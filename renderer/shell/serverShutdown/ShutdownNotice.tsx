import type { MaintenanceState } from '../../../bridge/serverShutdownAndFlightPay.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { formatMmSs } from '../../texts/durations.ts';
import { getIntlLocale } from '../../texts/language.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import {
  doesNoticeStayOpen,
  isFlightSettlementFinished,
  isReportOfEarlierShutdown,
  useShutdownNotice,
} from './useShutdownNotice.ts';
import './shutdownNotice.css';

/** All players read the times of a shutdown in Korean time, wherever they are. */
const zone = { timeZone: 'Asia/Seoul', hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;
const day = { year: 'numeric', month: '2-digit', day: '2-digit' } as const;

const clockTime = (time: string): string => `${new Intl.DateTimeFormat('en-GB', zone).format(new Date(time))} KST`;
const dateAndTime = (time: string): string =>
  `${new Intl.DateTimeFormat(getIntlLocale(), { ...zone, ...day }).format(new Date(time))} KST`;

/** Shows the announced shutdown of the game server over every screen, with a countdown and the outcome of the player's flight. */
export const ServerMaintenanceNotice = () => {
  const { state, seconds, acknowledge, dismiss } = useShutdownNotice();
  if (!state) return null;
  const { notice, phase, cancelled } = state;
  const isBlocked = phase === 'blocked';
  const title = t(titleOf(state));
  return (
    // The key opens the notice again in each phase. Otherwise "Level up" would cover it, if the settled flight brings a new level.
    <Dialog key={phase} label={title} className="shutdown-notice">
      <h2>{title}</h2>
      <p className="lines">{notice?.message ?? t('server_maintenance_recovered')}</p>
      {notice && (
        <ul>
          {!cancelled && (
            <li>
              {notice.expected_end_at
                ? fill(t('server_maintenance_expected_end'), { time: dateAndTime(notice.expected_end_at) })
                : t('server_maintenance_end_unknown')}
            </li>
          )}
          {!isBlocked && (
            <li>
              {cancelled
                ? t('server_maintenance_cancelled')
                : fill(t('server_maintenance_at'), { time: clockTime(notice.shutdown_at ?? '') })}
            </li>
          )}
        </ul>
      )}
      {phase === 'announcing' && (
        <p className="left" role="timer">
          {fill(t('server_maintenance_remaining'), { time: formatMmSs(seconds * 1000) })}
        </p>
      )}
      <Course state={state} />
      <footer>
        {isBlocked && <Confirm onClick={() => void window.appAPI.quit()} />}
        {phase === 'announcing' && <Confirm onClick={acknowledge} />}
        {doesNoticeStayOpen(state) && <Confirm onClick={dismiss} />}
        {phase === 'failed' && (
          // This button tries again to settle the flight. The outcome arrives as a new `state`.
          <button
            type="button"
            className="primary"
            onClick={() => void window.appAPI.retryMaintenanceSettlement().catch(() => undefined)}
          >
            {t('server_maintenance_retry')}
          </button>
        )}
      </footer>
    </Dialog>
  );
};

const titleOf = (state: MaintenanceState): TextKey => {
  if (state.phase === 'blocked') return 'server_maintenance_active_title';
  return isReportOfEarlierShutdown(state) ? 'server_maintenance_completed' : 'server_maintenance_title';
};

const Confirm = ({ onClick }: { readonly onClick: () => void }) => (
  <button type="button" className="primary" onClick={onClick}>
    {t('server_maintenance_ack')}
  </button>
);

/** Shows what is happening to the player's flight. */
const Course = ({ state }: { readonly state: MaintenanceState }) => {
  const { phase, result } = state;
  const paid = isFlightSettlementFinished(state) && result?.kind === 'mission' ? result : null;
  return (
    <div role="status">
      {/* If the notice only reports the settlement of an earlier flight, its title already says so, and this text is left out. */}
      {!isReportOfEarlierShutdown(state) && <p>{t(courseOf(state))}</p>}
      {paid && (
        <p className="paid">
          {fill(t('server_maintenance_result'), {
            percent: ((paid.progressRatio ?? 1) * 100).toFixed(1),
            cash: formatNumber(paid.cash),
            xp: formatNumber(paid.xp),
          })}
        </p>
      )}
      {isFlightSettlementFinished(state) && !doesNoticeStayOpen(state) && (
        <p className="hint">{t('server_maintenance_auto_close')}</p>
      )}
      {phase === 'settling' && <span className="spinner" />}
    </div>
  );
};

const courseOf = (state: MaintenanceState): TextKey => {
  const { phase, result } = state;
  if (phase === 'blocked') return 'server_maintenance_active_notice';
  if (phase === 'announcing') return 'server_maintenance_notice';
  if (phase === 'failed') return 'server_maintenance_failed';
  if (!isFlightSettlementFinished(state)) return 'server_maintenance_settling';
  if (result?.kind === 'mission') return 'server_maintenance_completed';
  return result?.kind === 'checkride' ? 'server_maintenance_checkride' : 'server_maintenance_closing';
};
