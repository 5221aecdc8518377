/** Contracts that the game server offers to all companies at once, in the form in which it sends them. Times are ISO strings. */
import type { AirportType } from './airports.ts';
import type { ContractAircraftClass } from './mission.ts';

export type ContractAirport = {
  readonly icao: string;
  readonly name: string;
  readonly city: string;
  /** The country's two-letter code. */
  readonly country: string;
  readonly type: AirportType;
  readonly longest_open_runway_ft: number;
};

export type CompetitiveContract = {
  readonly contract_id: string;
  /** Open to all, held by a company, or under way. */
  readonly status: 'AVAILABLE' | 'CLAIMED' | 'STARTED';
  readonly created_at: string;
  readonly dep_icao: string;
  readonly arr_icao: string;
  readonly dep_airport: ContractAirport;
  readonly arr_airport: ContractAirport;
  readonly required_class: ContractAircraftClass;
  readonly mission_type: 'PAX' | 'Cargo' | 'VIP' | 'Charter';
  readonly required_pax: number | null;
  readonly required_cargo_kg: number | null;
  readonly reference_aircraft_id: string;
  readonly distance_nm: number;
  readonly expected_duration_sec: number;
  readonly base_reward: number;
  /** What the contract pays now. This rises until a company claims it. */
  readonly current_base_reward: number;
  readonly competition_multiplier: number;
  /** Until when the contract can be claimed. */
  readonly expires_at: string;
  /** Until when the contract stays on the contract board after it was claimed. Null when no company holds it. */
  readonly claim_visible_until: string | null;
  readonly claimant_company_name: string | null;
  readonly claimant_nickname: string | null;
  readonly remaining_sec: number | null;
  /** The id of the template for the briefing. The values for its placeholders are in `generation_vars_json`. */
  readonly template_id: string;
  readonly generation_vars_json: string | null;
};

/** The server's answer to the company that has claimed a contract. */
export type CompetitiveClaim = {
  readonly contract: CompetitiveContract;
  readonly claim_request_id: string;
  readonly token: string;
  readonly token_expires_at: string;
  readonly claimed_at: string;
  readonly claimed_aircraft_instance_id: string;
  readonly departure_deadline_at: string;
  readonly claim_visible_until: string;
  readonly base_reward_override: number;
  readonly started_at: string | null;
};
