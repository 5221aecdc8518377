/** An ordinary mission ends without pay. The server frees its aircraft and books what that costs the company's name. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { settlementPrepPhase } from '../state/missionSettlement.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { createOfMission } from '../state/ofMission.ts';
import { findAircraft, usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { useFlightScreen } from './flightScreen.ts';
import { closeWish, keepAsking, tellRefusal } from './openWish.ts';
import { mayEnd } from './ownFlight.ts';
import { learnPrice } from './settlementNews.ts';

/** What else follows from the wish: its answer may come late. */
const useBreakOff = createOfMission<{ readonly onEnd: () => void }>(() => ({ onEnd: () => undefined }));

/** The server has let the mission go. It may tell so late, and of a wish from before a restart. */
export const endBrokenOffMission = (offerToken: string | undefined, { economy }: { economy?: ServerEconomy } = {}): void => {
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  const { activeMission, abandonMission } = useMissionStore.getState();
  if (!activeMission || activeMission.token !== offerToken) return;
  if (useFlightScreen.getState().openWish?.kind === 'return') closeWish();
  // The flight may have been priced meanwhile.
  if (!mayEnd('givenUp')) return;
  // Nothing else may show for some time what the server books.
  if (!economy) usePlayerStore.getState().addReputation(-1);
  useBreakOff.getState().onEnd();
  abandonMission();
};

/** `onEnd` runs once it is over, before the mission is gone. */
export const breakOffMission = async (mission: ActiveMission, onEnd: () => void = () => undefined): Promise<void> => {
  const { token, selectedAircraftId } = mission;
  const aircraft = findAircraft(selectedAircraftId);
  // A leased aircraft has to be free first, and a flight that the server is pricing may be one that it will pay.
  const isPriced = settlementPrepPhase(useMissionStore.getState().settlementPrep) === 'PREPARING';
  const mustWait = isPriced || Boolean(aircraft?.lease_due_at);
  useBreakOff.setState({ onEnd });
  const end = () => endBrokenOffMission(token);
  if (!mustWait) end();
  if (!token || typeof selectedAircraftId !== 'number') {
    end();
    return;
  }
  await settle(window.v1API.missionLeaseAbandon(token, selectedAircraftId), {
    done: (freed) => endBrokenOffMission(token, freed),
    refused: async (failure) => {
      // Of anything else that it refuses the server holds nothing that would have to be freed.
      if (reasonOf(failure) !== 'OFFER_ALREADY_SETTLED') return end();
      if (useMissionStore.getState().activeMission?.token !== token) return;
      tellRefusal('mas_abandon_btn', failure, 'mas_abandon_paid');
      // It may have refused to pay before: now it has to be asked again.
      await learnPrice(mission, token).catch((error) => console.error('[abandon]', error));
    },
    unanswered: (failure) => {
      if (mustWait) keepAsking({ kind: 'return', ask: () => breakOffMission(mission, onEnd) }, failure);
    },
  });
};
