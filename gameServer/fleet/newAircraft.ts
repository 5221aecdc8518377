/** An aircraft as it enters the company. */
import { randomUUID } from 'node:crypto';
import { DEFAULT_LIFE_HOURS } from '../../rules/fleet/airframe.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { Aircraft } from '../game.ts';

interface Papers {
  /** Null for one of an old save that was nowhere. */
  readonly at: string | null;
  readonly registration?: string | null;
  readonly reg_country?: string | null;
  /** Share of its life that is left. */
  readonly lifeRatio?: number;
}

export const newAircraft = (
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
