import { useEffect, useState } from 'react';
import { isCompetitiveDepartureReady } from '../../rules/flight/restrictionsDuringMission.ts';
import { watchClaimedContract } from '../contracts/claimedContract.ts';
import { OfferBoard } from '../offers/OfferBoard.tsx';
import { SelectedOfferDetail } from '../offers/OfferDetail.tsx';
import { useMissionStore } from '../state/missionStore.ts';
import { showAirportOnMap } from '../state/placeToShowOnMap.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { changeTab, registerSubBackHandler, useTabs } from '../state/tabsAndSubScreens.ts';
import { getAirportRoomBg, getOfficeRoomBg } from '../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { ActiveMission } from './ActiveMission.tsx';
import { Dispatcher } from './Dispatcher.tsx';
import { confirmFailure, followMissionFailures, showMissionFailure, useMissionFailure } from './failureNoticesUntilConfirmed.ts';
import { MissionBoardTabs } from './MissionBoardTabs.tsx';
import MissionFailureNotice from './MissionFailureNotice.tsx';
import './mission.css';
import { useSelectedContract } from '../contracts/useSelectedContract.ts';
import { showActiveMission, showContract, showMissionList, useMissionTab } from '../state/missionTab.ts';
import { createLazyComponent } from '../widgets/createLazyComponent.tsx';

const CompetitiveList = createLazyComponent(() => import('../contracts/CompetitiveMissionListScreen.tsx'));
const CompetitiveDetail = createLazyComponent(() => import('../contracts/CompetitiveMissionDetailScreen.tsx'));
/** Explains the chosen contract. The offers at the player's airport are explained by the dispatcher instead. */
const CompetitiveBrief = createLazyComponent(() => import('../contracts/CompetitiveContractBriefPanel.tsx'));

/**
 * Opens the screen of a new mission, and returns to the mission board when the mission has ended. After a failed mission, the
 * board only opens when the player has confirmed the notice.
 */
const useMissionFlow = (): void => {
  const missionId = useMissionStore(({ activeMission }) => activeMission?.id);
  const hasFailed = useMissionFailure(({ failure }) => failure !== null);
  useEffect(() => {
    if (missionId) showActiveMission();
    else if (!hasFailed && useMissionTab.getState().screen === 'active') showMissionList();
  }, [missionId, hasFailed]);
};

const useSubBack = (isActive: boolean): void =>
  useEffect(() => {
    if (!isActive) return;
    registerSubBackHandler(() => {
      const isDetail = useMissionTab.getState().screen === 'detail';
      if (isDetail) showMissionList();
      return isDetail;
    });
    return () => registerSubBackHandler(null);
  }, [isActive]);

const Room = () => {
  const { current, hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const isAtHub = usePlayerStore(({ currentAirportIcao, hubIcaos }) => currentAirportIcao === hubIcaos[0]);
  const picture = isAtHub ? getOfficeRoomBg('dispatcher', officeLevel, hub) : getAirportRoomBg('missionoffice', current);
  return <img className="room" src={picture} alt="" />;
};

/**
 * Opens the contract's mission. If the player or the aircraft isn't at the departure airport yet, shows this airport on the map
 * instead.
 */
const leadToDeparture = (): void => {
  showActiveMission();
  const { activeMission } = useMissionStore.getState();
  const { currentAirportIcao, aircraft } = usePlayerStore.getState();
  if (isCompetitiveDepartureReady(activeMission, currentAirportIcao, aircraft)) return;
  if (activeMission?.departure) showAirportOnMap(activeMission.departure);
  else changeTab('map');
};

const Boards = ({ isActive }: { readonly isActive: boolean }) => {
  const { screen, board, offerId } = useMissionTab();
  const contract = useSelectedContract();
  const isListed = (name: typeof board) => screen === 'list' && board === name;
  return (
    <div className="room-panel mission-panel panel">
      {/* A hidden board stays mounted, so that it keeps its scroll position, its filters and its timers. */}
      <div hidden={!isListed('general')}>
        <OfferBoard isActive={isActive && isListed('general')} boardTabs={<MissionBoardTabs />} />
      </div>
      <div hidden={!isListed('competitive')}>
        <CompetitiveList
          isActive={isActive && isListed('competitive')}
          onSelect={showContract}
          boardTabs={<MissionBoardTabs />}
        />
      </div>
      {offerId && <SelectedOfferDetail />}
      {contract && (
        <CompetitiveDetail
          contract={contract}
          isActive={isActive}
          onBack={() => showMissionList()}
          onActivate={leadToDeparture}
        />
      )}
    </div>
  );
};

/**
 * Shows the tab in which the player finds, accepts and flies missions. It stays mounted as long as the game runs, because
 * unmounting it would end the flight. Each `ErrorBoundary` keeps an error in one part from unmounting the others.
 */
const MissionTab = () => {
  const isActive = useTabs(({ shown }) => shown === 'mission');
  const { screen, board, isPortraitCovered } = useMissionTab();
  const contract = useSelectedContract();
  const { failure } = useMissionFailure();
  const [root, setRoot] = useState<HTMLElement | null>(null);

  useEffect(() => {
    const endings = [followMissionFailures(), watchClaimedContract()];
    return () => {
      for (const end of endings) end();
      // Another screen, such as the update screen, is replacing the game. Once the game is back, this tab starts again with the
      // offers at the player's airport.
      showMissionList('general');
    };
  }, []);
  useMissionFlow();
  useSubBack(isActive);

  return (
    <main className="room-tab mission-tab" ref={setRoot}>
      {screen !== 'active' && (
        <ErrorBoundary name="mission-board" as="screen">
          <Room />
          {board === 'general' && (
            <Dispatcher root={root} isActive={isActive} isCovered={failure !== null || isPortraitCovered} />
          )}
          {contract && <CompetitiveBrief contract={contract} />}
          <Boards isActive={isActive} />
        </ErrorBoundary>
      )}
      {/* The mission stays mounted behind the board, because the flight goes on. */}
      <div hidden={screen !== 'active'}>
        <ActiveMission
          isActive={isActive && screen === 'active'}
          failure={failure}
          onMissionFailed={showMissionFailure}
          onBack={() => showMissionList()}
          onComplete={() => {
            showMissionList();
            changeTab('main');
          }}
        />
      </div>
      {failure && (
        <ErrorBoundary name="mission-failure" as="dialog" onLeave={confirmFailure}>
          <MissionFailureNotice failure={failure} onConfirm={confirmFailure} />
        </ErrorBoundary>
      )}
    </main>
  );
};

export default MissionTab;
