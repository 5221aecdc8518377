import { useEffect, useState } from 'react';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAircraftCatalogue } from '../state/referenceData.ts';
import { getAirportRoomBg, getOfficeRoomBg } from '../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../weather/weatherScene.ts';
import { useCraftingJobCompletion } from './aircraftBuiltFromBlueprints.ts';
import { HangarDialogs } from './HangarDialogs.tsx';
import { HangarPanel } from './HangarPanel.tsx';
import './hangar.css';
import { useHangarSounds } from './hangarSounds.ts';
import { type FleetFilter, resetHangar, setFleetFilter, useHangar } from './hangarStore.ts';
import { Mechanic } from './Mechanic.tsx';
import { useArrivalReportsToServer } from './useArrivalReportsToServer.ts';
import { useFleetAirports } from './useFleetAirports.ts';

/** Returns the picture of the company's own hangar, or of the one at the player's airport. */
const useRoomPicture = (view: FleetFilter, isAtHub: boolean): string => {
  const { current, hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const { type } = current.airport;
  const isSmall = type !== 'large_airport' && type !== 'medium_airport';
  const isLocal = view === 'local' || (isSmall && (view === 'onair' || view === 'mine'));
  return !isAtHub && isLocal ? getAirportRoomBg('hangar', current) : getOfficeRoomBg('hangar', officeLevel, hub);
};

/** Shows the company's aircraft: where they are, what they need and when they are ready. */
const HangarTab = () => {
  const view = useHangar((hangar) => hangar.view);
  const isCovered = useHangar(({ dialog, selectedAcId }) => dialog !== null || selectedAcId !== null);
  const isAtHub = usePlayerStore(({ currentAirportIcao, hubIcaos }) => currentAirportIcao === hubIcaos[0]);
  const isFlying = useMissionStore(
    ({ activeMission, phase }) => activeMission !== null && !['IDLE', 'COMPLETED'].includes(phase),
  );
  const picture = useRoomPicture(view, isAtHub);
  const [root, setRoot] = useState<HTMLElement | null>(null);

  useEffect(() => {
    void loadAircraftCatalogue();
    return resetHangar;
  }, []);
  useEffect(() => {
    if (isFlying && view === 'local') setFleetFilter('hub');
  }, [isFlying, view]);
  useFleetAirports();
  useArrivalReportsToServer();
  useCraftingJobCompletion();
  useHangarSounds();

  return (
    <main className="room-tab hangar-tab" ref={setRoot}>
      <img className="room" src={picture} alt="" />
      <Mechanic root={root} isOwn={isAtHub || view !== 'local'} isCovered={isCovered} />
      <HangarPanel isLocalBlocked={isFlying} />
      <HangarDialogs />
    </main>
  );
};

export default HangarTab;
