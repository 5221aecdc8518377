/**
 * Gets the price of the flight from the main process. After a restart, the page asks for the price. Otherwise the main process
 * sends it as soon as the server has answered.
 */
import type { MissionPrepareInput } from '../../bridge/v1/missions.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { combineCleanups } from '../combineCleanups.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settlementPrepPhase } from '../state/missionStorePayActions.ts';
import { callWhenAuthorityPhaseBegins } from '../state/serverAndSimulatorStatus.ts';
import { hasCurrentArrivalCompletionEligibility } from './currentFlightStage.ts';
import { currentLandingGrade } from './landingGrades.ts';
import { showWishRefusal } from './unansweredWish.ts';

export const FLIGHT_TIME_COUNTING_RULE = 'COMPLETE_CLICK_V1';

/** Stores the price of the flight, whether it comes at once or late. */
export const storeFlightPrice = (offerToken: string, settlement: ServerSettlement | null): void => {
  if (!settlement) return;
  const ready = { state: 'READY', settlement, code: null } as const;
  useMissionStore.getState().applySettlementPrepStatus(offerToken, ready, hasCurrentArrivalCompletionEligibility());
};

/**
 * Stores that the server refuses to pay the flight, which can happen even after the server has set a price. The player can then
 * give up the mission.
 */
export const receivePayRefusal = (offerToken: string, code: string): void => {
  const { settlementPrep, refuseSettlement } = useMissionStore.getState();
  if (!refuseSettlement(offerToken, code) || settlementPrepPhase(settlementPrep) !== 'READY') return;
  // If the flight already had a price, the player expects the pay, and has to read about the refusal on any screen.
  const text = code === 'NO_SESSION' ? 'mas_settle_fail_no_session' : 'mas_settle_fail_body';
  showWishRefusal('mas_settle_fail_title', { code }, text, 'mas_refused');
};

/**
 * Returns what the server needs to price the flight, except for `blockSec`: that time can only be measured right after the
 * landing.
 */
export const describeFlightForPricing = (mission: ActiveMission, offerToken: string): MissionPrepareInput => ({
  offerToken,
  aircraftLocalId: mission.selectedAircraftId ?? 0,
  copilotHiredId: mission.copilotHiredId ?? null,
  xpElapsedSec: useMissionStore.getState().readXpTime(),
  timePolicy: FLIGHT_TIME_COUNTING_RULE,
  landingGrade: currentLandingGrade(),
});

/**
 * Asks the main process for the price of the flight, and stores the answer. If there is no price yet, the main process requests
 * it from the server.
 */
export const fetchFlightPrice = async (mission: ActiveMission, offerToken: string): Promise<void> => {
  const status = await window.v1API.missionPrepareStatus(describeFlightForPricing(mission, offerToken));
  useMissionStore.getState().applySettlementPrepStatus(offerToken, status, hasCurrentArrivalCompletionEligibility());
};

const resumePricing = async (): Promise<void> => {
  const { activeMission, settlementPrep, landingDetection, setCanComplete } = useMissionStore.getState();
  if (!activeMission || !settlementPrep.requested || landingDetection.crashDetected) return;
  const { token, isCompetitive, isCheckRide } = activeMission;
  if (!isCompetitive && !isCheckRide && settlementPrep.blockedCode === 'CREW_INVALID') return;
  // If the server has refused a promised pay, the page asks for no new price. With a new price, the player couldn't give up the
  // flight.
  if (settlementPrep.isPayRefused) return;
  // The server doesn't price check rides, nor missions without a token.
  if (isCheckRide || !token || settlementPrepPhase(settlementPrep) === 'READY') {
    setCanComplete(hasCurrentArrivalCompletionEligibility());
    return;
  }
  await fetchFlightPrice(activeMission, token);
};

const LOOK_AGAIN_MS = 5000;
/** The timer for the next request. There is only one timer, however often `ensurePriceRequested` is called. */
let lookAgain: ReturnType<typeof setTimeout> | undefined;

/**
 * Asks the main process for the price, and repeats this until the main process has stored the request, which can fail while the
 * disk is full. From then on, the main process itself keeps asking the server.
 */
export const ensurePriceRequested = (): void => {
  clearTimeout(lookAgain);
  resumePricing().catch(() => {
    clearTimeout(lookAgain);
    lookAgain = setTimeout(ensurePriceRequested, LOOK_AGAIN_MS);
  });
};

export const followPricing = (): (() => void) => {
  const subscriptions = [
    window.v1API.onMissionPrepareReady(({ offerToken, settlement }) => storeFlightPrice(offerToken, settlement)),
    window.v1API.onMissionPrepareBlocked(({ offerToken, code }) => receivePayRefusal(offerToken, code)),
    // Asks again when the save agrees with the server, because the main process might not have stored an earlier request.
    callWhenAuthorityPhaseBegins('READY', ensurePriceRequested),
  ];
  ensurePriceRequested();
  return combineCleanups([...subscriptions, () => clearTimeout(lookAgain)]);
};
