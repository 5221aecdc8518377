/**
 * What the game server says about a company, record by record. Times are ISO texts in UTC, money is in whole
 * dollars, and every key is always sent: one that is absent is not the same as null.
 */
import type { Flag } from '../columns.ts';
import type { EmployeeGrade, EmployeeRating, EmployeeRole, PilotSlot } from '../staff.ts';

export type ServerEconomy = {
  /** Grows with every change: an older one must never follow a newer one. */
  readonly version: number;
  readonly balance: number;
  /** Miles. */
  readonly special_currency: number;
  readonly loan_amount: number;
  /** Within the level. */
  readonly xp: number;
  readonly level: number;
  readonly reputation: number;
  /** Flown towards the next mile. */
  readonly flight_seconds_acc: number;
  readonly cycle_started_at: string;
  readonly next_settlement_at: string;
  readonly last_settled_at: string | null;
};

export type TransitCause = 'DELIVERY_COMPLETE' | 'FERRY_COMPLETE' | 'HUB_TRANSFER' | 'AI_RETURN_HUB';

type ServerLease = {
  readonly lease_due_at: string;
  readonly weekly_fee: number;
  /** The term is over: the aircraft rests until it is renewed or returned. */
  readonly renewal_pending: boolean;
};

export type ServerAircraft = {
  readonly instance_id: string;
  /** Of the save that brought it into being; null for what was bought. */
  readonly local_id: number | null;
  readonly aircraft_type_id: string;
  readonly registration: string | null;
  readonly reg_country: string | null;
  readonly status: 'OWNED' | 'SOLD';
  readonly maintenance_status: 'NONE' | 'IN_MAINTENANCE';
  /** While in transit, where it came from. */
  readonly location_icao: string | null;
  /** This and the next two are null when it is parked. */
  readonly transit_to_icao: string | null;
  readonly transit_arrives_at: string | null;
  readonly transit_cause: TransitCause | null;
  readonly hobbs_hours: number;
  readonly remaining_life_hours: number;
  readonly max_life_hours: number;
  /** `hobbs_hours` at that moment. */
  readonly last_maintenance_hobbs: number | null;
  readonly craft_grade: string | null;
  readonly hub_visited_ever: Flag;
  readonly lease: ServerLease | null;
};

export type ServerEmployee = {
  readonly instance_id: string;
  readonly local_id: number | null;
  /** In the catalogue, such as "PLT014". */
  readonly employee_type_id: string;
  readonly role: EmployeeRole;
  /** Drawn, but not hired yet: "PENDING". */
  readonly contract_status: 'CONTRACTED' | 'PENDING';
  readonly status: 'ASSIGNED' | 'UNASSIGNED';
  readonly grade: EmployeeGrade;
  readonly current_level: number;
  readonly current_xp: number;
  readonly current_rating: EmployeeRating | null;
  readonly dup_cards: number;
  /** 0 to 4. */
  readonly enhancement_tier: number;
  readonly bonus_skill_id: string | null;
  readonly skill_reroll_count: number;
  readonly swap_slot_skill_id: string | null;
  readonly swap_slot_original_skill_id: string | null;
  readonly location_icao: string | null;
  /** Place of work. */
  readonly assigned_icao: string | null;
  readonly assigned_aircraft_instance_id: string | null;
  readonly pilot_slot: PilotSlot | null;
  readonly total_flight_hours: number;
  readonly mission_count: number;
  readonly loyalty: number;
  readonly acquired_at: string;
};

/** Without `employee_type_id`, by which a whole record is told from this one. The values are absolute. */
export type ServerCrewGrowth = Pick<ServerEmployee, 'instance_id' | 'current_xp' | 'current_level' | 'current_rating' | 'grade'>;

export type ServerCompany = {
  readonly office_level: number;
  readonly training_manual: number;
  readonly hub_transfer_used: boolean;
  /** Place in `pilotRatings`. */
  readonly pilot_rating_index: number;
  /** Null deletes the hub. */
  readonly hub: Readonly<{ icao: string }> | null;
  readonly current_airport_icao: string | null;
  /** Null as soon as the hub may move again. */
  readonly hub_transfer_available_at: string | null;
  readonly purchase_delivery_count: number;
  readonly maintenance_aircraft_count: number;
};

export type ServerItem = { readonly item_id: string; readonly quantity: number; readonly acquired_at: string };

/** The player's own flights only. */
export type ServerCareer = {
  readonly total_flights: number;
  readonly total_distance_nm: number;
  readonly total_flight_sec: number;
  readonly total_earnings: number;
};

/** Who and what is somewhere else now. */
export type ServerMovement = {
  readonly cause: TransitCause | 'MISSION_COMPLETE' | 'TRAVEL' | 'STAFF_MOVE' | 'CHECK_RIDE';
  readonly destination_icao: string;
  /** Null when the player stayed. */
  readonly user: Readonly<{ current_airport_icao: string }> | null;
  readonly aircraft: readonly ServerPlace[];
  readonly employees: readonly ServerPlace[];
};

export type ServerPlace = { readonly instance_id: string; readonly location_icao: string };

/** Whatever is missing says nothing about the aircraft. Null says nothing either, except where it ends something. */
export type AircraftReport = Pick<ServerAircraft, 'instance_id'> & Partial<ServerAircraft>;
