/** Flights of hired crews that have ended: the player confirms each, oldest first. */
import { create } from 'zustand';
import type { CompletedAiMission } from '../../rules/records/autonomous.ts';
import type { ItemDefinition } from '../../rules/records/items.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { eachMinute } from '../time/eachMinute.ts';
import { getUtcNow } from '../time/utcTime.ts';

/** With the items that were found, when the flight ended while the game ran. */
export type Receipt = CompletedAiMission & { readonly droppedDefs?: readonly ItemDefinition[] };

export const useReceipts = create<{ readonly queue: readonly Receipt[] }>(() => ({ queue: [] }));

/** A flight that is queued already stays as it is. */
export const addReceipts = (...receipts: readonly Receipt[]): void =>
  useReceipts.setState(({ queue }) => {
    const known = new Set(queue.map(({ id }) => id));
    return { queue: [...queue, ...receipts.filter(({ id }) => !known.has(id))] };
  });

export const confirmReceipt = ({ id }: Receipt): void => {
  useReceipts.setState(({ queue }) => ({ queue: queue.filter((each) => each.id !== id) }));
  // What isn't deleted is shown again after the next start.
  window.aiMissionsAPI.delete(id).catch((error) => console.warn('[receipts]', error));
};

const KEPT_MS = 30 * 86_400_000;

/** For as long as the mission's screen lives. */
export const followReceipts = (): (() => void) => {
  window.aiMissionsAPI.getDone().then(
    (done) => addReceipts(...done),
    (error) => console.warn('[receipts]', error),
  );
  const isKept = ({ completed_at }: Receipt) => !completed_at || getUtcNow() - parseServerTimeMs(completed_at) < KEPT_MS;
  return eachMinute(() => {
    const { queue } = useReceipts.getState();
    if (!queue.every(isKept)) useReceipts.setState({ queue: queue.filter(isKept) });
  });
};
