/** After a restart of the program: whether the aircraft is where the stored flight can have brought it. */
import {
  checkpointFlightValidation,
  type EvaluatedSample,
  evaluateFlightValidationSample,
  FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
  returnLegStartNm,
  startFlightValidationCheckpoint,
} from '../../rules/flight/flightValidation.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { isArrivalGroundContact, isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import { requiresGroundedStartupValidation } from '../../rules/flight/missionPhase.ts';
import { canRestoreReadyArrival, hasRecordedFinalStop } from '../../rules/flight/restoredArrival.ts';
import { isValidStartupFlightTelemetry } from '../../rules/flight/telemetryChecks.ts';
import type { Position } from '../../rules/records/columns.ts';
import type { ReceivedFlightData } from '../../rules/records/telemetry.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import type { MovementCalls } from './checkMovement.ts';
import { useFlightScreen } from './flightScreen.ts';
import { isAtAirport, positionOf, type TrackedFlight, validationSampleOf } from './trackedFlight.ts';

const finishResume = (flight: TrackedFlight): void => {
  flight.awaitsResume = false;
  flight.resumeSamples = [];
  useMissionStore.getState().finishStartupRestoreValidation();
};

/** The pay had been prepared: it waits until the aircraft is seen at the arrival again. */
export const checkReadyArrival = (
  flight: TrackedFlight,
  sample: ReceivedFlightData,
  resumeSample: ReceivedFlightData,
  { onRestoredArrivalReady }: MovementCalls,
): void => {
  const { phase, landingDetection, flightValidation, aiProgressGate: gate } = useMissionStore.getState();
  const { arrival } = useFlightScreen.getState();
  const isRollingOut = landingDetection.touchdownValid === true;
  const seen = isRollingOut ? sample : resumeSample;
  if (!arrival || seen.isSlewActive) return;
  const isRestored = canRestoreReadyArrival({
    phase,
    ready: true,
    allowRollout: isRollingOut,
    invalidResume: gate.blockedByInvalidResume,
    validatedArrivalAt: isRollingOut
      ? flightValidation.lastValidatedAt
      : gate.postArrivalGraceGranted
        ? gate.postArrivalGraceStartedAt
        : null,
    at: seen.receivedAt,
    savedAtArrivalClose: isAtAirport(flightValidation.lastNormalPosition, arrival),
    savedGroundSpeed: flightValidation.lastGroundSpeedKts,
    atArrivalClose: isAtAirport(positionOf(seen), arrival),
    onGround: seen.onGround,
    groundSpeed: seen.groundSpeed,
  });
  if (!isRestored) return;
  finishResume(flight);
  if (isRollingOut) return;
  flight.hasRestoredArrival = true;
  onRestoredArrivalReady();
};

/** Samples that come while the arrival is still being looked up. Those after a pause don't follow from them. */
const keepSample = (flight: TrackedFlight, sample: ReceivedFlightData): void => {
  const { simState, simSessionActive } = useSimConnectStore.getState();
  const isNew = flight.resumeSamples.at(-1) !== sample && !flight.wasPaused;
  if (isNew && isValidStartupFlightTelemetry(sample, simState, simSessionActive)) flight.resumeSamples.push(sample);
};

/**
 * The way back of a round trip is flown for some miles before it begins. After a restart the aircraft may be so far from
 * the stop, and as much farther as it can have come unseen.
 */
const takeUpReturn = (flight: TrackedFlight, sample: ReceivedFlightData, start: Position, stop: Position): boolean => {
  const { flightValidation: stored } = useMissionStore.getState();
  const next = validationSampleOf(sample);
  const lastValidatedAt = (stored.restartWindowAnchorAt ?? next.at) - FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS;
  const state = { ...stored, lastValidatedAt };
  const { thresholdNm } = evaluateFlightValidationSample({ ...next, state, discontinuity: true, liveRecovery: true });
  const flownNm = haversineNm(stop.lat, stop.lon, next.position.lat, next.position.lon);
  const legNm = haversineNm(start.lat, start.lon, stop.lat, stop.lon);
  flight.sinceStop = { ...startFlightValidationCheckpoint(next), totalFlownNm: flownNm };
  return thresholdNm > 0 && flownNm <= returnLegStartNm(legNm) + thresholdNm;
};

export const checkResume = (
  flight: TrackedFlight,
  sample: ReceivedFlightData,
  resumeSample: ReceivedFlightData,
  { fail, onRestoredArrivalReady }: MovementCalls,
): void => {
  const store = useMissionStore.getState();
  const { flightValidation: stored, phase } = store;
  const first = positionOf(resumeSample);
  const { departure, arrival } = useFlightScreen.getState();
  if (requiresGroundedStartupValidation(phase)) {
    const isOnWayBack = phase === 'INTER_STOP' && !resumeSample.onGround;
    if (isOnWayBack && !(departure && arrival)) return;
    const mayFly = isOnWayBack && departure && arrival && takeUpReturn(flight, resumeSample, departure, arrival);
    if (resumeSample.onGround || mayFly) finishResume(flight);
    else fail('RESUME_NOT_GROUNDED', { at: first });
    return;
  }
  if (!stored.lastNormalPosition || stored.lastValidatedAt === null) {
    fail('RESUME_ANCHOR_MISSING', { at: first });
    return;
  }

  if (flight.resumeSamples.length === 0) flight.resumeSamples.push(resumeSample);
  keepSample(flight, sample);
  if (!arrival) return;

  const { onGround, groundSpeed, receivedAt } = resumeSample;
  const standsAtArrival = isArrivalGroundContact({ atArrivalClose: isAtAirport(first, arrival), onGround, groundSpeed });
  const wasAtArrival = isAtAirport(stored.lastNormalPosition, arrival);
  const isRestored = standsAtArrival && wasAtArrival && hasRecordedFinalStop(store, Date.now());
  // Seen by the program before it ended: only the end of the rollout is missing, or a landing that counts.
  const hadStopped = isStoppedOnGroundTelemetry(true, stored.lastGroundSpeedKts);
  const hadLanded = wasAtArrival && (hadStopped || store.landingDetection.touchdownValid === true);
  const known = isRestored
    ? {
        ...stored,
        lastNormalPosition: first,
        lastValidatedAt: receivedAt,
        restartWindowAnchorAt: receivedAt,
        disconnectedAt: null,
      }
    : stored;
  let step: EvaluatedSample = { state: known, teleport: false, addedNm: 0, thresholdNm: 0 };
  for (const each of flight.resumeSamples) {
    const previous = step.state;
    const next = validationSampleOf(each);
    // It may have climbed away since: the present speed counts too.
    step = evaluateFlightValidationSample({
      state: previous,
      ...next,
      discontinuity: each === resumeSample,
      liveRecovery: true,
    });
    if (!step.teleport) continue;
    fail('TELEPORT', { at: next.position, previous, time: next.at });
    return;
  }
  if (standsAtArrival && !isRestored && !hadLanded) {
    fail('OFFLINE_ARRIVAL_LANDING', { at: first, previous: stored });
    return;
  }

  const at = step.state.lastValidatedAt ?? Date.now();
  store.updateFlightValidation(checkpointFlightValidation(step.state, at), true);
  flight.savedAt = at;
  flight.isAfterGap = false;
  flight.hasSeenFlight = true;
  flight.wasOnGround = flight.resumeSamples.at(-1)?.onGround ?? false;
  finishResume(flight);
  if (!isRestored) return;
  flight.hasRestoredArrival = true;
  onRestoredArrivalReady();
};
