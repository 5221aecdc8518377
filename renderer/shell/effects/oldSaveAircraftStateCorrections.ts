/**
 * Corrects wrong states of aircraft that older versions of the game have stored. Aircraft that the server knows are left out,
 * because their state comes from the server.
 */
import type { AircraftEvent } from '../../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import {
  applyAircraftEventWithoutServer,
  changeAircraftWithoutServer,
  isAircraftUnknownToServer,
  landAircraftWithoutServer,
} from '../../state/aircraftUnknownToServer.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { getUtcNow } from '../../time/utcTime.ts';

const findAircraftUnknownToServer = (): OwnedAircraft[] => usePlayerStore.getState().aircraft.filter(isAircraftUnknownToServer);

const repair = (aircraft: OwnedAircraft, event: AircraftEvent): void => {
  console.warn(`[Recovery] ${formatAircraftLabel(aircraft)}: ${aircraft.ai_status}, ${event}`);
  applyAircraftEventWithoutServer(aircraft, event);
};

/**
 * Marks aircraft as flying or idle, depending on whether their hired crew has a mission. To be called only after the crews'
 * missions are loaded.
 */
export const markAircraftFlyingOrIdle = (): void => {
  const inUse = new Set(usePlayerStore.getState().aiActiveMissions.map(({ aircraft_own_id }) => aircraft_own_id));
  for (const aircraft of findAircraftUnknownToServer()) {
    const { id, ai_status } = aircraft;
    if (ai_status === 'IDLE' && inUse.has(id)) repair(aircraft, 'AI_MISSION_ASSIGNED');
    // If the list of missions is empty, no aircraft is set to idle, because the list might not have been readable.
    if (ai_status === 'ON_MISSION_AI' && inUse.size > 0 && !inUse.has(id)) repair(aircraft, 'FORCE_IDLE');
  }
};

const repairTransit = (aircraft: OwnedAircraft): void => {
  const { id, hub_move_eta: eta, parked_icao, ai_status, status } = aircraft;
  const [hub] = usePlayerStore.getState().hubIcaos;
  const isMoving = ai_status === 'TRANSIT';
  const hasArrived = eta && parked_icao === hub && parseServerTimeMs(eta) <= getUtcNow();
  if (hasArrived && isMoving) {
    landAircraftWithoutServer(aircraft, parked_icao);
  } else if (hasArrived) {
    changeAircraftWithoutServer(id, { hub_move_eta: null });
  } else if (isMoving && !eta && status !== 'FERRY' && status !== 'DELIVERY') {
    repair(aircraft, 'FORCE_AWAITING_APPROVAL');
  }
};

/**
 * Corrects the stored states of travelling aircraft, now and whenever the fleet or the hubs change. Returns the function that
 * stops this.
 */
export const correctTravellingAircraftStates = (): (() => void) => {
  const repairAll = () => findAircraftUnknownToServer().forEach(repairTransit);
  repairAll();
  return usePlayerStore.subscribe(({ aircraft, hubIcaos }, before) => {
    if (aircraft !== before.aircraft || hubIcaos !== before.hubIcaos) repairAll();
  });
};
