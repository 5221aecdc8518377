/**
 * Decides whether hired crews fly on while the player has a mission. They do so while the player's own aircraft moves, and in
 * grace periods: before take-off, between two legs and after the arrival.
 */

import { distanceNm } from '../flight/greatCircle.ts';
import { isOnFirstLeg } from '../flight/rulesByMissionPhase.ts';
import type { Position } from '../records/columnTypes.ts';
import type { ActiveMission } from '../records/mission.ts';
import type { CrewFlightPermission, StoredMissionProgress } from '../records/missionProgress.ts';

/** The longest grace periods: after the player has accepted a mission, and after the final landing. */
const AI_PREFLIGHT_LIMIT_MS = 30 * 60_000;
const AI_POST_ARRIVAL_LIMIT_MS = 30 * 60_000;
/** One metre. Less doesn't count as movement. */
const AI_POSITION_NOISE_NM = 1 / 1852;
const PREFLIGHT_SEC = AI_PREFLIGHT_LIMIT_MS / 1000;
const INTERMEDIATE_STOP_SEC = 1200;
const SEC_PER_TICK = 30;

export const DEFAULT_AI_PROGRESS_GATE: Readonly<CrewFlightPermission> = {
  preflightGraceRemainingSec: PREFLIGHT_SEC,
  preflightGraceExpiresAt: null,
  postArrivalGraceRemainingSec: 0,
  postArrivalGraceGranted: false,
  postArrivalGraceStartedAt: null,
  blockedByInvalidResume: false,
  lastAiTickPos: null,
};

/**
 * The state for a restored mission whose grace period isn't stored. No time is left, because a restart must not begin a new grace
 * period.
 */
export const RESTORED_LEGACY_AI_PROGRESS_GATE: Readonly<CrewFlightPermission> = {
  ...DEFAULT_AI_PROGRESS_GATE,
  preflightGraceRemainingSec: 0,
};

export const allowCrewFlightsBeforeTakeoff = (acceptedAt: number): CrewFlightPermission => ({
  ...DEFAULT_AI_PROGRESS_GATE,
  preflightGraceExpiresAt: acceptedAt + AI_PREFLIGHT_LIMIT_MS,
});

type Legs = Pick<ActiveMission, 'isRoundTrip' | 'leg'> | null;

const secondsUntil = (at: number, now: number): number => Math.max(0, (at - now) / 1000);
const isPast = (at: unknown, now: number): at is number => typeof at === 'number' && at >= 0 && at <= now;
const finalGraceSec = (startedAt: number | null, now: number): number =>
  isPast(startedAt, now) ? secondsUntil(startedAt + AI_POST_ARRIVAL_LIMIT_MS, now) : 0;

export interface CrewFlightPermissionFacts {
  readonly lat: number | null;
  readonly lon: number | null;
  /** Knots, or 0 when there is no sample. */
  readonly groundSpeed: number;
  readonly hasProgressingAiMission: boolean;
}

const readPosition = ({ lat, lon }: CrewFlightPermissionFacts): Position | null =>
  lat !== null && lon !== null && Math.abs(lat) <= 90 && Math.abs(lon) <= 180 ? { lat, lon } : null;

export const updateCrewFlightPermission = (
  gate: CrewFlightPermission,
  mission: Legs,
  tick: CrewFlightPermissionFacts,
  now: number,
): { readonly gate: CrewFlightPermission; readonly mayAdvance: boolean } => {
  if (gate.blockedByInvalidResume) return { gate, mayAdvance: false };
  if (gate.postArrivalGraceGranted && !isOnFirstLeg(mission)) {
    const postArrivalGraceRemainingSec = finalGraceSec(gate.postArrivalGraceStartedAt, now);
    return { gate: { ...gate, postArrivalGraceRemainingSec }, mayAdvance: postArrivalGraceRemainingSec > 0 };
  }

  const { preflightGraceExpiresAt: expiresAt, lastAiTickPos: last } = gate;
  const position = readPosition(tick);
  const hasMoved =
    position !== null &&
    last !== null &&
    distanceNm(last, position) >= AI_POSITION_NOISE_NM &&
    Number.isFinite(tick.groundSpeed) &&
    tick.groundSpeed > 0;
  const preflightSec = Math.max(
    0,
    Math.min(gate.preflightGraceRemainingSec, expiresAt === null ? Infinity : secondsUntil(expiresAt, now)),
  );
  const postArrivalSec = gate.postArrivalGraceRemainingSec;
  const isInGrace = preflightSec > 0 || postArrivalSec > 0;
  const used = isInGrace && tick.hasProgressingAiMission ? SEC_PER_TICK : 0;
  return {
    gate: {
      ...gate,
      preflightGraceRemainingSec: Math.max(0, Math.min(preflightSec, gate.preflightGraceRemainingSec - used)),
      postArrivalGraceRemainingSec: Math.max(0, postArrivalSec - used),
      lastAiTickPos: position ?? last,
    },
    mayAdvance: isInGrace || hasMoved,
  };
};

/**
 * Lets hired crews fly on for a while after the player has landed. Between two legs, this time is shorter, but it only passes
 * while a hired crew is flying.
 */
export const allowCrewFlightsAfterLanding = (
  gate: CrewFlightPermission,
  isFinalArrival: boolean,
  now: number,
): CrewFlightPermission => ({
  ...gate,
  postArrivalGraceGranted: true,
  postArrivalGraceRemainingSec: isFinalArrival ? AI_POST_ARRIVAL_LIMIT_MS / 1000 : INTERMEDIATE_STOP_SEC,
  postArrivalGraceStartedAt: isFinalArrival ? now : null,
});

const finiteOr = <Other>(value: unknown, other: Other): number | Other =>
  typeof value === 'number' && Number.isFinite(value) ? value : other;

/** Restores the grace periods from the save. A period with a fixed end might have run out while the program was closed. */
export const restoreAiProgressGate = (stored: StoredMissionProgress, mission: Legs, now: number): CrewFlightPermission => {
  const savedSec = Math.min(PREFLIGHT_SEC, Math.max(0, finiteOr(stored.preflightGraceRemainingSec, 0)));
  const expiresAt = finiteOr(stored.preflightGraceExpiresAt, now + savedSec * 1000);
  const granted = stored.postArrivalGraceGranted === true;
  const isFinalArrival = granted && !isOnFirstLeg(mission);
  // Older saves don't tell when the grace period began, but both of these times are close to it.
  const olderStarts = [stored.landingBgm?.touchdownAt, stored.rewardTiming?.completeBtnActivatedAt].filter((at) =>
    isPast(at, now),
  );
  const olderStart = isFinalArrival && olderStarts.length > 0 ? Math.min(...olderStarts) : null;
  const startedAt = isPast(stored.postArrivalGraceStartedAt, now) ? stored.postArrivalGraceStartedAt : olderStart;
  return {
    preflightGraceRemainingSec: Math.min(savedSec, secondsUntil(expiresAt, now)),
    preflightGraceExpiresAt: expiresAt,
    postArrivalGraceRemainingSec: isFinalArrival
      ? finalGraceSec(startedAt, now)
      : Math.max(0, finiteOr(stored.postArrivalGraceRemainingSec, 0)),
    postArrivalGraceGranted: granted,
    postArrivalGraceStartedAt: startedAt,
    blockedByInvalidResume: stored.aiProgressBlockedByInvalidResume === true,
    lastAiTickPos: null,
  };
};
