import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';
import { createTokenSigner } from './tokenSigner.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

const newCompany = async () => {
  const player = createTestPlayer(gameServer, randomUUID());
  await player.foundCompany();
  return player;
};

const send = async (path: string, { body = '{}', ...headers }: Record<string, string> = {}) => {
  const response = await fetch(gameServer.address + path, { method: 'POST', headers, body });
  return { status: response.status, headers: response.headers, reply: await response.json() };
};
const company = await newCompany();
const signedIn = { authorization: `Bearer ${company.token}` };

test.each([
  ['without a token', '/v1/company', {}, 401, 'UNAUTHORIZED'],
  ['with a forged token', '/v1/company', { authorization: 'Bearer e30.e30' }, 401, 'UNAUTHORIZED'],
  ['without a request id', '/v1/economy/loan/borrow', signedIn, 400, 'INVALID_REQUEST'],
  ['without the amount', '/v1/economy/loan/borrow', { ...signedIn, 'x-request-id': '1' }, 400, 'INVALID_REQUEST'],
  ['that is no JSON', '/v1/economy/loan/borrow', { ...signedIn, 'x-request-id': '1', body: '{' }, 400, 'INVALID_REQUEST'],
  [
    'in the name of another account',
    '/leaderboard/submit',
    { ...signedIn, 'content-type': 'application/json', body: '{"google_sub":"other"}' },
    403,
    'FORBIDDEN',
  ],
  ['to an unknown path', '/v1/toString', signedIn, 404, 'NOT_FOUND'],
])('the server refuses a request %s', async (_, path, headers, status, code) => {
  expect(await send(path, headers)).toMatchObject({ status, reply: { success: false, error: { code, retryable: false } } });
});

test("an account that the server has lost is created again with the id from the player's token", async () => {
  const signIn = (name: string) => createTokenSigner(gameServer.gameSettings.WL_DEV_SAVE_SECRET).issue(name, 41);
  const { call } = createTestPlayer({ ...gameServer, signIn }, randomUUID());
  expect(await call('GET /v1/state/ping', {})).toMatchObject({ user_id: 41 });
});

test('only signed-in players can send large requests', async () => {
  const body = 'x'.repeat(100_000);
  await expect(send('/check-nickname', { body })).rejects.toThrow('fetch failed');
  expect(await send('/check-nickname', { ...signedIn, body })).toMatchObject({ status: 400 });
});

test("a request id can't be used again for a different request", async () => {
  const player = await newCompany();
  const id = randomUUID();
  const borrow = (amount: number) => player.ask('POST /v1/economy/loan/borrow', { amount }, id);
  expect((await borrow(100)).data?.economy.balance).toBe(100_100);
  expect((await borrow(900)).data).toMatchObject({ loan: { amount: 100 }, economy: { balance: 100_100 } });
  expect((await player.ask('POST /v1/economy/loan/repay', { amount: 100 }, id)).refusal).toBe('IDEMPOTENCY_KEY_REUSED');

  const founder = createTestPlayer(gameServer, randomUUID());
  const found = (hub_icao: string) =>
    founder.ask(
      'POST /v1/account/new-game',
      { hub_icao, aircraft_local_id: 1, employee_local_id: 1, registration: null, reg_country: null },
      id,
    );
  const first = await found('RKSI');
  expect((await found('RKSI')).data).toEqual(first.data);
  expect((await found('RKSS')).refusal).toBe('IDEMPOTENCY_KEY_REUSED');
});

test('a refused request changes nothing, and can succeed later under the same id', async () => {
  const player = await newCompany();
  const id = randomUUID();
  const borrow = () => player.ask('POST /v1/economy/loan/borrow', { amount: 200_000 }, id);
  expect(await borrow()).toMatchObject({ status: 409, refusal: 'LOAN_LIMIT' });
  switches.grant({ google_sub: player.googleSub, economy: { balance: 1_000_000 } });
  expect((await borrow()).data?.economy).toMatchObject({ balance: 1_200_000, version: 3 });
});

test('a request for a company that the player has given up is refused when it is sent again', async () => {
  const player = await newCompany();
  const [loan, reset] = [randomUUID(), randomUUID()];
  await player.call('POST /v1/economy/loan/borrow', { amount: 100 }, loan);
  await player.call('POST /v1/account/reset-game', {}, reset);
  expect((await player.ask('GET /v1/company', {})).refusal).toBe('NOT_INITIALIZED');
  await player.foundCompany();
  expect((await player.ask('POST /v1/economy/loan/borrow', { amount: 100 }, loan)).refusal).toBe('GAME_RESET');
  expect(await player.call('POST /v1/account/reset-game', {}, reset)).toMatchObject({ reset_count: 1 });
  expect((await player.call('GET /v1/state/sync', {})).economy?.balance).toBe(100_000);
});

test("the server confirms a client's failure reports even if it refuses the request that carries them", async () => {
  const headers = {
    'x-wl-sync-failure': JSON.stringify({ id: 'sync-1', code: 'X' }),
    'x-wl-request-failure': JSON.stringify({ id: 'request-1', code: 'Y' }),
  };
  const { headers: answered } = await send('/v1/company', headers);
  expect([answered.get('x-wl-sync-ack'), answered.get('x-wl-request-ack')]).toEqual(['sync-1', 'request-1']);
  expect(switches.log().at(-1)).toMatchObject({ status: 401, failure_reports: [{ code: 'X' }, { code: 'Y' }] });
});
