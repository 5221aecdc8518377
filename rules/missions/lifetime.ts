/** How long offers stand on the board. */
import type { MissionType } from '../records/mission.ts';
import type { LocalMs } from '../times.ts';

/** Minutes. */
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
/** An offer lives up to this many minutes shorter or longer than its type. */
export const MAX_DURATION_JITTER_MIN = 30;
/** Minutes until an offer shows that joins a list. */
export const MAX_APPEAR_OFFSET_MIN = 30;
/** Fresh offers join the list this often. */
export const GENERATION_INTERVAL_MS = 30 * 60_000;

/** Whole seconds, negative once the offer has expired. */
export const calcRemainingSeconds = (
  createdAt: string,
  missionType: MissionType,
  durationOffsetMin: number,
  { now }: { readonly now: LocalMs },
): number => {
  const expiresAt = Date.parse(createdAt) + (MISSION_DURATION_MIN[missionType] + durationOffsetMin) * 60_000;
  return Math.floor((expiresAt - now) / 1000);
};
