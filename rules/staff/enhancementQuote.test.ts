import { expect, test } from 'vitest';
import { validEnhancementQuote } from './enhancementQuote.ts';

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
  ['as it should be', quote, true],
  ['that counts a reroll which the page has not heard of', { ...quote, skill_reroll_count: 4 }, true],
  ['from before the last reroll', { ...quote, skill_reroll_count: 2 }, false],
  ['of somebody else', { ...quote, instance_id: 'e2' }, false],
  ['from before the promotion', { ...quote, enhancement_tier: 1 }, false],
  ['with a price below nothing', { ...quote, money_cost: -1 }, false],
  ['with half a card', { ...quote, card_cost: 0.5 }, false],
  ['surer than sure', { ...quote, success_chance: 1.2 }, false],
  ['without a chance', { ...quote, success_chance: undefined }, false],
  ['that is none', null, false],
])('a quote %s', (_, given, isValid) => {
  expect(validEnhancementQuote(given, 'e1', 2, 3)).toBe(isValid);
});
