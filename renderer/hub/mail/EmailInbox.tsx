import { Dialog } from '../../shell/Dialog.tsx';
import { t } from '../../texts/texts.ts';

interface Props {
  readonly onClose: () => void;
}

/** The company's mailbox. */
export const EmailInbox = ({ onClose }: Props) => (
  <Dialog label={t('email_title')} onDismiss={onClose}>
    <p>{t('email_empty')}</p>
  </Dialog>
);
