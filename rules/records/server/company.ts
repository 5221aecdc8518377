/**
 * The records in which the game server describes a company. Times are ISO strings in UTC, and money is in whole dollars. The
 * server sends null for a value that doesn't exist, and never leaves out its key.
 */
import type { SqliteBoolean } from '../columnTypes.ts';
import type { CockpitSeat, EmployeeGrade, EmployeeLicenceRating, EmployeeRole } from '../staff.ts';

export type ServerEconomy = {
  /** Grows with every change. A record with a lower version must never replace one with a higher version. */
  readonly version: number;
  readonly balance: number;
  /** The company's miles. */
  readonly special_currency: number;
  readonly loan_amount: number;
  /** Experience since the start of the current level. */
  readonly xp: number;
  readonly level: number;
  readonly reputation: number;
  /** Seconds in the air that haven't earned a mile yet. */
  readonly flight_seconds_acc: number;
  readonly cycle_started_at: string;
  readonly next_settlement_at: string;
  readonly last_settled_at: string | null;
};

export type AircraftTransitCause = 'DELIVERY_COMPLETE' | 'FERRY_COMPLETE' | 'HUB_TRANSFER' | 'AI_RETURN_HUB';

type ServerLease = {
  readonly lease_due_at: string;
  readonly weekly_fee: number;
  /**
   * Whether the server asks for the lease's renewal. Until the lease is renewed or ends, no mission can begin with the aircraft.
   */
  readonly renewal_pending: boolean;
};

export type ServerAircraft = {
  readonly instance_id: string;
  /** The aircraft's id in the save from which the server imported the aircraft. Null when it was bought or leased later. */
  readonly local_id: number | null;
  readonly aircraft_type_id: string;
  readonly registration: string | null;
  readonly reg_country: string | null;
  readonly status: 'OWNED' | 'SOLD';
  readonly maintenance_status: 'NONE' | 'IN_MAINTENANCE';
  /** Where the aircraft is. In transit, the airport that it has left. */
  readonly location_icao: string | null;
  /** This and the next two are null for a parked aircraft. */
  readonly transit_to_icao: string | null;
  readonly transit_arrives_at: string | null;
  readonly transit_cause: AircraftTransitCause | null;
  readonly hobbs_hours: number;
  readonly remaining_life_hours: number;
  readonly max_life_hours: number;
  /** `hobbs_hours` at the last maintenance. */
  readonly last_maintenance_hobbs: number | null;
  readonly craft_grade: string | null;
  readonly hub_visited_ever: SqliteBoolean;
  readonly lease: ServerLease | null;
};

export type ServerEmployee = {
  readonly instance_id: string;
  readonly local_id: number | null;
  /** The id in the catalogue, such as "PLT014". */
  readonly employee_type_id: string;
  readonly role: EmployeeRole;
  /** "PENDING" for a candidate who was drawn by lot, but isn't hired yet. */
  readonly contract_status: 'CONTRACTED' | 'PENDING';
  readonly status: 'ASSIGNED' | 'UNASSIGNED';
  readonly grade: EmployeeGrade;
  readonly current_level: number;
  readonly current_xp: number;
  readonly current_rating: EmployeeLicenceRating | null;
  readonly dup_cards: number;
  /** 0 to 4. */
  readonly enhancement_tier: number;
  readonly bonus_skill_id: string | null;
  readonly skill_reroll_count: number;
  readonly swap_slot_skill_id: string | null;
  readonly swap_slot_original_skill_id: string | null;
  readonly location_icao: string | null;
  /** The airport where the employee works. */
  readonly assigned_icao: string | null;
  readonly assigned_aircraft_instance_id: string | null;
  readonly pilot_slot: CockpitSeat | null;
  readonly total_flight_hours: number;
  readonly mission_count: number;
  readonly loyalty: number;
  readonly acquired_at: string;
};

/** An employee's experience, level and rating after a flight or after maintenance. The values are totals, not gains. */
export type ServerEmployeeProgress = Pick<
  ServerEmployee,
  'instance_id' | 'current_xp' | 'current_level' | 'current_rating' | 'grade'
>;

export type ServerCompany = {
  readonly office_level: number;
  readonly training_manual: number;
  readonly hub_transfer_used: boolean;
  /** The index in `pilotLicenceRatings`. */
  readonly pilot_rating_index: number;
  /** Null when the company has no hub. If the save still contains a hub, the game then deletes it from the save. */
  readonly hub: Readonly<{ icao: string }> | null;
  readonly current_airport_icao: string | null;
  /** When the company can move its hub again. Null when it can do so now. */
  readonly hub_transfer_available_at: string | null;
  readonly purchase_delivery_count: number;
  readonly maintenance_aircraft_count: number;
};

export type ServerItem = { readonly item_id: string; readonly quantity: number; readonly acquired_at: string };

/** Counts only flights of the player, not those of hired crews. */
export type ServerPlayerFlightTotals = {
  readonly total_flights: number;
  readonly total_distance_nm: number;
  readonly total_flight_sec: number;
  readonly total_earnings: number;
};

/** The people and aircraft that have moved to another airport. */
export type ServerMovement = {
  readonly cause: AircraftTransitCause | 'MISSION_COMPLETE' | 'TRAVEL' | 'STAFF_MOVE' | 'CHECK_RIDE';
  readonly destination_icao: string;
  /** Null when the player stayed. */
  readonly user: Readonly<{ current_airport_icao: string }> | null;
  readonly aircraft: readonly AircraftOrEmployeeLocation[];
  readonly employees: readonly AircraftOrEmployeeLocation[];
};

export type AircraftOrEmployeeLocation = { readonly instance_id: string; readonly location_icao: string };

/**
 * What a reply says about an aircraft. For each field that is missing, the save keeps its own value. A field that is null ends
 * the aircraft's transit or lease.
 */
export type PartialServerAircraft = Pick<ServerAircraft, 'instance_id'> & Partial<ServerAircraft>;
