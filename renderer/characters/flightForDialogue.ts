import type { FlightLogRow } from '../../rules/records/ledger.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import type { DialogueContext } from './chooseDialogueLine.ts';

/**
 * Returns the facts about a logged flight that characters can speak about. The range is that of the fleet's first aircraft of the
 * same type.
 */
export const describeFlightForDialogue = (
  row: FlightLogRow,
  fleet: readonly Pick<OwnedAircraft, 'aircraft_id' | 'range'>[],
): DialogueContext['lastFlight'] => ({
  landing_grade: row.landing_grade ?? '',
  distance_nm: row.distance_nm || 0,
  weather_cat: row.weather_cat,
  mission_type: row.mission_type,
  aircraft_range_nm: fleet.find(({ aircraft_id }) => aircraft_id === row.aircraft_id)?.range,
});
