/** Decides whether a crash, a high g-force or a lost connection ends the player's mission. */
import type { MissionPhase } from '../records/mission.ts';
import type { FlightValidation } from '../records/missionProgress.ts';

/** From this player level on, a crash fails any mission. At lower levels, a crash fails only check rides. */
export const CRASH_FAILS_MISSION_FROM_PLAYER_LEVEL = 6;
/** A check ride fails when the g-force exceeds this value. */
const CHECK_RIDE_G_FORCE_LIMIT = 2.5;
/** Any mission except a contract fails when the simulator has been disconnected for this long. */
export const MAX_SIMULATOR_DISCONNECT_MS = 600_000;

export const exceedsCheckRideGForceLimit = (gForce: number): boolean => gForce > CHECK_RIDE_G_FORCE_LIMIT;

/** Whether a crash can fail the mission: only after the first take-off. `occurredAt` is in milliseconds since the epoch. */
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

export const shouldFailForDisconnect = (
  lastConnectedAt: number | null,
  now: number,
  limitMs = MAX_SIMULATOR_DISCONNECT_MS,
): boolean => lastConnectedAt !== null && now - lastConnectedAt >= limitMs;
