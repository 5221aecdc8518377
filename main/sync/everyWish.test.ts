/*
 * Runs a whole test program against a test server and makes every wish of the list come true under
 * different kinds of trouble with the connection. `found` creates a company, starts the program
 * and enters the game, and then the tests send the wishes in order, since later ones may build on
 * earlier ones. After the trouble, the save must equal the server's company and the ledger must
 * show each payment once. The switches belong to the shared server and are put back after each
 * test.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { addItems } from '../../gameServer/inventory.ts';
import { addCaptainToAircraft, createTestCompany, employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { findCompanyChangingCall } from '../serverLink/changes.ts';
import { startTestProgram, type TestProgram } from './testProgram.ts';
import { createWishes, readCompanyBeforeWish } from './testWishes.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => {
  switches.calm({});
  switches.clock({ reset: true });
});
const wishes = createWishes(switches);

/**
 * One way in which the request for a wish can go. `befall` sets the server up for the given path
 * just before the wish is sent; `isRefused` marks the fate where the player has to ask a second
 * time.
 */
interface Fate {
  readonly name: string;
  readonly befall: (path: string) => void;
  readonly isRefused?: boolean;
}
const fates: readonly Fate[] = [
  { name: 'is answered', befall: () => undefined },
  { name: 'loses its answer', befall: (path) => switches.drop({ path }) },
  { name: 'loses two answers in a row', befall: (path) => switches.drop({ path, count: 2 }) },
  { name: 'is refused for the moment', befall: (path) => switches.refuse({ path, status: 503, code: 'BUSY', retryable: true }) },
  { name: 'is refused the first time', befall: (path) => switches.refuse({ path, inner_code: 'NOT_TODAY' }), isRefused: true },
];

/** Repeats the synchronisation until it works. This program waits only briefly for answers, which a busy computer may delay. */
const bringInLine = ({ v1API }: TestProgram) =>
  vi.waitFor(async () => expect(await v1API.authoritySync()).toMatchObject({ phase: 'READY' }));

const found = async () => {
  const company = await createTestCompany(gameServer, (turn) => {
    turn.book(9_000_000, 'GRANT');
    Object.assign(turn.game.economy, { level: 20, reputation: 60, special_currency: 50 });
    Object.assign(turn.game.company, { training_manual: 100 });
    addCaptainToAircraft(turn);
    employ(turn, 'MEC001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
    for (const one of turn.game.aircraft) one.hobbs_hours = 10;
    employ(turn, 'PLT002', { current_rating: 'Single', dup_cards: 30 });
    addItems(turn, ['ITM_FUEL_A', 'ITM_XP_BOOST_A', ...['ENGINE', 'PROP', 'BODY', 'GEAR'].map((part) => `ITM_BP_C172_${part}`)]);
  });
  switches.mail({ special_amount: 7 });
  // Handed back to the test as well, so that a second program can be started under the same
  // conditions.
  const world = { ...gameServer, haste: 30 };
  const game = await startTestProgram(world);
  // Also runs after a test that has already closed the program itself.
  onTestFinished(game.end);
  await game.enter(company.googleSub);
  await bringInLine(game);
  return { ...company, game, world };
};

const expectSameCompany = async (game: TestProgram, googleSub: string, about?: string) => {
  // The comparison needs the server's latest money, which `sync` writes into the save.
  await game.v1API.sync();
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved, about).toEqual(onServer);
};

test.each(fates)('each wish is done and booked exactly once (a wish that $name)', async ({ befall, isRefused }) => {
  const { game, googleSub } = await found();
  const late = new Set<string>();
  game.v1API.onLateAnswer(({ call }) => late.add(call));
  let lines = 0;
  for (const { path, money, ask, before } of wishes) {
    // Preparations go out before the trouble is switched on, so they can't use it up. The company
    // is read again for the wish itself, because they may have changed it.
    await before?.(game.v1API, await readCompanyBeforeWish(game));
    befall(path);
    let result = await ask(game.v1API, await readCompanyBeforeWish(game));
    if (isRefused) {
      expect(result, path).toMatchObject({ ok: false, retryable: false });
      // The refusal was final for the first request, so this is a new wish, and only this one may
      // be booked.
      result = await ask(game.v1API, await readCompanyBeforeWish(game));
    }
    // A wish without an answer may still be completed in the background, so the failure must be
    // marked as retryable.
    if (!result.ok) expect(result, path).toMatchObject({ retryable: true });
    await vi.waitFor(async () => expect(await game.v1API.pendingRequests(), path).toEqual([]));
    // The caller has to learn the outcome: from the result, or, for calls marked 'late', from a
    // late answer. Other calls need no such notice.
    const isTold = result.ok || findCompanyChangingCall(path)?.asksAgain !== 'late' || late.has(`POST ${path}`);
    expect(isTold, `${path} told`).toBe(true);
    await expectSameCompany(game, googleSub, path);
    const ledger = await game.flightLogAPI.getTransactions(100);
    expect(
      ledger.slice(0, ledger.length - lines).map(({ type }) => type),
      path,
    ).toEqual(money ? [money] : []);
    lines = ledger.length;
  }
  const mails = await game.emailsAPI.getAll();
  expect(mails.filter(({ type }) => type === 'AIRCRAFT_ACQUIRED')).toHaveLength(2);
});

test('if the program closes before a wish is answered, the wish is completed after the next start', async () => {
  const { game, googleSub, world } = await found();
  for (const { path, ask, before } of wishes) {
    await before?.(game.v1API, await readCompanyBeforeWish(game));
    // So many lost answers that the program's own repetitions can't get through while it is open.
    switches.drop({ path, count: 1000 });
    expect(await ask(game.v1API, await readCompanyBeforeWish(game)), path).toMatchObject({ ok: false, retryable: true });
    // Brings the results of this wish into the save, although its answer got lost. Later wishes may need them.
    await bringInLine(game);
  }
  await game.close();
  // Only after closing, or the first program could still finish the wishes itself.
  switches.calm({});

  // Takes over the machine of the first program, and with it the requests that were still pending
  // there.
  const next = await startTestProgram(world, game.machine);
  onTestFinished(next.close);
  await bringInLine(next);
  await vi.waitFor(async () => expect(await next.v1API.pendingRequests()).toEqual([]));
  await expectSameCompany(next, googleSub);
  const ledger = await next.flightLogAPI.getTransactions(100);
  // Sorted on both sides, because the order of completion doesn't matter here, only that no
  // payment is lacking or doubled.
  expect(ledger.map(({ type }) => type).sort()).toEqual(wishes.flatMap(({ money }) => money ?? []).sort());
  const sold = ledger.find(({ type }) => type === 'AIRCRAFT_SELL');
  expect(sold?.description).toContain('HL1000');
});
