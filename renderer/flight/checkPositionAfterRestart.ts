/** Checks after a restart of the program whether the aircraft can have flown to where it is now. */

import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { isArrivalGroundContact, isStoppedOnGroundTelemetry } from '../../rules/flight/groundContact.ts';
import {
  checkpointFlightValidation,
  evaluateFlightValidationSample,
  FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
  getStopoverRadiusNm,
  positionOfSample,
  type SampleValidationResult,
  startFlightValidationCheckpoint,
  toPositionAndSpeed,
} from '../../rules/flight/resumableFlightValidation.ts';
import { requiresGroundedStartupValidation } from '../../rules/flight/rulesByMissionPhase.ts';
import { isValidStartupFlightTelemetry } from '../../rules/flight/telemetryChecks.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { OnFlightFailure } from './failFlight.ts';
import { finishCheckAfterRestart, isAtAirport, type TrackedFlight } from './trackedFlight.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/**
 * Keeps the samples until the arrival airport has been looked up, so that they can be judged then. Samples after a pause are left
 * out, because the aircraft may have been moved during the pause.
 */
const keepSample = (flight: TrackedFlight, sample: ReceivedFlightData): void => {
  const isNew = flight.resumeSamples.at(-1) !== sample && !flight.wasPaused;
  if (isNew && isValidStartupFlightTelemetry(sample)) flight.resumeSamples.push(sample);
};

/**
 * After a restart on the way back of a round trip, returns whether the aircraft can really have flown this far from the airport
 * where the first leg ended.
 */
const takeUpReturn = (flight: TrackedFlight, sample: ReceivedFlightData, start: Position, stop: Position): boolean => {
  const { flightValidation: stored } = useMissionStore.getState();
  const next = toPositionAndSpeed(sample);
  const lastValidatedAt = (stored.restartWindowAnchorAt ?? next.at) - FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS;
  const state = { ...stored, lastValidatedAt };
  const { thresholdNm } = evaluateFlightValidationSample({ ...next, state, discontinuity: true, liveRecovery: true });
  const flownNm = distanceNm(stop, next.position);
  const legNm = distanceNm(start, stop);
  const mayFly = thresholdNm > 0 && flownNm <= getStopoverRadiusNm(legNm) + thresholdNm;
  // Only a distance that the aircraft can have flown counts for the pay. A beginner whose crash was forgiven is allowed to go on
  // from anywhere, but isn't paid for the jump.
  if (mayFly) flight.sinceStop = { ...startFlightValidationCheckpoint(next), totalFlownNm: flownNm };
  return mayFly;
};

export const checkPositionAfterRestart = (
  flight: TrackedFlight,
  sample: ReceivedFlightData,
  resumeSample: ReceivedFlightData,
  fail: OnFlightFailure,
): void => {
  const store = useMissionStore.getState();
  const { flightValidation: stored, phase } = store;
  const first = positionOfSample(resumeSample);
  const { departure, arrival } = useUnsavedFlightState.getState();
  if (requiresGroundedStartupValidation(phase)) {
    const isOnWayBack = phase === 'INTER_STOP' && !resumeSample.onGround;
    if (isOnWayBack && !(departure && arrival)) return;
    const mayFly = isOnWayBack && departure && arrival && takeUpReturn(flight, resumeSample, departure, arrival);
    // A take-off while the game was closed isn't cheating. The flight counts from here if the aircraft is still near the airport.
    // Otherwise, the player is told to take off again.
    if (phase === 'AT_DEPARTURE' || resumeSample.onGround || mayFly) finishCheckAfterRestart(flight);
    else fail('RESUME_NOT_GROUNDED', { at: first });
    return;
  }
  if (!stored.lastNormalPosition || stored.lastValidatedAt === null) {
    fail('RESUME_ANCHOR_MISSING', { at: first });
    return;
  }

  if (flight.resumeSamples.length === 0) flight.resumeSamples.push(resumeSample);
  keepSample(flight, sample);
  if (!departure || !arrival) return;

  const { onGround, groundSpeed } = resumeSample;
  const standsAtArrival = isArrivalGroundContact({ atArrivalClose: isAtAirport(first, arrival), onGround, groundSpeed });
  // Whether the aircraft had already landed when the program ended. If it hadn't, but stands at the destination after the
  // restart, this counts as cheating.
  const wasOnGround = isStoppedOnGroundTelemetry(true, stored.lastGroundSpeedKts) || store.landingDetection.touchdownValid;
  const wasOnGroundThere = wasOnGround && isAtAirport(stored.lastNormalPosition, arrival);
  let step: SampleValidationResult = { state: stored, teleport: false, addedNm: 0, thresholdNm: 0 };
  for (const each of flight.resumeSamples) {
    const previous = step.state;
    const next = toPositionAndSpeed(each);
    // The aircraft's speed limits how far it can have flown. With `liveRecovery`, its current speed counts if that is higher than
    // the stored one.
    step = evaluateFlightValidationSample({
      state: previous,
      ...next,
      discontinuity: each === resumeSample,
      liveRecovery: true,
    });
    if (!step.teleport) continue;
    fail('TELEPORT', { at: next.position, previous, time: next.at, limitNm: step.thresholdNm });
    return;
  }
  if (standsAtArrival && !wasOnGroundThere) {
    fail('OFFLINE_ARRIVAL_LANDING', { at: first, previous: stored });
    return;
  }

  const at = step.state.lastValidatedAt ?? Date.now();
  store.updateFlightValidation(checkpointFlightValidation(step.state, at), true);
  flight.savedAt = at;
  flight.isAfterGap = false;
  flight.hasSeenFlight = true;
  flight.wasOnGround = flight.resumeSamples.at(-1)?.onGround ?? false;
  finishCheckAfterRestart(flight);
};
