/**
 * Everything that goes on while the player has a mission, in the order that each sample takes: the landing, the times,
 * the limits, the arrival, and then the phases. It needs no screen, and goes on behind the other tabs.
 */
import { exceedsCheckRideGForceLimit } from '../../rules/flight/crashJudgement.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import { endAll } from '../endAll.ts';
import { isAircraftUnclear } from '../flight/aircraftCheck.ts';
import { applyValidatedArrivalEffects } from '../flight/arrivalEffects.ts';
import { createClimbWatch } from '../flight/climb.ts';
import { createCrashJudge, failCheckRide } from '../flight/crashes.ts';
import { createDeparture } from '../flight/departure.ts';
import { isFlightOver, watchConnection } from '../flight/disconnects.ts';
import { createFlightReference, flightReferenceStores } from '../flight/flightReference.ts';
import { resetFlightScreen, useFlightScreen } from '../flight/flightScreen.ts';
import { createLandingMusic } from '../flight/landingMusic.ts';
import { createLandingWatch } from '../flight/landingWatch.ts';
import { createMissionClock } from '../flight/missionClock.ts';
import type { MissionFailure } from '../flight/missionFailure.ts';
import { createMissionTracker } from '../flight/missionTracker.ts';
import { createWishSender } from '../flight/openWish.ts';
import { currentStage, hasCurrentArrivalCompletionEligibility, mayEnd } from '../flight/ownFlight.ts';
import { type Reaction, startReactions } from '../flight/reactions.ts';
import { createSecondLeg } from '../flight/secondLeg.ts';
import { followPreparation } from '../flight/settlementNews.ts';
import { followShutdownFreeze, useServerMaintenanceFreeze } from '../flight/shutdownFreeze.ts';
import { createSurroundings } from '../flight/surroundings.ts';
import { requestSettlementPrepare, takeUpReport } from '../settlement/settlementActions.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/flightDiagnostics.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { isPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { flightConnectionHealth, useAuthorityStore, useServerAvailabilityStore } from '../state/statusStores.ts';

const mission = useMissionStore.getState;
const link = useSimConnectStore.getState;
const screen = useFlightScreen.getState;

/** The newest sample, while it shows the present. */
const seenNow = () => {
  const { flightData } = link();
  return !isPaused() && isMissionTelemetryFresh(flightData, Date.now()) ? flightData : null;
};

const missionReactions: readonly Reaction[] = [
  {
    // When the flight has begun: by the clock on the wall, which the save understands after a restart.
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

/** The first movement at the departure, and the moment from which the flight can be reported. */
const timeReactions: readonly Reaction[] = [
  {
    watch: () => [mission().phase, isPaused(), link().flightData],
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
      const { canComplete, rewardTiming, changeProgress, saveProgressSnapshot } = mission();
      if (!canComplete) {
        changeProgress('rewardTiming', { completeBtnActivatedAt: null });
      } else if (rewardTiming.completeBtnActivatedAt === null) {
        changeProgress('rewardTiming', { completeBtnActivatedAt: Date.now() });
        void saveProgressSnapshot();
      }
    },
  },
];

const ARRIVAL_WAIT_MS = 60_000;
const ARRIVAL_TICK_MS = 5000;

const arrivalReactions: readonly Reaction[] = [
  {
    // The aircraft has stood at the arrival for a minute: whatever held the request up may be over.
    watch: () => [mission().canComplete],
    run: () => {
      if (mission().canComplete) return undefined;
      const timer = setInterval(() => {
        const { landedAt } = screen();
        const hasWaited = landedAt !== null && Date.now() - landedAt >= ARRIVAL_WAIT_MS;
        if (hasWaited && mission().phase !== 'INTER_STOP') requestSettlementPrepare();
      }, ARRIVAL_TICK_MS);
      return () => clearInterval(timer);
    },
  },
  {
    watch: () => {
      const { flightData, simState, simSessionActive } = link();
      const { isAircraftMismatch, arrival, isCompleting, arrivalLandingEligible } = screen();
      const prepared = settlementPrepPhase(mission().settlementPrep);
      return [
        flightData,
        isPaused(),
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
      if (!activeMission || activeMission.isCheckRide || screen().isCompleting) return;
      if (settlementPrepPhase(settlementPrep) !== 'READY') return;
      const mayComplete = hasCurrentArrivalCompletionEligibility();
      if (mayComplete !== canComplete) setCanComplete(mayComplete);
    },
  },
];

/** It has stood at the arrival before the program ended, and the rest is the server's: nobody needs the simulator for it. */
const takeUpLanding = (): void => {
  const { settlementPrep, finishStartupRestoreValidation } = mission();
  const stage = currentStage();
  if (!settlementPrep.requested || stage === 'FLYING' || stage === 'LANDED') return;
  finishStartupRestoreValidation();
  useFlightScreen.setState({ arrivalLandingEligible: true });
};

/** Until the function that it gives is called. Once for each mission's screen. */
export const startFlightSession = (onMissionFailed: (failure: MissionFailure) => void): (() => void) => {
  resetFlightScreen();
  takeUpReport();
  takeUpLanding();
  // Nobody could see the simulator while the program was closed: it has its time to come back.
  if (mission().startupRestorePending) mission().changeProgress('rewardTiming', { lastConnAt: Date.now() });
  const music = createLandingMusic();
  const clock = createMissionClock();
  const departure = createDeparture();
  const secondLeg = createSecondLeg();
  const crashes = createCrashJudge({ onMissionFailed, stopLandingMusic: music.stop });
  const { getMissionElapsedSeconds } = clock;
  const landing = createLandingWatch({ failFlightCrash: crashes.failFlightCrash, getMissionElapsedSeconds });

  const legReactions: readonly Reaction[] = [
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
      watch: () => [screen().isCompleting],
      run: () => {
        if (screen().isCompleting) music.stop();
      },
    },
    { watch: () => [departure.leaseKey()], run: departure.forgetRefusal },
    createWishSender(),
  ];

  const sampleReactions: readonly Reaction[] = [
    { watch: () => [isPaused(), mission().activeMission?.id], run: clock.followPause },
    { watch: () => [link().flightData, isPaused(), mission().activeMission], run: clock.count },
    {
      watch: () => [link().flightData, isPaused(), mission().phase, screen().arrival],
      run: () => landing.recordLandingTelemetry(link().flightData),
    },
    ...timeReactions,
    createClimbWatch(),
    {
      watch: () => {
        const { activeMission, phase } = mission();
        const leg = [activeMission?.id, activeMission?.departure, activeMission?.arrival];
        return [...leg, phase, link().simConnected, flightConnectionHealth(link()), isFlightOver()];
      },
      run: () => watchConnection(onMissionFailed),
    },
    {
      watch: () => [link().flightData?.gForce, isPaused()],
      run: () => {
        const { activeMission, phase, recordMissionGForceAtElapsed } = mission();
        const gForce = seenNow()?.gForce;
        if (!activeMission || !gForce) return;
        const elapsed = getMissionElapsedSeconds();
        if (elapsed !== null) recordMissionGForceAtElapsed(gForce, elapsed);
        const isFlown = phase !== 'IDLE' && !screen().checkRideFailed;
        if (!mayEnd('tooManyG') || !isFlown || !exceedsCheckRideGForceLimit(gForce)) return;
        const context = directFlightIdentity(activeMission, phase);
        recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_FAILED', reason: 'CHECK_RIDE_G_FORCE', context });
        failCheckRide({ mission: activeMission, evidence: { cause: 'CHECK_RIDE_G_FORCE', gForce } }, onMissionFailed);
      },
    },
    {
      watch: () => [link().flightData?.verticalSpeed, isPaused()],
      run: () => {
        const verticalSpeed = seenNow()?.verticalSpeed;
        const elapsed = verticalSpeed === undefined ? null : getMissionElapsedSeconds();
        if (verticalSpeed !== undefined && elapsed !== null) mission().recordMissionVerticalSpeed(verticalSpeed, elapsed);
      },
    },
    ...arrivalReactions,
  ];

  /** Once its price has been asked for, the landing has been judged. */
  const isJudged = (): boolean => mission().settlementPrep.requested;
  const isRightAircraft = (): boolean => !screen().isAircraftMismatch && (isJudged() || !isAircraftUnclear(screen()));

  /** With every sample of the stop. */
  const land = (): void => {
    const { activeMission, landingDetection: landing } = mission();
    const { landedAt, arrivalLandingEligible } = screen();
    const counts = isRightAircraft() && (activeMission?.isCheckRide || landing.touchdownValid || isJudged());
    if (counts && !arrivalLandingEligible) useFlightScreen.setState({ arrivalLandingEligible: true });
    if (landing.flightStartAt !== null && landedAt === null) useFlightScreen.setState({ landedAt: Date.now() });
    applyValidatedArrivalEffects();
  };

  const tracker = createMissionTracker(
    () => {
      const { activeMission, landingDetection } = mission();
      const { isCompleting, isAircraftMismatch, checkRideFailed } = screen();
      const hasCrashed = landingDetection.crashDetected === true;
      const isLostRide = activeMission?.isCheckRide === true && (isAircraftMismatch || checkRideFailed);
      const isUnstarted = activeMission?.isCompetitive === true && !activeMission.competitiveStartedAt;
      return {
        blockCompletion: isCompleting || !isRightAircraft() || hasCrashed,
        freezeProgress: hasCrashed || isLostRide || isUnstarted,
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
        useFlightScreen.setState({ cheatWarning, hasFailed: true });
      },
    },
  );

  const stores = [
    useMissionStore,
    useSimConnectStore,
    useFlightScreen,
    useServerMaintenanceFreeze,
    usePlayerStore,
    useAuthorityStore,
    useServerAvailabilityStore,
    ...flightReferenceStores,
  ];
  return endAll([
    followShutdownFreeze(),
    // This must run before the reactions: until the flight can be reported, they forget since when the player has waited.
    followPreparation(),
    startReactions(
      [...missionReactions, ...legReactions, ...createFlightReference(), ...sampleReactions, ...tracker, ...createSurroundings()],
      stores,
    ),
    music.dispose,
  ]);
};
