/**
 * Imports journeys that earlier versions of the game didn't store with the aircraft: ferry flights under way, and returns to the
 * hub that are due after a mission.
 */
import { listOf, number, parseAndCheckJson, recordOf, shapeWithFields, text } from '../../../rules/valueShapes.ts';
import { transitionAircraftState } from '../../hangar/fleetActions.ts';
import { changeAircraftWithoutServer, isAircraftUnknownToServer } from '../../state/aircraftUnknownToServer.ts';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';
import { findAircraft } from '../../state/playerStore.ts';

const FERRIES = 'wl_ferry_pending';
const RESERVED = 'wl_hub_reserve';

const ferries = recordOf(
  shapeWithFields<{ startMs: number; durationMs: number; destIcao: string }>({
    startMs: number,
    durationMs: number,
    destIcao: text,
  }),
);

/**
 * To be called only after the crews' missions are loaded, because only an aircraft on a mission can be told to return to the hub
 * afterwards.
 */
export const importOldSaveFerryFlights = (): void => {
  const reserved = parseAndCheckJson(gameProgressStorage.getItem(RESERVED), listOf(number));
  for (const id of reserved ?? []) {
    const aircraft = findAircraft(id);
    if (aircraft?.ai_status !== 'ON_MISSION_AI' || aircraft.hub_move_reserved) continue;
    try {
      transitionAircraftState(id, 'RESERVE_HUB_MOVE');
    } catch (error) {
      console.warn('[older moves]', id, error);
    }
  }
  // Only aircraft that the server doesn't know are changed here. The server decides where all others are.
  for (const [id, { startMs, durationMs, destIcao }] of Object.entries(
    parseAndCheckJson(gameProgressStorage.getItem(FERRIES), ferries) ?? {},
  )) {
    const aircraft = findAircraft(Number(id));
    if (!aircraft || !isAircraftUnknownToServer(aircraft) || aircraft.transit_to_icao) continue;
    try {
      changeAircraftWithoutServer(aircraft.id, {
        transit_to_icao: destIcao,
        transit_from_icao: aircraft.parked_icao,
        transit_eta: new Date(startMs + durationMs).toISOString(),
        transit_started_at: new Date(startMs).toISOString(),
      });
    } catch (error) {
      console.warn('[older moves]', id, error);
    }
  }
  for (const key of [RESERVED, FERRIES]) if (gameProgressStorage.getItem(key) !== null) gameProgressStorage.removeItem(key);
};
