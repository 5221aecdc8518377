/** Takes a contract for the player's company. The server decides who was first. */
import { competitiveClaimToMission } from '../../../rules/missions/competitiveMission.ts';
import type { AirportPlace } from '../../../rules/records/airports.ts';
import type { CompetitiveContract } from '../../../rules/records/competitive.ts';
import { fetchMetars } from '../../hub/weather/fetchMetars.ts';
import { getCachedMetar } from '../../hub/weather/metarCache.ts';
import { useMissionStore } from '../../state/missionStore.ts';

type Ends = readonly [departure: AirportPlace, arrival: AirportPlace];

/** Each for itself, so that the nearest station may stand in. */
export const fetchWeatherOf = async (ends: Ends): Promise<void> => {
  await Promise.all(ends.map((place) => fetchMetars([place.icao], Date.now(), false, place)));
};

const expectWeather = ({ dep_icao, arr_icao }: CompetitiveContract) => {
  const [departure, arrival] = [dep_icao, arr_icao].map((icao) => getCachedMetar(icao)?.flightCat);
  return departure && arrival ? { departure, arrival } : null;
};

type ClaimOutcome =
  | { readonly kind: 'claimed' }
  | { readonly kind: 'refused'; readonly code: string }
  /** Another mission came first, or the server holds the claim and the mission's tab takes it up. */
  | { readonly kind: 'nothing' };

/** `aircraftId` is the local one. */
export const claimContract = async (contract: CompetitiveContract, aircraftId: number, ends: Ends): Promise<ClaimOutcome> => {
  const { beginMissionAcceptance, finishMissionAcceptance, acceptMission } = useMissionStore.getState();
  const key = `competitive:${contract.contract_id}`;
  if (!beginMissionAcceptance(key)) return { kind: 'nothing' };
  try {
    await fetchWeatherOf(ends);
    const answer = await window.v1API.competitiveContractClaim(contract.contract_id, aircraftId);
    if (!answer.ok) return { kind: 'refused', code: answer.code };
    const isAccepted = await acceptMission({
      ...competitiveClaimToMission(answer.data, aircraftId),
      listedReward: contract.current_base_reward,
      expectedWeather: expectWeather(contract),
    });
    return { kind: isAccepted ? 'claimed' : 'nothing' };
  } catch (error) {
    console.error('[contracts] claim failed:', error);
    return { kind: 'nothing' };
  } finally {
    finishMissionAcceptance(key);
  }
};
