/** Lets only one request about each employee run at a time. Otherwise a double click could pay for two promotions. */
import { useStaffStore } from '../state/staffStore.ts';

interface PendingEnhancement {
  readonly action: string;
  readonly result: Promise<unknown>;
}

const pendingEnhancements = new Map<number, PendingEnhancement>();

/**
 * Runs `operation`. If the same action for this employee is already under way, returns the result of that one instead. During any
 * other action, returns `blocked`.
 */
export const runEnhancementOnce = <Result>(
  hiredId: number,
  action: string,
  blocked: Result,
  operation: () => Promise<Result>,
): Promise<Result> => {
  const pending = pendingEnhancements.get(hiredId);
  if (pending) return pending.action === action ? (pending.result as Promise<Result>) : Promise.resolve(blocked);

  const { getState, setState } = useStaffStore;
  const result = Promise.resolve()
    .then(operation)
    .finally(() => {
      pendingEnhancements.delete(hiredId);
      setState({ enhancementPendingIds: getState().enhancementPendingIds.filter((id) => id !== hiredId) });
    });
  pendingEnhancements.set(hiredId, { action, result });
  setState({ enhancementPendingIds: [...getState().enhancementPendingIds, hiredId] });
  return result;
};
