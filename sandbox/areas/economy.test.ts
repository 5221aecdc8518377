import { expect, test } from 'vitest';
import { createTestPlayer } from '../testPlayer.ts';
import { startTestSandbox } from '../testSandbox.ts';

const sandbox = await startTestSandbox();
const player = createTestPlayer(sandbox);
await player.foundCompany();

test('a company borrows up to its limit and repays what it has', async () => {
  const { economy } = await player.call('POST /v1/economy/loan/borrow', { amount: 20_000 });
  expect(economy).toMatchObject({ balance: 120_000, loan_amount: 20_000 });
  expect(await player.ask('POST /v1/economy/loan/borrow', { amount: 10_000_000 })).toMatchObject({ refusal: 'LOAN_LIMIT' });

  const repaid = await player.call('POST /v1/economy/loan/repay', { amount: 500_000 });
  expect(repaid).toMatchObject({ loan: { amount: 20_000 }, economy: { balance: 100_000, loan_amount: 0 } });
});
