/** A claimed competitive contract, for tests. */
import type { CompetitiveContract } from '../records/competitiveContracts.ts';

/**
 * Serves as both ends of the contract below.
 */
export const exampleAirport = {
  icao: 'RKSI',
  name: 'Incheon',
  city: 'Seoul',
  country: 'KR',
  type: 'large_airport',
  longest_open_runway_ft: 13_123,
} as const;
/**
 * The arrival differs from the departure only in its code; name, city and country remain
 * Incheon's. The rewards agree with each other: 100,000 × 1.2 = 120,000. The contract expires 90
 * minutes after its creation, so tests need a clock between these times.
 */
export const exampleContract: CompetitiveContract = {
  contract_id: 'c1',
  status: 'CLAIMED',
  created_at: '2026-10-23T13:30:00.000Z',
  dep_icao: 'RKSI',
  arr_icao: 'RJTT',
  dep_airport: exampleAirport,
  arr_airport: { ...exampleAirport, icao: 'RJTT' },
  required_class: 'AIRLINER',
  mission_type: 'PAX',
  required_pax: 120,
  required_cargo_kg: null,
  reference_aircraft_id: 'AL002',
  distance_nm: 650,
  expected_duration_sec: 5400,
  base_reward: 100_000,
  current_base_reward: 120_000,
  competition_multiplier: 1.2,
  expires_at: '2026-10-23T15:00:00Z',
  claim_visible_until: null,
  claimant_company_name: null,
  claimant_nickname: null,
  remaining_sec: null,
  template_id: 't1',
  generation_vars_json: null,
};
