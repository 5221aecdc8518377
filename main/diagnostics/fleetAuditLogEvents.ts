/** The fields that callers pass with each event of the audit log. The log itself adds the aircraft's state from the save. */

export type AuditWorkerOutcome =
  | { readonly ok: true; readonly request_id: string | null }
  | {
      readonly ok: false;
      readonly status: number | null;
      readonly transport_code: string | null;
      readonly domain_code: string | null;
      /** All error codes, if the refusal contains more than one. */
      readonly domain_codes?: readonly string[];
      readonly request_id: string | null;
    };

interface OfAircraft {
  /** The server's id of the aircraft. Null when the server doesn't know the aircraft. */
  readonly aircraft_instance_id?: string | null | undefined;
}

interface Answered {
  readonly worker_result: AuditWorkerOutcome;
}

type Amount = { readonly authoritative_amount?: object | number | null };

export type DealName = 'NEW_PURCHASE' | 'USED_PURCHASE' | 'LEASE' | 'AIRCRAFT_SALE' | 'LEASE_RETURN';

export interface DealFields extends OfAircraft, Partial<Answered>, Amount {
  /** The id of the aircraft's type, such as "SP001". */
  readonly aircraft_id?: string;
  readonly acquisition_type?: 'NEW_PURCHASE' | 'LEASE' | 'USED_MARKET';
  readonly acquisition_icao?: string;
  readonly delivery_destination_icao?: string | null;
  readonly registration?: string | null;
  readonly hub_icao?: string | null;
  /** True when the server's answer came after the player had been told that there was none. */
  readonly is_late?: true;
}

interface Transit extends OfAircraft {
  readonly to_icao: string;
}
interface Relocation extends Transit {
  readonly movement_type: 'FERRY' | 'HUB_MOVE';
}
interface Arrival extends Transit {
  readonly operation_id: string;
}

interface Crew extends OfAircraft {
  /** The crew that was requested, even if the server has refused it. */
  readonly captain_employee_instance_id: string | null;
  readonly copilot_employee_instance_id: string | null;
}

interface Start extends OfAircraft {
  readonly operation_id: string;
  readonly from_icao: string;
  readonly to_icao: string;
  readonly ai_candidate: object;
}

interface OfCrewMission extends OfAircraft {
  readonly ai_session_id: string;
}
interface Checkpoint extends OfCrewMission {
  readonly checkpoint_label: string;
}

interface PlayerFlight extends OfAircraft, Answered {
  readonly operation_id: string;
}

type DealEvents = { readonly [Event in `${DealName}_${'REQUESTED' | 'CONFIRMED' | 'REJECTED'}`]: DealFields };

export interface FleetAuditLogEvents extends DealEvents {
  readonly AIRCRAFT_TRANSIT_REQUESTED: Relocation;
  readonly AIRCRAFT_TRANSIT_CONFIRMED: Relocation & Answered & Amount & { readonly transit_arrives_at: string };
  readonly AIRCRAFT_TRANSIT_REJECTED: Relocation & Answered;
  readonly AIRCRAFT_TRANSIT_ARRIVAL_REQUESTED: Arrival;
  readonly AIRCRAFT_TRANSIT_ARRIVAL_CONFIRMED: Arrival & Answered;
  readonly AIRCRAFT_TRANSIT_ARRIVAL_REJECTED: Arrival & Answered;
  readonly AIRCRAFT_CREW_ASSIGNMENT_CONFIRMED: Crew & Answered & Amount;
  readonly AIRCRAFT_CREW_ASSIGNMENT_REJECTED: Crew & Answered;
  readonly AI_START_REQUESTED: Start;
  readonly AI_START_CONFIRMED: Start & Answered & OfCrewMission;
  readonly AI_START_REJECTED: Answered & Partial<Start> & { readonly aircraft_local_id?: number };
  readonly AI_COLLECT_CONFIRMED: OfCrewMission &
    Answered &
    Amount & { readonly to_icao?: string; readonly hobbs_hours?: number; readonly remaining_life_hours?: number };
  readonly AI_COLLECT_REJECTED: OfCrewMission & Answered & { readonly claimed_elapsed_sec: number };
  readonly AI_PROGRESS_CHECKPOINT_CONFIRMED: Checkpoint & {
    readonly worker_result: { readonly ok: true; readonly anchor_elapsed_sec: number };
  };
  readonly AI_PROGRESS_CHECKPOINT_REJECTED: Checkpoint & {
    readonly worker_result: { readonly ok: false; readonly domain_code: string | null };
  };
  readonly PLAYER_MISSION_STATE_CHANGED: OfAircraft & {
    readonly mission_id: string | null;
    readonly from_icao: string | null;
    readonly to_icao: string | null;
    readonly player_mission_phase_before: string;
    readonly player_mission_phase_after: string;
  };
  readonly PLAYER_MISSION_SETTLEMENT_CONFIRMED: PlayerFlight & Amount;
  readonly PLAYER_MISSION_SETTLEMENT_REJECTED: PlayerFlight;
  readonly AIRCRAFT_LOCAL_RESTORE: OfAircraft;
  readonly AIRCRAFT_SYNC_PROJECTED: OfAircraft & {
    readonly authoritative_input: object;
    readonly worker_result: { readonly ok: true; readonly source: 'stateSync' };
  };
}
