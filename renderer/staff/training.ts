/**
 * People are promoted, change a skill, or leave. The server decides: the main process has its answer in the save before
 * the page hears of it, and the page reads the staff from there.
 */
import type { SealedAnswer } from '../../bridge/table.ts';
import type { EnhancementQuote, ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { dataOf, takeOver, tellIfAskedAgain } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { runEnhancementOnce } from './enhancementGate.ts';

/** Null for those whom the server doesn't know: their numbers may be somebody else's there. */
const findInstance = (hiredId: number): string | null =>
  useStaffStore.getState().employees.find(({ hired_id }) => hired_id === hiredId)?.server_instance_id || null;

const priceOf = ({ money_cost, enhancement_tier }: EnhancementQuote): ExpectedPrice => ({
  expected_money_cost: money_cost,
  expected_tier: enhancement_tier,
});

/** After requests whose answers never came: what they have done all the same. */
export const refreshStaff = async (): Promise<void> => {
  const [, { economy }] = await Promise.all([window.v1API.employeeMirrorSync(), dataOf(window.v1API.sync())]);
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  refreshMovementProjection();
};

/** "refused": nothing was spent, and nobody has left. "unanswered": nobody knows yet, and the player has read that. */
type Undone = 'refused' | 'unanswered';

/** `action`: a second one of the same kind joins the first, any other is refused meanwhile. */
const ask = <Data extends object, Done extends string>(
  hiredId: number,
  action: string,
  send: (instance: string) => SealedAnswer<Data>,
  nameOutcome: (data: Data) => Done | Undone,
): Promise<Done | Undone> =>
  runEnhancementOnce<Done | Undone>(hiredId, action, 'refused', async () => {
    const instance = findInstance(hiredId);
    if (!instance) return 'refused';
    return settle<Data, Done | Undone>(send(instance), {
      done: (data) => {
        takeOver(data);
        return nameOutcome(data);
      },
      refused: () => 'refused',
      unanswered: (failure) => (tellIfAskedAgain(failure) ? 'unanswered' : 'refused'),
    });
  });

/** At the price that the player has seen, as everything here. */
export const promoteWithCard = (hiredId: number, quote: EnhancementQuote) =>
  ask(
    hiredId,
    'card',
    (instance) => window.v1API.employeeEnhance(instance, priceOf(quote)),
    () => 'promoted',
  );

/** "failed": cards always help, manuals not. */
export const promoteWithManual = (hiredId: number, quote: EnhancementQuote) =>
  ask(
    hiredId,
    'manual',
    (instance) => window.v1API.employeePromoteManual(instance, priceOf(quote)),
    ({ result }) => (result.success ? 'promoted' : 'failed'),
  );

/** `skillId`: whose place is to be filled anew. Null once that place is decided. */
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
