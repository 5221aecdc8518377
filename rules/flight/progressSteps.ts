/** The progress bar of a flight: its seven steps, and when a climb has become cruise. */
import type { MissionPhase } from '../records/mission.ts';
import type { ClimbState } from '../records/missionProgress.ts';
import { isTakeoffTelemetry } from './groundContact.ts';
import { isMissionTelemetryFresh, MISSION_TELEMETRY_FRESH_MS, type Telemetry } from './telemetryChecks.ts';

/** Departure, taxi, take-off, climb, cruise, approach, and the landing or the stop of a round trip. */
export type VisualStep = 0 | 1 | 2 | 3 | 4 | 5 | 6;
type PhaseStepState = 'done' | 'current' | 'next' | 'future';

/** Text keys of the labels. */
export const phaseLabelKeys = (beforeStopOfRoundTrip: boolean) =>
  [
    'mas_phase_dep',
    'mas_phase_taxi',
    'mas_phase_takeoff',
    'mas_phase_climb',
    'mas_phase_cruise',
    'mas_phase_approach',
    beforeStopOfRoundTrip ? 'mas_phase_stop' : 'mas_phase_land',
  ] as const;

/** Feet per minute. */
const CLIMB_VS_THRESHOLD_FPM = 500;
/** Time in the air below that rate until the bar shows cruise. */
const CLIMB_TO_CRUISE_MS = 30_000;

/** Whether the climb is over, with the count behind it. */
export interface Climb {
  readonly climbState: ClimbState;
  /** How long the aircraft has climbed less. Never saved: a restart begins the count again. */
  readonly levelMs: number;
  /** The newest sample that was counted. Null after a pause or a gap, which isn't. */
  readonly countedAt: number | null;
}

type ClimbTelemetry = Pick<Telemetry, 'onGround' | 'verticalSpeed' | 'receivedAt'>;

const climbAnew: Climb = { climbState: { belowSince: null, latched: false }, levelMs: 0, countedAt: null };

/** To be called with each sample, and when the phase changes. */
export const followClimb = (
  climb: Climb,
  phase: MissionPhase,
  sample: ClimbTelemetry,
  { now, paused = false }: { readonly now: number; readonly paused?: boolean },
): Climb => {
  if (phase === 'COMPLETED') return climb;
  if (phase !== 'IN_FLIGHT') return climbAnew;
  if (climb.climbState.latched) return climb;
  const { onGround, verticalSpeed, receivedAt = now } = sample;
  if (onGround === true) return climbAnew;
  // What was counted stays: only the gap is left out.
  const isUnseen = paused || !isMissionTelemetryFresh(sample, now) || !Number.isFinite(verticalSpeed);
  if (isUnseen || verticalSpeed === undefined) return { ...climb, countedAt: null };
  if (verticalSpeed >= CLIMB_VS_THRESHOLD_FPM) return climbAnew;

  const stepMs = receivedAt - (climb.countedAt ?? receivedAt);
  const levelMs = climb.levelMs + (stepMs > 0 && stepMs <= MISSION_TELEMETRY_FRESH_MS ? stepMs : 0);
  return {
    climbState: { belowSince: receivedAt - levelMs, latched: levelMs >= CLIMB_TO_CRUISE_MS },
    levelMs,
    countedAt: Math.max(receivedAt, climb.countedAt ?? receivedAt),
  };
};

export const computeVisualStep = (
  phase: MissionPhase,
  { groundSpeed = 0, onGround }: Pick<Telemetry, 'groundSpeed' | 'onGround'>,
  { latched: hasReachedCruise }: ClimbState,
): VisualStep => {
  if (phase === 'COMPLETED' || phase === 'INTER_STOP') return 6;
  if (phase === 'APPROACHING_ARRIVAL') return 5;
  if (phase === 'IN_FLIGHT') return hasReachedCruise ? 4 : 3;
  if (phase === 'IDLE') return 0;
  if (isTakeoffTelemetry(groundSpeed, onGround)) return 2;
  return groundSpeed >= 1 ? 1 : 0;
};

const LAST_STEP = 6;

export const getPhaseStepState = (
  step: number,
  visualStep: VisualStep,
  phase: MissionPhase,
  canComplete: boolean,
): PhaseStepState => {
  if (canComplete) return step === LAST_STEP ? 'current' : 'done';
  if (step < visualStep) return 'done';
  if (step === visualStep) {
    if (phase === 'INTER_STOP') return 'done';
    return phase === 'IDLE' && step === 0 ? 'next' : 'current';
  }
  return phase !== 'IDLE' && step === visualStep + 1 ? 'next' : 'future';
};

/** The line before a step. */
export const isPhaseLineDone = (step: number, visualStep: VisualStep, canComplete: boolean): boolean =>
  canComplete || step <= visualStep;
