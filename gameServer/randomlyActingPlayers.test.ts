/*
 * Lets three players act in turn on one server, and keeps a separate book of the money that each
 * should have. A step may shift the clock or start a reward event, tops up a player who runs low,
 * lets that player act, and then compares the server's balance with the book. At the end, a
 * restart must bring back equal games.
 */
import { expect, test } from 'vitest';
import { createRandomNumberGenerator } from './clockAndRandomNumbers.ts';
import { startTestGameServer } from './testGameServer.ts';
import { createRandomlyActingPlayer } from './testRandomlyActingPlayer.ts';
import { findStateFaults } from './testStateFaultFinder.ts';

/** For a long run: `STEPS=20000 npx vitest run gameServer/randomlyActingPlayers --testTimeout=0`. */
const steps = Number(process.env.STEPS ?? 300);
const seed = Number(process.env.SEED);

const gameServer = await startTestGameServer();
const { switches } = gameServer;

test('whatever players do, their receipts add up to their balance, and they pay the prices that the screens show', async () => {
  const { next } = createRandomNumberGenerator(seed);
  switches.pace({ seed });
  const players = await Promise.all([1, 2, 3].map(() => createRandomlyActingPlayer(gameServer, next)));
  const books = players.map((player) => ({ player, balance: 100_000, version: 0, renewals: new Set<string>() }));
  let moves = 0;

  for (let step = 0; step < steps; step += 1) {
    // In about one step of twenty, time jumps by less than three days: a draw of 0.5 gives 129,600
    // seconds.
    if (next() < 0.05) switches.clock({ advance_sec: Math.floor(next() * 3 * 86_400) });
    if (next() < 0.1) switches.rewardEvent({ minutes: 1440, cash: 1 + next() * 2 });
    const book = books[step % books.length];
    if (!book) throw new Error('NO_PLAYER');
    const { player } = book;
    if (book.balance < 100_000) {
      switches.grant({ google_sub: player.googleSub, economy: { balance: 1_000_000, special_currency: 50, level: 12 } });
      const { economy, lease_renewals } = await player.call('GET /v1/state/sync', {});
      book.balance = economy?.balance ?? 0;
      // The balance just read already contains these renewals. If they weren't marked as seen,
      // they would be counted twice.
      book.renewals = new Set(lease_renewals?.map(({ txn_id }) => txn_id));
    }
    const { name, change, broken } = await player.act(await player.call('GET /v1/state/sync', {}));
    expect(broken, name).toEqual([]);
    const state = await player.call('GET /v1/state/sync', {});
    const { sessions } = await player.call('GET /v1/ai-missions', {});
    expect(findStateFaults(state, sessions), name).toEqual([]);

    const { economy, lease_renewals = [] } = state;
    // A renewal may be listed again in later replies, so only new ids count. With 500,000 in the
    // book, a renewal of -5,000 and a change of -20,000, the server must show 475,000.
    const renewals = lease_renewals.filter(({ txn_id }) => !book.renewals.has(txn_id));
    for (const { txn_id, delta } of renewals) {
      book.renewals.add(txn_id);
      book.balance += delta;
    }
    book.balance += change;
    expect(economy?.balance, name).toBe(book.balance);
    expect(economy?.version).toBeGreaterThanOrEqual(book.version);
    book.version = economy?.version ?? 0;
    if (change !== 0) moves += 1;
  }
  // With 300 steps, at least 76 must move money, so a run in which the players achieve nothing
  // fails.
  expect(moves).toBeGreaterThan(steps / 4);

  const readGames = () => players.map(({ googleSub }) => gameServer.change(googleSub, ({ game }) => game));
  const before = readGames();
  await gameServer.restart();
  expect(readGames()).toEqual(before);
});
