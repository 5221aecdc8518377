/** Where the world map opens when another screen leads there. */
import { getAllTransitingAircraft } from '../../rules/fleet/transit.ts';
import { useMissionStore } from './missionStore.ts';
import { createOfMission } from './ofMission.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';
import { findAircraft, usePlayerStore } from './playerStore.ts';
import { changeTab, type StaffView, useTabs } from './tabs.ts';

/** At most one of them. */
interface MapTarget {
  readonly icao: string | null;
  /** Local id of an aircraft that is on its way. */
  readonly aircraftId: number | null;
}

const nowhere: MapTarget = { icao: null, aircraftId: null };

/** The player's own flight may be waited for, but not longer than it lasts. */
export const useMapTarget = createOfMission<MapTarget>(() => nowhere);

/** The map has turned to it. */
export const forgetMapTarget = (): void => useMapTarget.setState(nowhere);

const openMap = (target: Partial<MapTarget>): void => {
  useMapTarget.setState({ ...nowhere, ...target });
  changeTab('map');
};

export const showAirportOnMap = (icao: string): void => openMap({ icao });
export const showAircraftOnMap = (aircraftId: number): void => openMap({ aircraftId });

const isOwnFlight = (aircraftId: number): boolean => {
  const { activeMission, phase } = useMissionStore.getState();
  const isUnderWay = activeMission !== null && phase !== 'IDLE' && phase !== 'COMPLETED';
  return isUnderWay && (activeMission.selectedAircraftId ?? usePlayerStore.getState().assignedAircraftId) === aircraftId;
};

const isMoving = (aircraft: OwnedAircraft): boolean => {
  const { aiActiveMissions, hubIcaos } = usePlayerStore.getState();
  return (
    aiActiveMissions.some(({ aircraft_own_id }) => aircraft_own_id === aircraft.id) ||
    getAllTransitingAircraft([aircraft], hubIcaos[0] ?? null).length > 0
  );
};

/** As the map opens: an aircraft that isn't on its way can't be shown there, and nobody waits for its next flight. */
export const forgetParkedTarget = (): void => {
  const { aircraftId } = useMapTarget.getState();
  if (aircraftId === null || isOwnFlight(aircraftId)) return;
  const aircraft = findAircraft(aircraftId);
  if (!aircraft || !isMoving(aircraft)) forgetMapTarget();
};

/** The player's own flight is in the middle of the map anyway. */
const placeOf = (aircraft: OwnedAircraft): Partial<MapTarget> => {
  if (isOwnFlight(aircraft.id)) return {};
  return isMoving(aircraft) ? { aircraftId: aircraft.id } : { icao: aircraft.parked_icao };
};

/** From the staff's screen, to which the way back leads as the player left it. */
export const showPilotOnMap = (aircraftId: number, staffView: StaffView): void => {
  const { shown, isLeaving } = useTabs.getState();
  const aircraft = findAircraft(aircraftId);
  if (shown !== 'staff' || isLeaving || !aircraft) return;
  openMap(placeOf(aircraft));
  useTabs.setState({ staffView });
};
