/**
 * Finds the touchdown in the samples of a flight, and judges the landing. `judgeLanding` takes each new sample together with the
 * results of the previous call.
 */
import type { LandingGrade, MissionPhase } from '../records/mission.ts';
import type { CrashEvidence } from '../records/missionCrash.ts';
import type { FlightValidation, LandingDetection, SettlementPrep } from '../records/missionProgress.ts';
import type { ReceivedFlightData } from '../records/simulatorMessages.ts';
import { canJudgeMissionCrash } from './crashJudgement.ts';
import { isTakeoffTelemetry } from './groundContact.ts';
import { fillMissingAircraftNames, hasFlownContinuously, isNearLastPosition, isSameAircraft } from './sampleContinuity.ts';
import { isMissionTelemetryFresh, isValidStartupFlightTelemetry, MISSION_TELEMETRY_FRESH_MS } from './telemetryChecks.ts';
import {
  canRecordLandingAirborneSample,
  createLandingGPeakCapture,
  detectTouchdown,
  excludePauseFromLanding,
  isPlausibleLandingGroundSample,
  LANDING_CAPTURE_ENTRY_AGL_FT,
  type LandingFpmRing,
  type LandingGPeakAfterSample,
  type LandingGPeakCapture,
  landingCapturePollMs,
  landingFpmAtTouchdown,
  MIN_CRASH_G_FORCE,
  NORMAL_POLL_MS,
  pushLandingFpmSample,
  touchdownFpm,
  updateLandingGPeakCapture,
} from './touchdownMeasures.ts';

/** What is kept from one sample to the next, but never saved. Times are those of the page's monotonic clock. */
export interface LandingMemory {
  readonly speeds: LandingFpmRing;
  readonly capture: LandingGPeakCapture;
  /** A touchdown so hard that it is a crash if the next sample is on the ground, too. */
  readonly impact: { readonly at: number; readonly gForce: number } | null;
  /** The last sample, or null when the next sample can't be compared with an earlier one. */
  readonly last: ReceivedFlightData | null;
  readonly pausedAt: number | null;
  /** Whether the next sample only serves as the baseline for later samples, and isn't judged itself. */
  readonly needsBaseline: boolean;
  /** The time between two samples, as last requested from the simulator, in milliseconds. Null before the first request. */
  readonly pollMs: number | null;
}

const noMeasures = { speeds: [], capture: createLandingGPeakCapture(), impact: null };

export const initialLandingMemory: LandingMemory = {
  ...noMeasures,
  last: null,
  pausedAt: null,
  needsBaseline: true,
  pollMs: null,
};

/** The parts of the player's screen that a landing changes. */
interface ShownLanding {
  /** Whether the aircraft has stopped at the arrival airport after a landing that counts. */
  readonly arrivalLandingEligible: boolean;
  readonly landedAt: number | null;
  readonly landingGrade: LandingGrade | 'Normal';
}

/** What is known of the flight when a sample arrives. */
export interface FlightToJudge {
  readonly isCheckRide: boolean;
  readonly phase: MissionPhase;
  readonly validation: FlightValidation;
  readonly price: SettlementPrep;
  readonly landing: LandingDetection;
  readonly shown: ShownLanding;
  readonly canComplete: boolean;
  /** The aircraft that the simulator shows. Undefined when it isn't recognised. */
  readonly aircraft: LandingDetection['touchdownAircraft'];
  readonly gradeOf: (fpm: number) => LandingGrade;
  readonly isPaused: boolean;
  /** The time by the page's monotonic clock. */
  readonly now: number;
  /** Milliseconds since the epoch. */
  readonly wallNow: number;
}

export interface LandingVerdict {
  readonly memory: LandingMemory;
  readonly landing: LandingDetection;
  readonly shown: ShownLanding;
  readonly canComplete: boolean;
  /** Whether this sample shows the hardest measured touchdown of this landing so far. */
  readonly isMeasured: boolean;
  readonly crash: CrashEvidence | null;
  readonly mustSave: boolean;
}

const noTouchdown = {
  touchdownFpm: 0,
  touchdownFpmPositive: false,
  touchdownAircraft: undefined,
  touchdownValid: false,
  touchdownGForce: null,
};

const isCrash = (fpm: number, { gradeOf }: FlightToJudge): boolean => gradeOf(fpm) === 'Crash';

/**
 * Handles a sample that can't be judged, for example from a menu. If the player moves the aircraft in slew mode, its earlier
 * landing no longer counts, unless the price has been requested. In all other cases, the next usable sample decides whether the
 * landing still counts.
 */
const interrupt = ({ pollMs }: LandingMemory, isMovedByHand: boolean, { landing, price }: FlightToJudge) => {
  const isLost = isMovedByHand && !price.requested;
  return {
    memory: { ...initialLandingMemory, pollMs },
    landing: isLost ? { ...landing, ...noTouchdown } : landing,
    mustSave: isLost && landing.touchdownValid === true,
  };
};

/**
 * Handles a sample that can't be compared with the previous one. An earlier landing still counts if the same aircraft is still on
 * the ground, near the position where it was last seen.
 */
const takeBaseline = (sample: ReceivedFlightData, flight: FlightToJudge): LandingDetection => {
  const { landing, price, isCheckRide, validation } = flight;
  const stands = landing.prevOnGround === true && sample.onGround && isNearLastPosition(sample, validation);
  const isMeasured = landing.touchdownFpm > 0 && !landing.crashDetected && !isCheckRide;
  const seen = { ...landing, prevOnGround: sample.onGround };
  if (stands && isSameAircraft(sample, landing)) return { ...seen, touchdownValid: landing.touchdownValid || isMeasured };
  return price.requested ? seen : { ...seen, ...noTouchdown };
};

/** Handles a sample in the air. The last landing no longer counts, unless its price has been requested. */
const fly = (isBounce: boolean, { landing, shown, canComplete, price }: FlightToJudge) => {
  const leavesStop = landing.prevOnGround === true && shown.landedAt !== null;
  const isShown = shown.arrivalLandingEligible || leavesStop;
  const isLost = !isBounce && !price.requested;
  const hadTouchdown = landing.touchdownGForce !== null || landing.touchdownFpm > 0;
  return {
    landing: price.requested ? landing : { ...landing, ...(isBounce ? { touchdownValid: false } : noTouchdown) },
    shown: isShown ? { ...shown, arrivalLandingEligible: false, landedAt: leavesStop ? null : shown.landedAt } : shown,
    canComplete: canComplete && !price.ready && !leavesStop,
    mustSave: leavesStop || (isLost && hadTouchdown),
  };
};

/** Handles a touchdown. When an aircraft bounces, only the hardest touchdown counts. */
const touchDown = (known: LandingDetection, fpm: number | null, gForce: number, flight: FlightToJudge) => {
  const touched = { ...known, touchdownAircraft: flight.aircraft ?? known.touchdownAircraft };
  if (!fpm || Math.abs(fpm) < known.touchdownFpm) return { landing: touched, mustSave: true };
  const grade = flight.gradeOf(fpm);
  const speed = Math.abs(fpm);
  // An aircraft that climbs can't hit the ground hard, so this speed is doubtful. `finish` decides later whether the landing was
  // a crash.
  const isDoubtful = grade === 'Crash' && fpm > 0;
  const crash: CrashEvidence = { cause: 'TOUCHDOWN', touchdownFpm: speed, gForce };
  return {
    landing: { ...touched, touchdownFpm: speed, touchdownFpmPositive: fpm > 0 },
    shown: isDoubtful ? flight.shown : { ...flight.shown, landingGrade: grade },
    isMeasured: true,
    crash: grade === 'Crash' && !isDoubtful ? crash : null,
    mustSave: true,
  };
};

/** Judges the landing once it has been measured for long enough. `peakG` is the highest g-force of the landing. */
const finish = (peakG: number | null, flight: FlightToJudge) => {
  const { landing, isCheckRide } = flight;
  const { touchdownFpm: speed, touchdownFpmPositive, crashDetected } = landing;
  const touchdownGForce = peakG !== null && peakG > 0 ? peakG : null;
  const counts = !isCheckRide || (speed > 0 && touchdownGForce !== null);
  const crash: CrashEvidence = { cause: 'TOUCHDOWN', touchdownFpm: speed, ...(peakG !== null && { gForce: peakG }) };
  return {
    landing: { ...landing, touchdownGForce, touchdownValid: !crashDetected && counts },
    crash: touchdownFpmPositive && isCrash(speed, flight) ? crash : null,
    mustSave: true,
  };
};

/** Handles a sample on the ground when the previous sample was on the ground, too. */
const roll = ({ impact }: LandingMemory, sample: ReceivedFlightData, step: LandingGPeakAfterSample, flight: FlightToJudge) => {
  const isFresh = impact !== null && flight.now - impact.at <= MISSION_TELEMETRY_FRESH_MS;
  const hit: CrashEvidence | null =
    isFresh && isPlausibleLandingGroundSample(sample) ? { cause: 'IMPACT', gForce: impact.gForce } : null;
  if (!step.finalized) return { landing: flight.landing, crash: hit };
  const over = finish(step.peakG, flight);
  return { ...over, crash: hit ?? over.crash };
};

type VerdictOnGround = Partial<LandingVerdict> & Pick<LandingVerdict, 'landing'>;

/**
 * Keeps the landing for which the price was requested, or which has passed the check ride. Later landings count only if they are
 * crashes, which can end the flight until the aircraft has stopped at the destination.
 */
const keepPricedLanding = (verdict: VerdictOnGround, { price, landing }: FlightToJudge): VerdictOnGround =>
  price.requested ? { landing, crash: verdict.crash ?? null } : verdict;

const measure = (
  memory: LandingMemory,
  previous: ReceivedFlightData | null,
  sample: ReceivedFlightData,
  flight: FlightToJudge,
) => {
  const { phase, landing, isCheckRide, now } = flight;
  const { onGround, agl, verticalSpeed, gForce } = sample;
  const { prevOnGround: wasOnGround } = landing;
  const { touchedDown, isMeasured } = detectTouchdown({ previous, sample, wasOnGround, phase, isCheckRide });
  const inCaptureRange = phase !== 'IDLE' && phase !== 'COMPLETED' && agl <= LANDING_CAPTURE_ENTRY_AGL_FT;
  const canArm = canRecordLandingAirborneSample(phase);
  const seen = { canArm, inCaptureRange, agl, onGround, touchedDown, gForce, now };
  const step = updateLandingGPeakCapture(memory.capture, seen);

  const hasLiftedOff = !onGround && wasOnGround === true;
  const before = hasLiftedOff || !inCaptureRange ? [] : memory.speeds;
  const speeds = inCaptureRange && Number.isFinite(verticalSpeed) ? pushLandingFpmSample(before, verticalSpeed, now) : before;
  const impact = isMeasured && gForce >= MIN_CRASH_G_FORCE ? { at: now, gForce } : null;
  const pollMs = landingCapturePollMs(inCaptureRange, agl, onGround, step.state.active || impact !== null);
  const next = { ...memory, capture: step.state, impact, pollMs, speeds: touchedDown ? [] : speeds };

  if (!onGround) return { memory: next, ...fly(step.state.touchdownAt !== null, flight) };
  if (!touchedDown) return { memory: next, ...keepPricedLanding(roll(memory, sample, step, flight), flight) };
  const fromRing = landingFpmAtTouchdown(speeds, now);
  const contact = { fromRing, isMeasured, previous: previous?.verticalSpeed, current: verticalSpeed };
  const fpm = touchdownFpm(contact, (speed) => isCrash(speed, flight));
  const hasBounced = memory.capture.touchdownAt !== null && !step.discardedContact;
  const known = { ...landing, ...(hasBounced ? { touchdownValid: false } : noTouchdown) };
  return { memory: next, ...keepPricedLanding(touchDown(known, fpm, gForce, flight), flight) };
};

/**
 * Excludes a pause from the time for which the landing is measured. If the aircraft was moved during the pause, the movement
 * isn't judged.
 */
const endPause = (memory: LandingMemory, sample: ReceivedFlightData, { landing, validation, now }: FlightToJudge) => {
  const { pausedAt, capture, needsBaseline } = memory;
  if (pausedAt === null) return memory;
  const isElsewhere = sample.onGround !== landing.prevOnGround || !isNearLastPosition(sample, validation);
  return {
    ...memory,
    capture: excludePauseFromLanding(capture, now - pausedAt),
    pausedAt: null,
    needsBaseline: needsBaseline || isElsewhere,
    last: null,
  };
};

/** Whether the sample is from before the first take-off, when there can't be a landing yet. */
const isBeforeTakeoff = (sample: ReceivedFlightData | null, { isCheckRide, phase, validation }: FlightToJudge): boolean =>
  !isCheckRide &&
  !canJudgeMissionCrash(phase, validation, sample ? (sample.backend_received_at ?? sample.receivedAt) : undefined);

const isTakingOff = (sample: ReceivedFlightData | null, { phase, validation }: FlightToJudge): boolean =>
  phase === 'AT_DEPARTURE' &&
  validation.firstTakeoffAt === undefined &&
  sample !== null &&
  isTakeoffTelemetry(sample.groundSpeed, sample.onGround);

const judge = (known: LandingMemory, sample: ReceivedFlightData | null, flight: FlightToJudge): Partial<LandingVerdict> => {
  const { isCheckRide, price, shown, landing, now } = flight;
  const isPriced = !isCheckRide && price.ready && price.settlement !== null;
  // If the landing already has its price, nothing is judged until the aircraft takes off again.
  if (isPriced && shown.arrivalLandingEligible && sample?.onGround !== false) return {};

  const isEarly = isBeforeTakeoff(sample, flight);
  const memory = isEarly ? { ...known, needsBaseline: true } : known;
  if (isEarly && !isTakingOff(sample, flight)) return { memory: { ...memory, pollMs: known.pollMs && NORMAL_POLL_MS } };
  // Without a connection to the simulator, there is no sample. The next sample will show how long the connection was lost.
  if (!sample) return { memory: { ...memory, pausedAt: null } };
  if (flight.isPaused) {
    const needsBaseline = memory.needsBaseline || sample.onGround !== landing.prevOnGround;
    return { memory: { ...memory, pausedAt: memory.pausedAt ?? now, impact: null, speeds: [], needsBaseline } };
  }
  const isUsable =
    isMissionTelemetryFresh(sample, flight.wallNow) && !sample.isSlewActive && isValidStartupFlightTelemetry(sample);
  if (!isUsable) return interrupt(memory, sample.isSlewActive, flight);

  const resumed = endPause(memory, sample, flight);
  const { last: previous } = resumed;
  if (previous?.receivedMonotonicAt === sample.receivedMonotonicAt) return { memory: resumed };
  const isNew =
    resumed.needsBaseline ||
    !isSameAircraft(sample, landing) ||
    (previous !== null && !hasFlownContinuously(previous, sample, flight.validation));
  const seen = { ...(isNew ? takeBaseline(sample, flight) : landing), seenAircraft: fillMissingAircraftNames(sample, landing) };
  const next = { ...resumed, ...(isNew && noMeasures), last: sample, needsBaseline: false };
  const judged = measure(next, previous, sample, { ...flight, landing: seen });
  return { ...judged, landing: { ...judged.landing, prevOnGround: sample.onGround } };
};

export const judgeLanding = (memory: LandingMemory, sample: ReceivedFlightData | null, flight: FlightToJudge): LandingVerdict => {
  const { landing, shown, canComplete } = flight;
  const before = { memory, landing, shown, canComplete, isMeasured: false, crash: null, mustSave: false };
  return { ...before, ...judge(memory, sample, flight) };
};
