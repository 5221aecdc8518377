/** Whether a crash can end the mission: nothing that happened before its first take-off does. */
import type { MissionPhase } from '../records/mission.ts';
import type { FlightValidation } from '../records/missionProgress.ts';

/** Below this level of the player only check rides fail by a crash. */
export const CRASH_JUDGED_FROM_LEVEL = 6;
/** Of a check ride; at exactly as much it goes on. */
const CHECK_RIDE_G_FORCE_LIMIT = 2.5;
/** Without the simulator a mission goes on for so long. */
export const DISCONNECT_LIMIT_MS = 600_000;

export const exceedsCheckRideGForceLimit = (gForce: number): boolean => gForce > CHECK_RIDE_G_FORCE_LIMIT;

/** `occurredAt` in milliseconds since the epoch. */
export const canJudgeMissionCrash = (
  phase: MissionPhase,
  validation: Partial<Pick<FlightValidation, 'firstTakeoffAt' | 'takeoffPosition'>> | null | undefined,
  occurredAt?: number,
): boolean => {
  if (phase === 'IDLE' || phase === 'COMPLETED') return false;
  const { firstTakeoffAt, takeoffPosition } = validation ?? {};
  if (typeof firstTakeoffAt === 'number' && Number.isFinite(firstTakeoffAt)) {
    return occurredAt === undefined || occurredAt >= firstTakeoffAt;
  }
  return phase !== 'AT_DEPARTURE' || Boolean(takeoffPosition);
};

export const shouldFailForDisconnect = (lastConnectedAt: number | null, now: number, limitMs = DISCONNECT_LIMIT_MS): boolean =>
  lastConnectedAt !== null && now - lastConnectedAt >= limitMs;
