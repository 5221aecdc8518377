/** Asks the server for the price of a flight that has landed, and for its pay when the player reports it. */
import { isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { currentFlightStage, hasCurrentArrivalCompletionEligibility } from '../flight/currentFlightStage.ts';
import {
  describeFlightForPricing,
  ensurePriceRequested,
  FLIGHT_TIME_COUNTING_RULE,
  receivePayRefusal,
  storeFlightPrice,
} from '../flight/flightPricing.ts';
import { showWishRefusal } from '../flight/unansweredWish.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settlementPrepPhase } from '../state/missionStorePayActions.ts';
import { isWishStored, settle } from '../state/settle.ts';
import { requestCheckRideRating } from './checkRidePass.ts';
import { useFlightResult } from './completedFlightResult.ts';
import { captureFlightReport } from './flownFlight.ts';
import { requestFlightPay } from './requestFlightPay.ts';

const askForPrice = async (mission: ActiveMission, offerToken: string): Promise<void> => {
  const { landingDetection, markSettlementPrepRequested } = useMissionStore.getState();
  const { flightStartAt } = landingDetection;
  const flight = {
    ...describeFlightForPricing(mission, offerToken),
    ...(flightStartAt !== null && { blockSec: Math.max(0, Math.round((Date.now() - flightStartAt) / 1000)) }),
  };
  markSettlementPrepRequested();
  window.v1API.diagMark('preparePlanned');
  await settle(window.v1API.missionPrepareComplete(flight), {
    done: ({ settlement }) => storeFlightPrice(offerToken, settlement),
    refused: (failure) => receivePayRefusal(offerToken, readRefusalCode(failure)),
    // If the main process has stored the request, it keeps asking and tells the page the answer. Otherwise the page itself asks
    // again.
    unanswered: (failure) => {
      if (!isWishStored(failure)) ensurePriceRequested();
    },
  });
};

/**
 * Asks the server for the price of the landed flight. To be called whenever a sample shows the aircraft at the destination
 * airport and, from a minute after the landing, also every five seconds. `isRollingOut` is true if the newest sample shows the
 * aircraft rolling there.
 */
export const requestSettlementPrepare = (isRollingOut = false): void => {
  const { activeMission: mission, settlementPrep, setCanComplete, ...store } = useMissionStore.getState();
  const { isCompleting, checkRideFailed } = useUnsavedFlightState.getState();
  const { crashDetected, touchdownValid } = store.landingDetection;
  if (!mission || isCompleting || crashDetected || checkRideFailed) return;
  if (store.startupRestorePending) return;
  const hasArrived = touchdownValid && (isRollingOut || hasCurrentArrivalCompletionEligibility());
  if ((!settlementPrep.requested && !hasArrived) || isCompetitivePreDeparture(mission)) return;

  const { token, isCheckRide, isCompetitive, crewSnapshot } = mission;
  if (isCheckRide) {
    // A check ride needs no price. The player has passed it, whatever the simulator shows next.
    store.markSettlementPrepRequested();
    setCanComplete(true);
  } else if (!token) {
    // The server can't price a mission without a token, but the player can still report the landing.
    store.markSettlementPrepRequested();
    setCanComplete(hasCurrentArrivalCompletionEligibility());
  } else if (!isCompetitive && crewSnapshot?.state === 'SYNC_REQUIRED') {
    return;
  } else if (settlementPrep.ready && settlementPrep.settlement) {
    setCanComplete(hasCurrentArrivalCompletionEligibility());
  } else if (!settlementPrep.requested) {
    // An error here does no harm, because the main process asks again and tells the page the answer.
    askForPrice(mission, token).catch((error) => console.warn('[settlement]', error));
  }
};

/** Saves the report before the server is asked for the pay, because the flight time that is paid is taken from the report. */
const noteReport = (): Promise<boolean> => {
  const { report, settlementPrep, freezeXpTime } = useMissionStore.getState();
  if (report) return Promise.resolve(true);
  if (settlementPrep.settlement?.time_policy === FLIGHT_TIME_COUNTING_RULE) freezeXpTime(performance.now());
  return useMissionStore.getState().noteReport(captureFlightReport());
};

const report = async (mission: ActiveMission, isNoted: boolean): Promise<void> => {
  if (!mission.isCheckRide && !isNoted) throw new Error('COMPLETION_TIME_SAVE_FAILED');
  window.v1API.diagMark('doCompleteEntry');
  console.log('[doComplete] 시작:', mission.departure, '→', mission.arrival);
  const ask = mission.isCheckRide ? requestCheckRideRating : requestFlightPay;
  await ask(mission, () => reportFlight(mission));
};

/** Reports the flight, unless a report is under way. Called when the player clicks, and then again until the server answers. */
const reportFlight = async (mission: ActiveMission): Promise<void> => {
  const { activeMission, phase, setCanComplete } = useMissionStore.getState();
  const isOver = activeMission?.id !== mission.id || phase === 'COMPLETED';
  if (isOver || useUnsavedFlightState.getState().isCompleting) return;
  // `noteReport` must come before `setCanComplete(false)`, which resets a time that the report needs: `completeBtnActivatedAt`.
  const noting = noteReport();
  useUnsavedFlightState.setState({ isCompleting: true, landedAt: null });
  setCanComplete(false);
  try {
    await report(mission, await noting);
  } catch (error) {
    console.error('[MissionActive] doComplete 오류:', error);
    const code = error instanceof Error ? error.message : String(error);
    window.v1API.diagMark(`doCompleteError:${code}`);
    // If the flight is already paid but its result can't be shown, the mission simply ends.
    if (useFlightResult.getState().result === 'COMING') useMissionStore.getState().closeMission();
    else {
      void useMissionStore.getState().noteReport(null);
      showWishRefusal('mas_settle_fail_title', { code }, 'mas_settle_fail_body', 'mas_settle_fail_keep');
    }
  } finally {
    useUnsavedFlightState.setState({ isCompleting: false });
    const isBlocked = settlementPrepPhase(useMissionStore.getState().settlementPrep) === 'BLOCKED';
    if (!isBlocked && hasCurrentArrivalCompletionEligibility()) setCanComplete(true);
  }
};

/** To be called when the player clicks to report the flight. */
export const handleRealComplete = async (): Promise<void> => {
  const { activeMission: mission, canComplete, landingDetection } = useMissionStore.getState();
  const { checkRideFailed, isAircraftMismatch } = useUnsavedFlightState.getState();
  if (!mission || !canComplete || landingDetection.crashDetected || isCompetitivePreDeparture(mission)) return;
  const mayReport = mission.isCheckRide ? !checkRideFailed && !isAircraftMismatch : hasCurrentArrivalCompletionEligibility();
  if (!mayReport) return;
  await reportFlight(mission);
};

/** After a restart, goes on asking for the pay of a flight that the player had already reported. */
export const resumePayRequestAfterRestart = (): void => {
  const { activeMission: mission } = useMissionStore.getState();
  const stage = currentFlightStage();
  if (!mission || (stage !== 'REPORTED' && stage !== 'PAID')) return;
  useUnsavedFlightState.setState({ openWish: { kind: 'report', ask: () => reportFlight(mission) } });
};
