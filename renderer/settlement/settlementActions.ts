/** What the flight and its screen ask for once the aircraft is down: first the price of the flight, then its pay. */
import { isArrivalPrepareGroundContact } from '../../rules/flight/groundContact.ts';
import { isMissionTelemetryFresh } from '../../rules/flight/telemetryChecks.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/telemetry.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { useFlightScreen } from '../flight/flightScreen.ts';
import { tellRefusal } from '../flight/openWish.ts';
import { currentStage, hasCurrentArrivalCompletionEligibility } from '../flight/ownFlight.ts';
import { COUNTED_AT_CLICK, describeFlight, ensurePreparation, receivePrice, refusePay } from '../flight/settlementNews.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isTakenUp, settle } from '../state/settle.ts';
import { isPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { passCheckRide } from './checkRidePass.ts';
import { completeFlight } from './completeFlight.ts';
import { useCompletion } from './completion.ts';
import { reportNow } from './flownFlight.ts';

/** A claimed contract counts only once the server has seen it begin. */
const isUnstarted = ({ isCompetitive, competitiveStartedAt }: ActiveMission): boolean =>
  isCompetitive === true && !competitiveStartedAt;

/** The newest sample itself shows the aircraft rolling out. That it does so at the arrival, the caller has checked. */
const isRollingOut = (rollout: ReceivedFlightData | undefined): boolean => {
  const { flightData } = useSimConnectStore.getState();
  return (
    rollout !== undefined &&
    rollout === flightData &&
    !isPaused() &&
    isMissionTelemetryFresh(rollout, Date.now()) &&
    isArrivalPrepareGroundContact({ ...rollout, atArrivalClose: true })
  );
};

const askForPrice = async (mission: ActiveMission, offerToken: string): Promise<void> => {
  const { landingDetection, markSettlementPrepRequested } = useMissionStore.getState();
  const { flightStartAt } = landingDetection;
  const flight = {
    ...describeFlight(mission, offerToken),
    ...(flightStartAt !== null && { blockSec: Math.max(0, Math.round((Date.now() - flightStartAt) / 1000)) }),
  };
  markSettlementPrepRequested();
  window.v1API.diagMark('preparePlanned');
  await settle(window.v1API.missionPrepareComplete(flight), {
    done: ({ settlement }) => receivePrice(offerToken, settlement),
    refused: (failure) => refusePay(offerToken, reasonOf(failure)),
    // What it has written down the main process asks for again, and tells of the answer.
    unanswered: (failure) => {
      if (!isTakenUp(failure)) ensurePreparation();
    },
  });
};

/**
 * Has the server work out the pay. Called with every sample at the arrival, and every five seconds from a minute
 * after the landing on. `rollout` is the sample that shows the aircraft rolling out there.
 */
export const requestSettlementPrepare = (rollout?: ReceivedFlightData): void => {
  const { activeMission: mission, settlementPrep, setCanComplete, ...store } = useMissionStore.getState();
  const { isCompleting, checkRideFailed } = useFlightScreen.getState();
  const { crashDetected, touchdownValid } = store.landingDetection;
  if (!mission || isCompleting || crashDetected || checkRideFailed) return;
  if (store.startupRestorePending) return;
  const hasArrived = touchdownValid && (isRollingOut(rollout) || hasCurrentArrivalCompletionEligibility());
  if ((!settlementPrep.requested && !hasArrived) || isUnstarted(mission)) return;

  const { token, isCheckRide, isCompetitive, crewSnapshot } = mission;
  if (isCheckRide) {
    // The check ride has passed, whatever the simulator shows next.
    store.markSettlementPrepRequested();
    setCanComplete(true);
  } else if (!token) {
    // No server could price it. What has landed stays landed all the same.
    store.markSettlementPrepRequested();
    setCanComplete(hasCurrentArrivalCompletionEligibility());
  } else if (!isCompetitive && crewSnapshot?.state === 'SYNC_REQUIRED') {
    return;
  } else if (settlementPrep.ready && settlementPrep.settlement) {
    setCanComplete(hasCurrentArrivalCompletionEligibility());
  } else if (!settlementPrep.requested) {
    // Whatever goes wrong now, the main process asks again and tells of the answer.
    askForPrice(mission, token).catch((error) => console.warn('[settlement]', error));
  }
};

/** The save holds the report before anybody asks for its pay: the server pays for the seconds that stand there. */
const noteReport = (): Promise<boolean> => {
  const { report, settlementPrep, freezeXpTime } = useMissionStore.getState();
  if (report) return Promise.resolve(true);
  if (settlementPrep.settlement?.time_policy === COUNTED_AT_CLICK) freezeXpTime(performance.now());
  return useMissionStore.getState().noteReport(reportNow());
};

const report = async (mission: ActiveMission, isNoted: boolean): Promise<void> => {
  const reportAgain = () => reportFlight(mission);
  if (mission.isCheckRide) await passCheckRide(mission, reportAgain);
  else if (isNoted) await completeFlight(mission, reportAgain);
  else throw new Error('COMPLETION_TIME_SAVE_FAILED');
};

/** One report at a time: the player's, or that of a flight whose first one has no answer yet. */
const reportFlight = async (mission: ActiveMission): Promise<void> => {
  const { activeMission, phase, setCanComplete } = useMissionStore.getState();
  const isOver = activeMission?.id !== mission.id || phase === 'COMPLETED';
  if (isOver || useFlightScreen.getState().isCompleting) return;
  // With the times as they are: they end with the button.
  const noting = noteReport();
  useFlightScreen.setState({ isCompleting: true, landedAt: null });
  setCanComplete(false);
  try {
    await report(mission, await noting);
  } catch (error) {
    console.error('[flight] completion:', error);
    const code = error instanceof Error ? error.message : String(error);
    window.v1API.diagMark(`doCompleteError:${code}`);
    // It is over, but there is nothing to show of it.
    if (useCompletion.getState().result === 'COMING') useMissionStore.getState().closeMission();
    else {
      void useMissionStore.getState().noteReport(null);
      tellRefusal('mas_settle_fail_title', { code }, 'mas_settle_fail_body', 'mas_settle_fail_keep');
    }
  } finally {
    useFlightScreen.setState({ isCompleting: false });
    const isBlocked = settlementPrepPhase(useMissionStore.getState().settlementPrep) === 'BLOCKED';
    if (!isBlocked && hasCurrentArrivalCompletionEligibility()) setCanComplete(true);
  }
};

/** The player's click. */
export const handleRealComplete = async (): Promise<void> => {
  const { activeMission: mission, canComplete, landingDetection } = useMissionStore.getState();
  const { checkRideFailed, isAircraftMismatch } = useFlightScreen.getState();
  if (!mission || !canComplete || landingDetection.crashDetected || isUnstarted(mission)) return;
  const mayReport = mission.isCheckRide ? !checkRideFailed && !isAircraftMismatch : hasCurrentArrivalCompletionEligibility();
  if (!mayReport) return;
  await reportFlight(mission);
};

/** A flight that was reported before the program ended: for its pay the player has nothing more to do. */
export const takeUpReport = (): void => {
  const { activeMission: mission } = useMissionStore.getState();
  const stage = currentStage();
  if (!mission || (stage !== 'REPORTED' && stage !== 'PAID')) return;
  useFlightScreen.setState({ openWish: { kind: 'report', ask: () => reportFlight(mission) } });
};
