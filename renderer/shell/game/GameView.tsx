import { useState } from 'react';
import { HUD } from '../../hub/header/HUD.tsx';
import { MainTab } from '../../hub/home/MainTab.tsx';
import { CloudSaveStatus } from '../CloudSaveStatus.tsx';
import { SettingsModal } from '../settings/SettingsModal.tsx';
import { leaveGame } from '../useGameEntry.ts';

/** The running game: the header, the tabs and what lies over them. */
export const GameView = () => {
  const [showsSettings, setShowsSettings] = useState(false);
  const ignore = () => undefined;
  return (
    <>
      <CloudSaveStatus />
      <HUD isMain onEmailClick={ignore} onSettingsClick={() => setShowsSettings(true)} />
      <MainTab onNavigate={ignore} onAirportTypeChange={ignore} />
      {showsSettings && <SettingsModal onClose={() => setShowsSettings(false)} onMainMenu={leaveGame} />}
    </>
  );
};
