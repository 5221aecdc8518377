import { useEffect, useState } from 'react';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../Dialog.tsx';
import { closeDialog } from './gameDialogs.ts';

export const QuitQuestion = () => (
  <Dialog label={t('app_quit_confirm_title')} onDismiss={closeDialog}>
    <h2>{t('app_quit_confirm_title')}</h2>
    <p>{t('app_quit_confirm_desc')}</p>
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
  <Dialog label={t('app_hire_alert_msg')} onDismiss={closeDialog}>
    <p>{t('app_hire_alert_msg')}</p>
    <footer>
      <button type="button" className="primary" onClick={closeDialog}>
        {t('app_hire_alert_ok')}
      </button>
    </footer>
  </Dialog>
);

/** The player didn't depart in time, and the server has given his contract back. */
export const ClaimTimeout = () => {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    const open = () => setOpen(true);
    window.addEventListener('wl:competitive-claim-timeout', open);
    return () => window.removeEventListener('wl:competitive-claim-timeout', open);
  }, []);
  if (!isOpen) return null;
  const close = () => setOpen(false);
  return (
    <Dialog label={t('cmp_departure_timeout')} onDismiss={close}>
      <p>{t('cmp_departure_timeout')}</p>
      <footer>
        <button type="button" className="primary" onClick={close}>
          {t('app_hire_alert_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
