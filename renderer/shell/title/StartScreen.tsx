import { useEffect } from 'react';
import { useTitleMusic } from '../../sound/titleMusic.ts';
import { t } from '../../texts/texts.ts';
import { createLazyComponent } from '../../widgets/createLazyComponent.tsx';
import { useBackHandler } from '../../widgets/layers.ts';
import { Waiting } from '../../widgets/Waiting.tsx';
import { useSignInStatus } from '../signIn/useSignInStatus.ts';
import { continueSavedGame, resumeTitleActionAfterReload } from './enterGame.ts';
import { PlayerAndCompanyNameForm } from './PlayerAndCompanyNameForm.tsx';
import { TitleDialogs } from './TitleDialogs.tsx';
import { closeDialog, resetTitleScreen, setTitleScreenState, useTitleScreenStore } from './useTitleScreenStore.ts';
import './title.css';

// The map is loaded only when needed, because it is large, and most players just continue a game.
const FirstHubChoice = createLazyComponent(
  () => import('./FirstHubChoice.tsx'),
  () => <Waiting text={t('ss_recovery_checking')} />,
);

const goBack = (): void =>
  setTitleScreenState({ phase: useTitleScreenStore.getState().phase === 'hub' ? 'name' : 'menu', error: null });

export const StartScreen = () => {
  const { phase, isLeaving, isBusy, dialog } = useTitleScreenStore();
  const isGateOpen = useSignInStatus(({ isAsked, state }) => isAsked && state !== 'ready');
  useEffect(() => {
    resumeTitleActionAfterReload();
    return resetTitleScreen;
  }, []);
  useTitleMusic(phase === 'menu' && !isGateOpen && dialog?.kind !== 'consent' && !isLeaving);
  const canGoBack = phase !== 'menu' && !isBusy && dialog?.kind !== 'names';
  useBackHandler(() => canGoBack && goBack());
  return (
    <main className={`title-backdrop title ${phase === 'menu' ? '' : 'dimmed'} ${isLeaving ? 'leaving' : ''}`}>
      {phase === 'menu' && <Menu />}
      {phase === 'name' && <PlayerAndCompanyNameForm />}
      {phase === 'hub' && <FirstHubChoice />}
      {phase !== 'menu' && (
        <button type="button" className="back" disabled={!canGoBack} onClick={goBack}>
          {t('ss_back')}
        </button>
      )}
      <TitleDialogs onClose={closeDialog} />
    </main>
  );
};

const Menu = () => {
  const isLeaving = useTitleScreenStore((title) => title.isLeaving);
  const choices = [
    ['newgame', 'New Game', isLeaving, () => setTitleScreenState({ dialog: { kind: 'consent' } })],
    ['flynow', 'Fly Now', isLeaving, continueSavedGame],
    ['options', 'Options', false, () => setTitleScreenState({ dialog: { kind: 'settings' } })],
    ['exit', 'Exit', false, () => window.appAPI.quit()],
  ] as const;
  return (
    <>
      <h1>
        <img src="/images/bgimage/main/name.png" alt="Wingloom" width={1672} height={759} />
      </h1>
      <nav>
        {choices.map(([picture, name, isDisabled, choose]) => (
          <button key={picture} type="button" disabled={isDisabled} onClick={() => void choose()}>
            <img src={`/images/buttons/start/${picture}.png`} alt={name} width={880} height={220} />
          </button>
        ))}
      </nav>
      <footer>
        <span>© 2026 Wingloom</span>
        <span>v{window.appAPI.getVersion()}</span>
      </footer>
    </>
  );
};
