/** Ends a flight that has crashed. The server decides what the crash costs. */
import { CRASH_FAILS_MISSION_FROM_PLAYER_LEVEL, canJudgeMissionCrash } from '../../rules/flight/crashJudgement.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { cancelCheckRide } from './cancelCheckRide.ts';
import { mayEndCurrentFlight } from './currentFlightStage.ts';
import { storeFlightPrice } from './flightPricing.ts';
import type { MissionFailure } from './missionFailure.ts';
import { keepSendingWish, showWishRefusal } from './unansweredWish.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

export const failCheckRide = (failure: MissionFailure, onMissionFailed: (failure: MissionFailure) => void): void => {
  useUnsavedFlightState.setState({ checkRideFailed: true });
  useMissionStore.getState().setCanComplete(false);
  const { token } = failure.mission;
  if (!token) return;
  onMissionFailed(failure);
  cancelCheckRide(token).catch((error) => console.error('[check ride]', error));
};

export const createAircraftCrashHandler = (onMissionFailed: (failure: MissionFailure) => void) => {
  /** True while a crash is being handled, so that further reports of the same crash are ignored. */
  let isEnding = false;
  let handledId = useSimConnectStore.getState().crash?.id;

  /** Clears the recorded crash, because the server had already priced the flight when the aircraft crashed. */
  const undo = (token: string, settlement: ServerSettlement, wasValid: boolean): void => {
    const landing = { crashDetected: false, crashDetectedAt: undefined, touchdownValid: wasValid };
    useMissionStore.getState().changeProgress('landingDetection', landing);
    isEnding = false;
    storeFlightPrice(token, settlement);
  };

  const report = async (mission: ActiveMission, evidence: CrashEvidence, wasValid: boolean): Promise<void> => {
    // The main process reports a crash to the server only if the save holds it.
    const saved = await Promise.resolve(useMissionStore.getState().saveProgressSnapshot()).catch(() => false);
    const { token, selectedAircraftId } = mission;
    if (useMissionStore.getState().activeMission?.token !== token) return;
    if (token && typeof saved === 'object') {
      undo(token, saved.readySettlement, wasValid);
      return;
    }
    const wait = (cause: Pick<V1Failure, 'code' | 'message'>) =>
      keepSendingWish({ kind: 'crash', ask: () => report(mission, evidence, wasValid) }, cause, 'mas_mission_fail_crash');
    const refuse = (cause: Pick<V1Failure, 'code' | 'message'>) => {
      useUnsavedFlightState.setState({ isReportRefused: true });
      showWishRefusal('mas_mission_fail_title', cause, 'mas_mission_fail_crash', 'mas_refused');
    };
    if (saved === false) wait({ code: 'MISSION_NOT_SAVED' });
    else if (!token || selectedAircraftId === undefined) refuse({ code: 'NO_OFFER' });
    else {
      await settle(window.v1API.missionCrash(token, selectedAircraftId, evidence), {
        // Nothing to do here: the main process tells the page that the mission has ended, even after a restart.
        done: () => undefined,
        refused: refuse,
        unanswered: wait,
      });
    }
  };

  /** Lets a beginner try again: after a crash, the simulator offers the same flight from its beginning. */
  const forgive = (): void => {
    const { changeProgress, saveProgressSnapshot } = useMissionStore.getState();
    changeProgress('landingDetection', { crashForgiven: true });
    void saveProgressSnapshot();
  };

  /**
   * Ends the flight as crashed. Returns false when the crash can't be judged yet, and has to be reported again later.
   * `occurredAt` is in milliseconds since the epoch.
   */
  const failFlightCrash = (evidence: CrashEvidence = { cause: 'CRASH' }, occurredAt?: number): false | undefined => {
    const { activeMission: mission, phase, flightValidation, landingDetection: landing } = useMissionStore.getState();
    if (!mission || phase === 'IDLE' || !mayEndCurrentFlight('crash') || isEnding) return undefined;
    if (!mission.isCheckRide) {
      const isBeginner = usePlayerStore.getState().level < CRASH_FAILS_MISSION_FROM_PLAYER_LEVEL;
      const isJudged = landing.crashDetected || canJudgeMissionCrash(phase, flightValidation, occurredAt);
      if (isBeginner && isJudged) forgive();
      if (isBeginner) return undefined;
      if (!isJudged) return false;
    }
    isEnding = true;
    const wasValid = landing.touchdownValid === true;
    // `Date.now()` would be too coarse, because this time is compared with the time at which the server's price arrived.
    const { crashDetectedAt = performance.timeOrigin + performance.now() } = landing;
    const { changeProgress, setCanComplete } = useMissionStore.getState();
    changeProgress('landingDetection', { crashDetected: true, crashDetectedAt, touchdownValid: false });
    useUnsavedFlightState.setState({ landedAt: null });
    setCanComplete(false);
    if (mission.isCheckRide) {
      void useMissionStore.getState().saveProgressSnapshot();
      failCheckRide({ mission, evidence }, onMissionFailed);
    } else {
      report(mission, evidence, wasValid).catch((error) => console.error('[crash]', error));
    }
    return undefined;
  };

  return {
    failFlightCrash,
    /** Judges a crash that the simulator has newly reported, and one that the save still holds after a restart. */
    judgeKnownCrashes: (): void => {
      const { crash } = useSimConnectStore.getState();
      if (crash && crash.id !== handledId) {
        if (failFlightCrash({ cause: 'SIMULATOR' }, crash.occurredAt) !== false) handledId = crash.id;
      }
      if (useMissionStore.getState().landingDetection.crashDetected) failFlightCrash();
    },
    /** To be called when the way back of a round trip begins, so that an earlier crash doesn't count for it. */
    beginLeg: (): void => {
      isEnding = false;
      handledId = useSimConnectStore.getState().crash?.id;
    },
  };
};
