import { useEffect, useRef, useState } from 'react';
import { CharacterBubbleVisibility, CharacterPortraitVisibility } from '../../characters/visibility.ts';
import { useHangar } from '../../hangar/hangarStore.ts';
import { HUD } from '../../header/HUD.tsx';
import { useUnreadMail } from '../../mail/unreadMail.ts';
import { hasResult, useCompletion } from '../../settlement/completion.ts';
import { useAirportAmbience } from '../../sound/airportAmbience.ts';
import { RainAmbience } from '../../sound/rain.ts';
import { hasActiveMission } from '../../sound/useBackgroundMusic.ts';
import { openDialog, useGameDialog } from '../../state/gameDialogs.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { changeTab, goBack, stepBack, useTabs } from '../../state/tabs.ts';
import { t } from '../../texts/texts.ts';
import { WeatherSceneProvider } from '../../weather/WeatherSceneProvider.tsx';
import { Boundary } from '../../widgets/Boundary.tsx';
import { type BackInput, useWayBack } from '../../widgets/layers.ts';
import { Overlays } from './Overlays.tsx';
import { loadScreens, Screen } from './Screen.tsx';
import './game.css';

const leaveScreen = (input: BackInput): void => {
  if (input === 'Escape' && useTabs.getState().shown === 'main') openDialog('quit');
  else stepBack();
};

/** The running game: the header, the tabs and what lies over them. */
export const GameView = () => {
  const { shown, changes } = useTabs();
  const { open } = useGameDialog();
  const { count } = useUnreadMail();
  const isFlightOver = useCompletion(hasResult);
  const isMissionActive = useMissionStore(hasActiveMission);
  const hangarView = useHangar(({ view }) => view);
  const [airportType, setAirportType] = useState<string | null>(null);
  const screen = useRef<HTMLDivElement>(null);
  const left = useRef(shown);
  const isUncovered = open !== 'settings' && open !== 'mail' && open !== 'recruitment';

  useWayBack(leaveScreen);
  useAirportAmbience(isMissionActive ? null : airportType, shown);
  useEffect(() => {
    if (isFlightOver) changeTab('mission');
  }, [isFlightOver]);
  // The button that led here is gone. From the keyboard the next step leads into the new screen, and on the way back
  // from where the player left.
  useEffect(() => {
    // In a task of its own: to find out what can have the focus, the browser lays the new screen out.
    const timer = setTimeout(() => {
      const way = screen.current?.querySelector<HTMLElement>(`[data-leads-to="${left.current}"]`);
      (way ?? screen.current)?.focus({ preventScroll: true });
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
        <Boundary name="header" as="panel">
          <HUD
            isMain={shown === 'main'}
            unreadCount={count}
            onEmailClick={() => openDialog('mail')}
            onSettingsClick={() => openDialog('settings')}
          />
        </Boundary>
        <CharacterBubbleVisibility value={isUncovered}>
          <CharacterPortraitVisibility value={isUncovered}>
            <div className="screen" ref={screen} tabIndex={-1}>
              {shown !== 'mission' && <Screen key={shown} tab={shown} {...screenProps} />}
              {/* Built once: a flight goes on behind the other screens. */}
              <div hidden={shown !== 'mission'}>
                <Screen tab="mission" {...screenProps} />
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
