/** One request to the server at a time for each employee: a second click must not spend a second card. */
import { useStaffStore } from '../state/staffStore.ts';

interface PendingEnhancement {
  readonly action: string;
  readonly result: Promise<unknown>;
}

const pendingEnhancements = new Map<number, PendingEnhancement>();

/** The same action again shares the first one's result; another one gets `blocked` at once. */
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
