import { expect, test } from 'vitest';
import { compareContracts, isAirportDisplay, type SortMode, toggleSortMode } from './competitiveContractBoard.ts';
import { exampleAirport, exampleContract } from './testContract.ts';

test.each<[SortMode, string]>([
  ['reward-desc', 'bca'],
  ['class-asc', 'bac'],
  ['distance-asc', 'bac'],
  ['distance-desc', 'abc'],
])('the board of competitive contracts can be sorted by %s', (mode, order) => {
  const contracts = [
    { ...exampleContract, contract_id: 'a', current_base_reward: 1 },
    { ...exampleContract, contract_id: 'b', required_class: 'JET' } as const,
    { ...exampleContract, contract_id: 'c' },
  ];
  const distances: Record<string, number> = { a: 20, b: 10 };
  const sorted = contracts.sort(compareContracts(mode, ({ contract_id }) => distances[contract_id] ?? null));
  expect(sorted.map(({ contract_id }) => contract_id).join('')).toBe(order);
});

test('a second click on a sort button reverses the order', () => {
  expect(toggleSortMode('reward-desc', 'reward')).toBe('reward-asc');
  expect(toggleSortMode('reward-asc', 'reward')).toBe('reward-desc');
  expect(toggleSortMode('reward-asc', 'class')).toBe('class-desc');
});

test('an airport is shown only if the server has sent all data about the airport', () => {
  expect(isAirportDisplay(exampleAirport)).toBe(true);
  expect(isAirportDisplay({ ...exampleAirport, longest_open_runway_ft: '13123' })).toBe(false);
  expect(isAirportDisplay({ ...exampleAirport, type: 'heliport' })).toBe(false);
  expect(isAirportDisplay(null)).toBe(false);
});
