/** Which contracts the board shows, and in which order. */
import { compareContracts, matchesRequiredClassFilters, type SortMode } from '../../rules/missions/competitiveBoard.ts';
import { competitiveEligibilityReason, requirementsOf } from '../../rules/missions/competitiveEligibility.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import type { CompetitiveClass } from '../../rules/records/mission.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import type { Contracts } from './contractList.ts';

export interface ContractFilter {
  readonly sort: SortMode;
  readonly classes: readonly CompetitiveClass[];
  readonly isOwnOnly: boolean;
}

export const firstFilter: ContractFilter = { sort: 'reward-desc', classes: [], isOwnOnly: false };

interface Surroundings {
  readonly now: ServerMs;
  /** Of the assigned aircraft. */
  readonly ownType: CatalogueAircraft | undefined;
  /** By contract, from the player to the departure. */
  readonly distances: ReadonlyMap<string, number>;
}

/** An end that can't be read isn't over. */
const isOver = (end: string | null, now: ServerMs): boolean => end !== null && parseServerTimeMs(end) <= now;

const isVisible = ({ status, expires_at, claim_visible_until }: CompetitiveContract, now: ServerMs): boolean =>
  !(status === 'AVAILABLE' && isOver(expires_at, now)) && !(status === 'CLAIMED' && isOver(claim_visible_until, now));

export const arrangeContracts = (
  contracts: Contracts,
  filter: ContractFilter,
  { now, ownType, distances }: Surroundings,
): Contracts => {
  const isForOwn = (contract: CompetitiveContract): boolean =>
    ownType !== undefined && competitiveEligibilityReason({ ...requirementsOf(contract), aircraft: ownType }) === null;
  return contracts
    .filter((contract) => isVisible(contract, now) && matchesRequiredClassFilters(contract.required_class, filter.classes))
    .filter((contract) => !filter.isOwnOnly || isForOwn(contract))
    .toSorted(compareContracts(filter.sort, ({ contract_id }) => distances.get(contract_id) ?? null));
};
