import { removeLeadingEmoji } from '../texts/removeLeadingEmoji.ts';
import { fill, t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import { BinIcon, MailIcon } from '../widgets/icons.tsx';
import { MailList } from './MailList.tsx';
import { isDeletable } from './mailRewardsAndDates.ts';
import { SelectedMail } from './SelectedMail.tsx';
import { useInbox } from './useInbox.ts';
import './inbox.css';

interface Props {
  readonly onClose: () => void;
}

/** Shows the company's mailbox. */
export const EmailInbox = ({ onClose }: Props) => {
  const { mails, selected, isClaiming, failedClaim, select, remove, claim } = useInbox();
  const unread = mails?.filter(({ is_read }) => !is_read).length ?? 0;
  const done = mails?.filter((mail) => mail.is_read && isDeletable(mail)) ?? [];
  const title = removeLeadingEmoji(t('email_title'));
  return (
    <Dialog label={title} className="inbox" onDismiss={onClose}>
      <header className="top">
        <MailIcon />
        <h1>{title}</h1>
        {unread > 0 && <span className="unread-count">{fill(t('email_unread_badge'), { n: unread })}</span>}
        <div className="tools">
          {done.length > 0 && (
            <button type="button" className="quiet" onClick={() => void remove(done)}>
              <BinIcon />
              {removeLeadingEmoji(t('email_delete_read'))}
            </button>
          )}
          <CloseButton onClick={onClose} />
        </div>
      </header>
      {mails?.length === 0 && <p className="nothing">{t('email_empty')}</p>}
      {mails && mails.length > 0 && <MailList mails={mails} selectedId={selected?.id} onSelect={(mail) => void select(mail)} />}
      {selected ? (
        <SelectedMail
          key={selected.id}
          mail={selected}
          isClaiming={isClaiming}
          claimError={failedClaim?.id === selected.id ? failedClaim.reason : null}
          onClaim={() => void claim(selected)}
          onDelete={() => void remove([selected])}
        />
      ) : (
        <p className="nothing">
          <MailIcon />
          {mails && t('email_no_select')}
        </p>
      )}
    </Dialog>
  );
};
