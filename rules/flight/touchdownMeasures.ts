/** Measures the vertical speed and the g-force of a touchdown. `now` and `at` are times of a monotonic clock, in milliseconds. */
import type { MissionPhase } from '../records/mission.ts';
import type { ReceivedFlightData } from '../records/simulatorMessages.ts';
import { measureMsBetweenSamples } from './sampleContinuity.ts';
import { MISSION_TELEMETRY_FRESH_MS, type Telemetry } from './telemetryChecks.ts';

/** A touchdown can be measured only if the samples before and after it are no further apart than this. */
const LANDING_CONTACT_SAMPLE_MAX_GAP_MS = 250;
const LANDING_CONTACT_MAX_GROUND_AGL_FT = 50;
/** An aircraft this close to the ground is expected to land soon. */
export const LANDING_CAPTURE_ENTRY_AGL_FT = 500;
const LOW_AGL_FT = 100;
const LANDING_G_CAPTURE_START_AGL_FT = 20;
/**
 * For how long after the touchdown its g-force is measured. An aircraft that is in the air again for this long has taken off, and
 * not just bounced.
 */
const LANDING_G_POST_TOUCHDOWN_MS = 2000;
/** A measured touchdown with this g-force is a crash if the aircraft is still on the ground in the next sample. */
export const MIN_CRASH_G_FORCE = 5;

export const NORMAL_POLL_MS = 1000;
const LANDING_CAPTURE_HIGH_POLL_MS = 50;
const LANDING_CAPTURE_LOW_POLL_MS = 20;

/** Returns the interval at which the simulator should send samples, in milliseconds. */
export const landingCapturePollMs = (
  inRange: boolean,
  agl: number | undefined,
  onGround: boolean,
  isMeasuring: boolean,
): number => {
  if (isMeasuring) return LANDING_CAPTURE_LOW_POLL_MS;
  if (onGround || !inRange) return NORMAL_POLL_MS;
  return (agl ?? Number.POSITIVE_INFINITY) <= LOW_AGL_FT ? LANDING_CAPTURE_LOW_POLL_MS : LANDING_CAPTURE_HIGH_POLL_MS;
};

export const isPlausibleLandingGroundSample = ({ onGround, agl }: Pick<Telemetry, 'onGround' | 'agl'>): boolean =>
  onGround === true && Number.isFinite(agl) && Math.abs(agl ?? 0) <= LANDING_CONTACT_MAX_GROUND_AGL_FT;

export const canRecordLandingAirborneSample = (phase: MissionPhase): boolean =>
  phase === 'IN_FLIGHT' || phase === 'APPROACHING_ARRIVAL';

interface ContactSamples {
  readonly previous: ReceivedFlightData | null;
  readonly sample: ReceivedFlightData;
  readonly wasOnGround: boolean | null;
  readonly phase: MissionPhase;
  readonly isCheckRide: boolean;
}

/**
 * Returns whether the aircraft has touched down between two samples, and whether the samples are close enough in time to measure
 * the touchdown.
 */
export const detectTouchdown = ({ previous, sample, wasOnGround, phase, isCheckRide }: ContactSamples) => {
  const wasJustAbove =
    previous?.onGround === false &&
    !previous.isSlewActive &&
    previous.agl >= -LANDING_CONTACT_MAX_GROUND_AGL_FT &&
    previous.agl <= LANDING_CAPTURE_ENTRY_AGL_FT;
  const gapMs = previous ? measureMsBetweenSamples(previous, sample) : Number.POSITIVE_INFINITY;
  const isClose = gapMs <= LANDING_CONTACT_SAMPLE_MAX_GAP_MS;
  const touchedDown =
    phase !== 'IDLE' &&
    wasOnGround === false &&
    wasJustAbove &&
    isPlausibleLandingGroundSample(sample) &&
    (isClose || (!isCheckRide && gapMs <= MISSION_TELEMETRY_FRESH_MS));
  return { touchedDown, isMeasured: touchedDown && isClose };
};

/** The last vertical speeds before a touchdown, newest last. */
export type LandingFpmRing = readonly { readonly fpm: number; readonly at: number }[];
const LANDING_FPM_RING_SIZE = 8;

export const pushLandingFpmSample = (ring: LandingFpmRing, fpm: number, at: number): LandingFpmRing => [
  ...ring.slice(1 - LANDING_FPM_RING_SIZE),
  { fpm, at },
];

/**
 * Returns the vertical speed just before the touchdown: the third newest in `ring`, or the second newest if the third is too old.
 * The ground has already stopped the aircraft in the newest sample, and might have slowed it down in the second newest.
 */
export const landingFpmAtTouchdown = (ring: LandingFpmRing, at: number): number | null => {
  const [third, second] = ring.length < 3 ? [] : ring.slice(-3);
  if (!third || !second || third.at > at) return null;
  const isYoung = (sample: typeof third) => sample.at <= at && at - sample.at <= LANDING_CONTACT_SAMPLE_MAX_GAP_MS;
  return [third, second].find(isYoung)?.fpm ?? null;
};

export interface LandingGPeakCapture {
  readonly active: boolean;
  readonly touchdownAt: number | null;
  /** When the aircraft has left the ground again after the touchdown. Null when it hasn't. */
  readonly airborneAt: number | null;
  readonly maxG: number | null;
}

export const createLandingGPeakCapture = (): LandingGPeakCapture => ({
  active: false,
  touchdownAt: null,
  airborneAt: null,
  maxG: null,
});

/** Moves the times of a landing by the length of a pause, so that the pause doesn't count as part of the landing. */
export const excludePauseFromLanding = (capture: LandingGPeakCapture, ms: number): LandingGPeakCapture => {
  const later = (at: number | null): number | null => (at === null ? null : at + ms);
  return { ...capture, touchdownAt: later(capture.touchdownAt), airborneAt: later(capture.airborneAt) };
};

interface GSample {
  readonly canArm: boolean;
  readonly inCaptureRange: boolean;
  readonly agl: number | undefined;
  readonly onGround: boolean;
  readonly touchedDown: boolean;
  readonly gForce: number | undefined;
  readonly now: number;
}

export interface LandingGPeakAfterSample {
  readonly state: LandingGPeakCapture;
  readonly finalized: boolean;
  readonly peakG: number | null;
  /** Whether an earlier touchdown no longer counts, because the aircraft has flown on for longer than a bounce. */
  readonly discardedContact: boolean;
}

export const updateLandingGPeakCapture = (before: LandingGPeakCapture, sample: GSample): LandingGPeakAfterSample => {
  const { canArm, inCaptureRange, agl = Number.POSITIVE_INFINITY, onGround, touchedDown, gForce, now } = sample;
  const nothing = createLandingGPeakCapture();
  let state = before;
  let discardedContact = false;

  if (state.active && state.touchdownAt !== null) {
    if (!onGround) state = { ...state, airborneAt: state.airborneAt ?? now };
    const isLongBounce = state.airborneAt !== null && now - state.airborneAt >= LANDING_G_POST_TOUCHDOWN_MS;
    if (isLongBounce || (!onGround && !inCaptureRange)) {
      state = nothing;
      discardedContact = true;
    }
  }
  const isAboutToLand = !onGround && agl <= LANDING_G_CAPTURE_START_AGL_FT;
  if (!state.active && canArm && inCaptureRange && (isAboutToLand || touchedDown)) state = { ...nothing, active: true };
  if (state.active && gForce !== undefined && Number.isFinite(gForce)) {
    state = { ...state, maxG: Math.max(state.maxG ?? gForce, gForce) };
  }
  if (state.active && touchedDown) state = { ...state, touchdownAt: now, airborneAt: null };

  const { active, touchdownAt, maxG } = state;
  if (active && onGround && touchdownAt !== null && now - touchdownAt >= LANDING_G_POST_TOUCHDOWN_MS) {
    return { state: nothing, finalized: true, peakG: maxG, discardedContact };
  }
  if (active && touchdownAt === null && !inCaptureRange) state = nothing;
  return { state, finalized: false, peakG: null, discardedContact };
};

/** Returns a text such as "413 fpm (1.5G)", or null in the air and until a touchdown has been measured. */
export const formatLandingTelemetry = (
  fpm: number,
  gForce: number | null,
  onGround: boolean | undefined,
  positive = false,
): string | null => {
  if (!onGround || !(fpm > 0) || gForce === null || !Number.isFinite(gForce)) return null;
  return `${positive ? '+' : ''}${Math.round(fpm)} fpm (${gForce.toFixed(2).replace(/0$/, '')}G)`;
};

interface TouchdownSpeeds {
  /** The speed that `landingFpmAtTouchdown` has found, or null. */
  readonly fromRing: number | null;
  readonly isMeasured: boolean;
  /** `previous` and `current` are the vertical speeds of the last sample in the air and of the first sample on the ground. */
  readonly previous: number | undefined;
  readonly current: number | undefined;
}

/**
 * Returns the vertical speed of a touchdown, or null when it wasn't measured. If this speed would mean a crash, the last sample
 * in the air must confirm it.
 */
export const touchdownFpm = (
  { fromRing, isMeasured, previous = Number.NaN, current = Number.NaN }: TouchdownSpeeds,
  isCrash: (fpm: number) => boolean,
): number | null => {
  if (!Number.isFinite(current)) return null;
  const isPreviousSound = Number.isFinite(previous) && previous !== 0 && !isCrash(previous);
  let fpm = isMeasured ? fromRing : null;
  if (isMeasured && isPreviousSound && (!fpm || (fpm > 0 && previous < 0))) fpm = previous;
  if (fpm === null || !isCrash(fpm)) return fpm;
  if (!Number.isFinite(previous)) return null;
  if (previous !== 0 && isCrash(previous)) return Math.sign(previous) === Math.sign(fpm) ? fpm : null;
  return previous;
};
