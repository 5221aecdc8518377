import { useEffect } from 'react';
import { t } from '../texts/texts.ts';
import { CloudSaveStatus } from './CloudSaveStatus.tsx';
import { GameView } from './game/GameView.tsx';
import { AuthGateScreen } from './signIn/AuthGateScreen.tsx';
import { checkAccount, enterWithAccount, turnBack, useAccountGate } from './signIn/useAccountGate.ts';
import { useCompanyData } from './signIn/useCompanyData.ts';
import { StartScreen } from './title/StartScreen.tsx';
import { UpdateScreen } from './updates/UpdateScreen.tsx';
import { shouldBlockGameEntry } from './updates/updateRules.ts';
import { subscribeStartupUpdate, useUpdateStore } from './updates/useUpdateStore.ts';
import { useGameEntry } from './useGameEntry.ts';
import { Waiting } from './Waiting.tsx';

/** Decides what fills the window: an update, the title, the sign-in, the wait for the company, or the game. */
export const App = () => {
  const { isStarted } = useGameEntry();
  const gate = useAccountGate();
  const isLoaded = useCompanyData(gate.state === 'ready');
  const update = useUpdateStore();
  const { phase, latestVersion } = update.state;

  useEffect(() => subscribeStartupUpdate(window.updateAPI, useUpdateStore.getState().setState), []);
  useEffect(() => {
    // A finished download is installed at once. Its outcome arrives as a state.
    if (phase === 'downloaded') window.updateAPI.install().catch(() => undefined);
  }, [phase]);
  // There is no mission to save yet: the closing window need not wait for one.
  useEffect(() => window.appAPI.onMissionCheckpointRequested(() => undefined), []);
  useEffect(() => void checkAccount(), []);

  if (shouldBlockGameEntry(update.state, update.isDismissed)) {
    const { download, check } = window.updateAPI;
    const run = (step: typeof download) => void step().catch(() => undefined);
    return (
      <UpdateScreen
        state={update.state}
        onDownload={() => run(download)}
        onRetry={() => run(latestVersion ? download : check)}
        onSkip={() => update.setDismissed(true)}
      />
    );
  }
  const gateProps = { state: gate.state, onLoginDone: enterWithAccount, onRetry: checkAccount };
  if (!isStarted) {
    return (
      <>
        <CloudSaveStatus />
        <StartScreen />
        {gate.isAsked && gate.state !== 'ready' && <AuthGateScreen {...gateProps} onCancel={turnBack} />}
      </>
    );
  }
  if (gate.state !== 'ready') return <AuthGateScreen {...gateProps} />;
  if (isLoaded) return <GameView />;
  return (
    <div className="title-backdrop dimmed">
      <Waiting text={t('app_data_sync_loading')} />
    </div>
  );
};
