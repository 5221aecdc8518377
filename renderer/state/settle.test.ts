import { expect, expectTypeOf, test } from 'vitest';
import { t } from '../texts/texts.ts';
import { settle } from './settle.ts';
import { useGameEntryStatus } from './useGameEntryStatus.ts';
import { useWishOutcomes } from './wishOutcomes.ts';

const failure = (retryable: boolean) => ({ ok: false, status: 409, code: 'SOLD_OUT', retryable }) as const;

test.each([
  ['booked', async () => ({ ok: true, data: 7, replayed: false }) as const, 'done 7'],
  ['refused for good', async () => failure(false), 'refused SOLD_OUT'],
  ['not decided yet', async () => failure(true), 'unanswered SOLD_OUT'],
  ['no main process', () => Promise.reject(new Error('gone')), 'unanswered NETWORK_ERROR'],
])('each outcome of a request is handled by its own function (%s)', async (_, call, expected) => {
  const outcome = settle<number, string>(call(), {
    done: (data) => `done ${data}`,
    refused: ({ code }) => `refused ${code}`,
    unanswered: ({ code }) => `unanswered ${code}`,
  });
  await expect(outcome).resolves.toBe(expected);
});

test('in the game, the player reads once that the disk is full, however many requests fail', async () => {
  const ignore = () => undefined;
  const fail = async () => {
    for (const reason of ['ENOSPC: no space left on device, write', 'database or disk is full']) {
      await settle(Promise.reject(new Error(reason)), { done: ignore, refused: ignore, unanswered: ignore });
    }
  };
  await fail();
  expect(useWishOutcomes.getState().news).toEqual([]);
  useGameEntryStatus.setState({ isStarted: true, isCompanyLoaded: true });
  await fail();
  expect(useWishOutcomes.getState().news).toEqual([t('ans_disk_full')]);
});

test('code can read an answer from the server only through `settle`', () => {
  expectTypeOf<Awaited<ReturnType<Window['v1API']['loanBorrow']>>>().not.toHaveProperty('ok');
});
