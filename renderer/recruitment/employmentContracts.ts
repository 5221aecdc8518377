/** Who was drawn is hired by a contract of his own. One that didn't come about waits on the server, and blocks new draws. */
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { goOn } from '../state/nextSteps.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { dataOf, tellIfAskedAgain } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { t } from '../texts/texts.ts';

/** The code of what failed, null when all went well. Empty when an answer is missing, and the player knows. */
type Failure = string | null;

export const describeError = (error: unknown): string => (error instanceof Error && error.message) || 'UNKNOWN';

const mirrorRoster = async (): Promise<Failure> => {
  const result = await window.v1API.employeeMirrorSync();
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

/** One after another, also when an answer comes late: the first who can't be hired ends it. */
export const hireAll = async ([first, ...others]: readonly string[]): Promise<Failure> => {
  if (first === undefined) return null;
  const next = others.length > 0 ? ({ kind: 'HIRE', employees: others } as const) : undefined;
  return settle<Signed, Failure>(window.v1API.employeeHireContract(first, next), {
    done: async (data, answer) => {
      const failure = await receiveContract(data);
      const rest = await goOn(answer, 'HIRE', async ({ employees }) => failure ?? hireAll(employees ?? []));
      return failure ?? rest;
    },
    refused: reasonOf,
    unanswered: (failure) => (tellIfAskedAgain(failure) ? '' : failure.code),
  }).catch(describeError);
};

export const describeContractError = (code: string): string =>
  code === 'INSUFFICIENT_FUNDS' ? t('gacha_contract_too_dear') : `${t('gacha_request_failed')} (${code})`;
