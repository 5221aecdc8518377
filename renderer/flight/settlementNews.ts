/** How far the server has got with the pay of the flight: asked once after a restart, told from then on. */
import type { MissionPrepareInput } from '../../bridge/v1/missions.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { whenPhaseIs } from '../state/statusStores.ts';
import { currentLandingGrade } from './landingGrades.ts';
import { tellRefusal } from './openWish.ts';
import { hasCurrentArrivalCompletionEligibility } from './ownFlight.ts';

export const COUNTED_AT_CLICK = 'COMPLETE_CLICK_V1';

/** Told at once, or late. */
export const receivePrice = (offerToken: string, settlement: ServerSettlement | null): void => {
  if (!settlement) return;
  const ready = { state: 'READY', settlement, code: null } as const;
  useMissionStore.getState().applySettlementPrepStatus(offerToken, ready, hasCurrentArrivalCompletionEligibility());
};

/** The server won't pay the flight, whatever it had promised: the mission can be given up. */
export const refusePay = (offerToken: string, code: string): void => {
  const { settlementPrep, refuseSettlement } = useMissionStore.getState();
  if (!refuseSettlement(offerToken, code) || settlementPrepPhase(settlementPrep) !== 'READY') return;
  // Whoever had been promised his pay learns it wherever he is.
  const text = code === 'NO_SESSION' ? 'mas_settle_fail_no_session' : 'mas_settle_fail_body';
  tellRefusal('mas_settle_fail_title', { code }, text, 'mas_refused');
};

/** By what the server prices the flight, however long after its landing. */
export const describeFlight = (mission: ActiveMission, offerToken: string): MissionPrepareInput => ({
  offerToken,
  aircraftLocalId: mission.selectedAircraftId ?? 0,
  copilotHiredId: mission.copilotHiredId ?? null,
  xpElapsedSec: useMissionStore.getState().readXpTime(),
  timePolicy: COUNTED_AT_CLICK,
  landingGrade: currentLandingGrade(),
});

/** Has the flight priced, unless it is, and takes over what the server says. */
export const learnPrice = async (mission: ActiveMission, offerToken: string): Promise<void> => {
  const status = await window.v1API.missionPrepareStatus(describeFlight(mission, offerToken));
  useMissionStore.getState().applySettlementPrepStatus(offerToken, status, hasCurrentArrivalCompletionEligibility());
};

const takeUpPreparation = async (): Promise<void> => {
  const { activeMission, settlementPrep, landingDetection, setCanComplete } = useMissionStore.getState();
  if (!activeMission || !settlementPrep.requested || landingDetection.crashDetected) return;
  const { token, isCompetitive, isCheckRide } = activeMission;
  if (!isCompetitive && !isCheckRide && settlementPrep.blockedCode === 'CREW_INVALID') return;
  // Priced anew, the flight would hold the player to a pay that he doesn't get.
  if (settlementPrep.isPayRefused) return;
  // No server prices a check ride, or a mission without a token.
  if (isCheckRide || !token || settlementPrepPhase(settlementPrep) === 'READY') {
    setCanComplete(hasCurrentArrivalCompletionEligibility());
    return;
  }
  await learnPrice(activeMission, token);
};

const LOOK_AGAIN_MS = 5000;
/** One for all who have asked. */
let lookAgain: ReturnType<typeof setTimeout> | undefined;

/** The main process asks the server until there is an answer, once it has written that down: on a full disk it can't. */
export const ensurePreparation = (): void => {
  clearTimeout(lookAgain);
  takeUpPreparation().catch(() => {
    clearTimeout(lookAgain);
    lookAgain = setTimeout(ensurePreparation, LOOK_AGAIN_MS);
  });
};

export const followPreparation = (): (() => void) => {
  const subscriptions = [
    window.v1API.onMissionPrepareReady(({ offerToken, settlement }) => receivePrice(offerToken, settlement)),
    window.v1API.onMissionPrepareBlocked(({ offerToken, code }) => refusePay(offerToken, code)),
    // Before that the main process may not even have noted what the page had asked for.
    whenPhaseIs('READY', ensurePreparation),
  ];
  ensurePreparation();
  return () => {
    clearTimeout(lookAgain);
    for (const unsubscribe of subscriptions) unsubscribe();
  };
};
