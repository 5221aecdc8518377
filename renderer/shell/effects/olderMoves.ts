/** What earlier versions noted beside the fleet: ferries under way, and ways home for the time after a mission. Read once. */
import { fields, listOf, number, readStored, recordOf, text } from '../../../rules/shapes.ts';
import { transitionAircraftState } from '../../hangar/fleetActions.ts';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';
import { changeHere, isLocal } from '../../state/localAircraft.ts';
import { findAircraft } from '../../state/playerStore.ts';

const FERRIES = 'wl_ferry_pending';
const RESERVED = 'wl_hub_reserve';

const ferries = recordOf(
  fields<{ startMs: number; durationMs: number; destIcao: string }>({ startMs: number, durationMs: number, destIcao: text }),
);

/** Once it is known what the hired crews fly. */
export const takeUpOlderMoves = (): void => {
  const reserved = readStored(gameProgressStorage.getItem(RESERVED), listOf(number));
  for (const id of reserved ?? []) {
    const aircraft = findAircraft(id);
    if (aircraft?.ai_status !== 'ON_MISSION_AI' || aircraft.hub_move_reserved) continue;
    try {
      transitionAircraftState(id, 'RESERVE_HUB_MOVE');
    } catch (error) {
      console.warn('[older moves]', id, error);
    }
  }
  // Where the others are the server knows.
  for (const [id, { startMs, durationMs, destIcao }] of Object.entries(
    readStored(gameProgressStorage.getItem(FERRIES), ferries) ?? {},
  )) {
    const aircraft = findAircraft(Number(id));
    if (!aircraft || !isLocal(aircraft) || aircraft.transit_to_icao) continue;
    try {
      changeHere(aircraft.id, {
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
