/**
 * Asks the server to promote or dismiss employees, to exchange their skills, or to turn their cards into manuals. The main
 * process writes the answer into the save before the page gets it, so the page reads the staff from the save.
 */
import type { ServerAnswerForSettle } from '../../bridge/channelDeclarations.ts';
import type { EnhancementQuote, ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { applyServerAnswer, readAnswerData, tellPlayerIfAnswerPending } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { runEnhancementOnce } from './oneRequestPerEmployee.ts';

/**
 * Returns the server's id of an employee, or null when the employee isn't on the server. `hired_id` is valid only in the save.
 */
const findInstance = (hiredId: number): string | null =>
  useStaffStore.getState().employees.find(({ hired_id }) => hired_id === hiredId)?.server_instance_id || null;

const priceOf = ({ money_cost, enhancement_tier }: EnhancementQuote): ExpectedPrice => ({
  expected_money_cost: money_cost,
  expected_tier: enhancement_tier,
});

/** Brings staff and money up to date with the server, even if answers to earlier requests got lost. */
export const refreshStaff = async (): Promise<void> => {
  const [, { economy }] = await Promise.all([window.v1API.employeeMirrorSync(), readAnswerData(window.v1API.sync())]);
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  refreshMovementProjection();
};

/** "refused": nothing has changed. "unanswered": the outcome isn't known yet, and the player has been told so. */
type Undone = 'refused' | 'unanswered';

/**
 * Sends a request about an employee. Meanwhile, another call of the same `action` gets the same result, and all others are
 * refused.
 */
const ask = <Data extends object, Done extends string>(
  hiredId: number,
  action: string,
  send: (instance: string) => ServerAnswerForSettle<Data>,
  nameOutcome: (data: Data) => Done | Undone,
): Promise<Done | Undone> =>
  runEnhancementOnce<Done | Undone>(hiredId, action, 'refused', async () => {
    const instance = findInstance(hiredId);
    if (!instance) return 'refused';
    return settle<Data, Done | Undone>(send(instance), {
      done: (data) => {
        applyServerAnswer(data);
        return nameOutcome(data);
      },
      refused: () => 'refused',
      unanswered: (failure) => (tellPlayerIfAnswerPending(failure) ? 'unanswered' : 'refused'),
    });
  });

/** The request names the price that the player has seen, so that the server can't charge another one. */
export const promoteWithCard = (hiredId: number, quote: EnhancementQuote) =>
  ask(
    hiredId,
    'card',
    (instance) => window.v1API.employeeEnhance(instance, priceOf(quote)),
    () => 'promoted',
  );

/** Returns "failed" when the manuals were spent in vain, which can't happen with cards. */
export const promoteWithManual = (hiredId: number, quote: EnhancementQuote) =>
  ask(
    hiredId,
    'manual',
    (instance) => window.v1API.employeePromoteManual(instance, priceOf(quote)),
    ({ result }) => (result.success ? 'promoted' : 'failed'),
  );

/**
 * `skillId` is the skill to exchange. After the first exchange, it is null, because only the new skill can be exchanged again.
 */
export const swapSkillSlot = (hiredId: number, skillId: string | null, quote: EnhancementQuote) =>
  ask(
    hiredId,
    'swap',
    (instance) => window.v1API.employeeRerollSkill(instance, skillId, quote.skill_reroll_count, priceOf(quote)),
    ({ result }) => (result.success ? 'swapped' : 'refused'),
  );

export const convertCardToManual = (hiredId: number, { all }: { readonly all: boolean }) =>
  ask(
    hiredId,
    all ? 'convert-all' : 'convert',
    (instance) => window.v1API.employeeConvertCard(instance, all),
    () => 'converted',
  );

export const fireEmployee = (hiredId: number) =>
  ask(
    hiredId,
    'fire',
    () => window.v1API.employeeFire(hiredId),
    () => 'fired',
  );
