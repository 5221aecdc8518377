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

interface ClimbTimer {
  elapsedMs: number;
  /** Null after a pause or a gap, which isn't counted. */
  lastTelemetryAt: number | null;
}
/** Beside the saved records: a restart begins the count again. */
const climbTimerRuntime = new WeakMap<ClimbState, ClimbTimer>();

const resetClimbTimer = (climbState: ClimbState): void => {
  climbTimerRuntime.delete(climbState);
  climbState.belowSince = null;
};

type StepTelemetry = Pick<Telemetry, 'groundSpeed' | 'onGround' | 'verticalSpeed' | 'receivedAt'>;

/** Several screens ask with the same sample: only a later one adds time. */
const hasReachedCruise = (sample: StepTelemetry, climbState: ClimbState, now: number, paused: boolean): boolean => {
  if (climbState.latched) return true;
  const { onGround, verticalSpeed, receivedAt = now } = sample;
  if (onGround === true) {
    resetClimbTimer(climbState);
    return false;
  }
  const timer = climbTimerRuntime.get(climbState) ?? { elapsedMs: 0, lastTelemetryAt: null };
  if (paused || !isMissionTelemetryFresh(sample, now) || verticalSpeed === undefined || !Number.isFinite(verticalSpeed)) {
    // What was counted stays: only the gap is left out.
    timer.lastTelemetryAt = null;
    return false;
  }
  if (verticalSpeed >= CLIMB_VS_THRESHOLD_FPM) {
    resetClimbTimer(climbState);
    return false;
  }

  const stepMs = receivedAt - (timer.lastTelemetryAt ?? receivedAt);
  if (stepMs > 0 && stepMs <= MISSION_TELEMETRY_FRESH_MS) timer.elapsedMs += stepMs;
  timer.lastTelemetryAt = Math.max(receivedAt, timer.lastTelemetryAt ?? receivedAt);
  climbState.belowSince = receivedAt - timer.elapsedMs;
  climbState.latched = timer.elapsedMs >= CLIMB_TO_CRUISE_MS;
  if (climbState.latched) climbTimerRuntime.delete(climbState);
  else climbTimerRuntime.set(climbState, timer);
  return climbState.latched;
};

/** Changes the climb state in place. */
export const computeVisualStep = (
  phase: MissionPhase,
  sample: StepTelemetry,
  climbState: ClimbState,
  { now, paused = false }: { readonly now: number; readonly paused?: boolean },
): VisualStep => {
  if (phase === 'COMPLETED') return 6;
  if (phase === 'IN_FLIGHT') return hasReachedCruise(sample, climbState, now, paused) ? 4 : 3;

  climbState.latched = false;
  resetClimbTimer(climbState);
  if (phase === 'INTER_STOP') return 6;
  if (phase === 'APPROACHING_ARRIVAL') return 5;
  if (phase === 'IDLE') return 0;
  if (isTakeoffTelemetry(sample.groundSpeed, sample.onGround)) return 2;
  return (sample.groundSpeed ?? 0) >= 1 ? 1 : 0;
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
