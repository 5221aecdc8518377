/**
 * Checks with each sample whether the aircraft can have flown from its last position to the new one, and adds up the flown
 * distance.
 */

import { distanceNm } from '../../rules/flight/greatCircle.ts';
import {
  checkpointFlightValidation,
  evaluateFlightValidationSample,
  FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
  markFlightValidationDisconnected,
  positionOfSample,
  toBaselineForNextSample,
  toPositionAndSpeed,
} from '../../rules/flight/resumableFlightValidation.ts';
import { validatesFlightMovement } from '../../rules/flight/rulesByMissionPhase.ts';
import {
  hasFiniteLiveValidationTelemetry,
  isMissionTelemetryFresh,
  isValidStartupFlightTelemetry,
  MISSION_TELEMETRY_FRESH_MS,
} from '../../rules/flight/telemetryChecks.ts';
import type { FlightValidation } from '../../rules/records/missionProgress.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { checkPositionAfterRestart } from './checkPositionAfterRestart.ts';
import { mayEndCurrentFlight } from './currentFlightStage.ts';
import type { OnFlightFailure } from './failFlight.ts';
import { finishCheckAfterRestart, isAtAirport, type TrackedFlight } from './trackedFlight.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

const saveCheckpoint = (flight: TrackedFlight, validation: FlightValidation, at: number): void => {
  useMissionStore.getState().updateFlightValidation(checkpointFlightValidation(validation, at), true);
  flight.savedAt = at;
};

/**
 * Records that the connection to the simulator or the backend is lost. After this gap, the aircraft is allowed to appear further
 * away.
 */
const noteLoss = (flight: TrackedFlight): void => {
  const { flightValidation, updateFlightValidation } = useMissionStore.getState();
  const now = Date.now();
  if (flight.hasSeenFlight && flightValidation.lastNormalPosition && flightValidation.disconnectedAt === null) {
    updateFlightValidation(checkpointFlightValidation(markFlightValidationDisconnected(flightValidation, now), now, 0), true);
  }
  flight.isAfterGap = true;
};

/** Resumes the tracking after a pause. The paused time and any movement during the pause don't count. */
const goOnAfterPause = (flight: TrackedFlight, sample: ReceivedFlightData): void => {
  const { phase, flightValidation } = useMissionStore.getState();
  const { lastNormalPosition: before } = flightValidation;
  const next = toPositionAndSpeed(sample);
  const hasStayed = before !== null && distanceNm(before, next.position) <= 0.5;
  if (validatesFlightMovement(phase)) {
    saveCheckpoint(flight, { ...flightValidation, ...toBaselineForNextSample(next) }, next.at);
    flight.isAfterGap = false;
    flight.hasSeenFlight = true;
  }
  flight.wasPaused = false;
  flight.skippedSample = sample;
  // If the aircraft was on the ground here before the pause, it had landed already. Otherwise the player has put it here during
  // the pause, and has to fly again.
  flight.mustFlyAgain =
    phase === 'APPROACHING_ARRIVAL' && sample.onGround && (flight.mustFlyAgain || !(flight.wasOnGround && hasStayed));
  flight.wasOnGround = sample.onGround;
};

const checkStep = (flight: TrackedFlight, sample: ReceivedFlightData, fail: OnFlightFailure): void => {
  const { flightValidation: state, updateFlightValidation } = useMissionStore.getState();
  const next = toPositionAndSpeed(sample);
  // The simulator sends no samples while it loads a flight.
  if (state.lastValidatedAt !== null && next.at - state.lastValidatedAt > MISSION_TELEMETRY_FRESH_MS) flight.isAfterGap = true;
  const step = evaluateFlightValidationSample({
    state,
    ...next,
    discontinuity: flight.isAfterGap || state.disconnectedAt !== null,
    liveRecovery: flight.hasSeenFlight,
  });
  if (step.teleport) {
    fail('TELEPORT', { at: next.position, previous: state, time: next.at, limitNm: step.thresholdNm });
    return;
  }
  const isDue = flight.isAfterGap || next.at - flight.savedAt >= FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS;
  if (isDue) saveCheckpoint(flight, step.state, next.at);
  else updateFlightValidation(step.state, false);
  flight.isAfterGap = false;
  flight.hasSeenFlight = true;
  flight.wasOnGround = sample.onGround;
};

/**
 * Follows the aircraft after a landing that counts. From then on, the player is allowed to move the aircraft anywhere. But after
 * a restart, the player can't report the flight until the aircraft has been seen at the destination again.
 */
const followArrived = (flight: TrackedFlight, sample: ReceivedFlightData): void => {
  const { arrival } = useUnsavedFlightState.getState();
  flight.wasPaused = false;
  flight.skippedSample = null;
  if (flight.awaitsResume && sample.onGround && arrival && isAtAirport(positionOfSample(sample), arrival))
    finishCheckAfterRestart(flight);
};

/** To be called whenever a sample arrives, before `advanceMissionPhase`. */
export const detectJumpsAndAddDistance = (flight: TrackedFlight, fail: OnFlightFailure): void => {
  const { activeMission: mission, phase, landingDetection } = useMissionStore.getState();
  const { flightData: sample, firstFlightReadyData } = useSimConnectStore.getState();
  if (!mission || flight.hasFailed || phase === 'IDLE' || phase === 'COMPLETED' || isSimulatorPaused()) return;
  // After a crash, the simulator begins a new flight, whose positions say nothing about the flight that has crashed.
  if (landingDetection.crashDetected) return;
  const isMoving = validatesFlightMovement(phase);
  if (isMoving && !sample) noteLoss(flight);
  if (!sample || !isMissionTelemetryFresh(sample, Date.now())) return;
  // The simulator reports arbitrary positions while the player is in its menus.
  if (sample.simStateAtReceipt === 0) return;

  const resumeSample = firstFlightReadyData ?? sample;
  const isUsable = flight.awaitsResume ? isValidStartupFlightTelemetry(resumeSample) : hasFiniteLiveValidationTelemetry(sample);
  if (!isUsable) return;
  if (!mayEndCurrentFlight('jump')) {
    followArrived(flight, sample);
    return;
  }
  // After a restart, `checkPositionAfterRestart` judges the aircraft's movement, even if the simulator was also paused.
  if (flight.wasPaused && !(flight.awaitsResume && isMoving)) goOnAfterPause(flight, sample);
  else if (sample.isSlewActive && phase !== 'AT_DEPARTURE') {
    fail('SLEW', { at: positionOfSample(sample), extra: { slew_active: true } });
  } else if (flight.awaitsResume) checkPositionAfterRestart(flight, sample, resumeSample, fail);
  else if (isMoving) checkStep(flight, sample, fail);
};
