import { useEffect, useRef, useState } from 'react';
import { WeeklySettlementNotices } from '../../company/settlement/WeeklySettlementNotices.tsx';
import { useHangar } from '../../hangar/hangarStore.ts';
import { MaintenanceCompleteNotices } from '../../hangar/MaintenanceCompleteNotices.tsx';
import { HUD } from '../../hub/header/HUD.tsx';
import { MainTab } from '../../hub/home/MainTab.tsx';
import { EmailInbox } from '../../hub/mail/EmailInbox.tsx';
import { HubNotices } from '../../hub/notices/HubNotices.tsx';
import { WeatherSceneProvider } from '../../hub/weather/WeatherSceneProvider.tsx';
import { hasResult, useCompletion } from '../../mission/settlement/completion.ts';
import { GachaModal } from '../../recruitment/GachaModal.tsx';
import { useMissionStore } from '../../state/missionStore.ts';
import { CharacterBubbleVisibility, CharacterPortraitVisibility } from '../../texts/characters/visibility.ts';
import { t } from '../../texts/texts.ts';
import { CloudSaveStatus } from '../CloudSaveStatus.tsx';
import { refreshUnreadCount, useUnreadMail } from '../effects/unreadMail.ts';
import { SettingsModal } from '../settings/SettingsModal.tsx';
import { useAirportAmbience } from '../sound/airportAmbience.ts';
import { RainAmbience } from '../sound/rain.ts';
import { hasActiveMission } from '../sound/useBackgroundMusic.ts';
import { leaveGame } from '../useGameEntry.ts';
import { closeDialog, openDialog, useGameDialog } from './gameDialogs.ts';
import { Screen } from './Screen.tsx';
import { ClaimTimeout, GivenUpCompany, NoRecruiter, QuitQuestion } from './smallDialogs.tsx';
import { changeTab, goBack, useTabs } from './tabs.ts';
import { useBackInputs } from './useBackInputs.ts';
import './game.css';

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
  const isUncovered = open !== 'settings' && open !== 'mail' && open !== 'recruitment';

  useBackInputs();
  useAirportAmbience(isMissionActive ? null : airportType, shown);
  useEffect(() => {
    if (isFlightOver) changeTab('mission');
  }, [isFlightOver]);
  // The button that led here is gone. From the keyboard the next step then leads into the new screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it goes with the screen
  useEffect(() => screen.current?.focus({ preventScroll: true }), [shown]);

  return (
    <WeatherSceneProvider>
      <CloudSaveStatus />
      <RainAmbience
        displayTab={shown}
        isMissionActive={isMissionActive}
        hangarSource={hangarView === 'local' ? 'current' : 'hub'}
      />
      <div className="game">
        <HUD
          isMain={shown === 'main'}
          unreadCount={count}
          onEmailClick={() => openDialog('mail')}
          onSettingsClick={() => openDialog('settings')}
        />
        <CharacterBubbleVisibility value={isUncovered}>
          <CharacterPortraitVisibility value={isUncovered}>
            <div className="screen" ref={screen} tabIndex={-1}>
              {shown === 'main' && <MainTab onNavigate={changeTab} onAirportTypeChange={setAirportType} />}
              {shown !== 'main' && shown !== 'mission' && <Screen key={shown} tab={shown} />}
              {/* Built once: a flight goes on behind the other screens. */}
              <div hidden={shown !== 'mission'}>
                <Screen tab="mission" />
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
      {open === 'mail' && (
        <EmailInbox
          onClose={() => {
            closeDialog();
            void refreshUnreadCount();
          }}
        />
      )}
      {open === 'settings' && <SettingsModal onClose={closeDialog} onMainMenu={leaveGame} />}
      {open === 'recruitment' && <GachaModal onClose={closeDialog} />}
      <MaintenanceCompleteNotices />
      <WeeklySettlementNotices />
      <HubNotices />
      <ClaimTimeout />
      <GivenUpCompany />
      {open === 'quit' && <QuitQuestion />}
      {open === 'no-recruiter' && <NoRecruiter />}
    </WeatherSceneProvider>
  );
};
