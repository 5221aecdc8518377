/** Records in the mission what happens on the player's flight. Most changes are saved at once. */
import type { StateCreator } from 'zustand';
import {
  allowCrewFlightsAfterLanding,
  updateCrewFlightPermission,
} from '../../rules/autonomous/crewFlightsDuringPlayerMission.ts';
import {
  createMissionXpTiming,
  freezeMissionXpTiming,
  getWholeSecondsEarningXp,
  observeMissionXpTiming,
  sampleMissionXpTiming,
} from '../../rules/flight/flightTimeEarningXp.ts';
import {
  checkpointFlightValidation,
  checkpointFlightValidationForShutdown,
  DEFAULT_FLIGHT_VALIDATION,
} from '../../rules/flight/resumableFlightValidation.ts';
import { validatesFlightMovement } from '../../rules/flight/rulesByMissionPhase.ts';
import type { MissionPhase } from '../../rules/records/mission.ts';
import type { FlightTimeForXp, MissionGForce } from '../../rules/records/missionProgress.ts';
import { createEmptyMissionProgress } from './missionProgress.ts';
import type { FlightActions, MapPoint, MissionState, MissionStore } from './missionStoreTypes.ts';
import { recordPhaseChange } from './playerFlightDiagnostics.ts';
import { isSimulatorPaused } from './simConnectStore.ts';
import { requestMissionSave, saveMission } from './writeMissionToSave.ts';

export const createFlightActions: StateCreator<MissionStore, [], [], FlightActions> = (set, get) => {
  const change = (changed: Partial<MissionState>, savedPhase?: MissionPhase) => {
    set(changed);
    saveMission(get(), savedPhase);
  };
  const recordHighest = (elapsedSeconds: number, highest: Partial<MissionGForce>) => {
    const { missionGForce } = get();
    const longest = Math.max(missionGForce.elapsedSeconds, elapsedSeconds);
    change({ missionGForce: { ...missionGForce, ...highest, elapsedSeconds: longest } });
  };
  const xpTiming = () => get().rewardTiming.xpTiming ?? createMissionXpTiming();
  const keepXpTiming = (timing: FlightTimeForXp) => get().changeProgress('rewardTiming', { xpTiming: timing });

  return {
    finishStartupRestoreValidation: () => set({ startupRestorePending: false }),
    updateFlightValidation: (flightValidation, persist) => {
      if (persist) change({ flightValidation });
      else set({ flightValidation });
    },
    setCanComplete: (canComplete) => set({ canComplete }),

    markMissionElapsedStarted: () => {
      const { activeMission, missionGForce } = get();
      if (activeMission && !missionGForce.elapsedStarted) change({ missionGForce: { ...missionGForce, elapsedStarted: true } });
    },
    recordMissionGForceAtElapsed: (gForce, elapsedSeconds) => {
      const { activeMission, missionGForce } = get();
      if (!activeMission || !(gForce > missionGForce.maxObserved)) return;
      recordHighest(elapsedSeconds, { maxObserved: gForce, maxObservedElapsedSeconds: elapsedSeconds });
    },
    recordMissionVerticalSpeed: (fpm, elapsedSeconds) => {
      const { activeMission, missionGForce } = get();
      const maxFpmObserved = Math.abs(Math.round(fpm));
      if (!activeMission || !(maxFpmObserved > missionGForce.maxFpmObserved)) return;
      recordHighest(elapsedSeconds, { maxFpmObserved, maxFpmElapsedSeconds: elapsedSeconds });
    },
    recordLandingFpmAtElapsed: (elapsedSeconds) => {
      if (get().activeMission) recordHighest(elapsedSeconds, { landingFpmElapsedSeconds: elapsedSeconds });
    },

    evaluateAiProgressTick: (tick) => {
      const { activeMission, aiProgressGate: before } = get();
      const { gate, mayAdvance } = updateCrewFlightPermission(before, activeMission, tick, Date.now());
      const spent =
        gate.preflightGraceRemainingSec !== before.preflightGraceRemainingSec ||
        gate.postArrivalGraceRemainingSec !== before.postArrivalGraceRemainingSec;
      if (spent) change({ aiProgressGate: gate });
      else set({ aiProgressGate: gate });
      return mayAdvance;
    },
    grantPostArrivalGrace: (isFinalArrival = true) => {
      const { activeMission, aiProgressGate: gate } = get();
      if (!activeMission || gate.postArrivalGraceGranted) return;
      change({ aiProgressGate: allowCrewFlightsAfterLanding(gate, isFinalArrival, Date.now()) });
    },
    blockAiProgressForInvalidResume: () => {
      const { activeMission, aiProgressGate: gate } = get();
      if (!activeMission || gate.blockedByInvalidResume) return;
      const noGrace = { preflightGraceRemainingSec: 0, postArrivalGraceRemainingSec: 0 };
      change({ aiProgressGate: { ...gate, ...noGrace, blockedByInvalidResume: true } }, 'IDLE');
    },

    setPhase: (phase, entering = DEFAULT_FLIGHT_VALIDATION) => {
      const { activeMission, phase: before, rewardTiming, flightValidation: known, flightTrail } = get();
      if (activeMission && phase !== before) recordPhaseChange(activeMission, before, phase);
      const takesOff = before === 'AT_DEPARTURE' && phase === 'IN_FLIGHT';
      const validation = phase === 'IN_FLIGHT' && before !== 'IN_FLIGHT' ? { ...entering } : known;
      const position = validation.lastNormalPosition;
      const trailStart: MapPoint[] = position ? [[position.lat, position.lon]] : [];
      change({
        phase,
        flightValidation: position ? checkpointFlightValidation(validation, Date.now()) : validation,
        flightTrail: takesOff ? trailStart : flightTrail,
        ...(phase === 'IDLE' && { rewardTiming: { ...rewardTiming, xpTiming: createMissionXpTiming() } }),
      });
    },
    rollbackDepartureAttempt: () => {
      const { activeMission, phase, rewardTiming } = get();
      if (!activeMission || !validatesFlightMovement(phase)) return;
      recordPhaseChange(activeMission, phase, 'AT_DEPARTURE');
      const { climbState, landingBgm, landingDetection, rewardTiming: noTiming } = createEmptyMissionProgress();
      const { lastConnAt } = rewardTiming;
      change({
        phase: 'AT_DEPARTURE',
        climbState,
        landingBgm,
        landingDetection,
        rewardTiming: { ...noTiming, lastConnAt, xpTiming: createMissionXpTiming() },
      });
    },
    changeProgress: (part, changed) => {
      const known = get()[part];
      const isNews = Object.entries(changed).some(([field, value]) => !Object.is(Reflect.get(known, field), value));
      if (isNews) set({ [part]: { ...known, ...changed } });
    },
    countXpTime: (allowed, mayStart) => {
      const { timing, isDue } = observeMissionXpTiming(xpTiming(), performance.now(), allowed, mayStart);
      keepXpTiming(timing);
      if (isDue) void get().saveProgressSnapshot();
    },
    readXpTime: () => {
      keepXpTiming(sampleMissionXpTiming(xpTiming(), performance.now()));
      return getWholeSecondsEarningXp(xpTiming());
    },
    freezeXpTime: (at) => keepXpTiming(freezeMissionXpTiming(xpTiming(), at)),
    saveProgressSnapshot: (shutdown = false) => {
      const { activeMission, flightValidation, startupRestorePending } = get();
      if (!activeMission) return undefined;
      const checkpoint = shutdown ? checkpointFlightValidationForShutdown : checkpointFlightValidation;
      // With each checkpoint, the ten minutes in which the flight can be resumed begin again. A mere restart must not prolong
      // them. So a restored flight gets a new checkpoint only after a sample has shown that the flight can go on, or while the
      // simulator is paused.
      const isSeen = !startupRestorePending || isSimulatorPaused();
      if (flightValidation.lastNormalPosition && isSeen) set({ flightValidation: checkpoint(flightValidation, Date.now()) });
      return requestMissionSave(get());
    },

    startLeg2: (landingGradeLeg1, entering = DEFAULT_FLIGHT_VALIDATION) => {
      const { activeMission: mission, aiProgressGate, flightValidation } = get();
      if (!mission) return;
      const { departure, arrival } = mission;
      const { firstTakeoffAt } = flightValidation;
      const grade = landingGradeLeg1 && { landingGradeLeg1 };
      change({
        activeMission: { ...mission, departure: arrival, arrival: departure, leg: 2, ...grade },
        phase: 'IN_FLIGHT',
        flightValidation: { ...entering, ...(firstTakeoffAt !== undefined && { firstTakeoffAt }) },
        aiProgressGate: { ...aiProgressGate, postArrivalGraceGranted: false, postArrivalGraceStartedAt: null },
        sbWaypoints: null,
        sbFixes: null,
      });
    },

    setSbNavlog: (sbFixes) => set({ sbFixes, sbWaypoints: sbFixes?.map(({ lat, lon }): MapPoint => [lat, lon]) ?? null }),
    setSbRouteInfo: (sbRouteInfo) => set({ sbRouteInfo }),
    addFlightTrailPoint: (point) => set(({ flightTrail }) => ({ flightTrail: [...flightTrail, point] })),
  };
};
