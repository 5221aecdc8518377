/** How far the server has got with the pay of the flight: asked once after a restart, told from then on. */

import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { hasCurrentArrivalCompletionEligibility } from './arrivalEligibility.ts';

const takeUpPreparation = async (): Promise<void> => {
  const { activeMission, settlementPrep, landingDetection, setCanComplete } = useMissionStore.getState();
  if (!activeMission || !settlementPrep.requested || landingDetection.crashDetected) return;
  const { token, isCompetitive, isCheckRide, selectedAircraftId, copilotHiredId } = activeMission;
  if (!isCompetitive && !isCheckRide && settlementPrep.blockedCode === 'CREW_INVALID') return;
  if (settlementPrepPhase(settlementPrep) === 'READY') {
    setCanComplete(hasCurrentArrivalCompletionEligibility());
    return;
  }
  if (!token) return;
  const status = await window.v1API.missionPrepareStatus({
    offerToken: token,
    timePolicy: 'COMPLETE_CLICK_V1',
    aircraftLocalId: selectedAircraftId ?? 0,
    copilotHiredId: copilotHiredId ?? null,
  });
  useMissionStore.getState().applySettlementPrepStatus(token, status, hasCurrentArrivalCompletionEligibility());
};

export const followPreparation = (): (() => void) => {
  const apply = useMissionStore.getState().applySettlementPrepStatus;
  const subscriptions = [
    window.v1API.onMissionPrepareReady(({ offerToken, settlement }) => {
      apply(offerToken, { state: 'READY', settlement, code: null }, hasCurrentArrivalCompletionEligibility());
    }),
    window.v1API.onMissionPrepareBlocked(({ offerToken, code }) => {
      apply(offerToken, { state: 'BLOCKED', settlement: null, code }, hasCurrentArrivalCompletionEligibility());
    }),
  ];
  // Without an answer the news will tell.
  takeUpPreparation().catch(() => undefined);
  return () => {
    for (const unsubscribe of subscriptions) unsubscribe();
  };
};
