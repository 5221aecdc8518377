import { useEconomyEnabled } from '../../state/serverAndSimulatorStatus.ts';
import { dollars } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { ServerButton } from '../../widgets/ServerButton.tsx';

interface Props {
  /** The server's id of the aircraft. */
  readonly instanceId: string | null | undefined;
  /** The aircraft's name and registration. */
  readonly aircraftName: string;
  /** Dollars. */
  readonly weeklyFee: number | null | undefined;
  readonly balance: number;
  readonly busy: boolean;
  /** Whether the lease has run out. Before that it can't be renewed. */
  readonly expired: boolean;
  readonly completed?: boolean;
  readonly error?: string | null | undefined;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

/** Asks whether to renew a lease for another week, and then confirms that it is renewed. */
export const LeaseRenewModal = (props: Props) => {
  const { instanceId, aircraftName, weeklyFee, balance, busy, expired, completed = false, error, onConfirm, onCancel } = props;
  const isReady = useEconomyEnabled();
  const canRenew = expired && typeof weeklyFee === 'number' && weeklyFee >= 0 && balance >= weeklyFee;
  const fee = typeof weeklyFee === 'number' ? dollars(weeklyFee) : '—';
  const question = t(expired ? 'hgr_lease_expired_question' : 'mkt_lease_renew_question');
  return (
    <Dialog label={completed ? t('mkt_lease_renew_completed') : question} onDismiss={busy ? undefined : onCancel}>
      <h2>{aircraftName}</h2>
      <p>{completed ? t('mkt_lease_renew_completed') : question}</p>
      <p className="hint">{completed ? t('mkt_lease_renew_reset') : `${t('mkt_lease_renew_weekly_cost')} ${fee}`}</p>
      {error && !completed && (
        <p className="error" role="alert">
          {error}
        </p>
      )}
      <footer>
        <button type="button" className={completed ? 'primary' : 'quiet'} disabled={busy} onClick={onCancel}>
          {t(completed ? 'app_hire_alert_ok' : 'mkt_sell_cancel')}
        </button>
        {!completed && (
          <ServerButton
            className="primary"
            wish="POST /v1/aircraft/renew-lease"
            whom={instanceId}
            disabled={busy || !isReady || !canRenew}
            title={isReady ? undefined : t('srv_action_locked')}
            onClick={onConfirm}
          >
            {t('mkt_lease_renew_btn')}
          </ServerButton>
        )}
      </footer>
    </Dialog>
  );
};
