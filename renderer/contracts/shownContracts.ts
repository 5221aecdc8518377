/** Chooses and sorts the contracts that the board shows. */

import { competitiveEligibilityReason, contractRequirementsOf } from '../../rules/missions/aircraftUnsuitableForContract.ts';
import { compareContracts, matchesRequiredClassFilters, type SortMode } from '../../rules/missions/competitiveContractBoard.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import type { ContractAircraftClass } from '../../rules/records/mission.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import type { Contracts } from './contractsOnBoard.ts';

export interface ContractFilter {
  readonly sort: SortMode;
  readonly classes: readonly ContractAircraftClass[];
  readonly isOwnOnly: boolean;
}

export const initialFilter: ContractFilter = { sort: 'reward-desc', classes: [], isOwnOnly: false };

interface Surroundings {
  readonly now: ServerMs;
  /** The type of the aircraft that the player has boarded. */
  readonly ownType: CatalogueAircraft | undefined;
  /** How many nautical miles the player is from each contract's departure airport, by the contract's id. */
  readonly distances: ReadonlyMap<string, number>;
}

/** Whether this time has passed. Returns false for null, and for a time that can't be read. */
const isOver = (end: string | null, now: ServerMs): boolean => end !== null && parseServerTimeMs(end) <= now;

const isVisible = ({ status, expires_at, claim_visible_until }: CompetitiveContract, now: ServerMs): boolean =>
  !(status === 'AVAILABLE' && isOver(expires_at, now)) && !(status === 'CLAIMED' && isOver(claim_visible_until, now));

export const listShownContracts = (
  contracts: Contracts,
  filter: ContractFilter,
  { now, ownType, distances }: Surroundings,
): Contracts => {
  const isForOwn = (contract: CompetitiveContract): boolean =>
    ownType !== undefined && competitiveEligibilityReason({ ...contractRequirementsOf(contract), aircraft: ownType }) === null;
  return contracts
    .filter((contract) => isVisible(contract, now) && matchesRequiredClassFilters(contract.required_class, filter.classes))
    .filter((contract) => !filter.isOwnOnly || isForOwn(contract))
    .toSorted(compareContracts(filter.sort, ({ contract_id }) => distances.get(contract_id) ?? null));
};
