/** Aircraft types and aircraft of a company, for tests. */
import type { CatalogueAircraft, OwnedAircraftRow } from '../records/aircraft.ts';

/** Returns the catalogue's row of a four-seater. `fields` replaces some of its values. */
export const exampleAircraftType = (fields: Partial<CatalogueAircraft> = {}): CatalogueAircraft => ({
  aircraft_id: 'SP002',
  display_name: 'Example Four',
  short_name: 'EX4',
  manufacturer: null,
  category: 'Single Piston',
  grade: null,
  size: 'small',
  image_key: '',
  engine_count: 1,
  engine_type: 'piston',
  price_new: 45_000,
  is_starter: 1,
  is_new: 1,
  is_military: 0,
  pilot_only: 0,
  range_nm: 800,
  cruise_speed_kts: 120,
  service_ceiling_ft: null,
  mtow_lbs: 2550,
  fuel_burn_lph: 32,
  crew_required: 1,
  pax_capable: 1,
  max_pax: 3,
  cargo_capable: 1,
  cargo_capacity_kg: 100,
  vip_eligible: 0,
  total_life_hours: 175,
  base_life_weeks: 52,
  maintenance_cost: 900,
  mechanic_slot: 1,
  mechanic_mission_ok: 0,
  allowed_airport_types: 'small,medium',
  mission_dist_min_nm: 40,
  dist_profile: 'short',
  premium_reward_multiplier: null,
  market_region: 'GLOBAL',
  market_airport_type: null,
  ...fields,
});

/**
 * Columns not listed here keep the four-seater's values, among them the price of 45,000, the fuel
 * burn of 32 litres per hour and the size "small". A test whose result depends on one of these
 * should set it itself. The object is built once and shared by the tests that import it, so they
 * should spread it into a new one instead of changing it.
 */
export const exampleAirliner = exampleAircraftType({
  aircraft_id: 'AL002',
  short_name: 'EX150',
  category: 'Airliner',
  engine_count: 2,
  engine_type: 'jet',
  range_nm: 3000,
  cruise_speed_kts: 450,
  crew_required: 2,
  max_pax: 150,
  cargo_capacity_kg: 15_000,
  allowed_airport_types: 'medium,large',
  mission_dist_min_nm: 200,
  dist_profile: 'medium',
});

/**
 * Only these columns are filled in, so the compiler rejects the example wherever code needs
 * another one, such as `mission_count`. A column added here also needs a default in
 * `exampleOwnedAircraft`. `Pick` takes the types from the row, so a renamed column or status shows
 * up as a type error.
 */
type Owned = Pick<
  OwnedAircraftRow,
  | 'id'
  | 'aircraft_id'
  | 'type'
  | 'registration'
  | 'status'
  | 'ai_status'
  | 'parked_icao'
  | 'crew_required'
  | 'lease_due_at'
  | 'dispatch_countdown_until'
  | 'transit_to_icao'
  | 'remaining_life_hours'
  | 'server_instance_id'
>;

/** Returns an aircraft that is ready in Incheon. */
export const exampleOwnedAircraft = (fields: Partial<Owned> = {}): Owned => ({
  id: 1,
  aircraft_id: 'SP002',
  type: 'Single Piston',
  registration: 'HL1001',
  status: '대기중',
  ai_status: 'AWAITING_APPROVAL',
  parked_icao: 'RKSI',
  crew_required: 1,
  lease_due_at: null,
  dispatch_countdown_until: null,
  transit_to_icao: null,
  remaining_life_hours: 100,
  server_instance_id: 'a1',
  ...fields,
});
