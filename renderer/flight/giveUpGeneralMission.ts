/**
 * Gives up a mission that is neither a contract nor a check ride. The server pays nothing, frees the aircraft, and lowers the
 * company's reputation.
 */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settlementPrepPhase } from '../state/missionStorePayActions.ts';
import { createOfMission } from '../state/ofMission.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { mayEndCurrentFlight } from './currentFlightStage.ts';
import { fetchFlightPrice } from './flightPricing.ts';
import { clearAnsweredWish, keepSendingWish, showWishRefusal } from './unansweredWish.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/** Keeps `onEnd` until the mission ends, because the server can take long to confirm that the mission is given up. */
const useOnEnd = createOfMission<{ readonly onEnd: () => void }>(() => ({ onEnd: () => undefined }));

/**
 * Ends the mission that has this token, if it is still the player's mission. The server's answer can come so late that the
 * mission has ended already.
 */
export const endGivenUpMission = (offerToken: string | undefined, { economy }: { economy?: ServerEconomy } = {}): void => {
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  const { activeMission, abandonMission } = useMissionStore.getState();
  if (!activeMission || activeMission.token !== offerToken) return;
  if (useUnsavedFlightState.getState().openWish?.kind === 'return') clearAnsweredWish();
  // If the server has priced the flight meanwhile, the mission can't be given up any more.
  if (!mayEndCurrentFlight('givenUp')) return;
  // Without `economy`, the server's new reputation isn't known yet, so the page lowers the reputation itself.
  if (!economy) usePlayerStore.getState().addReputation(-1);
  useOnEnd.getState().onEnd();
  abandonMission();
};

/** Gives up the mission. `onEnd` is called when the mission ends, just before it is removed from the store. */
export const giveUpGeneralMission = async (mission: ActiveMission, onEnd: () => void = () => undefined): Promise<void> => {
  const { token, selectedAircraftId } = mission;
  const aircraft = findAircraft(selectedAircraftId);
  // If the aircraft is leased, the server has to free it before the mission ends. If the server is pricing the flight, the flight
  // might still be paid. In both cases, the mission stays until the server has answered.
  const isPriced = settlementPrepPhase(useMissionStore.getState().settlementPrep) === 'PREPARING';
  const mustWait = isPriced || Boolean(aircraft?.lease_due_at);
  useOnEnd.setState({ onEnd });
  const end = () => endGivenUpMission(token);
  if (!mustWait) end();
  if (!token || typeof selectedAircraftId !== 'number') {
    end();
    return;
  }
  await settle(window.v1API.missionLeaseAbandon(token, selectedAircraftId), {
    done: (freed) => endGivenUpMission(token, freed),
    refused: async (failure) => {
      // Any refusal except "OFFER_ALREADY_SETTLED" means that the server has no aircraft to free, so the mission can end.
      if (readRefusalCode(failure) !== 'OFFER_ALREADY_SETTLED') return end();
      if (useMissionStore.getState().activeMission?.token !== token) return;
      showWishRefusal('mas_abandon_btn', failure, 'mas_abandon_paid');
      // The server has settled the flight, but the page might not have the price yet, so it asks for the price.
      await fetchFlightPrice(mission, token).catch((error) => console.error('[abandon]', error));
    },
    unanswered: (failure) => {
      if (mustWait) keepSendingWish({ kind: 'return', ask: () => giveUpGeneralMission(mission, onEnd) }, failure);
    },
  });
};
