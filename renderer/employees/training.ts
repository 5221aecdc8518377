/**
 * People are promoted, change a skill, or leave. The server decides: the main process has its answer in the save before
 * the page hears of it, and the page reads the staff from there.
 */
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import type { EnhancementQuote, ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import { refreshMovementProjection } from '../state/movementProjection.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { runEnhancementOnce } from './enhancementGate.ts';
import { useStaffStore } from './staffStore.ts';

type Answer = V1Result<{ readonly economy?: ServerEconomy | null }>;

const takeOver = (answer: Answer): boolean => {
  if (!answer.ok) return false;
  if (answer.data.economy) usePlayerStore.getState().applyServerEconomy(answer.data.economy);
  refreshMovementProjection();
  return true;
};

/** Null for those whom the server doesn't know. */
const findInstance = (hiredId: number): string | null =>
  useStaffStore.getState().employees.find(({ hired_id }) => hired_id === hiredId)?.server_instance_id || null;

const priceOf = ({ money_cost, enhancement_tier }: EnhancementQuote): ExpectedPrice => ({
  expected_money_cost: money_cost,
  expected_tier: enhancement_tier,
});

/** In milliseconds. */
const PAUSES = [500, 2000];

/** Asked again, the same wish gets the answer that was lost: the server spends nothing twice. */
const insist = async <Given extends V1Result<object>>(ask: () => Promise<Given>): Promise<Given> => {
  for (const pause of PAUSES) {
    const answer = await ask();
    if (answer.ok || !answer.retryable) return answer;
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
  return ask();
};

/** After requests whose answers never came: what they have done all the same. */
export const refreshStaff = async (): Promise<void> => {
  const [, state] = await Promise.all([window.v1API.employeeMirrorSync(), window.v1API.sync()]);
  if (state.ok && state.data.economy) usePlayerStore.getState().applyServerEconomy(state.data.economy);
  refreshMovementProjection();
};

/** "refused": nothing was spent. "failed": cards always help, manuals not. */
type Promotion = 'promoted' | 'failed' | 'refused';

/** At the price that the player has seen, as everything here. */
export const promoteWithCard = (hiredId: number, quote: EnhancementQuote): Promise<Promotion> =>
  runEnhancementOnce<Promotion>(hiredId, 'card', 'refused', async () => {
    const instance = findInstance(hiredId);
    return instance && takeOver(await insist(() => window.v1API.employeeEnhance(instance, priceOf(quote))))
      ? 'promoted'
      : 'refused';
  });

export const promoteWithManual = (hiredId: number, quote: EnhancementQuote): Promise<Promotion> =>
  runEnhancementOnce<Promotion>(hiredId, 'manual', 'refused', async () => {
    const instance = findInstance(hiredId);
    if (!instance) return 'refused';
    const answer = await insist(() => window.v1API.employeePromoteManual(instance, priceOf(quote)));
    if (!takeOver(answer) || !answer.ok) return 'refused';
    return answer.data.result.success ? 'promoted' : 'failed';
  });

/** `skillId`: whose place is to be filled anew. Null once that place is decided. */
export const swapSkillSlot = (hiredId: number, skillId: string | null, quote: EnhancementQuote): Promise<boolean> =>
  runEnhancementOnce(hiredId, 'swap', false, async () => {
    const instance = findInstance(hiredId);
    if (!instance) return false;
    const answer = await insist(() =>
      window.v1API.employeeRerollSkill(instance, skillId, quote.skill_reroll_count, priceOf(quote)),
    );
    return takeOver(answer) && answer.ok && answer.data.result.success;
  });

export const convertCardToManual = (hiredId: number, { all }: { readonly all: boolean }): Promise<boolean> =>
  runEnhancementOnce(hiredId, all ? 'convert-all' : 'convert', false, async () => {
    const instance = findInstance(hiredId);
    return instance !== null && takeOver(await insist(() => window.v1API.employeeConvertCard(instance, all)));
  });

/** False: he is still here. */
export const fireEmployee = async (hiredId: number): Promise<boolean> => {
  const answer = await insist(() => window.v1API.employeeFire(hiredId));
  if (answer.ok) refreshMovementProjection();
  return answer.ok;
};
