import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import { createTestCompany } from '../../sandbox/testCompany.ts';
import { startTestSandbox } from '../../sandbox/testSandbox.ts';
import { type AuthorityEvent, createAuthorityState, INITIAL_AUTHORITY_STATUS, reduceAuthority } from './authorityState.ts';
import { startTestProgram } from './testProgram.ts';

for (const output of ['log', 'warn', 'error'] as const) vi.spyOn(console, output).mockReturnValue(undefined);
const sandbox = await startTestSandbox();
const { switches } = sandbox;
let game: Awaited<ReturnType<typeof startTestProgram>>;
beforeAll(async () => {
  game = await startTestProgram(sandbox);
});
afterEach(() => switches.calm({}));
afterAll(async () => {
  await game.close();
  game.machine.remove();
});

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
    diagnostics: {
      localDiagnostics: { record: () => undefined, events: () => [], cleanup: () => undefined },
      syncFailureReporter: { record: () => undefined, headers: () => ({}), acknowledge: () => undefined },
    },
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

test('a state that is older than the last change is not taken over', async () => {
  await enterCompany();
  switches.delay({ path: '/v1/state/sync', ms: 150, after_apply: true });
  const synchronised = game.v1API.authoritySync();
  await vi.waitFor(async () => expect((await game.v1API.authorityStatus()).phase).toBe('AUTHORITY_SYNC_PENDING'));
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
  expect(await synchronised).toMatchObject({ errorCode: 'STALE_MOVEMENT_SNAPSHOT', retryable: true });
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

test('an old answer that comes after a newer one holds up nothing', async () => {
  const { googleSub } = await enterCompany();
  switches.drop({ path: '/v1/economy/loan/borrow' });
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  expect(await game.v1API.gachaRoll('PILOT', 1)).toMatchObject({ ok: true });
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true, replayed: true });
  expect(await game.v1API.loanRepay(1000)).toMatchObject({ ok: true });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved.player).toEqual(onServer.player);
});
