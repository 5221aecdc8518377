/** Hires the employees from a draw, each with a contract. Until the server has accepted them all, no new draw is possible. */
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { readAnswerData, tellPlayerIfAnswerPending } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { continueAfterAnswer } from '../state/stepsAfterAnswer.ts';
import { t } from '../texts/texts.ts';

/**
 * The error code of a failed hiring, or null on success. An empty string means that the server hasn't answered yet, and that the
 * player has already been told.
 */
type Failure = string | null;

export const toErrorCode = (error: unknown): string => (error instanceof Error && error.message) || 'UNKNOWN';

const mirrorRoster = async (): Promise<Failure> => {
  const result = await window.v1API.employeeMirrorSync();
  useStaffStore.getState().reloadFromDb();
  return result.ok ? null : result.code;
};

/** Returns the instance ids of employees who were drawn by lot but aren't hired yet, or null when the ids can't be read. */
export const loadPendingGachaContracts = async (): Promise<readonly string[] | null> => {
  try {
    const { pending } = await readAnswerData(window.v1API.employeePendingContracts());
    return (await mirrorRoster()) === null ? pending.map(({ employee }) => employee.instance_id) : null;
  } catch {
    // When the result is null, the dialog offers to try again.
    return null;
  }
};

type Signed = ServerReplyData<'POST /v1/employees/hire-contract'>;

export const receiveContractAnswer = ({ economy }: Signed): Promise<Failure> => {
  usePlayerStore.getState().applyServerEconomy(economy);
  return mirrorRoster();
};

/**
 * Hires one person after another, and stops at the first who can't be hired. If the server answers late, the others are hired
 * after that answer.
 */
export const hireAll = async ([first, ...others]: readonly string[]): Promise<Failure> => {
  if (first === undefined) return null;
  const next = others.length > 0 ? ({ kind: 'HIRE', employees: others } as const) : undefined;
  return settle<Signed, Failure>(window.v1API.employeeHireContract(first, next), {
    done: async (data, answer) => {
      const failure = await receiveContractAnswer(data);
      const rest = await continueAfterAnswer(answer, 'HIRE', async ({ employees }) => failure ?? hireAll(employees ?? []));
      return failure ?? rest;
    },
    refused: readRefusalCode,
    unanswered: (failure) => (tellPlayerIfAnswerPending(failure) ? '' : failure.code),
  }).catch(toErrorCode);
};

export const describeContractError = (code: string): string =>
  code === 'INSUFFICIENT_FUNDS' ? t('gacha_contract_too_dear') : `${t('gacha_request_failed')} (${code})`;
