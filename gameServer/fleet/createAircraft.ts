/** Creates the record of an aircraft that enters the company. */
import { randomUUID } from 'node:crypto';
import { DEFAULT_LIFE_HOURS } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { Aircraft } from '../playerGameState.ts';

interface Papers {
  /** The airport where the aircraft is. Null when an old save doesn't say. */
  readonly at: string | null;
  readonly registration?: string | null;
  readonly reg_country?: string | null;
  /** The share of the aircraft's life that is left, from 0 to 1. */
  readonly lifeRatio?: number;
}

export const createAircraft = (
  { aircraft_id, total_life_hours }: CatalogueAircraft,
  { at, registration = null, reg_country = null, lifeRatio = 1 }: Papers,
): Aircraft => {
  const life = total_life_hours ?? DEFAULT_LIFE_HOURS;
  const left = Math.round(life * lifeRatio);
  return {
    instance_id: randomUUID(),
    local_id: null,
    aircraft_type_id: aircraft_id,
    registration,
    reg_country,
    status: 'OWNED',
    maintenance_status: 'NONE',
    location_icao: at,
    transit_to_icao: null,
    transit_arrives_at: null,
    transit_cause: null,
    hobbs_hours: life - left,
    remaining_life_hours: left,
    max_life_hours: life,
    last_maintenance_hobbs: life - left,
    craft_grade: null,
    hub_visited_ever: 0,
    lease: null,
  };
};
