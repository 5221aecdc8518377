import { once } from 'node:events';
import { request } from 'node:http';
import { afterEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { startTestGameServer } from './testGameServer.ts';
import { createTestPlayer } from './testPlayer.ts';

const gameServer = await startTestGameServer({ openSwitches: true });
const { switches } = gameServer;
const player = createTestPlayer(gameServer);
await player.foundCompany();
const openSocket = (token: string) =>
  new WebSocket(`${gameServer.address.replace('http', 'ws')}/v1/events`, { headers: { authorization: `Bearer ${token}` } });
const borrow = () => player.ask('POST /v1/economy/loan/borrow', { amount: 10 });
const readBalance = async () => (await player.call('GET /v1/state/sync', {})).economy?.balance;

afterEach(() => {
  switches.calm({});
  switches.maintenance({ withdraw: true });
  switches.clock({ reset: true });
});

test('a tester can make the server refuse a given number of requests, which then change nothing', async () => {
  const before = await readBalance();
  switches.refuse({ path: '/v1/economy/', count: 2, inner_code: 'LOAN_LIMIT', retryable: true });
  expect([(await borrow()).refusal, (await borrow()).refusal]).toEqual(['LOAN_LIMIT', 'LOAN_LIMIT']);
  expect(await readBalance()).toBe(before);
  expect((await borrow()).status).toBe(200);
});

test('a server that a tester has taken offline answers no request until it is online again', async () => {
  const setOffline = (on: boolean) =>
    fetch(`${gameServer.address}/_test/offline`, { method: 'POST', body: JSON.stringify({ on }) });
  await setOffline(true);
  await expect(borrow()).rejects.toThrow('fetch failed');
  const [error] = await once(openSocket(player.token), 'error');
  expect(error.code).toBe('ECONNRESET');
  await setOffline(false);
  expect((await borrow()).status).toBe(200);
});

test('an answer is delayed for as long as the tester has ordered', async () => {
  switches.delay({ path: '/v1/economy/', ms: 120, after_apply: true });
  const startedAt = performance.now();
  await borrow();
  expect(performance.now() - startedAt).toBeGreaterThan(115);
});

test("the server's test switches can be used over HTTP, but only when a setting allows it", async () => {
  const grant = (address: string) =>
    fetch(`${address}/_test/grant`, { method: 'POST', body: JSON.stringify({ economy: { balance: 7 }, office_level: 2 }) });
  await borrow();
  expect((await grant(gameServer.address)).status).toBe(200);
  expect(await player.call('GET /v1/state/sync', {})).toMatchObject({ economy: { balance: 7 }, company: { office_level: 2 } });
  expect((await grant((await startTestGameServer()).address)).status).toBe(401);
});

test.each([
  ['a request from another origin', 'POST', { origin: 'http://example.com' }],
  // A web page can make its own host name resolve to this computer (DNS rebinding). Its requests then name that host.
  ['a request to another host name', 'POST', { host: 'example.com:80' }],
  ["a picture from the server's address", 'GET', {}],
])("another website can't use the server's test switches (attempt: %s)", async (_how, method, headers) => {
  const [answer] = await once(request(`${gameServer.address}/_test/calm`, { method, headers }).end(), 'response');
  answer.resume();
  expect(answer.statusCode).not.toBe(200);
});

test('a server shutdown is announced to every client, and all changes are refused until it is over', async () => {
  const socket = openSocket(player.token);
  await once(socket, 'open');
  const pushed = once(socket, 'message');
  switches.maintenance({ in_minutes: 31, message: 'New engines', downtime_minutes: 5 });
  const [event] = await pushed;
  expect(JSON.parse(event)).toMatchObject({ schema_version: 1, type: 'server_maintenance_updated', payload: { enabled: true } });
  socket.terminate();

  const notice = async () => (await player.ask('GET /v1/company', {})).maintenance;
  const announced = await notice();
  expect(announced).toMatchObject({ enabled: true, message: 'New engines' });
  expect((await borrow()).status).toBe(200);

  switches.clock({ advance_sec: 31 * 60 });
  expect(await borrow()).toMatchObject({ status: 503, refusal: 'UNAVAILABLE' });
  switches.clock({ advance_sec: 5 * 60 });
  expect((await borrow()).status).toBe(200);
  expect(await notice()).toMatchObject({ enabled: false, shutdown_at: null, revision: (announced?.revision ?? 0) + 1 });
});

test('a client without a valid token gets no events', async () => {
  const [error] = await once(openSocket('forged'), 'error');
  expect(String(error)).toContain('401');
});
