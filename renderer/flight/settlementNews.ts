/** How far the server has got with the pay of the flight: asked once after a restart, told from then on. */
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useAuthorityStore } from '../state/statusStores.ts';
import { tellRefusal } from './openWish.ts';
import { hasCurrentArrivalCompletionEligibility } from './ownFlight.ts';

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

const takeUpPreparation = async (): Promise<void> => {
  const { activeMission, settlementPrep, landingDetection, setCanComplete } = useMissionStore.getState();
  if (!activeMission || !settlementPrep.requested || landingDetection.crashDetected) return;
  const { token, isCompetitive, isCheckRide, selectedAircraftId, copilotHiredId } = activeMission;
  if (!isCompetitive && !isCheckRide && settlementPrep.blockedCode === 'CREW_INVALID') return;
  // Priced anew, the flight would hold the player to a pay that he doesn't get.
  if (settlementPrep.isPayRefused) return;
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
  // Without an answer the news will tell.
  const ask = () => void takeUpPreparation().catch(() => undefined);
  const subscriptions = [
    window.v1API.onMissionPrepareReady(({ offerToken, settlement }) => receivePrice(offerToken, settlement)),
    window.v1API.onMissionPrepareBlocked(({ offerToken, code }) => refusePay(offerToken, code)),
    // Before that the main process may not even have noted what the page had asked for.
    useAuthorityStore.subscribe(({ status }, before) => {
      if (status.phase === 'READY' && before.status.phase !== 'READY') ask();
    }),
  ];
  ask();
  return () => {
    for (const unsubscribe of subscriptions) unsubscribe();
  };
};
