import { randomUUID } from 'node:crypto';
import { afterEach, expect, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import {
  type AuthorityEvent,
  createAuthorityState,
  INITIAL_AUTHORITY_STATUS,
  reduceAuthority,
} from '../mirror/authorityStateMachine.ts';
import { startSharedProgram } from './testProgram.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const game = await startSharedProgram({ ...gameServer, haste: 30 });
afterEach(() => switches.calm({}));
const BORROW = '/v1/economy/loan/borrow';

const enterCompany = async () => {
  const company = await createTestCompany(gameServer);
  expect(await game.enter(company.googleSub)).toMatchObject({ phase: 'READY', errorCode: null });
  return company;
};
const countReads = () => switches.log().filter(({ path }) => path === '/v1/state/sync').length;

const ready: AuthorityStatus = { ...INITIAL_AUTHORITY_STATUS, phase: 'READY', syncedAt: 'earlier', rewardEvents: null };
test.each<[AuthorityEvent, AuthorityStatus]>([
  [{ type: 'LOGGED_OUT' }, INITIAL_AUTHORITY_STATUS],
  [{ type: 'NO_GAME' }, INITIAL_AUTHORITY_STATUS],
  [{ type: 'SYNC_STARTED' }, { ...ready, phase: 'AUTHORITY_SYNC_PENDING' }],
  [
    { type: 'SYNC_OK', at: 'now' },
    { ...ready, syncedAt: 'now' },
  ],
  [
    { type: 'SYNC_FAILED', code: 'NETWORK_ERROR', retryable: true },
    { phase: 'SYNC_ERROR', step: null, errorCode: 'NETWORK_ERROR', syncedAt: 'earlier', retryable: true },
  ],
])('after the event %j, the authority status is %j', (event, status) => {
  expect(reduceAuthority(ready, event)).toStrictEqual(status);
});

test("the connection for the server's events is open only while the save agrees with the server", () => {
  let isOpen = false;
  const { pushAuthority, authorityStatus } = createAuthorityState({
    pushToWindow: () => undefined,
    diagnostics: createSilentDiagnostics(),
    loadAuthData: () => null,
    connectEvents: () => {
      isOpen = true;
    },
    disconnectEvents: () => {
      isOpen = false;
    },
  });
  const events: AuthorityEvent[] = [
    { type: 'SYNC_STARTED' },
    { type: 'SYNC_OK', at: 'now' },
    { type: 'REWARD_EVENTS_RECEIVED', display: null },
    { type: 'SYNC_FAILED', code: 'NETWORK_ERROR', retryable: true },
    { type: 'SYNC_OK', at: 'later' },
    { type: 'LOGGED_OUT' },
  ];
  for (const event of events) {
    pushAuthority(event);
    expect(isOpen, event.type).toBe(authorityStatus().phase === 'READY');
  }
});

test.each([
  ['NETWORK_ERROR', 'ECONNRESET', '/v1/state/sync'],
  ['LOCAL_PROJECTION_FAILED', 'NETWORK_ERROR', '/v1/ai-missions'],
])('after the error %s, the next synchronisation succeeds, and reports the cause %s', async (errorCode, cause_code, path) => {
  await enterCompany();
  switches.drop({ path });
  const { syncedAt } = await game.v1API.authorityStatus();
  expect(await game.v1API.authoritySync()).toEqual({ phase: 'SYNC_ERROR', step: null, errorCode, syncedAt, retryable: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const reports = switches.log().flatMap(({ failure_reports }) => failure_reports);
  expect(reports).toContainEqual(expect.objectContaining({ code: errorCode, cause_code }));
});

test("when the company changes while the server's state is being read, the state is read again", async () => {
  const { googleSub } = await enterCompany();
  switches.delay({ path: '/v1/state/sync', ms: 150, after_apply: true });
  const synchronised = game.v1API.authoritySync();
  await vi.waitFor(async () => expect((await game.v1API.authorityStatus()).phase).toBe('AUTHORITY_SYNC_PENDING'));
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
  expect(await synchronised).toMatchObject({ phase: 'READY' });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('two synchronisations at the same time read the state of the server only once', async () => {
  await enterCompany();
  const before = countReads();
  const [first, second] = await Promise.all([game.v1API.authoritySync(), game.v1API.authoritySync()]);
  expect(second).toEqual(first);
  expect(countReads()).toBe(before + 1);

  switches.delay({ path: '/v1/state/sync', ms: 100 });
  const synchronised = game.v1API.authoritySync();
  expect(await game.v1API.authorityLogout()).toEqual(INITIAL_AUTHORITY_STATUS);
  expect(await synchronised).toEqual(INITIAL_AUTHORITY_STATUS);
});

test("when one part of the server's state cannot be saved, the whole save stays as it was", async () => {
  const { googleSub, change } = await enterCompany();
  const { saved: before } = await game.compare(googleSub);
  change(({ game: company }) => {
    company.economy.xp += 1;
    for (const one of company.employees) one.current_xp += 1;
    company.aircraft.push(...company.aircraft.map((one) => ({ ...one, instance_id: 'new', aircraft_type_id: 'unknown' })));
  });
  expect(await game.v1API.authoritySync()).toMatchObject({ errorCode: 'LOCAL_PROJECTION_FAILED', retryable: true });
  expect((await game.compare(googleSub)).saved).toEqual(before);
  change(({ game: company }) => {
    company.aircraft = company.aircraft.filter(({ instance_id }) => instance_id !== 'new');
  });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
});

test('if the answer to a crew change got lost, the request is completed after the next synchronisation', async () => {
  await enterCompany();
  const [pilot] = game.readSave((db) => db.prepare<[], HiredEmployeeRow>('SELECT * FROM hired_employees').all());
  const leave = () => game.v1API.employeeAssign(pilot?.hired_id ?? 0, null, null, null);
  expect(await gameServer.loseAnswers('/v1/employees/assign', leave)).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await game.v1API.pendingRequests()).toHaveLength(1);
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toEqual([]));
});

test('after the late answer to a loan, the player can take a second loan of the same amount', async () => {
  const { googleSub } = await enterCompany();
  expect(await gameServer.loseAnswers(BORROW, () => game.v1API.loanBorrow(5000))).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toEqual([]));
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true, replayed: false });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('a loan that the player requests during a synchronisation is booked only once', async () => {
  const { googleSub } = await enterCompany();
  switches.delay({ path: BORROW, ms: 1500 });
  switches.drop({ path: BORROW });
  const borrowed = game.v1API.loanBorrow(5000);
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toHaveLength(1));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await borrowed).toMatchObject({ ok: true, replayed: true });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('a synchronisation also fetches mails and running reward events', async () => {
  await enterCompany();
  switches.mail({ subject: 'To all pilots', special_amount: 5 });
  switches.rewardEvent({ minutes: 10, xp: 2 });
  const { rewardEvents } = await game.v1API.authoritySync();
  expect(rewardEvents?.events).toMatchObject([{ xpMultiplier: 2 }]);
  expect(await game.emailsAPI.getAll()).toMatchObject([{ subject: 'To all pilots', attached_special_currency: 5 }]);
});

test('an empty save gets the company from the server only after the player has asked to restore it', async () => {
  const player = createTestPlayer(gameServer, randomUUID());
  await game.enter(player.googleSub);
  await player.foundCompany();
  const before = countReads();
  expect(await game.v1API.authoritySync()).toEqual(INITIAL_AUTHORITY_STATUS);
  expect(countReads()).toBe(before);
  await game.v1API.markRecoveryMode();
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const { saved, onServer } = await game.compare(player.googleSub);
  expect(saved).toEqual(onServer);
});

test('if a player gives up a company and founds a new one on another computer, this computer continues with the new company', async () => {
  const { googleSub } = await enterCompany();
  for (const amount of [1000, 2000, 3000]) expect(await game.v1API.loanBorrow(amount)).toMatchObject({ ok: true });
  const elsewhere = createTestPlayer(gameServer, googleSub);
  await elsewhere.call('POST /v1/account/reset-game', {});
  expect(await game.v1API.authoritySync()).toMatchObject({ errorCode: 'COMPANY_GIVEN_UP', retryable: false });
  await elsewhere.foundCompany();
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await game.v1API.loanBorrow(500)).toMatchObject({ ok: true });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('a request whose answer got lost is repeated before a newer request is sent', async () => {
  const { googleSub } = await enterCompany();
  expect(await gameServer.loseAnswers(BORROW, () => game.v1API.loanBorrow(5000))).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await game.v1API.gachaRoll('PILOT', 1)).toMatchObject({ ok: true });
  expect(await game.v1API.pendingRequests()).toEqual([]);
  expect(await game.v1API.loanRepay(1000)).toMatchObject({ ok: true });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('when an old save is imported into the server, it keeps its aircraft, staff and items, even if the import is interrupted', async () => {
  const player = createTestPlayer(gameServer, randomUUID());
  await game.enter(player.googleSub);
  expect(await game.v1API.importEconomy()).toMatchObject({ ok: false, code: 'GAME_NOT_INITIALIZED', retryable: true });
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  game.readSave((db) =>
    db.exec(`UPDATE user_status SET level = 0, reputation = 140, loan_amount = -5, balance = -700.5, total_flight_time = 90;
      INSERT INTO inventory (item_id, quantity, acquired_at, source) VALUES ('ITM001', 2, '', '')`),
  );
  const readCompany = () =>
    game.readSave((db) => ({
      aircraft: db.prepare('SELECT id FROM owned_aircraft').all(),
      staff: db.prepare('SELECT hired_id FROM hired_employees').all(),
      items: db.prepare('SELECT item_id, quantity FROM inventory WHERE quantity > 0').all(),
    }));
  const before = readCompany();

  // If a table that can't be read counted as empty, the server would take over a company without its aircraft, staff or items.
  for (const table of ['owned_aircraft', 'hired_employees', 'inventory']) {
    game.readSave((db) => db.exec(`ALTER TABLE ${table} RENAME TO unreadable`));
    await expect(game.v1API.importEconomy()).rejects.toThrow('no such table');
    game.readSave((db) => db.exec(`ALTER TABLE unreadable RENAME TO ${table}`));
  }

  const lost = { ok: false, code: 'NETWORK_ERROR' };
  switches.drop({ path: '/v1/migration/import-employees' });
  expect(await game.v1API.importEconomy()).toMatchObject(lost);
  expect(await game.v1API.authoritySync()).toMatchObject({ errorCode: 'AUTHORITATIVE_STATE_MISSING', retryable: false });
  expect(readCompany()).toEqual(before);
  switches.drop({ path: '/v1/migration/import-economy' });
  expect(await game.v1API.importEconomy()).toMatchObject(lost);
  expect(await game.v1API.importEconomy()).toMatchObject({ ok: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(readCompany()).toEqual(before);
  const { economy, career } = await player.call('GET /v1/state/sync', {});
  expect(economy).toMatchObject({ balance: -701, level: 1, reputation: 100, loan_amount: 0 });
  expect(career).toMatchObject({ total_flight_sec: 5400 });
});

test('damaged values never keep the server from importing an old save', async () => {
  await game.enter(randomUUID());
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  game.readSave((db) =>
    db.exec(`UPDATE owned_aircraft SET remaining_life_hours = 'damaged'; INSERT INTO owned_aircraft (aircraft_id) VALUES (NULL);
      INSERT INTO hired_employees (employee_id, current_rating) VALUES (x'01', '');
      INSERT INTO inventory (item_id, quantity, acquired_at, source) VALUES ('ITM001', 9e999, '', ''), (x'01', 1, '', '')`),
  );
  expect(await game.v1API.importEconomy()).toMatchObject({ ok: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
});
