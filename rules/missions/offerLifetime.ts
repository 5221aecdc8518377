/** Tells how long offers stay on the board. */
import type { MissionType } from '../records/mission.ts';
import type { ComputerClockMs } from '../times.ts';

/** How many minutes an offer of each type stays on the board. */
export const MISSION_DURATION_MIN: Readonly<Record<MissionType, number>> = {
  Cargo: 360,
  PAX: 240,
  VIP: 60,
  MEDEVAC: 30,
  Charter: 180,
  Training: 300,
  Smuggling: 120,
  Survey: 360,
  Ferry: 360,
};
/** An offer can expire up to this many minutes earlier or later than `MISSION_DURATION_MIN` says. */
export const MAX_DURATION_JITTER_MIN = 30;
/** An offer that is added to an existing list appears after a random delay of up to this many minutes. */
export const MAX_APPEAR_OFFSET_MIN = 30;
/** New offers are added to a list at this interval. */
export const GENERATION_INTERVAL_MS = 30 * 60_000;

/** Returns the whole seconds until the offer expires. The number is negative afterwards. */
export const calcRemainingSeconds = (
  createdAt: string,
  missionType: MissionType,
  durationOffsetMin: number,
  { now }: { readonly now: ComputerClockMs },
): number => {
  const expiresAt = Date.parse(createdAt) + (MISSION_DURATION_MIN[missionType] + durationOffsetMin) * 60_000;
  return Math.floor((expiresAt - now) / 1000);
};
