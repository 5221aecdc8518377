import { expect, test } from 'vitest';
import { validEnhancementQuote } from './promotionQuoteValidity.ts';

const quote = {
  instance_id: 'e1',
  enhancement_tier: 2,
  skill_reroll_count: 3,
  money_cost: 5000,
  card_cost: 1,
  manual_cost: 0,
  success_chance: 1,
};

test.each<[string, unknown, boolean]>([
  ['with all of its values', quote, true],
  ['that counts a skill reroll unknown to the page', { ...quote, skill_reroll_count: 4 }, true],
  ['from before the last skill reroll', { ...quote, skill_reroll_count: 2 }, false],
  ['for another employee', { ...quote, instance_id: 'e2' }, false],
  ['from before the last promotion', { ...quote, enhancement_tier: 1 }, false],
  ['with a negative price', { ...quote, money_cost: -1 }, false],
  ['with half a card', { ...quote, card_cost: 0.5 }, false],
  ['with a chance above 1', { ...quote, success_chance: 1.2 }, false],
  ['without a chance', { ...quote, success_chance: undefined }, false],
  ['that is null', null, false],
])("the server's quote for a promotion is accepted only if it is complete and current: a quote %s", (_, given, isValid) => {
  expect(validEnhancementQuote(given, 'e1', 2, 3)).toBe(isValid);
});
