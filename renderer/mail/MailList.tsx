import type { KeyboardEvent } from 'react';
import type { EmailRow } from '../../rules/records/mail.ts';
import { fill, t } from '../texts/texts.ts';
import { LongList } from '../widgets/LongList.tsx';
import { formatDate } from './mailRewardsAndDates.ts';

/** Lets the arrow keys move the focus from mail to mail. */
const moveFocus = (event: KeyboardEvent<HTMLElement>) => {
  const item = document.activeElement?.closest('li');
  const next = { ArrowDown: item?.nextElementSibling, ArrowUp: item?.previousElementSibling }[event.key];
  if (!next) return;
  event.preventDefault();
  next.querySelector('button')?.focus();
};

interface Props {
  readonly mails: readonly EmailRow[];
  readonly selectedId: number | undefined;
  readonly onSelect: (mail: EmailRow) => void;
}

export const MailList = ({ mails, selectedId, onSelect }: Props) => (
  <ul className="mails" onKeyDown={moveFocus}>
    <LongList rows={mails}>
      {(mail) => (
        <li key={mail.id}>
          <button
            type="button"
            className={mail.is_read ? undefined : 'unread'}
            aria-current={mail.id === selectedId}
            aria-description={mail.is_read ? undefined : fill(t('email_unread_badge'), { n: '' }).trim()}
            onClick={() => onSelect(mail)}
          >
            <span className="sender">{mail.from_name}</span>
            <time>{formatDate(mail.created_at)}</time>
            <span className="subject">{mail.subject}</span>
          </button>
        </li>
      )}
    </LongList>
  </ul>
);
