import { useEffect, useRef, useState } from 'react';
import { CharacterBubbleVisibility, CharacterPortraitVisibility } from '../../characters/characterVisibility.ts';
import { useHangar } from '../../hangar/hangarStore.ts';
import { HUD } from '../../header/HUD.tsx';
import { useUnreadMail } from '../../mail/unreadMail.ts';
import { hasFlightResult, useFlightResult } from '../../settlement/completedFlightResult.ts';
import { useAirportAmbience } from '../../sound/airportAmbience.ts';
import { RainAmbience } from '../../sound/rain.ts';
import { hasActiveMission } from '../../sound/useBackgroundMusic.ts';
import { openDialog, useGameDialog } from '../../state/gameDialogs.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { changeTab, goBack, leaveSubScreenOrTab, useTabs } from '../../state/tabsAndSubScreens.ts';
import { t } from '../../texts/texts.ts';
import { WeatherSceneProvider } from '../../weather/WeatherSceneProvider.tsx';
import { ErrorBoundary } from '../../widgets/ErrorBoundary.tsx';
import { type GoBackKeyOrButton, useBackHandler } from '../../widgets/layers.ts';
import { Overlays } from './Overlays.tsx';
import { loadScreens, TabScreen } from './TabScreen.tsx';
import './game.css';

const leaveScreen = (input: GoBackKeyOrButton): void => {
  if (input === 'Escape' && useTabs.getState().shown === 'main') openDialog('quit');
  else leaveSubScreenOrTab();
};

/** Shows the running game: the header, the current screen, and the dialogs and notices over them. */
export const GameView = () => {
  const { shown, changes } = useTabs();
  const { open } = useGameDialog();
  const { count } = useUnreadMail();
  const isFlightOver = useFlightResult(hasFlightResult);
  const isMissionActive = useMissionStore(hasActiveMission);
  const hangarView = useHangar(({ view }) => view);
  const [airportType, setAirportType] = useState<string | null>(null);
  const screen = useRef<HTMLDivElement>(null);
  const left = useRef(shown);
  const isUncovered = open !== 'settings' && open !== 'mail' && open !== 'recruitment';

  useBackHandler(leaveScreen);
  useAirportAmbience(isMissionActive ? null : airportType, shown);
  useEffect(() => {
    if (isFlightOver) changeTab('mission');
  }, [isFlightOver]);
  // When the screen changes, the focused button disappears, so the new screen gets the focus. After going back, the focus returns
  // to the button that had led to the other screen.
  useEffect(() => {
    // This runs in a task of its own, because `focus` makes the browser compute the layout of the new screen.
    const timer = setTimeout(() => {
      const way = screen.current?.querySelector<HTMLElement>(`[data-leads-to="${left.current}"]`);
      // A screen can open with the focus in one of its fields, which then keeps it.
      const isInField = document.querySelector('input:focus')?.checkVisibility();
      if (!isInField) (way ?? screen.current)?.focus({ preventScroll: true });
      left.current = shown;
    });
    return () => clearTimeout(timer);
  }, [shown]);
  useEffect(() => void loadScreens(), []);

  const screenProps = { onNavigate: changeTab, onAirportTypeChange: setAirportType };
  return (
    <WeatherSceneProvider>
      <RainAmbience
        displayTab={shown}
        isMissionActive={isMissionActive}
        hangarSource={hangarView === 'local' ? 'current' : 'hub'}
      />
      <div className="game">
        <ErrorBoundary name="header" as="panel">
          <HUD
            isMain={shown === 'main'}
            unreadCount={count}
            onEmailClick={() => openDialog('mail')}
            onSettingsClick={() => openDialog('settings')}
          />
        </ErrorBoundary>
        <CharacterBubbleVisibility value={isUncovered}>
          <CharacterPortraitVisibility value={isUncovered}>
            <div className="screen" ref={screen} tabIndex={-1}>
              {shown !== 'mission' && <TabScreen key={shown} tab={shown} {...screenProps} />}
              {/* The mission's screen stays mounted, because a flight goes on behind the other screens. */}
              <div hidden={shown !== 'mission'}>
                <TabScreen tab="mission" {...screenProps} />
              </div>
              {shown !== 'main' && (
                <button type="button" className="back" onClick={goBack}>
                  {t('app_back_main')}
                </button>
              )}
              {changes > 0 && <div key={changes} className="curtain" />}
            </div>
          </CharacterPortraitVisibility>
        </CharacterBubbleVisibility>
      </div>
      <Overlays />
    </WeatherSceneProvider>
  );
};
