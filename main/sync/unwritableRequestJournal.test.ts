/** Makes random wishes while the program often can't write down that a wish is done, as if the disk were full. */
import fs, { mkdtempSync, rmSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { addItems } from '../../gameServer/inventory.ts';
import { addCaptainToAircraft, createTestCompany, employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { findCompanyChangingCall } from '../serverLink/changes.ts';
import { journalAndQueueFileNames } from '../serverLink/requestJournalAndQueue.ts';
import { startTestProgram } from './testProgram.ts';
import { createWishes, readCompanyBeforeWish } from './testWishes.ts';

/** For a long run: `ROUNDS=2000 npx vitest run main/sync/unwritableRequestJournal --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 100);
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(Math.random() * values.length)] as Value;

/** Returns a function that sets how often the request journal can't be replaced, from 0 (never) to 1 (always). */
const holdJournal = () => {
  let share = 0;
  const { renameSync } = fs;
  const spy = vi.spyOn(fs, 'renameSync').mockImplementation((from, to) => {
    const isHeld = String(to).endsWith(journalAndQueueFileNames.journal) && Math.random() < share;
    if (isHeld) throw Object.assign(new Error('EIO: held'), { code: 'EIO' });
    renameSync(from, to);
  });
  syncBuiltinESMExports();
  onTestFinished(() => {
    spy.mockRestore();
    syncBuiltinESMExports();
  });
  return (next: number) => {
    share = next;
  };
};

test("while the journal of requests can't be written, a wish is booked exactly as often as the player is told that it succeeded", async () => {
  const hold = holdJournal();
  const folder = mkdtempSync(path.join(tmpdir(), 'held-journal-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const gameServer = await startTestGameServer({ folder });
  const { switches } = gameServer;
  const { googleSub } = await createTestCompany(gameServer, (turn) => {
    turn.book(1e9, 'GRANT');
    Object.assign(turn.game.economy, { level: 20, reputation: 60, special_currency: 5000 });
    Object.assign(turn.game.company, { training_manual: 1000 });
    addCaptainToAircraft(turn);
    employ(turn, 'PLT002', { current_rating: 'Single', dup_cards: 30 });
    addItems(turn, Array(20).fill('ITM_FUEL_A'));
  });
  const game = await startTestProgram({ ...gameServer, haste: 30 });
  onTestFinished(game.end);
  await game.enter(googleSub);
  const books = new Sqlite(path.join(folder, 'server.db'), { readonly: true });
  onTestFinished(() => void books.close());
  const countBooked = (call: string) => books.prepare('SELECT COUNT(*) FROM answers WHERE path = ?').pluck().get(call);

  // Leaves out the wishes that need employees or aircraft which may have been dismissed or sold in an earlier round.
  const wishes = createWishes(switches).filter(
    (one) => findCompanyChangingCall(one.path)?.asksAgain === 'late' && !one.before && !/fire|aircraft.sell/.test(one.path),
  );
  let late: (string | null)[] = [];
  game.v1API.onLateAnswer((answer) => late.push('refusal' in answer ? null : answer.call));
  for (let round = 0; round < rounds; round += 1) {
    const { path: call, ask } = oneOf(wishes);
    const befall = oneOf([
      () => undefined,
      () => undefined,
      () => switches.drop({ path: call, count: oneOf([1, 2]) }),
      () => switches.refuse({ path: call, status: 503, code: 'BUSY', retryable: true }),
      () => switches.refuse({ path: call, inner_code: 'NOT_TODAY' }),
    ]);
    const before = countBooked(call);
    const answers: string[] = [];
    late = [];
    const times = oneOf([1, 2, 3]);
    for (let time = 0; time < times; time += 1) {
      befall();
      hold(oneOf([0, 0.5, 0.8]));
      const company = await readCompanyBeforeWish(game);
      const answer = await ask(game.v1API, company).then(
        (result) => (result.ok ? 'yes' : result.retryable ? 'later' : 'no'),
        () => 'given up',
      );
      answers.push(answer);
    }
    hold(0);
    switches.calm({});
    // A request whose body is null is for a lease that the player hasn't confirmed.
    const isOpen = async () => (await game.v1API.pendingRequests()).some(({ body }) => body !== null);
    await vi.waitFor(async () => expect(await isOpen()).toBe(false));
    const about = `${round}: ${call} ${answers} ${late}`;
    const count = (answer: string) => answers.filter((one) => one === answer).length;
    // A wish that has been refused must not be done later all the same.
    expect(late.length, about).toBeLessThanOrEqual(count('later') + count('given up'));
    expect(Number(countBooked(call)) - Number(before), about).toBe(count('yes') + late.filter((one) => one).length);
  }
});
