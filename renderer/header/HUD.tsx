import { useState } from 'react';
import { removeLeadingEmoji } from '../texts/removeLeadingEmoji.ts';
import { fill, t } from '../texts/texts.ts';
import { initUtcOffset } from '../time/utcTime.ts';
import { MailIcon, SettingsIcon } from '../widgets/icons.tsx';
import { Clocks } from './Clocks.tsx';
import { CompanyFigures } from './CompanyFigures.tsx';
import { ConnectionStatus, PendingSettlements } from './ConnectionStatus.tsx';
import { ConnectionWarning } from './ConnectionWarning.tsx';
import { formatUnreadCount } from './hudFigures.ts';
import { MoneyFigures } from './MoneyFigures.tsx';
import { NameChangeModal } from './NameChangeModal.tsx';
import './hud.css';

// Measures how wrong the computer's clock is. This begins as soon as the page loads, before any component reads the time.
void initUtcOffset();

interface Props {
  /** Whether the home screen is shown. Its picture continues behind the bar, but other screens begin below the bar. */
  readonly isMain?: boolean;
  readonly unreadCount?: number;
  readonly onEmailClick: () => void;
  readonly onSettingsClick: () => void;
}

/** Shows who the player is, what the company has, and whether simulator and server are connected. */
export const HUD = ({ isMain = false, unreadCount = 0, onEmailClick, onSettingsClick }: Props) => {
  const [editing, setEditing] = useState(false);
  const inbox = removeLeadingEmoji(t('email_title'));
  const unread = unreadCount > 0 ? `, ${fill(t('email_unread_badge'), { n: unreadCount })}` : '';
  return (
    <>
      <header className={isMain ? 'hud over-picture' : 'hud'}>
        <CompanyFigures onRename={() => setEditing(true)} />
        <MoneyFigures />
        <section className="world">
          <button type="button" className="sign" aria-label={inbox + unread} title={inbox} onClick={onEmailClick}>
            <MailIcon />
            {unreadCount > 0 && <b>{formatUnreadCount(unreadCount)}</b>}
          </button>
          <Clocks />
          <PendingSettlements />
          <ConnectionStatus />
          <button
            type="button"
            className="sign"
            aria-label={t('common_settings')}
            title={t('common_settings')}
            onClick={onSettingsClick}
          >
            <SettingsIcon />
          </button>
        </section>
      </header>
      <ConnectionWarning />
      {editing && <NameChangeModal target="company_name" onClose={() => setEditing(false)} />}
    </>
  );
};
