import { useEffect, useState } from 'react';
import { isCompetitiveDepartureReady } from '../../rules/flight/flightState.ts';
import { followClaimedContract } from '../contracts/claimedContract.ts';
import { OfferBoard } from '../offers/OfferBoard.tsx';
import { OfferBriefing } from '../offers/OfferDetail.tsx';
import { showAirportOnMap } from '../state/mapTarget.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { changeTab, registerSubBackHandler, useTabs } from '../state/tabs.ts';
import { getAirportRoomBg, getOfficeRoomBg } from '../weather/roomPictures.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { Boundary } from '../widgets/Boundary.tsx';
import { ActiveMission } from './ActiveMission.tsx';
import { Dispatcher } from './Dispatcher.tsx';
import { confirmFailure, followMissionFailures, showMissionFailure, useMissionFailure } from './failures.ts';
import { MissionBoardTabs } from './MissionBoardTabs.tsx';
import MissionFailureNotice from './MissionFailureNotice.tsx';
import './mission.css';
import { useOpenContract } from '../contracts/useOpenContract.ts';
import { showActiveMission, showContract, showList, useMissionTab } from '../state/missionTab.ts';
import { loadLate } from '../widgets/loadLate.tsx';

const CompetitiveList = loadLate(() => import('../contracts/CompetitiveMissionListScreen.tsx'));
const CompetitiveDetail = loadLate(() => import('../contracts/CompetitiveMissionDetailScreen.tsx'));
/** Takes the place that the dispatcher has on the general board. */
const CompetitiveBrief = loadLate(() => import('../contracts/CompetitiveContractBriefPanel.tsx'));

/** A new mission shows itself; one that has ended makes room for the board, once the player knows why it failed. */
const useMissionFlow = (): void => {
  const missionId = useMissionStore(({ activeMission }) => activeMission?.id);
  const hasFailed = useMissionFailure(({ failure }) => failure !== null);
  useEffect(() => {
    if (missionId) showActiveMission();
    else if (!hasFailed && useMissionTab.getState().screen === 'active') showList();
  }, [missionId, hasFailed]);
};

const useSubBack = (isActive: boolean): void =>
  useEffect(() => {
    if (!isActive) return;
    registerSubBackHandler(() => {
      const isDetail = useMissionTab.getState().screen === 'detail';
      if (isDetail) showList();
      return isDetail;
    });
    return () => registerSubBackHandler(null);
  }, [isActive]);

const Room = () => {
  const { current, hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const isAtHub = usePlayerStore(({ currentAirportIcao, hubIcaos }) => currentAirportIcao === hubIcaos[0]);
  const picture = isAtHub ? getOfficeRoomBg('dispatcher', officeLevel, hub) : getAirportRoomBg('missionoffice', current);
  return <img className="room" src={picture} alt="" draggable={false} />;
};

/** A claimed contract begins at its departure: who isn't there is shown the way. */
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
  const contract = useOpenContract();
  const isListed = (name: typeof board) => screen === 'list' && board === name;
  return (
    <div className="room-panel mission-panel panel">
      {/* Hidden, a board keeps its place, its filters and its timers. */}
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
      {offerId && <OfferBriefing />}
      {contract && (
        <CompetitiveDetail contract={contract} isActive={isActive} onBack={() => showList()} onActivate={leadToDeparture} />
      )}
    </div>
  );
};

/**
 * Where missions are found, accepted and flown. It lives as long as the game runs, hidden behind the other tabs, and a
 * flight ends with it: what is drawn stands in boundaries of its own.
 */
const MissionTab = () => {
  const isActive = useTabs(({ shown }) => shown === 'mission');
  const { screen, board, isPortraitCovered } = useMissionTab();
  const contract = useOpenContract();
  const { failure } = useMissionFailure();
  const [root, setRoot] = useState<HTMLElement | null>(null);

  useEffect(() => {
    const endings = [followMissionFailures(), followClaimedContract()];
    return () => {
      for (const end of endings) end();
      // The next game begins at its own board.
      showList('general');
    };
  }, []);
  useMissionFlow();
  useSubBack(isActive);

  return (
    <main className="room-tab mission-tab" ref={setRoot}>
      {screen !== 'active' && (
        <Boundary name="mission-board" as="screen">
          <Room />
          {board === 'general' && (
            <Dispatcher root={root} isActive={isActive} isCovered={failure !== null || isPortraitCovered} />
          )}
          {contract && <CompetitiveBrief contract={contract} />}
          <Boards isActive={isActive} />
        </Boundary>
      )}
      {/* The flight goes on behind the board too. */}
      <div hidden={screen !== 'active'}>
        <ActiveMission
          isActive={isActive && screen === 'active'}
          failure={failure}
          onMissionFailed={showMissionFailure}
          onBack={() => showList()}
          onComplete={() => {
            showList();
            changeTab('main');
          }}
        />
      </div>
      {failure && (
        <Boundary name="mission-failure" as="dialog" onLeave={confirmFailure}>
          <MissionFailureNotice failure={failure} onConfirm={confirmFailure} />
        </Boundary>
      )}
    </main>
  );
};

export default MissionTab;
