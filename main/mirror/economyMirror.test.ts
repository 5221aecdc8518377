import { expect, test, vi } from 'vitest';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createEconomyMirror } from './economyMirror.ts';

const economyOf = (version: number): ServerEconomy => ({
  version,
  balance: version * 100,
  special_currency: 1,
  loan_amount: 2,
  xp: 3,
  level: 4,
  reputation: 5,
  flight_seconds_acc: 6,
  cycle_started_at: 'monday',
  next_settlement_at: 'next monday',
  last_settled_at: null,
});

test('an older balance never replaces a newer one, unless the account has changed', () => {
  const { gameState, read, requestContext, signIn } = createSaveWithSimulatedPage();
  gameState.exec('INSERT INTO user_status (id) VALUES (1)');
  const getGameStateDb = vi.fn(() => gameState);
  const { applyEconomyMirrorOutcome } = createEconomyMirror({ getGameStateDb }, requestContext);
  const apply = (version: number) => {
    const outcome = applyEconomyMirrorOutcome(economyOf(version));
    return [outcome, read('SELECT balance FROM user_status')];
  };

  expect([7, 9, 8].map(apply)).toEqual([
    ['applied', [{ balance: 700 }]],
    ['applied', [{ balance: 900 }]],
    ['stale', [{ balance: 900 }]],
  ]);
  getGameStateDb.mockImplementationOnce(() => {
    throw new Error('DISK_FULL');
  });
  expect(apply(10)).toEqual(['failed', [{ balance: 900 }]]);
  expect(apply(9)[0]).toBe('applied');

  signIn('account:8');
  expect(apply(3)).toEqual(['applied', [{ balance: 300 }]]);
  requestContext.invalidate();
  expect(apply(2)[0]).toBe('applied');
  expect(read('SELECT last_interest_date, flight_seconds_accumulator FROM user_status')).toEqual([
    { last_interest_date: '', flight_seconds_accumulator: 6 },
  ]);
});

test('money and progress from the server are ignored if a part is missing or invalid', () => {
  const { gameState, read, requestContext } = createSaveWithSimulatedPage();
  gameState.exec('INSERT INTO user_status (id, balance) VALUES (1, 500)');
  const { applyEconomyMirrorOutcome } = createEconomyMirror({ getGameStateDb: () => gameState }, requestContext);
  const { balance: _, ...withoutBalance } = economyOf(9);
  for (const wrong of [withoutBalance, { ...economyOf(9), balance: '900' }]) {
    expect(applyEconomyMirrorOutcome(wrong as ServerEconomy)).toBe('failed');
  }
  expect(read('SELECT balance FROM user_status')).toEqual([{ balance: 500 }]);
  expect(applyEconomyMirrorOutcome(economyOf(8))).toBe('applied');
});
