/** Claims a contract for the player's company. The server decides who was first. */
import { competitiveClaimToMission } from '../../rules/missions/missionFromClaimedContract.ts';
import type { AirportNameAndPosition } from '../../rules/records/airports.ts';
import type { CompetitiveClaim, CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { settle } from '../state/settle.ts';
import { checkForUnansweredContractClaim } from '../state/unansweredContractClaim.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { fetchMetars } from '../weather/fetchMetars.ts';
import { getCachedMetar } from '../weather/metarCache.ts';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';

type Ends = readonly [departure: AirportNameAndPosition, arrival: AirportNameAndPosition];

/**
 * Sends one request for each airport's weather. An airport without a weather report gets a neighbouring airport's report, but one
 * request can do this for only one airport.
 */
export const fetchRouteWeather = async (ends: Ends): Promise<void> => {
  await Promise.all(ends.map((place) => fetchMetars([place.icao], getUtcNow(), false, place)));
};

const expectWeather = ({ dep_icao, arr_icao }: CompetitiveContract) => {
  const [departure, arrival] = [dep_icao, arr_icao].map((icao) => getCachedMetar(icao)?.flightCat);
  return departure && arrival ? { departure, arrival } : null;
};

export type ClaimOutcome =
  | { readonly kind: 'claimed' }
  | { readonly kind: 'refused'; readonly code: string }
  /** No answer came, but the server might have booked the claim. If it has, the contract becomes the active mission later. */
  | { readonly kind: 'unanswered' }
  /** The server wasn't asked, because the player has a mission already, or is accepting one. */
  | { readonly kind: 'nothing' };

/**
 * After a claim without an answer, waits until the board no longer offers the contract. Then asks the server again whether this
 * company has it. Any earlier, the server might not have booked the claim yet.
 */
const lookOnceTaken = (contractId: string): void => {
  const stop = useCompetitiveContractStore.subscribe(({ contracts }) => {
    const isOpen = contracts.some(({ contract_id, status }) => contract_id === contractId && status === 'AVAILABLE');
    if (isOpen) return;
    stop();
    checkForUnansweredContractClaim();
  });
};

const LONGEST_WAIT_MS = 3000;

/** Returns the key that marks this claim as under way in the mission store. Meanwhile, no other mission can be accepted. */
export const toContractClaimId = ({ contract_id }: CompetitiveContract): string => `competitive:${contract_id}`;

/** `aircraftId` is the aircraft's id in the save, not on the server. */
export const claimContractForCompany = async (
  contract: CompetitiveContract,
  aircraftId: number,
  ends: Ends,
): Promise<ClaimOutcome> => {
  const { beginMissionAcceptance, finishMissionAcceptance, acceptMission } = useMissionStore.getState();
  const key = toContractClaimId(contract);
  if (!beginMissionAcceptance(key)) return { kind: 'nothing' };
  try {
    // The claim waits for the weather only a few seconds, since other companies want the contract, too.
    const weather = fetchRouteWeather(ends).catch((error) => console.warn('[contracts] no weather:', error));
    await Promise.race([weather, new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_MS))]);
    const wait = (): ClaimOutcome => {
      checkForUnansweredContractClaim();
      lookOnceTaken(contract.contract_id);
      return { kind: 'unanswered' };
    };
    return await settle<CompetitiveClaim, ClaimOutcome>(window.v1API.competitiveContractClaim(contract.contract_id, aircraftId), {
      done: async (claim) => {
        const isAccepted = await acceptMission({
          ...competitiveClaimToMission(claim, aircraftId),
          listedReward: contract.current_base_reward,
          expectedWeather: expectWeather(contract),
        });
        return isAccepted ? { kind: 'claimed' } : wait();
      },
      refused: (failure) => {
        const code = readRefusalCode(failure);
        if (code === 'MISSION_IN_PROGRESS') checkForUnansweredContractClaim();
        return { kind: 'refused', code };
      },
      unanswered: wait,
    });
  } finally {
    finishMissionAcceptance(key);
  }
};
