/** The save's row about the player and the company, and the values inside that row's JSON columns. */
import type { AircraftCategory } from './aircraft.ts';
import type { Language, SqliteBoolean } from './columnTypes.ts';
import type { MissionPhase } from './mission.ts';
import type { EmployeeRole, PilotLicenceRating } from './staff.ts';

/** The only row of table `user_status`. A save that lacks this row holds no game yet. */
export type UserStatusRow = {
  readonly id: 1;
  readonly company_name: string;
  readonly balance: number;
  readonly current_airport_icao: string | null;
  /** 0 to 100. */
  readonly reputation: number;
  readonly loan_amount: number;
  /**
   * When the last weekly settlement was, or empty when the server knows of none. In a new game, this is the date on which the
   * game began, until the server sends its first update.
   */
  readonly last_interest_date: string;
  readonly xp: number;
  /** 1 to 50. */
  readonly level: number;
  readonly simbrief_id: string | null;
  /** An `ActiveMission` as JSON. */
  readonly active_mission_json: string | null;
  readonly active_mission_phase: MissionPhase;
  /** A `StoredMissionProgress` as JSON. */
  readonly active_mission_progress_json: string | null;
  readonly office_level: number;
  readonly total_flights: number;
  /** Minutes. */
  readonly total_flight_time: number;
  readonly total_distance_nm: number;
  readonly total_earnings: number;
  /** The touchdown speeds of all landings that `total_landing_count` counts, added up, in feet per minute. */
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
  /**
   * For each role, how many candidates the player has drawn by lot since the last one of grade SSR: `DrawsSinceTopGradeEmployee`
   * as JSON. Old saves hold one number for all roles.
   */
  readonly gacha_pity_count: number | string;
  readonly training_manual: number;
  readonly hub_transfer_used: SqliteBoolean;
  /** The index in `pilotLicenceRatings`. */
  readonly pilot_rating_index: number;
  readonly pilot_rating_unlock_level: number;
  /** A `CheckRideStatus` as JSON. */
  readonly check_ride_status: string | null;
  /** The indexes of the ratings whose check ride is paid, as a JSON list. */
  readonly check_ride_paid_ratings: string | null;
  readonly created_at: string | null;
  readonly company_tag: string | null;
  readonly flight_seconds_accumulator: number;
  readonly settlement_cycle_started_at: string | null;
  readonly next_settlement_at: string | null;
  /** The revision of the cloud backup that this save belongs to: a counter, not a time. */
  readonly cloud_synced_revision: number;
  /** Only old saves have a value here. Nothing reads it any more. */
  readonly active_mission_session_id: string | null;
  /** The player's step in the tutorial, 0 to 9. 10 when the tutorial is over. */
  readonly tutorial_step: number;
  readonly level_up_modal_level: number;
  /** Which mails about check rides have been sent: bits 1, 2, 4 and 8 for levels 5, 10, 20 and 25. */
  readonly check_ride_email_notified_mask: number;
  readonly save_schema_version: number;
};

export type DrawsSinceTopGradeEmployee = Readonly<Record<EmployeeRole, number>>;

export type CheckRideStatus = {
  readonly status: 'ACTIVE';
  readonly mission: {
    readonly ratingIndex: number;
    readonly ratingName: PilotLicenceRating;
    readonly fee: number;
    readonly departureIcao: string;
    readonly arrivalIcao: string;
    readonly allowedCategories: readonly AircraftCategory[];
    /** The same as `token` of the check ride's mission. */
    readonly offerToken: string;
    readonly offerId: string;
    readonly offerExpiresAt: string;
  };
};
