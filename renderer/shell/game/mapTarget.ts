/** Where the world map opens when another screen leads there. */
import { create } from 'zustand';
import { getAllTransitingAircraft } from '../../../rules/fleet/transit.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { changeTab, type StaffView, useTabs } from './tabs.ts';

/** At most one of them. */
interface MapTarget {
  readonly icao: string | null;
  /** Local id of an aircraft that is on its way. */
  readonly aircraftId: number | null;
}

const nowhere: MapTarget = { icao: null, aircraftId: null };

export const useMapTarget = create<MapTarget>(() => nowhere);

/** The map has turned to it. */
export const forgetMapTarget = (): void => useMapTarget.setState(nowhere);

const openMap = (target: Partial<MapTarget>): void => {
  useMapTarget.setState({ ...nowhere, ...target });
  changeTab('map');
};

export const showAirportOnMap = (icao: string): void => openMap({ icao });
export const showAircraftOnMap = (aircraftId: number): void => openMap({ aircraftId });

/** The player's own flight is in the middle of the map anyway. */
const findAircraft = (id: number): Partial<MapTarget> | undefined => {
  const { aircraft: fleet, assignedAircraftId, aiActiveMissions, hubIcaos } = usePlayerStore.getState();
  const { activeMission, phase } = useMissionStore.getState();
  const aircraft = fleet.find((each) => each.id === id);
  if (!aircraft) return undefined;
  const isUnderWay = activeMission !== null && phase !== 'IDLE' && phase !== 'COMPLETED';
  if (isUnderWay && (activeMission.selectedAircraftId ?? assignedAircraftId) === id) return {};
  const isMoving =
    aiActiveMissions.some(({ aircraft_own_id }) => aircraft_own_id === id) ||
    getAllTransitingAircraft([aircraft], hubIcaos[0] ?? null).length > 0;
  return isMoving ? { aircraftId: id } : { icao: aircraft.parked_icao };
};

/** From the staff's screen, to which the way back leads as the player left it. */
export const showPilotOnMap = (aircraftId: number, staffView: StaffView): void => {
  const { shown, isLeaving } = useTabs.getState();
  const target = findAircraft(aircraftId);
  if (shown !== 'staff' || isLeaving || !target) return;
  openMap(target);
  useTabs.setState({ staffView });
};
