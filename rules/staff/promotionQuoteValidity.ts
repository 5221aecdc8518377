/** Checks the server's quote for what the promotion of an employee costs. */
import type { EnhancementQuote } from '../records/server/staffCalls.ts';

const isAmount = (value: unknown): boolean => Number.isSafeInteger(value) && Number(value) >= 0;

/** Whether the quote is complete and current. After each promotion or skill reroll of the employee, a new quote is needed. */
export const validEnhancementQuote = (
  quote: unknown,
  instanceId: string,
  tier: number,
  rerollCount: number,
): quote is EnhancementQuote => {
  if (typeof quote !== 'object' || quote === null) return false;
  const { instance_id, enhancement_tier, skill_reroll_count, success_chance, ...costs } = quote as Partial<EnhancementQuote>;
  return (
    instance_id === instanceId &&
    enhancement_tier === tier &&
    isAmount(skill_reroll_count) &&
    Number(skill_reroll_count) >= rerollCount &&
    [costs.money_cost, costs.card_cost, costs.manual_cost].every(isAmount) &&
    Number.isFinite(success_chance) &&
    Number(success_chance) >= 0 &&
    Number(success_chance) <= 1
  );
};
