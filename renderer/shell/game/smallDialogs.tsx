import { useEffect, useState } from 'react';
import { QuitWarning } from '../../flight/QuitWarning.tsx';
import { onEventWithinPage } from '../../state/eventsWithinPage.ts';
import { closeDialog } from '../../state/gameDialogs.ts';
import { useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { returnToTitleScreen } from '../../state/useGameEntryStatus.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { MessageDialog } from '../../widgets/MessageDialog.tsx';
import { setTitleScreenState } from '../title/useTitleScreenStore.ts';

export const QuitQuestion = () => (
  <Dialog label={t('app_quit_confirm_title')} onDismiss={closeDialog}>
    <h2>{t('app_quit_confirm_title')}</h2>
    <p>{t('app_quit_confirm_desc')}</p>
    <QuitWarning />
    <footer>
      <button type="button" className="quiet" onClick={closeDialog}>
        {t('common_cancel')}
      </button>
      <button type="button" className="primary" onClick={() => void window.appAPI.quit()}>
        {t('app_quit_confirm_ok')}
      </button>
    </footer>
  </Dialog>
);

export const NoRecruiter = () => (
  <MessageDialog text={t('app_hire_alert_msg')} button={t('app_hire_alert_ok')} onClose={closeDialog} />
);

/** Tells the player that the server has taken a contract back, because its flight didn't depart in time. */
export const MissedContractDepartureMessage = () => {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => onEventWithinPage('wl:competitive-claim-timeout', () => setOpen(true)), []);
  return (
    isOpen && <MessageDialog text={t('cmp_departure_timeout')} button={t('app_hire_alert_ok')} onClose={() => setOpen(false)} />
  );
};

/** Tells the player that the game server no longer has this company, and offers to found a new one. */
export const CompanyGoneFromServerDialog = () => {
  const isGivenUp = useAuthorityStore(({ status }) => status.errorCode === 'COMPANY_GIVEN_UP');
  const [isSeen, setSeen] = useState(false);
  if (!isGivenUp || isSeen) return null;
  const startAnew = () => {
    returnToTitleScreen();
    setTitleScreenState({ dialog: { kind: 'consent' } });
  };
  return (
    <Dialog label={t('app_company_given_up')}>
      <p>{t('app_company_given_up')}</p>
      <footer>
        <button type="button" className="quiet" onClick={() => setSeen(true)}>
          {t('common_close')}
        </button>
        <button type="button" className="primary" onClick={startAnew}>
          New Game
        </button>
      </footer>
    </Dialog>
  );
};
