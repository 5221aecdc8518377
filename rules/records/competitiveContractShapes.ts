/**
 * Checks the contracts that the game server sends. Without this, a single damaged contract would keep all others from being
 * shown.
 */
import { nonEmptyText, number, oneOf, type Shape, shapeWithFields, text, withDefault } from '../valueShapes.ts';
import type { CompetitiveContract, ContractAirport } from './competitiveContracts.ts';
import { contractAircraftClasses } from './mission.ts';

export const contractAirportShape: Shape<ContractAirport> = shapeWithFields<ContractAirport>({
  icao: text,
  name: text,
  city: text,
  country: text,
  longest_open_runway_ft: number,
  type: oneOf('small_airport', 'medium_airport', 'large_airport'),
});

const amountOrNull = withDefault(number, null);
const textOrNull = withDefault(text, null);

export const competitiveContractShape: Shape<CompetitiveContract> = shapeWithFields<CompetitiveContract>({
  contract_id: nonEmptyText,
  status: oneOf('AVAILABLE', 'CLAIMED', 'STARTED'),
  created_at: withDefault(text, ''),
  dep_icao: text,
  arr_icao: text,
  dep_airport: contractAirportShape,
  arr_airport: contractAirportShape,
  required_class: oneOf(...contractAircraftClasses),
  mission_type: oneOf('PAX', 'Cargo', 'VIP', 'Charter'),
  // A contract has either passengers or cargo, depending on its type. The other amount is null.
  required_pax: amountOrNull,
  required_cargo_kg: amountOrNull,
  reference_aircraft_id: withDefault(text, ''),
  distance_nm: number,
  expected_duration_sec: number,
  base_reward: number,
  current_base_reward: number,
  competition_multiplier: withDefault(number, 1),
  expires_at: text,
  claim_visible_until: textOrNull,
  claimant_company_name: textOrNull,
  claimant_nickname: textOrNull,
  remaining_sec: amountOrNull,
  template_id: withDefault(text, ''),
  generation_vars_json: textOrNull,
});
