/**
 * Runs the player's flight as long as there is a mission, whichever tab is open. With each sample, the session first updates the
 * flight's times and judges the landing. Only then can the flight enter its next phase.
 */
import { exceedsCheckRideGForceLimit } from '../../rules/flight/crashJudgement.ts';
import { isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { createAircraftCrashHandler, failCheckRide } from '../flight/aircraftCrashes.ts';
import { isAircraftCheckPending } from '../flight/aircraftFitsMission.ts';
import { createAirportAndAircraftLookups, storesReadByLookups } from '../flight/airportAndAircraftLookups.ts';
import { createCruiseDetector } from '../flight/cruiseDetector.ts';
import { currentFlightStage, hasCurrentArrivalCompletionEligibility, mayEndCurrentFlight } from '../flight/currentFlightStage.ts';
import { createDepartureReservation } from '../flight/departure.ts';
import { followPricing } from '../flight/flightPricing.ts';
import { createFlightSoundsAndTrail } from '../flight/flightSoundsAndTrail.ts';
import { createFlightTimeCounter } from '../flight/flightTimeCounter.ts';
import { freezeFlightOnServerShutdown, useServerMaintenanceFreeze } from '../flight/freezeFlightOnServerShutdown.ts';
import { applyValidatedArrivalEffects } from '../flight/landingEffectOnAircraftWear.ts';
import { createLandingMusic } from '../flight/landingMusic.ts';
import { createLandingWatch } from '../flight/landingWatch.ts';
import type { MissionFailure } from '../flight/missionFailure.ts';
import { createMissionPhaseTracker } from '../flight/missionPhaseTracker.ts';
import { rerunOnStoreChanges, type StoreChangeReaction } from '../flight/rerunOnStoreChanges.ts';
import { createSecondLegStarter } from '../flight/secondLeg.ts';
import { isFlightOver, watchSimulatorConnection } from '../flight/simulatorDisconnects.ts';
import { createWishSender } from '../flight/unansweredWish.ts';
import { resetUnsavedFlightState, useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { requestSettlementPrepare, resumePayRequestAfterRestart } from '../settlement/priceAndReportLandedFlight.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settlementPrepPhase } from '../state/missionStorePayActions.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { flightConnectionHealth, useAuthorityStore, useServerAvailabilityStore } from '../state/serverAndSimulatorStatus.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';

const mission = useMissionStore.getState;
const link = useSimConnectStore.getState;
const flight = useUnsavedFlightState.getState;

/** Returns the newest sample, or null when it is too old or the simulator is paused. */
const seenNow = () => {
  const { flightData } = link();
  return !isSimulatorPaused() && isMissionTelemetryFresh(flightData, Date.now()) ? flightData : null;
};

const missionReactions: readonly StoreChangeReaction[] = [
  {
    // Stores when the flight began, by the computer's clock. Unlike `performance.now()`, this time is still valid after a
    // restart.
    watch: () => [mission().phase],
    run: () => {
      const { phase, landingDetection, changeProgress } = mission();
      const { flightStartAt } = landingDetection;
      if (phase === 'IN_FLIGHT') changeProgress('landingDetection', { flightStartAt: flightStartAt ?? Date.now() });
      if (phase !== 'IDLE') return;
      changeProgress('landingDetection', { flightStartAt: null });
      changeProgress('rewardTiming', { depGreenAt: null });
    },
  },
];

/** Stores when the aircraft first moved at the departure airport, and since when the player can report the flight. */
const timeReactions: readonly StoreChangeReaction[] = [
  {
    watch: () => [mission().phase, isSimulatorPaused(), link().flightData],
    run: () => {
      const { phase, rewardTiming, changeProgress, saveProgressSnapshot } = mission();
      if (phase !== 'AT_DEPARTURE' || rewardTiming.depGreenAt !== null || (seenNow()?.groundSpeed ?? 0) < 1) return;
      changeProgress('rewardTiming', { depGreenAt: Date.now() });
      void saveProgressSnapshot();
    },
  },
  {
    watch: () => [mission().canComplete],
    run: () => {
      const { activeMission, canComplete, rewardTiming, changeProgress, saveProgressSnapshot } = mission();
      if (!canComplete) {
        // A passed check ride can be reported after other flights, whose time must not count for it.
        if (!activeMission?.isCheckRide) changeProgress('rewardTiming', { completeBtnActivatedAt: null });
      } else if (rewardTiming.completeBtnActivatedAt === null) {
        changeProgress('rewardTiming', { completeBtnActivatedAt: Date.now() });
        void saveProgressSnapshot();
      }
    },
  },
];

const ARRIVAL_WAIT_MS = 60_000;
const ARRIVAL_TICK_MS = 5000;

const arrivalReactions: readonly StoreChangeReaction[] = [
  {
    // After a minute at the destination, asks the server again to price the flight, because whatever prevented the first request
    // might be over.
    watch: () => [mission().canComplete],
    run: () => {
      if (mission().canComplete) return undefined;
      const timer = setInterval(() => {
        const { landedAt } = flight();
        const hasWaited = landedAt !== null && Date.now() - landedAt >= ARRIVAL_WAIT_MS;
        if (hasWaited && mission().phase !== 'INTER_STOP') requestSettlementPrepare();
      }, ARRIVAL_TICK_MS);
      return () => clearInterval(timer);
    },
  },
  {
    watch: () => {
      const { flightData, simState, simSessionActive } = link();
      const { isAircraftMismatch, arrival, isCompleting, arrivalLandingEligible } = flight();
      const prepared = settlementPrepPhase(mission().settlementPrep);
      return [
        flightData,
        isSimulatorPaused(),
        simState,
        simSessionActive,
        prepared,
        isAircraftMismatch,
        arrival,
        isCompleting,
        arrivalLandingEligible,
      ];
    },
    run: () => {
      const { activeMission, settlementPrep, canComplete, setCanComplete } = mission();
      if (!activeMission || activeMission.isCheckRide || flight().isCompleting) return;
      if (settlementPrepPhase(settlementPrep) !== 'READY') return;
      const mayComplete = hasCurrentArrivalCompletionEligibility();
      if (mayComplete !== canComplete) setCanComplete(mayComplete);
    },
  },
];

/**
 * After a restart, goes on with a flight that had already stopped at the destination, so that the player doesn't have to land
 * again.
 */
const takeUpLanding = (): void => {
  const { settlementPrep, finishStartupRestoreValidation } = mission();
  const stage = currentFlightStage();
  if (!settlementPrep.requested || stage === 'FLYING' || stage === 'LANDED') return;
  finishStartupRestoreValidation();
  useUnsavedFlightState.setState({ arrivalLandingEligible: true });
};

/** Starts to follow the player's flight. To be called once for each mission. Returns the function that stops this. */
export const startFlightSession = (onMissionFailed: (failure: MissionFailure) => void): (() => void) => {
  resetUnsavedFlightState();
  resumePayRequestAfterRestart();
  takeUpLanding();
  // While the program was closed, the simulator might have been disconnected. The time limit for connecting it again begins only
  // now.
  if (mission().startupRestorePending) mission().changeProgress('rewardTiming', { lastConnAt: Date.now() });
  const music = createLandingMusic();
  const clock = createFlightTimeCounter();
  const departure = createDepartureReservation();
  const secondLeg = createSecondLegStarter();
  const crashes = createAircraftCrashHandler({ onMissionFailed, stopLandingMusic: music.stop });
  const { getMissionElapsedSeconds } = clock;
  const landing = createLandingWatch({ failFlightCrash: crashes.failFlightCrash, getMissionElapsedSeconds });

  const legReactions: readonly StoreChangeReaction[] = [
    {
      watch: () => {
        const { token, departure: from, arrival } = mission().activeMission ?? {};
        return [token, from, arrival];
      },
      run: () => {
        crashes.beginLeg();
        landing.beginLeg();
      },
    },
    {
      watch: () => [link().crash?.id, mission().activeMission?.token, mission().phase],
      run: crashes.judgeKnownCrashes,
    },
    {
      watch: () => [mission().activeMission?.id],
      run: () => () => {
        landing.stop();
        secondLeg.cancel();
      },
    },
    {
      watch: () => [flight().isCompleting],
      run: () => {
        if (flight().isCompleting) music.stop();
      },
    },
    { watch: () => [departure.leaseKey()], run: departure.forgetRefusal },
    createWishSender(),
  ];

  const sampleReactions: readonly StoreChangeReaction[] = [
    { watch: () => [isSimulatorPaused(), mission().activeMission?.id], run: clock.followPause },
    { watch: () => [link().flightData, isSimulatorPaused(), mission().activeMission], run: clock.count },
    {
      watch: () => [link().flightData, isSimulatorPaused(), mission().phase, flight().arrival],
      run: () => landing.recordLandingTelemetry(link().flightData),
    },
    ...timeReactions,
    createCruiseDetector(),
    {
      watch: () => {
        const { activeMission, phase } = mission();
        const leg = [activeMission?.id, activeMission?.departure, activeMission?.arrival];
        return [...leg, phase, link().simConnected, flightConnectionHealth(link()), isFlightOver()];
      },
      run: () => watchSimulatorConnection(onMissionFailed),
    },
    {
      watch: () => [link().flightData?.gForce, isSimulatorPaused()],
      run: () => {
        const { activeMission, phase, recordMissionGForceAtElapsed } = mission();
        const gForce = seenNow()?.gForce;
        if (!activeMission || !gForce) return;
        const elapsed = getMissionElapsedSeconds();
        if (elapsed !== null) recordMissionGForceAtElapsed(gForce, elapsed);
        if (!mayEndCurrentFlight('tooManyG') || flight().checkRideFailed || !exceedsCheckRideGForceLimit(gForce)) return;
        const context = directFlightIdentity(activeMission, phase);
        recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_FAILED', reason: 'CHECK_RIDE_G_FORCE', context });
        failCheckRide({ mission: activeMission, evidence: { cause: 'CHECK_RIDE_G_FORCE', gForce } }, onMissionFailed);
      },
    },
    {
      watch: () => [link().flightData?.verticalSpeed, isSimulatorPaused()],
      run: () => {
        const verticalSpeed = seenNow()?.verticalSpeed;
        const elapsed = verticalSpeed === undefined ? null : getMissionElapsedSeconds();
        if (verticalSpeed !== undefined && elapsed !== null) mission().recordMissionVerticalSpeed(verticalSpeed, elapsed);
      },
    },
    ...arrivalReactions,
  ];

  /** Whether the landing has been judged. Only after that is the server asked to price the flight. */
  const isJudged = (): boolean => mission().settlementPrep.requested;
  const isRightAircraft = (): boolean => !flight().isAircraftMismatch && (isJudged() || !isAircraftCheckPending(flight()));

  /** Stores that the aircraft has landed. To be called whenever a sample shows the aircraft standing at the destination. */
  const land = (): void => {
    const { activeMission, landingDetection: landing } = mission();
    const { landedAt, arrivalLandingEligible } = flight();
    const counts = isRightAircraft() && (activeMission?.isCheckRide || landing.touchdownValid || isJudged());
    if (counts && !arrivalLandingEligible) useUnsavedFlightState.setState({ arrivalLandingEligible: true });
    if (landing.flightStartAt !== null && landedAt === null) useUnsavedFlightState.setState({ landedAt: Date.now() });
    applyValidatedArrivalEffects();
  };

  const tracker = createMissionPhaseTracker(
    () => {
      const { activeMission, landingDetection } = mission();
      const { isCompleting, isAircraftMismatch, checkRideFailed } = flight();
      const hasCrashed = landingDetection.crashDetected === true;
      const isLostRide = activeMission?.isCheckRide === true && (isAircraftMismatch || checkRideFailed);
      return {
        blockCompletion: isCompleting || !isRightAircraft() || hasCrashed,
        freezeProgress: hasCrashed || isLostRide || isCompetitivePreDeparture(activeMission),
      };
    },
    {
      onDepartureReady: departure.isReady,
      onPrepare: requestSettlementPrepare,
      onComplete: () => requestSettlementPrepare(),
      onLandingMusic: music.playOnce,
      onLanding: land,
      onValidatedArrivalGroundContact: (isFinalArrival) => mission().grantPostArrivalGrace(isFinalArrival),
      onStartLeg2: secondLeg.start,
      onCheatDetected: (cheatWarning) => {
        music.block();
        useUnsavedFlightState.setState({ cheatWarning, hasFailed: true });
      },
    },
  );

  const stores = [
    useMissionStore,
    useSimConnectStore,
    useUnsavedFlightState,
    useServerMaintenanceFreeze,
    usePlayerStore,
    useAuthorityStore,
    useServerAvailabilityStore,
    ...storesReadByLookups,
  ];
  return combineCleanups([
    freezeFlightOnServerShutdown(),
    // `followPricing` must be called before `rerunOnStoreChanges`, because it restores `canComplete`. Otherwise the
    // reactions would delete the time since which the player can report the flight.
    followPricing(),
    rerunOnStoreChanges(
      [
        ...missionReactions,
        ...legReactions,
        ...createAirportAndAircraftLookups(),
        ...sampleReactions,
        ...tracker,
        ...createFlightSoundsAndTrail(),
      ],
      stores,
    ),
    music.dispose,
  ]);
};
