import { useEffect } from 'react';
import { useCompanySync } from '../company/useCompanySync.ts';
import { playClickSounds } from '../sound/clickSound.ts';
import { useBackgroundMusic } from '../sound/useBackgroundMusic.ts';
import { markGameRunning } from '../state/screenAfterPageReload.ts';
import { useGameEntryStatus } from '../state/useGameEntryStatus.ts';
import { t } from '../texts/texts.ts';
import { Waiting } from '../widgets/Waiting.tsx';
import { CloudSaveStatus } from './CloudSaveStatus.tsx';
import { useBackgroundWork } from './effects/useBackgroundWork.ts';
import { GameView } from './game/GameView.tsx';
import { AuthGateScreen } from './signIn/AuthGateScreen.tsx';
import { cancelSignIn, checkSignInStatus, enterWithAccount, useSignInStatus } from './signIn/useSignInStatus.ts';
import { StartScreen } from './title/StartScreen.tsx';
import { UpdateScreen } from './updates/UpdateScreen.tsx';
import { useUpdateInstallation } from './updates/useUpdateInstallation.ts';

const reloadOnCtrlR = (event: KeyboardEvent): void => {
  if (!event.ctrlKey || event.repeat || event.key.toLowerCase() !== 'r') return;
  event.preventDefault();
  void window.appAPI.reload();
};

/** Chooses what fills the window: the update, the title, the sign-in, a notice while the company is loading, or the game. */
export const App = () => {
  const { isStarted } = useGameEntryStatus();
  const signIn = useSignInStatus();
  const isLoaded = useCompanySync(signIn.state === 'ready');
  const isUpdateDue = useUpdateInstallation();

  useBackgroundWork();
  useBackgroundMusic();
  useEffect(playClickSounds, []);
  useEffect(() => void checkSignInStatus(), []);
  useEffect(() => (isStarted ? markGameRunning() : undefined), [isStarted]);
  useEffect(() => {
    window.addEventListener('keydown', reloadOnCtrlR);
    return () => window.removeEventListener('keydown', reloadOnCtrlR);
  }, []);

  if (isUpdateDue) return <UpdateScreen />;
  const gateProps = { state: signIn.state, onLoginDone: enterWithAccount, onRetry: checkSignInStatus };
  if (!isStarted) {
    return (
      <>
        <CloudSaveStatus />
        <StartScreen />
        {signIn.isAsked && signIn.state !== 'ready' && <AuthGateScreen {...gateProps} onCancel={cancelSignIn} />}
      </>
    );
  }
  if (signIn.state !== 'ready') return <AuthGateScreen {...gateProps} />;
  if (isLoaded) return <GameView />;
  return (
    <div className="title-backdrop dimmed">
      <Waiting text={t('app_data_sync_loading')} />
    </div>
  );
};
