/** Finds the moment at which the aircraft meets the ground, and what it was like. Sees every sample. */
import { canJudgeMissionCrash } from '../../rules/flight/crashJudgement.ts';
import { evaluateFlightValidationSample } from '../../rules/flight/flightValidation.ts';
import { isTakeoffTelemetry } from '../../rules/flight/groundContact.ts';
import {
  canRecordLandingAirborneSample,
  createLandingGPeakCapture,
  IMPACT_G_FORCE,
  isPlausibleLandingGroundSample,
  LANDING_CAPTURE_ENTRY_AGL_FT,
  LANDING_CONTACT_MAX_GROUND_AGL_FT,
  LANDING_CONTACT_SAMPLE_MAX_GAP_MS,
  type LandingFpmRing,
  type LandingGPeakCapture,
  landingCapturePollMs,
  landingFpmAtTouchdown,
  NORMAL_POLL_MS,
  pushLandingFpmSample,
  touchdownFpm,
  updateLandingGPeakCapture,
} from '../../rules/flight/landingCapture.ts';
import { isWithinAirport } from '../../rules/flight/missionPhase.ts';
import {
  isMissionTelemetryFresh,
  isValidStartupFlightTelemetry,
  MISSION_TELEMETRY_FRESH_MS,
} from '../../rules/flight/telemetryChecks.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';
import type { LandingDetection } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/telemetry.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { useFlightScreen } from './flightScreen.ts';
import { deriveLandingGrade, recognisedAircraft } from './landingGrades.ts';
import { positionOf, validationSampleOf } from './trackedFlight.ts';

interface Needs {
  readonly failFlightCrash: (evidence: CrashEvidence) => unknown;
  readonly getMissionElapsedSeconds: () => number | null;
}

const isCrash = (fpm: number): boolean => deriveLandingGrade(fpm) === 'Crash';

const save = (): void => void useMissionStore.getState().saveProgressSnapshot();

const readLanding = (): LandingDetection => useMissionStore.getState().landingDetection;
const note = (changed: Partial<LandingDetection>): void => useMissionStore.getState().changeProgress('landingDetection', changed);

const noSpeed = { touchdownFpm: 0, touchdownFpmPositive: false, touchdownAircraft: undefined };
const noTouchdown = { ...noSpeed, touchdownValid: false, touchdownGForce: null };

const unnamed = { title: '', atcModel: '' };

/** A name that the simulator leaves empty says nothing. */
const isSeenAircraft = ({ title, atcModel }: ReceivedFlightData): boolean => {
  const { seenAircraft: seen = unnamed } = readLanding();
  const isSame = (now: string, then: string) => !now || !then || now === then;
  return isSame(title, seen.title) && isSame(atcModel, seen.atcModel);
};

const noteAircraft = ({ title, atcModel }: ReceivedFlightData): void => {
  const { seenAircraft: seen = unnamed } = readLanding();
  const seenAircraft = { title: title || seen.title, atcModel: atcModel || seen.atcModel };
  if (seenAircraft.title !== seen.title || seenAircraft.atcModel !== seen.atcModel) note({ seenAircraft });
};

/** By the simulator's clock where it is known: a page that hangs for a moment sees later what happened in time. */
const gapBetween = (previous: ReceivedFlightData, sample: ReceivedFlightData): number => {
  const [before, after] = [previous.backend_monotonic_ms, sample.backend_monotonic_ms];
  const isSameStream = previous.backend_stream_id === sample.backend_stream_id;
  return isSameStream && before !== undefined && after !== undefined
    ? after - before
    : sample.receivedMonotonicAt - previous.receivedMonotonicAt;
};

/** Whether nothing lies between the two samples: no gap, no jump. */
const follows = (previous: ReceivedFlightData, sample: ReceivedFlightData): boolean => {
  const { flightValidation } = useMissionStore.getState();
  const { firstTakeoffAt = Number.NEGATIVE_INFINITY } = flightValidation;
  const gapMs = gapBetween(previous, sample);
  const from = {
    ...flightValidation,
    lastNormalPosition: positionOf(previous),
    lastValidatedAt: previous.receivedMonotonicAt,
    disconnectedAt: null,
  };
  return (
    (previous.backend_received_at ?? previous.receivedAt) >= firstTakeoffAt &&
    gapMs >= 0 &&
    gapMs <= MISSION_TELEMETRY_FRESH_MS &&
    !evaluateFlightValidationSample({ ...validationSampleOf(sample), at: sample.receivedMonotonicAt, state: from }).teleport
  );
};

/** Give or take a taxiway. */
const isWhereItWas = ({ latitude, longitude }: ReceivedFlightData): boolean => {
  const { lastNormalPosition: seen } = useMissionStore.getState().flightValidation;
  return seen !== null && isWithinAirport(latitude, longitude, seen.lat, seen.lon);
};

export const createLandingCapture = ({ failFlightCrash, getMissionElapsedSeconds }: Needs) => {
  let ring: LandingFpmRing = [];
  let gCapture: LandingGPeakCapture = createLandingGPeakCapture();
  let impact: { readonly at: number; readonly evidence: CrashEvidence } | null = null;
  let last: ReceivedFlightData | null = null;
  let pausedAt: number | null = null;
  /** The next sample only shows how things stand. */
  let needsBaseline = true;
  let pollMs: number | null = null;

  const poll = (ms: number): void => {
    if (ms === pollMs) return;
    pollMs = ms;
    void window.simAPI?.setPollRate(ms);
  };
  const forgetMeasures = (): void => {
    ring = [];
    gCapture = createLandingGPeakCapture();
    impact = null;
  };

  /** The simulator doesn't show a flight. Whether a landing outlasts that, the next sample tells. */
  const interrupt = (isMovedByHand: boolean): void => {
    const { settlementPrep, landingDetection } = useMissionStore.getState();
    pausedAt = null;
    if (!settlementPrep.requested && isMovedByHand) {
      const wasValid = landingDetection.touchdownValid;
      note(noTouchdown);
      if (wasValid) save();
    }
    last = null;
    needsBaseline = true;
    forgetMeasures();
  };

  const takeBaseline = (sample: ReceivedFlightData): void => {
    const { activeMission, settlementPrep, landingDetection: landing } = useMissionStore.getState();
    // A landing stays while the aircraft does, also when it was still being measured.
    const isKept = isSeenAircraft(sample) && landing.prevOnGround === true && sample.onGround && isWhereItWas(sample);
    const isMeasured = landing.touchdownFpm > 0 && !landing.crashDetected && !activeMission?.isCheckRide;
    needsBaseline = false;
    note({ prevOnGround: sample.onGround });
    if (isKept) note({ touchdownValid: landing.touchdownValid || isMeasured });
    else if (!settlementPrep.requested) note(noTouchdown);
    forgetMeasures();
  };

  const endPause = (sample: ReceivedFlightData, now: number): void => {
    if (pausedAt === null) return;
    const ms = Math.max(0, now - pausedAt);
    const { touchdownAt, airborneAt } = gCapture;
    gCapture = { ...gCapture, touchdownAt: touchdownAt && touchdownAt + ms, airborneAt: airborneAt && airborneAt + ms };
    pausedAt = null;
    needsBaseline ||= sample.onGround !== readLanding().prevOnGround || !isWhereItWas(sample);
    last = null;
  };

  /** The aircraft touches the ground. `continues`: it has only bounced. */
  const touchDown = (previous: ReceivedFlightData, sample: ReceivedFlightData, isMeasured: boolean, continues: boolean): void => {
    const fromRing = landingFpmAtTouchdown(ring, performance.now());
    const speeds = { fromRing, isMeasured, previous: previous.verticalSpeed, current: sample.verticalSpeed };
    const fpm = touchdownFpm(speeds, isCrash);
    note(continues ? { touchdownValid: false } : noTouchdown);
    if (fpm && Math.abs(fpm) >= readLanding().touchdownFpm) {
      note({ touchdownAircraft: recognisedAircraft() });
      const grade = deriveLandingGrade(fpm);
      if (grade !== 'Crash' || fpm < 0) useFlightScreen.setState({ landingGrade: grade });
      note({ touchdownFpmPositive: fpm > 0, touchdownFpm: Math.abs(fpm) });
      const elapsed = getMissionElapsedSeconds();
      if (elapsed !== null) useMissionStore.getState().recordLandingFpmAtElapsed(elapsed);
      if (grade === 'Crash' && fpm < 0) {
        failFlightCrash({ cause: 'TOUCHDOWN', touchdownFpm: Math.abs(fpm), gForce: sample.gForce });
      }
    }
    ring = [];
    note({ prevOnGround: true });
    save();
  };

  const finish = (peakG: number | null): void => {
    const { touchdownFpm: fpm, touchdownFpmPositive } = readLanding();
    if (touchdownFpmPositive && isCrash(fpm)) {
      failFlightCrash({ cause: 'TOUCHDOWN', touchdownFpm: fpm, ...(peakG !== null && { gForce: peakG }) });
    }
    const touchdownGForce = peakG !== null && peakG > 0 ? peakG : null;
    const isMeasured = fpm > 0 && touchdownGForce !== null;
    const { activeMission, landingDetection } = useMissionStore.getState();
    const counts = !activeMission?.isCheckRide || isMeasured;
    note({ touchdownGForce, touchdownValid: !landingDetection.crashDetected && counts });
    save();
  };

  /** In the air again: what was a landing isn't the last one any more. */
  const fly = (): void => {
    const { settlementPrep, canComplete, setCanComplete } = useMissionStore.getState();
    if (!settlementPrep.requested) note({ touchdownValid: false });
    const { arrivalLandingEligible, landedAt } = useFlightScreen.getState();
    if (arrivalLandingEligible) useFlightScreen.setState({ arrivalLandingEligible: false });
    if (settlementPrep.ready && canComplete) setCanComplete(false);
    if (!readLanding().prevOnGround) return;
    if (landedAt !== null) {
      useFlightScreen.setState({ landedAt: null });
      save();
      setCanComplete(false);
    }
    ring = [];
  };

  const measure = (previous: ReceivedFlightData | null, sample: ReceivedFlightData, now: number): void => {
    const { activeMission, phase, settlementPrep, landingDetection: landing } = useMissionStore.getState();
    const { onGround, agl, verticalSpeed, gForce } = sample;
    const isGround = isPlausibleLandingGroundSample(sample);
    const pending = impact;
    impact = null;
    if (pending && previous?.onGround && isGround && now - pending.at <= MISSION_TELEMETRY_FRESH_MS) {
      failFlightCrash(pending.evidence);
    }
    if (!onGround) fly();

    const gapMs = previous ? gapBetween(previous, sample) : Number.POSITIVE_INFINITY;
    const longestGapMs = activeMission?.isCheckRide ? LANDING_CONTACT_SAMPLE_MAX_GAP_MS : MISSION_TELEMETRY_FRESH_MS;
    const wasAboveGround =
      previous?.onGround === false &&
      !previous.isSlewActive &&
      previous.agl >= -LANDING_CONTACT_MAX_GROUND_AGL_FT &&
      previous.agl <= LANDING_CAPTURE_ENTRY_AGL_FT;
    const touchedDown = landing.prevOnGround === false && isGround && phase !== 'IDLE' && wasAboveGround && gapMs <= longestGapMs;
    const isMeasured = touchedDown && gapMs <= LANDING_CONTACT_SAMPLE_MAX_GAP_MS;
    const inCaptureRange = phase !== 'IDLE' && phase !== 'COMPLETED' && agl <= LANDING_CAPTURE_ENTRY_AGL_FT;

    const canArm = canRecordLandingAirborneSample(phase);
    const hadContact = gCapture.touchdownAt !== null;
    const step = updateLandingGPeakCapture(gCapture, { canArm, inCaptureRange, agl, onGround, touchedDown, gForce, now });
    gCapture = step.state;
    if (!onGround && gCapture.touchdownAt === null) {
      const hadTouchdown = landing.touchdownGForce !== null || (!settlementPrep.requested && landing.touchdownFpm > 0);
      note({ touchdownGForce: null, ...(!settlementPrep.requested && noSpeed) });
      if (hadTouchdown) save();
    }
    if (!inCaptureRange) ring = [];
    else if (Number.isFinite(verticalSpeed)) ring = pushLandingFpmSample(ring, verticalSpeed, now);

    if (isMeasured && gForce >= IMPACT_G_FORCE) impact = { at: now, evidence: { cause: 'IMPACT', gForce } };
    if (touchedDown && previous) touchDown(previous, sample, isMeasured, hadContact && !step.discardedContact);
    poll(landingCapturePollMs(inCaptureRange, agl, onGround, gCapture.active || impact !== null));
    if (step.finalized) finish(step.peakG);
    note({ prevOnGround: onGround });
  };

  const recordLandingTelemetry = (sample: ReceivedFlightData | null): void => {
    const { activeMission, phase, flightValidation, settlementPrep, landingDetection: landing } = useMissionStore.getState();
    const { simState, simSessionActive } = useSimConnectStore.getState();
    if (!activeMission) return;
    const isPaid = !activeMission.isCheckRide && settlementPrepPhase(settlementPrep) === 'READY';
    // Whoever takes off again has to land again before he can report.
    if (isPaid && useFlightScreen.getState().arrivalLandingEligible && sample?.onGround !== false) return;

    const seenAt = sample ? (sample.backend_received_at ?? sample.receivedAt) : undefined;
    if (!activeMission.isCheckRide && !canJudgeMissionCrash(phase, flightValidation, seenAt)) {
      needsBaseline = true;
      const mayLiftOff = phase === 'AT_DEPARTURE' && sample && flightValidation.firstTakeoffAt === undefined;
      if (!mayLiftOff || !isTakeoffTelemetry(sample.groundSpeed, sample.onGround)) {
        if (pollMs !== null) poll(NORMAL_POLL_MS);
        return;
      }
    }
    const now = performance.now();
    if (sample && isPaused()) {
      pausedAt ??= now;
      impact = null;
      ring = [];
      needsBaseline ||= sample.onGround !== landing.prevOnGround;
      return;
    }
    if (!sample) {
      // The link is gone. How long for, the next sample tells.
      pausedAt = null;
      return;
    }
    const isUsable =
      isMissionTelemetryFresh(sample, Date.now()) &&
      !sample.isSlewActive &&
      isValidStartupFlightTelemetry(sample, simState, simSessionActive);
    if (!isUsable) {
      interrupt(sample.isSlewActive);
      return;
    }
    endPause(sample, now);
    if (last?.receivedMonotonicAt === sample.receivedMonotonicAt) return;
    const previous = last;
    last = sample;
    needsBaseline ||= !isSeenAircraft(sample) || (previous !== null && !follows(previous, sample));
    if (needsBaseline) takeBaseline(sample);
    noteAircraft(sample);
    measure(previous, sample, now);
  };

  return {
    recordLandingTelemetry,
    /** Another mission, or the way back of a round trip. */
    beginLeg: (): void => {
      pausedAt = null;
      impact = null;
      last = null;
      needsBaseline = true;
    },
    /** The simulator goes back to its usual pace. */
    stop: (): void => {
      forgetMeasures();
      if (pollMs !== null) poll(NORMAL_POLL_MS);
      pollMs = null;
    },
  };
};
