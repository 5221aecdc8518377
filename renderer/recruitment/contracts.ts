/** Who was drawn is hired by a contract of his own. One that didn't come about waits on the server, and blocks new draws. */
import type { V1Failure } from '../../rules/records/server/result.ts';
import { useStaffStore } from '../employees/staffStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { parseStored } from '../state/saveAccess.ts';

/** The code of what failed, null when all went well. */
type Failure = string | null;

/** Behind a refusal by the game's rules stands the rule's own code. */
export const codeOf = ({ code, message }: Pick<V1Failure, 'code' | 'message'>): string =>
  Object(message && parseStored(message)).code ?? code;

export const describeError = (error: unknown): string => (error instanceof Error && error.message) || 'UNKNOWN';

const mirrorRoster = async (): Promise<Failure> => {
  const result = await window.v1API.employeeMirrorSync();
  useStaffStore.getState().reloadFromDb();
  return result.ok ? null : result.code;
};

/** Instance ids of the people who wait, or null. */
export const loadPendingGachaContracts = async (): Promise<readonly string[] | null> => {
  try {
    const result = await window.v1API.employeePendingContracts();
    if (!result.ok || (await mirrorRoster()) !== null) return null;
    return result.data.pending.map(({ employee }) => employee.instance_id);
  } catch {
    // The dialog offers to look again.
    return null;
  }
};

const sign = async (instanceId: string): Promise<Failure> => {
  const result = await window.v1API.employeeHireContract(instanceId);
  if (!result.ok) return codeOf(result);
  usePlayerStore.getState().applyServerEconomy(result.data.economy);
  return mirrorRoster();
};

export const retryPendingGachaContract = (instanceId: string): Promise<Failure> => sign(instanceId).catch(describeError);
