/** Calls about the missions that the player flies: signed offers and their settlement. */
import type { AircraftCategory } from '../aircraft.ts';
import type { AirportType } from '../airports.ts';
import type { CompetitiveContract } from '../competitiveContracts.ts';
import type { DispatcherSnapshot, LandingGrade, LeasedAircraftMissionAcceptance, MissionType } from '../mission.ts';
import type { SpentCoupons } from '../missionCoupons.ts';
import type { ServerSettlement } from '../missionProgress.ts';
import type {
  ServerAircraft,
  ServerEconomy,
  ServerEmployeeProgress,
  ServerItem,
  ServerMovement,
  ServerPlayerFlightTotals,
} from './company.ts';

export interface MissionCalls {
  'POST /v1/missions/sign-offers': {
    request: {
      dep_icao: string;
      assigned_aircraft_instance_id: string | null;
      offers: readonly OfferProposal[];
    };
    reply: {
      dep: { icao: string };
      generated_at: string;
      offers: readonly SignedOffer[];
      rejected: readonly OfferProposal[];
    };
  };
  'POST /v1/missions/consume-items': {
    request: { offer_token: string } & Partial<SpentCoupons>;
    reply: { offer_id: string; inventory: readonly ServerItem[] } & SpentCoupons;
  };
  'POST /v1/missions/lease-bind': {
    request: {
      offer_token: string;
      aircraft_instance_id: string;
      acceptance?: boolean;
      legacy_recovery?: boolean;
    } & Partial<SpentCoupons>;
    reply: {
      bound: boolean;
      lease_due_at: string | null;
      /** Absent for competitive contracts. */
      acceptance?: LeasedAircraftMissionAcceptance;
      inventory?: readonly ServerItem[];
      /** Why the aircraft wasn't reserved for the mission: the mission had already been cancelled or paid. */
      terminal?: 'CANCELLED' | 'COLLECTED';
    };
  };
  'POST /v1/missions/lease-abandon': {
    request: { offer_token: string; aircraft_instance_id: string };
    reply: { returned: boolean; economy?: ServerEconomy };
  };
  'POST /v1/missions/prepare-complete': {
    request: FlightPriceRequest;
    reply: { offer_id: string; status: 'READY' | 'COLLECTED'; settlement: PaidSettlement };
  };
  'POST /v1/missions/complete': {
    request: { offer_token: string; elapsed_sec?: number };
    reply: CompletedFlight;
  };
  'POST /v1/missions/maintenance-complete': {
    request: FlightPriceRequest & { revision: number; position: Readonly<{ lat: number; lon: number }> | null };
    reply: CompletedFlight & { inventory: readonly ServerItem[] };
  };
  'POST /v1/missions/fail': {
    request: { offer_token: string; aircraft_instance_id: string };
    reply: {
      economy: ServerEconomy;
      offer_id: string;
      failure_reason: 'CRASH';
      /** From -7 to 0. */
      reputation_delta: number;
      returned: boolean;
      competitive?: { contract_id: string; contract: CompetitiveContract | null };
    };
  };
}

export type FlightPriceRequest = {
  readonly offer_token: string;
  readonly aircraft_instance_id: string;
  readonly captain_instance_id: string | null;
  readonly copilot_instance_id: string | null;
  readonly airborne_sec?: number;
  readonly block_sec?: number;
  readonly xp_elapsed_sec?: number;
  readonly time_policy?: string;
  readonly landing_grade?: LandingGrade;
  /** The aircraft type that was recognised in the simulator. */
  readonly fuel_aircraft_type_id?: string;
};

export type LeaseReturnFields = {
  /** Whether the lease ended with the flight. The next three fields are only present if it did. */
  readonly lease_returned: boolean;
  readonly lease_returned_instance_id?: string;
  readonly lease_return_event_id?: number;
  readonly lease_return_required_fee?: number;
};

export type CompletedFlight = LeaseReturnFields & {
  readonly economy: ServerEconomy;
  readonly settlement: PaidSettlement;
  readonly career: ServerPlayerFlightTotals;
  readonly aircraft: readonly ServerAircraft[];
  /** All airports that the company has ever visited. */
  readonly visited_airports: readonly string[];
  readonly crew_growth: readonly ServerEmployeeProgress[];
  readonly movement: ServerMovement | null;
};

type OptionalSettlementFields = 'time_policy' | 'maintenance' | 'xp_skill_source';

/**
 * The settlement as the game server sends it. Here, only the `OptionalSettlementFields` can be missing. In old saves, more fields
 * can be missing.
 */
export type PaidSettlement = Required<Omit<ServerSettlement, OptionalSettlementFields>> &
  Pick<ServerSettlement, OptionalSettlementFields> & {
    readonly session_id: string;
    readonly xp_skill_source:
      | (Required<NonNullable<ServerSettlement['xp_skill_source']>> & { readonly name_jp: string | null })
      | null;
  };

/** An offer that the player has accepted on the mission board, for the server to sign. */
export type OfferProposal = {
  readonly arr_icao: string;
  readonly mission_type: MissionType;
  /** The class or category of aircraft that the offer is for. */
  readonly category: string;
  readonly load_factor: number;
  readonly variation: number;
  readonly cargo_label: string | null;
  readonly duration_sec: number;
  readonly route: { readonly dep: AirportOnOfferRoute; readonly arr: AirportOnOfferRoute; readonly distance_nm: number };
  readonly reward_basis: {
    readonly aircraft_type_id: string;
    readonly reward_category: AircraftCategory;
    readonly max_pax: number | null;
    readonly cargo_cap_kg: number | null;
    readonly fuel_burn_lph: number | null;
    readonly mtow_lbs: number | null;
    readonly cruise_speed_kts: number | null;
    readonly premium_reward_multiplier: number | null;
  };
};

export type AirportOnOfferRoute = {
  readonly icao: string;
  readonly lat: number;
  readonly lon: number;
  readonly airport_type: AirportType;
  readonly country_code: string;
  readonly continent: string;
  readonly has_lighting: number;
};

export type SignedOffer = {
  readonly offer_id: string;
  readonly token: string;
  readonly expires_at: string;
  readonly cash_policy_version: 'legacy' | 'jet-airliner-cash-v1';
  readonly dispatcher_snapshot: DispatcherSnapshot | null;
};
