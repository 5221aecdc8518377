import { randomUUID } from 'node:crypto';
import { afterEach, expect, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import {
  type AuthorityEvent,
  createAuthorityState,
  INITIAL_AUTHORITY_STATUS,
  reduceAuthority,
} from '../mirror/authorityState.ts';
import { startSharedProgram } from './testProgram.ts';

const sandbox = await startTestSandbox();
const { switches } = sandbox;
const game = await startSharedProgram({ ...sandbox, haste: 30 });
afterEach(() => switches.calm({}));
const BORROW = '/v1/economy/loan/borrow';

const enterCompany = async () => {
  const company = await createTestCompany(sandbox);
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
])('after %o', (event, status) => {
  expect(reduceAuthority(ready, event)).toStrictEqual(status);
});

test('the event socket is open exactly while the save is what the server says', () => {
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
  ['NETWORK_ERROR', () => switches.drop({ path: '/v1/state/sync' })],
  ['LOCAL_PROJECTION_FAILED', () => switches.drop({ path: '/v1/ai-missions' })],
])('%s ends a synchronisation, and the next one makes up for it', async (errorCode, disturb) => {
  await enterCompany();
  disturb();
  const { syncedAt } = await game.v1API.authorityStatus();
  expect(await game.v1API.authoritySync()).toEqual({ phase: 'SYNC_ERROR', step: null, errorCode, syncedAt, retryable: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
});

test('a state that is older than the last change is read anew', async () => {
  const { googleSub } = await enterCompany();
  switches.delay({ path: '/v1/state/sync', ms: 150, after_apply: true });
  const synchronised = game.v1API.authoritySync();
  await vi.waitFor(async () => expect((await game.v1API.authorityStatus()).phase).toBe('AUTHORITY_SYNC_PENDING'));
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
  expect(await synchronised).toMatchObject({ phase: 'READY' });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('two who ask at once get one synchronisation, and whoever signs out meanwhile stays signed out', async () => {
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

test('a state that cannot be taken over whole changes nothing', async () => {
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

test('a change of the crews whose answer was lost no longer keeps them on the ground', async () => {
  await enterCompany();
  const [pilot] = game.readSave((db) => db.prepare<[], HiredEmployeeRow>('SELECT * FROM hired_employees').all());
  const leave = () => game.v1API.employeeAssign(pilot?.hired_id ?? 0, null, null, null);
  expect(await sandbox.loseAnswers('/v1/employees/assign', leave)).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await game.v1API.pendingRequests()).toHaveLength(1);
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toEqual([]));
});

test('a wish whose answer came late can be had again', async () => {
  const { googleSub } = await enterCompany();
  expect(await sandbox.loseAnswers(BORROW, () => game.v1API.loanBorrow(5000))).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toEqual([]));
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true, replayed: false });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('a loan that was still on its way while the company was read is not taken twice', async () => {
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

test('letters and running events come along', async () => {
  await enterCompany();
  switches.mail({ subject: 'To all pilots', special_amount: 5 });
  switches.rewardEvent({ minutes: 10, xp: 2 });
  const { rewardEvents } = await game.v1API.authoritySync();
  expect(rewardEvents?.events).toMatchObject([{ xpMultiplier: 2 }]);
  expect(await game.emailsAPI.getAll()).toMatchObject([{ subject: 'To all pilots', attached_special_currency: 5 }]);
});

test('a save without a game is filled from the server only when the player wants his company back', async () => {
  const player = createTestPlayer(sandbox, randomUUID());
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

test('a company that was given up on another computer, and founded anew, has its own money, and can spend it', async () => {
  const { googleSub } = await enterCompany();
  for (const amount of [1000, 2000, 3000]) expect(await game.v1API.loanBorrow(amount)).toMatchObject({ ok: true });
  const elsewhere = createTestPlayer(sandbox, googleSub);
  await elsewhere.call('POST /v1/account/reset-game', {});
  expect(await game.v1API.authoritySync()).toMatchObject({ errorCode: 'COMPANY_GIVEN_UP', retryable: false });
  await elsewhere.foundCompany();
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await game.v1API.loanBorrow(500)).toMatchObject({ ok: true });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('an answer that got lost is had before anything newer goes out', async () => {
  const { googleSub } = await enterCompany();
  expect(await sandbox.loseAnswers(BORROW, () => game.v1API.loanBorrow(5000))).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await game.v1API.gachaRoll('PILOT', 1)).toMatchObject({ ok: true });
  expect(await game.v1API.pendingRequests()).toEqual([]);
  expect(await game.v1API.loanRepay(1000)).toMatchObject({ ok: true });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});

test('an old save keeps its fleet and staff when the server takes it over, even if that breaks off half way', async () => {
  const player = createTestPlayer(sandbox, randomUUID());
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
