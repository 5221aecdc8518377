/**
 * Runs the player's flight as long as there is a mission, whichever tab is open. The list of steps at the end of this file shows
 * what happens with each sample from the simulator.
 */
import { exceedsCheckRideGForceLimit } from '../../rules/flight/crashJudgement.ts';
import { isOnFirstLeg } from '../../rules/flight/rulesByMissionPhase.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { createAircraftCrashHandler, failCheckRide } from '../flight/aircraftCrashes.ts';
import { isAircraftCheckPending } from '../flight/aircraftFitsMission.ts';
import { createAirportAndAircraftLookups } from '../flight/airportAndAircraftLookups.ts';
import { createCruiseDetector } from '../flight/cruiseDetector.ts';
import { currentFlightStage, hasCurrentArrivalCompletionEligibility, mayEndCurrentFlight } from '../flight/currentFlightStage.ts';
import { createDepartureReservation } from '../flight/departure.ts';
import { followPricing } from '../flight/flightPricing.ts';
import { addTrailPoint, createFlightSounds } from '../flight/flightSoundsAndTrail.ts';
import { countExperience, createFlightTimeCounter } from '../flight/flightTimeCounter.ts';
import { freezeFlightOnServerShutdown } from '../flight/freezeFlightOnServerShutdown.ts';
import { applyValidatedArrivalEffects } from '../flight/landingEffectOnAircraftWear.ts';
import { createLandingMusic } from '../flight/landingMusic.ts';
import { createLandingWatch } from '../flight/landingWatch.ts';
import type { MissionFailure } from '../flight/missionFailure.ts';
import { createMissionPhaseTracker } from '../flight/missionPhaseTracker.ts';
import { createSecondLegStarter } from '../flight/secondLeg.ts';
import { createConnectionWatch } from '../flight/simulatorDisconnects.ts';
import { createWishSender } from '../flight/unansweredWish.ts';
import { resetUnsavedFlightState, useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { requestSettlementPrepare, resumePayRequestAfterRestart } from '../settlement/priceAndReportLandedFlight.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settlementPrepPhase } from '../state/missionStorePayActions.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { runAfterEachChange } from './runAfterEachChange.ts';

const mission = useMissionStore.getState;
const link = useSimConnectStore.getState;
const flight = useUnsavedFlightState.getState;

/** Returns the newest sample, or null when it is too old or the simulator is paused. */
const seenNow = () => {
  const { flightData } = link();
  return !isSimulatorPaused() && isMissionTelemetryFresh(flightData, Date.now()) ? flightData : null;
};

/** Stores when the flight began, by the computer's clock. Unlike `performance.now()`, this time is still valid after a restart. */
const storeFlightStart = (): void => {
  const { phase, landingDetection, changeProgress } = mission();
  const { flightStartAt } = landingDetection;
  if (phase === 'IN_FLIGHT') changeProgress('landingDetection', { flightStartAt: flightStartAt ?? Date.now() });
  if (phase !== 'IDLE') return;
  changeProgress('landingDetection', { flightStartAt: null });
  changeProgress('rewardTiming', { depGreenAt: null });
};

/** Stores when the aircraft first moved at the departure airport. */
const storeFirstMovement = (): void => {
  const { phase, rewardTiming, changeProgress, saveProgressSnapshot } = mission();
  if (phase !== 'AT_DEPARTURE' || rewardTiming.depGreenAt !== null || (seenNow()?.groundSpeed ?? 0) < 1) return;
  changeProgress('rewardTiming', { depGreenAt: Date.now() });
  void saveProgressSnapshot();
};

const recordHighestValues = (getMissionElapsedSeconds: () => number | null): void => {
  const sample = seenNow();
  const elapsed = sample && getMissionElapsedSeconds();
  if (!sample || elapsed === null) return;
  mission().recordMissionGForceAtElapsed(sample.gForce, elapsed);
  mission().recordMissionVerticalSpeed(sample.verticalSpeed, elapsed);
};

const failCheckRideAboveGForceLimit = (onMissionFailed: (failure: MissionFailure) => void): void => {
  const { activeMission, phase } = mission();
  const gForce = seenNow()?.gForce ?? 0;
  if (!activeMission || !exceedsCheckRideGForceLimit(gForce)) return;
  if (!mayEndCurrentFlight('tooManyG') || flight().checkRideFailed) return;
  const context = directFlightIdentity(activeMission, phase);
  recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_FAILED', reason: 'CHECK_RIDE_G_FORCE', context });
  failCheckRide({ mission: activeMission, evidence: { cause: 'CHECK_RIDE_G_FORCE', gForce } }, onMissionFailed);
};

/** Whether the landing has been judged. Only after that is the server asked to price the flight. */
const isJudged = (): boolean => mission().settlementPrep.requested;
const isRightAircraft = (): boolean => !flight().isAircraftMismatch && (isJudged() || !isAircraftCheckPending(flight()));

/** Asks the server to price the flight while the aircraft still rolls, so that the player waits less. */
const askForPriceEarly = (): void => {
  const { activeMission } = mission();
  if (!activeMission?.isCheckRide && !isOnFirstLeg(activeMission) && isRightAircraft()) requestSettlementPrepare(true);
};

/** Stores when the aircraft first stopped at the destination. */
const storeLandingTime = (): void => {
  const { flightStartAt } = mission().landingDetection;
  if (flightStartAt !== null && flight().landedAt === null) useUnsavedFlightState.setState({ landedAt: Date.now() });
};

/** Stores that the aircraft has landed, and asks the server to price the flight. */
const land = (): void => {
  const { activeMission, landingDetection, grantPostArrivalGrace } = mission();
  const isFinal = !isOnFirstLeg(activeMission);
  const isRight = isRightAircraft();
  const counts = isRight && (activeMission?.isCheckRide || landingDetection.touchdownValid || isJudged());
  if (counts && !flight().arrivalLandingEligible) useUnsavedFlightState.setState({ arrivalLandingEligible: true });
  storeLandingTime();
  applyValidatedArrivalEffects();
  grantPostArrivalGrace(isFinal);
  if (isFinal && isRight) requestSettlementPrepare();
};

/** Stores since when the player can report the flight. */
const storeReportableSince = (): void => {
  const { activeMission, canComplete, rewardTiming, changeProgress, saveProgressSnapshot } = mission();
  if (!canComplete) {
    // A passed check ride can be reported after other flights, whose time must not count for it.
    if (!activeMission?.isCheckRide) changeProgress('rewardTiming', { completeBtnActivatedAt: null });
  } else if (rewardTiming.completeBtnActivatedAt === null) {
    changeProgress('rewardTiming', { completeBtnActivatedAt: Date.now() });
    void saveProgressSnapshot();
  }
};

/** Lets the player report the flight once it has a price, but only while the aircraft is at the destination. */
const allowReport = (): void => {
  const { activeMission, settlementPrep, canComplete, setCanComplete } = mission();
  if (!activeMission || activeMission.isCheckRide || flight().isCompleting) return;
  if (settlementPrepPhase(settlementPrep) !== 'READY') return;
  const mayComplete = hasCurrentArrivalCompletionEligibility();
  if (mayComplete !== canComplete) setCanComplete(mayComplete);
};

const ARRIVAL_WAIT_MS = 60_000;
const ARRIVAL_TICK_MS = 5000;

/**
 * After a minute at the destination, asks the server again to price the flight, because whatever prevented the first request might
 * be over.
 */
const askForPriceAgain = (): void => {
  const { canComplete, phase } = mission();
  const { landedAt } = flight();
  const hasWaited = landedAt !== null && Date.now() - landedAt >= ARRIVAL_WAIT_MS;
  if (hasWaited && !canComplete && phase !== 'INTER_STOP') requestSettlementPrepare();
};

/** Goes on with the flight after a restart of the game. */
const takeUpFlight = (): void => {
  const { settlementPrep, aiProgressGate, finishStartupRestoreValidation, changeProgress } = mission();
  const stage = currentFlightStage();
  // If the aircraft had already stopped at the destination, the player doesn't have to land again.
  if (settlementPrep.requested && stage !== 'FLYING' && stage !== 'LANDED') {
    finishStartupRestoreValidation();
    useUnsavedFlightState.setState({ arrivalLandingEligible: true });
  }
  // While the program was closed, the simulator might have been disconnected. The time limit for connecting it again begins only
  // now.
  if (mission().startupRestorePending) changeProgress('rewardTiming', { lastConnAt: Date.now() });
  // If the aircraft was at an impossible position after a restart, the mission can't be completed any more, not even by flying it
  // again.
  if (aiProgressGate.blockedByInvalidResume) useUnsavedFlightState.setState({ cheatWarning: 'unseen', hasFailed: true });
};

/** Starts to follow the player's flight. To be called once for each mission. Returns the function that stops this. */
export const startFlightSession = (onMissionFailed: (failure: MissionFailure) => void): (() => void) => {
  resetUnsavedFlightState();
  resumePayRequestAfterRestart();
  takeUpFlight();
  const lookups = createAirportAndAircraftLookups();
  const music = createLandingMusic();
  const sounds = createFlightSounds();
  const departure = createDepartureReservation();
  const wishes = createWishSender();
  const connection = createConnectionWatch(onMissionFailed);
  const crashes = createAircraftCrashHandler(onMissionFailed);
  const { count: countFlightTime, getMissionElapsedSeconds } = createFlightTimeCounter();
  const landing = createLandingWatch({ failFlightCrash: crashes.failFlightCrash, getMissionElapsedSeconds });
  const secondLeg = createSecondLegStarter(() => {
    crashes.beginLeg();
    landing.beginLeg();
  });

  // All steps run with each sample, and when a value in the list of `runAfterEachChange.ts` has changed. It makes no difference if
  // they run again with the same sample.
  const steps = [
    lookups.storeAnswers,
    // What the sample shows is recorded and judged, in any order.
    storeFlightStart,
    storeFirstMovement,
    countFlightTime,
    () => recordHighestValues(getMissionElapsedSeconds),
    () => failCheckRideAboveGForceLimit(onMissionFailed),
    crashes.judgeKnownCrashes,
    landing.judge,
    connection.follow,
    createCruiseDetector(),
    // Only then can the flight enter its next phase.
    createMissionPhaseTracker({
      STANDS_AT_DEPARTURE: departure.begin,
      // The screen then says that the player has to land again, because the game hasn't seen this landing.
      HAS_TO_FLY_AGAIN: storeLandingTime,
      ROLLS_OUT: askForPriceEarly,
      ROLLS_SLOWLY: music.playOnce,
      HAS_ARRIVED: land,
      FLIES_BACK: secondLeg.start,
    }),
    // What follows from this, in any order.
    countExperience,
    addTrailPoint,
    sounds.fadeMusicBeforeLanding,
    allowReport,
    storeReportableSince,
    music.stopAfterFlight,
    departure.followLease,
    wishes.follow,
  ];
  const timer = setInterval(askForPriceAgain, ARRIVAL_TICK_MS);
  return combineCleanups([
    freezeFlightOnServerShutdown(),
    // `followPricing` must be called before the steps run, because it restores `canComplete`. Otherwise `storeReportableSince`
    // would delete the time since which the player can report the flight.
    followPricing(),
    runAfterEachChange(steps),
    ...[lookups, landing, secondLeg, connection, wishes, sounds, music].map(({ end }) => end),
    () => clearInterval(timer),
  ]);
};
