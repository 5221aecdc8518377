/** Missions that hired crews fly without the player. */
import type { MissionCandidate, MissionType } from './mission.ts';

/** Table `ai_missions`. The columns ending in `_amt` hold the parts of the reward, and the cost of the fuel. */
export type AiMissionRow = {
  readonly id: number;
  readonly pilot_hired_id: number;
  /** The `id` in `owned_aircraft`. The type of the aircraft is in `aircraft_id`. */
  readonly aircraft_own_id: number;
  readonly aircraft_id: string;
  readonly from_icao: string;
  readonly to_icao: string;
  readonly mission_type: MissionType;
  readonly distance_nm: number;
  /** The expected reward. After the settlement, this is what the mission has really earned. */
  readonly reward: number;
  readonly cruise_speed_kts: number;
  readonly elapsed_sec: number;
  readonly total_sec: number;
  readonly status: 'ACTIVE' | 'DONE' | 'CANCELLED';
  readonly started_at: string;
  readonly completed_at: string | null;
  readonly copilot_hired_id: number | null;
  /** The server's id for the mission. Null when the mission exists only in this save. */
  readonly server_session_id: string | null;
  readonly base_amt: number | null;
  readonly lv15_amt: number | null;
  readonly p0p_amt: number | null;
  readonly d02_amt: number | null;
  readonly d02_pct: number | null;
  readonly d02_hired_id: number | null;
  readonly load_factor: number | null;
  readonly cargo_capacity_kg: number | null;
  readonly region_amt: number | null;
  readonly continent_amt: number | null;
  readonly weather_amt: number | null;
  readonly pilot_skill_amt: number | null;
  readonly dispatcher_skill_amt: number | null;
  readonly fuel_amt: number | null;
  /** An `AiCompletionReceipt` as JSON. */
  readonly completion_receipt_json: string | null;
};

/** A finished mission, with the experience that its crew has gained. The experience is absent if there is no readable receipt. */
export type CompletedAiMission = AiMissionRow & Readonly<{ xpGained?: number; copilotXpGained?: number }>;

export type AiCompletionReceipt = {
  readonly version: 1;
  readonly sessionId: string;
  readonly settlement: {
    readonly base_reward: number;
    readonly level_bonus: number;
    readonly region_bonus: number;
    readonly continent_bonus: number;
    readonly weather_bonus: number;
    readonly pilot_skill_bonus: number;
    readonly dispatcher_skill_bonus: number;
    readonly fuel_cost: number;
    /** The reward minus the fuel cost. This is the only amount in the receipt that can be negative. */
    readonly net_earned: number;
    readonly captain_xp: number;
    readonly copilot_xp: number;
  };
};

/** Table `ai_flight_history`. */
export type AiFlightRow = {
  readonly session_id: string;
  readonly aircraft_instance_id: string;
  readonly dep_icao: string;
  readonly arr_icao: string;
  readonly completed_at: string;
};

/** An aircraft's search for its next mission. */
export type AiSearchPlan = {
  readonly version: 1;
  readonly id: string;
  /** Where the aircraft stood when the search began. */
  readonly origin: string;
  /** Everything that the search depends on, joined into one string. When it changes, the plan is outdated. */
  readonly context: string;
  readonly phase: 'searching' | 'candidate' | 'ferry' | 'ready' | 'waiting' | 'hub_move';
  /** The result for the airport that was searched last: its code, and whether it has a mission for the crew. */
  readonly rolls: Readonly<Record<string, boolean>>;
  readonly candidate?: AiMissionCandidate | null;
  /** Until when the search rests after it found nothing, in milliseconds since the epoch. */
  readonly retryAfterAt: number | null;
  /** The hub that the aircraft is moving to. The search is suspended until the aircraft has arrived there. */
  readonly hubDestination?: string;
};

export type AiMissionCandidate = Pick<
  MissionCandidate,
  'departure' | 'arrival' | 'missionType' | 'aircraftCategory' | 'loadFactor' | 'variation' | 'cargoLabel'
> & { readonly durationOffsetMin: number };
