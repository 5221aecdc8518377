import { predictContractStartObstacle } from '../../../rules/airports/travel.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { fill, t } from '../../texts/texts.ts';

interface Props {
  /** The airport to which the player would travel. */
  readonly icao: string;
  readonly companion: OwnedAircraft | null;
}

/**
 * Warns a player who wants to travel to their contract's departure airport if the contract still couldn't begin there, for
 * example because its aircraft is elsewhere.
 */
export const ContractCannotStartWarning = ({ icao, companion }: Props) => {
  const mission = useMissionStore(({ activeMission }) => activeMission);
  const fleet = usePlayerStore(({ aircraft }) => aircraft);
  const obstacle = predictContractStartObstacle(mission, icao, fleet, companion);
  if (!obstacle) return null;
  const textKey = obstacle.textKey === 'miss_err_not_here' ? 'map_contract_stays' : obstacle.textKey;
  return <p className="warning">{fill(t(textKey), obstacle.values ?? {})}</p>;
};
