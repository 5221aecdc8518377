/** Ends a flight that has crashed. The server decides what the crash costs. */
import { CRASH_JUDGED_FROM_LEVEL, canJudgeMissionCrash } from '../../rules/flight/crashJudgement.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { MissionFailure } from '../mission/missionFailure.ts';
import { useCompetitiveContractStore } from '../planning/contracts/competitiveContractStore.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { hasCurrentArrivalCompletionEligibility } from './arrivalEligibility.ts';
import { cancelCheckRide } from './cancelCheckRide.ts';
import { useFlightScreen } from './flightScreen.ts';
import { useSimConnectStore } from './simConnectStore.ts';

interface Needs {
  readonly onMissionFailed: (failure: MissionFailure) => void;
  readonly stopLandingMusic: () => void;
}

/** The arrival of an ordinary mission is paid: nothing can take that back. */
export const isCompletionPending = (): boolean => {
  const { activeMission, settlementPrep } = useMissionStore.getState();
  return activeMission !== null && !activeMission.isCheckRide && settlementPrepPhase(settlementPrep) === 'READY';
};

export const failCheckRide = (failure: MissionFailure, onMissionFailed: Needs['onMissionFailed']): void => {
  useFlightScreen.setState({ checkRideFailed: true });
  useMissionStore.getState().setCanComplete(false);
  const { token } = failure.mission;
  if (!token) return;
  onMissionFailed(failure);
  cancelCheckRide(token).catch((error) => console.error('[check ride]', error));
};

export const createCrashJudge = ({ onMissionFailed, stopLandingMusic }: Needs) => {
  /** A crash is being dealt with: later signs of it say nothing new. */
  let isEnding = false;
  let handledId = useSimConnectStore.getState().crash?.id;

  /** The server had settled the flight before it crashed. */
  const undo = (token: string, settlement: ServerSettlement, wasValid: boolean): void => {
    const { changeProgress, applySettlementPrepStatus } = useMissionStore.getState();
    changeProgress('landingDetection', { crashDetected: false, crashDetectedAt: undefined, touchdownValid: wasValid });
    isEnding = false;
    const mayComplete = hasCurrentArrivalCompletionEligibility();
    applySettlementPrepStatus(token, { state: 'READY', settlement, code: null }, mayComplete);
  };

  const report = async (mission: ActiveMission, evidence: CrashEvidence): Promise<void> => {
    const { token, selectedAircraftId } = mission;
    if (!token || selectedAircraftId === undefined) return;
    const answer = await window.v1API.missionCrash(token, selectedAircraftId, evidence).catch(() => null);
    if (!answer?.ok) {
      useFlightScreen.setState({ returnError: answer?.code ?? 'NETWORK_ERROR' });
      return;
    }
    const { economy, reputation_delta: reputationDelta, competitive } = answer.data;
    usePlayerStore.getState().applyServerEconomy(economy);
    if (competitive) {
      useCompetitiveContractStore.getState().applyReleasedContract(competitive.contract_id, competitive.contract);
    }
    if (useMissionStore.getState().activeMission?.token !== token) return;
    onMissionFailed({ mission, evidence, reputationDelta, noticeOfferToken: token });
    useMissionStore.getState().abandonMission();
  };

  const settle = async (mission: ActiveMission, evidence: CrashEvidence, wasValid: boolean): Promise<void> => {
    const saved = await useMissionStore.getState().saveProgressSnapshot();
    const { token } = mission;
    if (useMissionStore.getState().activeMission?.token !== token || saved === false) return;
    if (token && typeof saved === 'object') undo(token, saved.readySettlement, wasValid);
    else await report(mission, evidence);
  };

  /** False: it can't be judged yet, and should be shown again. `occurredAt` in milliseconds since the epoch. */
  const failFlightCrash = (evidence: CrashEvidence = { cause: 'CRASH' }, occurredAt?: number): false | undefined => {
    const { activeMission: mission, phase, flightValidation, landingDetection: landing } = useMissionStore.getState();
    if (!mission || phase === 'IDLE' || phase === 'COMPLETED' || isCompletionPending() || isEnding) return undefined;
    if (!mission.isCheckRide) {
      if (usePlayerStore.getState().level < CRASH_JUDGED_FROM_LEVEL) return undefined;
      if (!landing.crashDetected && !canJudgeMissionCrash(phase, flightValidation, occurredAt)) return false;
    }
    isEnding = true;
    const wasValid = landing.touchdownValid === true;
    // As exact as the time of the settlement, with which it is compared.
    const { crashDetectedAt = performance.timeOrigin + performance.now() } = landing;
    const { changeProgress, setCanComplete } = useMissionStore.getState();
    changeProgress('landingDetection', { crashDetected: true, crashDetectedAt, touchdownValid: false });
    useFlightScreen.setState({ landedAt: null });
    setCanComplete(false);
    stopLandingMusic();
    if (mission.isCheckRide) {
      void useMissionStore.getState().saveProgressSnapshot();
      failCheckRide({ mission, evidence }, onMissionFailed);
    } else {
      settle(mission, evidence, wasValid).catch((error) => console.error('[crash]', error));
    }
    return undefined;
  };

  return {
    failFlightCrash,
    /** What the simulator reports, and a crash that the save still holds. */
    judgeKnownCrashes: (): void => {
      const { crash } = useSimConnectStore.getState();
      if (crash && crash.id !== handledId) {
        if (failFlightCrash({ cause: 'SIMULATOR' }, crash.occurredAt) !== false) handledId = crash.id;
      }
      if (useMissionStore.getState().landingDetection.crashDetected) failFlightCrash();
    },
    /** A crash from before isn't one of this leg. */
    beginLeg: (): void => {
      isEnding = false;
      handledId = useSimConnectStore.getState().crash?.id;
    },
  };
};
