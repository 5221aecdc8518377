import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';

interface Props {
  /** Lies over the home screen's picture instead of above the content. */
  readonly isMain?: boolean;
  readonly unreadCount?: number;
  readonly onEmailClick: () => void;
  readonly onSettingsClick: () => void;
}

/** Who the player is, what he owns, and how the links to simulator and server stand. */
export const HUD = ({ isMain = false, onSettingsClick }: Props) => {
  const { companyName, balance } = usePlayerStore();
  return (
    <header className={isMain ? 'hud over-picture' : 'hud'}>
      <b>{companyName}</b>
      <strong>${balance.toLocaleString()}</strong>
      <button type="button" className="quiet" onClick={onSettingsClick}>
        {t('common_settings')}
      </button>
    </header>
  );
};
