/** Calls about missions that hired crews fly alone. Also describes the server's record of an aircraft's maintenance. */
import type { AiCompletionReceipt, AiFlightRow, AiMissionCandidate } from '../autonomousMissions.ts';
import type { MissionType } from '../mission.ts';
import type { EmptyRequest } from './accountCalls.ts';
import type { ServerAircraft, ServerEconomy, ServerEmployee, ServerItem, ServerMovement } from './company.ts';
import type { LeaseReturnFields } from './missionCalls.ts';

export interface AutonomousCalls {
  'GET /v1/ai-missions': { request: EmptyRequest; reply: { sessions: readonly ServerCrewMission[] } };
  'POST /v1/ai-missions/start': {
    request: { aircraft_instance_id: string; candidate: AiMissionCandidate };
    reply: { session: ServerCrewMission };
  };
  'POST /v1/ai-missions/collect': {
    request: { session_id: string; claimed_elapsed_sec: number };
    reply: LeaseReturnFields & {
      session_id: string;
      economy: ServerEconomy;
      settlement: AiCompletionReceipt['settlement'] & Readonly<{ lighting_fee: number }>;
      employees: readonly ServerEmployee[];
      aircraft: ServerAircraft | null;
      movement: ServerMovement | null;
      inventory: readonly ServerItem[];
      drops: readonly string[];
      ai_missions_done: number;
      completed_flight: ServerCompletedCrewFlight;
    };
  };
  'POST /v1/ai-missions/cancel': { request: { session_id: string }; reply: { session: ServerCrewMission } };
  'POST /v1/ai-missions/return-hub': {
    request: { session_id: string; to_icao: string; claimed_elapsed_sec: number };
    reply: {
      aircraft: ServerAircraft;
      transit: { instance_id: string; to_icao: string; arrives_at: string; origin_lat: number; origin_lon: number };
    };
  };
  'POST /v1/ai-missions/commit-progress': {
    request: { sessions: readonly Readonly<{ session_id: string; claimed_elapsed_sec: number }>[] };
    reply: {
      results: readonly (
        | Readonly<{ session_id: string; ok: true; anchor_elapsed_sec: number }>
        | Readonly<{ session_id: string; ok: false; failure: Readonly<{ code: string }> }>
      )[];
    };
  };
  'POST /v1/ai-missions/resume': { request: EmptyRequest; reply: { sessions: readonly ServerCrewMission[] } };
}

export type MissionOrMaintenanceStatus = 'ACTIVE' | 'COMPLETED' | 'CANCELLED';

export type ServerCrewMission = {
  readonly session_id: string;
  readonly aircraft_instance_id: string;
  readonly pilot_instance_id: string;
  readonly copilot_instance_id: string | null;
  readonly status: MissionOrMaintenanceStatus;
  readonly dep_icao: string;
  readonly arr_icao: string;
  readonly mission_type: MissionType;
  readonly distance_nm: number;
  readonly total_sec: number;
  /** The progress that the server has confirmed, in seconds. */
  readonly anchor_elapsed_sec: number;
  readonly started_at: string;
  readonly completed_at: string | null;
  readonly reward_snapshot: {
    readonly estimated_reward: number;
    readonly cruise_speed_kts: number;
    readonly load_factor: number;
    readonly cargo_capacity_kg: number;
  };
  readonly completion_receipt?: AiCompletionReceipt['settlement'];
};

export type ServerCompletedCrewFlight = AiFlightRow;

export type ServerMaintenanceSession = {
  readonly session_id: string;
  readonly aircraft_instance_id: string;
  readonly status: MissionOrMaintenanceStatus;
  readonly started_at: string;
  readonly due_at: string;
  readonly cost: number;
  readonly duration_sec: number;
  readonly instant: boolean;
  readonly due: boolean;
};
