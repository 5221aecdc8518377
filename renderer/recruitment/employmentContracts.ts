/** Who was drawn is hired by a contract of his own. One that didn't come about waits on the server, and blocks new draws. */
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { dataOf, insist, PAUSES, tellIfAskedAgain } from '../state/serverAnswers.ts';
import { useStaffStore } from '../state/staffStore.ts';

/** The code of what failed, null when all went well. Empty when an answer is missing, and the player knows. */
type Failure = string | null;

export const describeError = (error: unknown): string => (error instanceof Error && error.message) || 'UNKNOWN';

/** Any other answer of the server that comes in meanwhile makes the list an old one: then it is asked for again. */
const mirrorRoster = async ([pause, ...later] = PAUSES): Promise<Failure> => {
  const result = await window.v1API.employeeMirrorSync();
  if (!result.ok && result.retryable && pause !== undefined) {
    await new Promise((resolve) => setTimeout(resolve, pause));
    return mirrorRoster(later);
  }
  useStaffStore.getState().reloadFromDb();
  return result.ok ? null : result.code;
};

/** Instance ids of the people who wait, or null. */
export const loadPendingGachaContracts = async (): Promise<readonly string[] | null> => {
  try {
    const { pending } = await dataOf(window.v1API.employeePendingContracts());
    return (await mirrorRoster()) === null ? pending.map(({ employee }) => employee.instance_id) : null;
  } catch {
    // The dialog offers to look again.
    return null;
  }
};

type Signed = ServerReplyData<'POST /v1/employees/hire-contract'>;

export const receiveContract = ({ economy }: Signed): Promise<Failure> => {
  usePlayerStore.getState().applyServerEconomy(economy);
  return mirrorRoster();
};

export const retryPendingGachaContract = (instanceId: string): Promise<Failure> =>
  insist<Signed, Failure>(() => window.v1API.employeeHireContract(instanceId), {
    done: receiveContract,
    refused: reasonOf,
    unanswered: (failure) => (tellIfAskedAgain(failure) ? '' : failure.code),
  }).catch(describeError);
