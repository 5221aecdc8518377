import { once } from 'node:events';
import { request } from 'node:http';
import { afterEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { createTestPlayer } from './testPlayer.ts';
import { startTestSandbox } from './testSandbox.ts';

const sandbox = await startTestSandbox({ openSwitches: true });
const { switches } = sandbox;
const player = createTestPlayer(sandbox);
await player.foundCompany();
const openSocket = (token: string) =>
  new WebSocket(`${sandbox.address.replace('http', 'ws')}/v1/events`, { headers: { authorization: `Bearer ${token}` } });
const borrow = () => player.ask('POST /v1/economy/loan/borrow', { amount: 10 });
const readBalance = async () => (await player.call('GET /v1/state/sync', {})).economy?.balance;

afterEach(() => {
  switches.calm({});
  switches.maintenance({ withdraw: true });
  switches.clock({ reset: true });
});

test('an ordered refusal hits as often as it was ordered, and applies nothing', async () => {
  const before = await readBalance();
  switches.refuse({ path: '/v1/economy/', count: 2, inner_code: 'LOAN_LIMIT', retryable: true });
  expect([(await borrow()).refusal, (await borrow()).refusal]).toEqual(['LOAN_LIMIT', 'LOAN_LIMIT']);
  expect(await readBalance()).toBe(before);
  expect((await borrow()).status).toBe(200);
});

test('a server that is cut off answers nobody until it is back', async () => {
  const setOffline = (on: boolean) => fetch(`${sandbox.address}/_test/offline`, { method: 'POST', body: JSON.stringify({ on }) });
  await setOffline(true);
  await expect(borrow()).rejects.toThrow('fetch failed');
  const [error] = await once(openSocket(player.token), 'error');
  expect(error.code).toBe('ECONNRESET');
  await setOffline(false);
  expect((await borrow()).status).toBe(200);
});

test('an answer comes as late as ordered', async () => {
  switches.delay({ path: '/v1/economy/', ms: 120, after_apply: true });
  const startedAt = performance.now();
  await borrow();
  expect(performance.now() - startedAt).toBeGreaterThan(115);
});

test('the switches can be reached from outside, and only when a setting opens them', async () => {
  const grant = (address: string) =>
    fetch(`${address}/_test/grant`, { method: 'POST', body: JSON.stringify({ economy: { balance: 7 }, office_level: 2 }) });
  await borrow();
  expect((await grant(sandbox.address)).status).toBe(200);
  expect(await player.call('GET /v1/state/sync', {})).toMatchObject({ economy: { balance: 7 }, company: { office_level: 2 } });
  expect((await grant((await startTestSandbox()).address)).status).toBe(401);
});

test.each([
  ['sends', 'POST', { origin: 'http://example.com' }],
  // Its name may lead to this machine.
  ['reads', 'POST', { host: 'example.com:80' }],
  ['shows as a picture', 'GET', {}],
])('a web page from elsewhere moves no switch by what it %s', async (_how, method, headers) => {
  const [answer] = await once(request(`${sandbox.address}/_test/calm`, { method, headers }).end(), 'response');
  answer.resume();
  expect(answer.statusCode).not.toBe(200);
});

test('a shutdown is announced everywhere, stops changes while it lasts, and ends under a higher revision', async () => {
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

test('nobody hears events without a valid token', async () => {
  const [error] = await once(openSocket('forged'), 'error');
  expect(String(error)).toContain('401');
});
