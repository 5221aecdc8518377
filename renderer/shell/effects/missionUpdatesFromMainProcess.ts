/** Updates the page when the main process reports a change of the player's missions, whatever screen is open. */
import type { OperationConfirmedByServer, PassedCheckRide } from '../../../bridge/v1/missions.ts';
import { activeMissionShape } from '../../../rules/records/missionShapes.ts';
import type { MissionAcceptanceState } from '../../../rules/records/server/missionAcceptance.ts';
import { parseAndCheckJson } from '../../../rules/valueShapes.ts';
import { combineCleanups } from '../../combineCleanups.ts';
import { useCompetitiveContractStore } from '../../contracts/competitiveContractStore.ts';
import { endGivenUpMission } from '../../flight/giveUpGeneralMission.ts';
import { receiveUsedAircraft } from '../../market/aircraftPurchaseAndLeaseAnswers.ts';
import { acceptErrorText, findRunningAcceptance, tellOfferRefusal } from '../../offers/acceptOffer.ts';
import { endMissionOfReturnedContract } from '../../settlement/abandonCurrentMission.ts';
import { endPassedCheckRide } from '../../settlement/checkRidePass.ts';
import { sendEventWithinPage } from '../../state/eventsWithinPage.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { applyMovementProjection } from '../../state/movementProjection.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { tellPlayerWishOutcome } from '../../state/wishOutcomes.ts';
import { t } from '../../texts/texts.ts';
import { saveFlightBeforeLeaving } from '../signIn/useSignInStatus.ts';

const receiveAcceptance = (status: MissionAcceptanceState): void => {
  if (status.state === 'NONE') return;
  const { beginMissionAcceptance, activatePersistedMission, finishMissionAcceptance } = useMissionStore.getState();
  if (status.state === 'PENDING') {
    beginMissionAcceptance(status.missionId);
    return;
  }
  const mission = status.state === 'ACCEPTED' ? parseAndCheckJson(status.missionJson, activeMissionShape) : null;
  if (mission) activatePersistedMission(mission);
  finishMissionAcceptance(status.missionId);
  if (status.state === 'ACCEPTED') sendEventWithinPage('wl:email-added');
  else if (!findRunningAcceptance(status.missionId))
    tellOfferRefusal(status.missionId, acceptErrorText(status.code, status.message));
};

/** Applies the result of a request that the main process repeats until the server answers, such as the report of a crash. */
const receiveCompletion = (completed: OperationConfirmedByServer): void => {
  if (completed.kind === 'LEASE_ABANDON') {
    endGivenUpMission(completed.offerToken, completed.result);
    return;
  }
  if (completed.kind === 'COMPETITIVE_ABANDON') {
    endMissionOfReturnedContract(completed.contractId, completed.result);
    return;
  }
  if (completed.kind === 'USED_MARKET_PURCHASE') {
    const { listingId, result } = completed;
    sendEventWithinPage('wl:used-market-finalized', { listingId });
    receiveUsedAircraft(result, completed).then(
      (isSeen) => tellPlayerWishOutcome(isSeen ? null : `${t('cp_tx_ac_buy_used')}\n${t('ans_late_done')}`),
      (error) => console.error('[used aircraft]', error),
    );
    return;
  }
  const { economy, competitive } = completed.result;
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  if (competitive) {
    useCompetitiveContractStore.getState().applyReleasedContract(competitive.contract_id, competitive.contract);
  }
};

const receiveGrant = ({ offerToken, result, projection }: PassedCheckRide): void => {
  if (projection) applyMovementProjection(projection);
  endPassedCheckRide(offerToken, result);
};

export const followMissions = (): (() => void) => {
  const { v1API, appAPI } = window;
  const subscriptions = [
    v1API.onMissionAcceptanceState(receiveAcceptance),
    v1API.onDurableGameplayCompleted(receiveCompletion),
    v1API.onCheckRideGrantCompleted(receiveGrant),
    appAPI.onMissionCheckpointRequested(saveFlightBeforeLeaving),
  ];
  v1API.missionAcceptanceStatus().then(receiveAcceptance, () => undefined);
  return combineCleanups(subscriptions);
};
