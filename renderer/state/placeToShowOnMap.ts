/** Remembers which airport or aircraft the world map has to show when another screen opens it. */
import { getAllTransitingAircraft } from '../../rules/fleet/aircraftMovedWithoutMission.ts';
import { useMissionStore } from './missionStore.ts';
import { createOfMission } from './ofMission.ts';
import type { OwnedAircraft } from './ownedAircraft.ts';
import { findAircraft, usePlayerStore } from './playerStore.ts';
import { changeTab, type StaffScreenState, useTabs } from './tabsAndSubScreens.ts';

/** What the map has to show. At most one of the two fields is set. */
interface PlaceToShow {
  readonly icao: string | null;
  /** The local id of an aircraft in flight. */
  readonly aircraftId: number | null;
}

const nowhere: PlaceToShow = { icao: null, aircraftId: null };

/**
 * The map's current target. It is reset when the player's mission ends. Otherwise the map would go on waiting for the aircraft of
 * that flight.
 */
export const usePlaceToShow = createOfMission<PlaceToShow>(() => nowhere);

/** To be called when the map has moved to the target. */
export const forgetPlaceToShow = (): void => usePlaceToShow.setState(nowhere);

const openMap = (target: Partial<PlaceToShow>): void => {
  usePlaceToShow.setState({ ...nowhere, ...target });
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

/**
 * To be called when the map opens. Drops the target if it is an aircraft that isn't flying. Otherwise the map would jump to this
 * aircraft at its next flight.
 */
export const forgetParkedAircraftToShow = (): void => {
  const { aircraftId } = usePlaceToShow.getState();
  if (aircraftId === null || isOwnFlight(aircraftId)) return;
  const aircraft = findAircraft(aircraftId);
  if (!aircraft || !isMoving(aircraft)) forgetPlaceToShow();
};

/**
 * Returns the aircraft itself while it is flying, otherwise its airport. For the player's own flight returns no target, because
 * the map follows that flight anyway.
 */
const placeOf = (aircraft: OwnedAircraft): Partial<PlaceToShow> => {
  if (isOwnFlight(aircraft.id)) return {};
  return isMoving(aircraft) ? { aircraftId: aircraft.id } : { icao: aircraft.parked_icao };
};

/**
 * Opens the map at this aircraft. `staffView` is the current view of the staff screen, which is restored when the player goes
 * back.
 */
export const showPilotOnMap = (aircraftId: number, staffView: StaffScreenState): void => {
  const { shown, isLeaving } = useTabs.getState();
  const aircraft = findAircraft(aircraftId);
  if (shown !== 'staff' || isLeaving || !aircraft) return;
  openMap(placeOf(aircraft));
  useTabs.setState({ staffView });
};
