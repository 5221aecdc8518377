/** Holds the receipts for finished flights of hired crews, oldest first, until the player has confirmed each. */
import { create } from 'zustand';
import type { CompletedAiMission } from '../../rules/records/autonomousMissions.ts';
import type { ItemDefinition } from '../../rules/records/items.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { callEachMinute } from '../time/callEachMinute.ts';
import { getUtcNow } from '../time/utcTime.ts';

/**
 * The receipt of a finished flight. `droppedDefs` are the items that were found, if the flight ended while the game was running.
 */
export type CrewFlightReceipt = CompletedAiMission & { readonly droppedDefs?: readonly ItemDefinition[] };

export const useReceipts = create<{ readonly queue: readonly CrewFlightReceipt[] }>(() => ({ queue: [] }));

/** Adds the receipts that aren't in the queue yet. */
export const queueCrewFlightReceipts = (...receipts: readonly CrewFlightReceipt[]): void =>
  useReceipts.setState(({ queue }) => {
    const known = new Set(queue.map(({ id }) => id));
    return { queue: [...queue, ...receipts.filter(({ id }) => !known.has(id))] };
  });

export const dismissCrewFlightReceipt = ({ id }: CrewFlightReceipt): void => {
  useReceipts.setState(({ queue }) => ({ queue: queue.filter((each) => each.id !== id) }));
  // If the deletion fails, the receipt is shown again after the next start.
  window.aiMissionsAPI.delete(id).catch((error) => console.warn('[receipts]', error));
};

const KEPT_MS = 30 * 86_400_000;

/**
 * Loads the receipts that the player hasn't confirmed. From then on, regularly removes those that are older than 30 days. Returns
 * the function that stops this.
 */
export const loadAndExpireReceipts = (): (() => void) => {
  window.aiMissionsAPI.getDone().then(
    (done) => queueCrewFlightReceipts(...done),
    (error) => console.warn('[receipts]', error),
  );
  const isKept = ({ completed_at }: CrewFlightReceipt) =>
    !completed_at || getUtcNow() - parseServerTimeMs(completed_at) < KEPT_MS;
  return callEachMinute(() => {
    const { queue } = useReceipts.getState();
    if (!queue.every(isKept)) useReceipts.setState({ queue: queue.filter(isKept) });
  });
};
