/**
 * Updates lists of contracts. A changed contract always becomes a new object, because `mergeLiveChanges` recognises changes by
 * this.
 */

import { competitiveContractShape } from '../../rules/records/competitiveContractShapes.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import { fittingOrNull } from '../../rules/valueShapes.ts';

export type Contracts = readonly CompetitiveContract[];

/** Contracts that the server announces some time before they can be claimed. */
export interface UpcomingContractBatch {
  /** When the contracts appear on the board, as the server wrote it. This string also identifies the batch. */
  readonly visibleFrom: string;
  readonly contracts: Contracts;
}

/** Adds the claimable contracts from `incoming` at the top of the list, and removes their earlier versions. */
const replaceAvailableContracts = (current: Contracts, incoming: Contracts): Contracts => {
  const open = incoming.filter(({ status }) => status === 'AVAILABLE');
  const ids = new Set(open.map(({ contract_id }) => contract_id));
  return [...open, ...current.filter(({ contract_id }) => !ids.has(contract_id))];
};

/** Updates the list when a claimed contract is free again. The contract is removed if `sent` is null or invalid. */
export const applyReleasedContract = (contracts: Contracts, contractId: string, sent: CompetitiveContract | null): Contracts => {
  const contract = fittingOrNull(competitiveContractShape, sent);
  if (!contract) return contracts.filter(({ contract_id }) => contract_id !== contractId);
  const isListed = contracts.some(({ contract_id }) => contract_id === contractId);
  return isListed ? contracts.map((one) => (one.contract_id === contractId ? contract : one)) : [contract, ...contracts];
};

/** Merges the server's list with changes that came while it was loading. `before` is the page's list from before the request. */
export const mergeLiveChanges = <Item>(
  snapshot: readonly Item[],
  before: readonly Item[],
  current: readonly Item[],
  keyOf: (item: Item) => string,
): readonly Item[] => {
  const byKey = (items: readonly Item[]) => new Map(items.map((item) => [keyOf(item), item]));
  const [merged, then, now] = [byKey(snapshot), byKey(before), byKey(current)];
  for (const key of then.keys()) if (!now.has(key)) merged.delete(key);
  for (const [key, item] of now) if (then.get(key) !== item) merged.set(key, item);
  return [...merged.values()];
};

export const applyRewardBoosts = (contracts: Contracts, boosts: ReadonlyMap<string, number>): Contracts =>
  contracts.map((contract) => {
    const current_base_reward = boosts.get(contract.contract_id);
    return current_base_reward === undefined ? contract : { ...contract, current_base_reward };
  });

export const sortContractBatches = (batches: readonly UpcomingContractBatch[]): readonly UpcomingContractBatch[] =>
  batches.toSorted((a, b) => parseServerTimeMs(a.visibleFrom) - parseServerTimeMs(b.visibleFrom));

export const isContractBatchVisible = ({ visibleFrom }: UpcomingContractBatch, now: ServerMs): boolean =>
  parseServerTimeMs(visibleFrom) <= now;

export const applyDueBatches = (contracts: Contracts, batches: readonly UpcomingContractBatch[], now: ServerMs) => ({
  contracts: batches
    .filter((batch) => isContractBatchVisible(batch, now))
    .reduce((list, batch) => replaceAvailableContracts(list, batch.contracts), contracts),
  pendingBatches: batches.filter((batch) => !isContractBatchVisible(batch, now)),
});
