/** The progress bar of a flight: its seven steps, and when a climb has become cruise. */
import type { MissionPhase } from '../records/mission.ts';
import type { ClimbEndDetection } from '../records/missionProgress.ts';
import { isTakeoffTelemetry } from './groundContact.ts';
import { isMissionTelemetryFresh, MISSION_TELEMETRY_FRESH_MS, type Telemetry } from './telemetryChecks.ts';

/**
 * The steps: departure, taxi, take-off, climb, cruise, approach, and landing. On the first leg of a round trip, the last step is
 * the stopover.
 */
export type ProgressBarStep = 0 | 1 | 2 | 3 | 4 | 5 | 6;
type PhaseStepState = 'done' | 'current' | 'next' | 'future';

/** Returns the text keys of the steps' labels. */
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

/** From this vertical speed on, in feet per minute, an aircraft counts as climbing. */
const CLIMB_VS_THRESHOLD_FPM = 500;
/** How long an aircraft must stay below `CLIMB_VS_THRESHOLD_FPM` until the bar shows cruise. */
const CLIMB_TO_CRUISE_MS = 30_000;

/** Whether the climb is over, and the times that decide this. */
export interface ClimbProgress {
  readonly climbState: ClimbEndDetection;
  /** How long the aircraft has stayed below `CLIMB_VS_THRESHOLD_FPM`. This isn't saved: a restart begins the count again. */
  readonly levelMs: number;
  /** When the last counted sample was received. Null after a pause or a gap in the telemetry, whose time doesn't count. */
  readonly countedAt: number | null;
}

type ClimbTelemetry = Pick<Telemetry, 'onGround' | 'verticalSpeed' | 'receivedAt'>;

const climbAnew: ClimbProgress = { climbState: { belowSince: null, latched: false }, levelMs: 0, countedAt: null };

/** Decides when the climb has become cruise. To be called with each sample, and when the phase changes. */
export const updateClimbProgress = (
  climb: ClimbProgress,
  phase: MissionPhase,
  sample: ClimbTelemetry,
  { now, paused = false }: { readonly now: number; readonly paused?: boolean },
): ClimbProgress => {
  if (phase === 'COMPLETED') return climb;
  if (phase !== 'IN_FLIGHT') return climbAnew;
  if (climb.climbState.latched) return climb;
  const { onGround, verticalSpeed, receivedAt = now } = sample;
  if (onGround === true) return climbAnew;
  // A pause or a gap in the telemetry only interrupts the count of `levelMs`. The time before the interruption still counts.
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
  { latched: hasReachedCruise }: ClimbEndDetection,
): ProgressBarStep => {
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
  visualStep: ProgressBarStep,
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

/** Whether the line that leads to this step is drawn as done. */
export const isPhaseLineDone = (step: number, visualStep: ProgressBarStep, canComplete: boolean): boolean =>
  canComplete || step <= visualStep;
