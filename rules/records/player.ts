/** The one row of player and company, and what its JSON columns hold. */
import type { AircraftCategory } from './aircraft.ts';
import type { Flag, Language } from './columns.ts';
import type { MissionPhase } from './mission.ts';
import type { EmployeeRole, PilotRating } from './staff.ts';

/** Table `user_status`, always row 1. A save without it holds no game yet. */
export type UserStatusRow = {
  readonly id: 1;
  readonly company_name: string;
  readonly balance: number;
  readonly current_airport_icao: string | null;
  /** 0 to 100. */
  readonly reputation: number;
  readonly loan_amount: number;
  /** A date in a new game, later the time of the last weekly settlement; empty when the server knows of none. */
  readonly last_interest_date: string;
  readonly xp: number;
  /** 1 to 50. */
  readonly level: number;
  readonly simbrief_id: string | null;
  /** An `ActiveMission`. */
  readonly active_mission_json: string | null;
  readonly active_mission_phase: MissionPhase;
  /** A `StoredMissionProgress`. */
  readonly active_mission_progress_json: string | null;
  readonly office_level: number;
  readonly total_flights: number;
  /** Minutes. */
  readonly total_flight_time: number;
  readonly total_distance_nm: number;
  readonly total_earnings: number;
  /** Sum over the landings counted in `total_landing_count`. */
  readonly total_landing_fpm: number;
  readonly total_landing_count: number;
  readonly best_single_earnings: number;
  readonly best_distance_nm: number;
  /** Minutes. */
  readonly best_flight_time: number;
  /** `owned_aircraft.id` of the aircraft that the player flies. */
  readonly assigned_aircraft_id: number | null;
  readonly player_name: string;
  readonly language: Language;
  readonly special_currency: number;
  /** One count for all roles in old saves, else the JSON text of `PityCounts`. */
  readonly gacha_pity_count: number | string;
  readonly training_manual: number;
  readonly hub_transfer_used: Flag;
  /** Place in `pilotRatings`. */
  readonly pilot_rating_index: number;
  readonly pilot_rating_unlock_level: number;
  /** A `CheckRideStatus`. */
  readonly check_ride_status: string | null;
  /** JSON list of rating indexes. */
  readonly check_ride_paid_ratings: string | null;
  readonly created_at: string | null;
  readonly company_tag: string | null;
  readonly flight_seconds_accumulator: number;
  readonly settlement_cycle_started_at: string | null;
  readonly next_settlement_at: string | null;
  /** A counter of the cloud save, not a time. */
  readonly cloud_synced_revision: number;
  /** The server's key of the stored mission's session. */
  readonly active_mission_session_id: string | null;
  /** 0 to 9; 10 when the tutorial is over. */
  readonly tutorial_step: number;
  readonly level_up_modal_level: number;
  /** Bits 1, 2, 4, 8 for the notices of levels 5, 10, 20, 25. */
  readonly check_ride_email_notified_mask: number;
  readonly save_schema_version: number;
};

export type PityCounts = Readonly<Record<EmployeeRole, number>>;

export type CheckRideStatus = {
  readonly status: 'ACTIVE';
  readonly mission: {
    readonly ratingIndex: number;
    readonly ratingName: PilotRating;
    readonly fee: number;
    readonly departureIcao: string;
    readonly arrivalIcao: string;
    readonly allowedCategories: readonly AircraftCategory[];
    /** The check-ride mission carries it as its `token`. */
    readonly offerToken: string;
    readonly offerId: string;
    readonly offerExpiresAt: string;
  };
};
