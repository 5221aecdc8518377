/*
 * Tests the backend from outside, as the game does through a WebSocket and a web page through
 * HTTP. One backend without a key serves most tests and keeps its state between them, so a flight
 * started in one is still there in the next. The tests of the key and of resuming start backends
 * of their own. The function connect opens a game's connection and records what it hears, and the
 * tests poll that record until the expected messages are there.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import WebSocket from 'ws';
import { type Backend, startBackend } from './backend.ts';
import type { BackendMessage } from './messages.ts';
import type { SimulatorAndFlightStatus } from './simulator.ts';
import { startFlight } from './startFlight.ts';

const folder = mkdtempSync(path.join(tmpdir(), 'wl-backend-'));
let backend: Backend;
const games: WebSocket[] = [];
beforeAll(async () => {
  backend = await startBackend({ folder, key: null });
});
// splice(0) empties the list while handing over its sockets, so the next test starts with none of
// them.
afterEach(() => {
  for (const game of games.splice(0)) game.terminate();
});
// Closing stores the flight once more, so the folder may go only afterwards.
afterAll(async () => {
  await backend.close();
  rmSync(folder, { recursive: true });
});

/**
 * The listener is attached at once, because the greeting is sent as soon as the connection stands.
 * The function types reads the record anew at each call, which polling needs.
 */
const connect = (options?: WebSocket.ClientOptions) => {
  const heard: BackendMessage[] = [];
  const game = new WebSocket(backend.address.replace('http', 'ws'), options);
  games.push(game);
  game.on('message', (text) => heard.push(JSON.parse(String(text))));
  const types = () => heard.map(({ type }) => type);
  return { game, heard, types, say: (message: object) => game.send(JSON.stringify(message)) };
};

test("when a game connects to the backend, it first gets the simulator's state, and then samples at the requested rate", async () => {
  const early = connect();
  // Without a flight, the greeting has just these three messages.
  await expect.poll(early.types).toEqual(['simConnected', 'simSessionEnded', 'simState']);

  const flight = await startFlight({ from: 'RKSI', to: 'RKPC', parkedSec: 1000 }, backend.address);
  early.say({ type: 'setPollRate', value: 20 });
  await expect.poll(() => early.types().filter((type) => type === 'flightData').length).toBeGreaterThan(10);
  // Index 3 skips the greeting. The start of a session is announced in this order before the first
  // sample.
  expect(early.types().slice(3, 6)).toEqual(['simSessionStarted', 'simState', 'simPauseEx1']);
  const stamps = early.heard.flatMap((message) => (message.type === 'flightData' ? [message.data] : []));
  // The samples are numbered 1, 2, 3 and so on, without a gap or a repeat.
  expect(stamps.map(({ backend_seq }) => backend_seq)).toEqual(stamps.map((_, i) => i + 1));

  await flight.order({ crash: 'FLOW' });
  // A game that connects after the crash is told of it in the greeting. Only the first four
  // messages are compared, since samples may follow.
  const late = connect();
  await expect.poll(() => late.types().slice(0, 4)).toEqual(['simConnected', 'simCrash', 'simState', 'simPauseEx1']);
  // With the simulator disconnected, a new game hears this and nothing else.
  await flight.order({ connected: false });
  const later = connect();
  await expect.poll(later.types).toEqual(['simDisconnected']);
});

test("an airport's data can be requested by the code in the save or by the simulator's code", async () => {
  const { game, heard, say } = connect();
  // Sending on a socket that is still connecting throws.
  await expect.poll(() => game.readyState).toBe(WebSocket.OPEN);
  // Broken JSON, null, a value of the wrong type and a request without its fields must neither get
  // an answer nor end the connection: the three requests that follow on the same socket are the
  // only ones answered.
  game.send('{');
  for (const message of [null, { type: 'setPollRate', value: 'fast' }, { type: 'airportFacilityRequest' }])
    say(message as object);
  // Both codes lead to the same airport, so the facility names UZTC for UA66, too.
  for (const icao of ['UZTC', 'UA66', 'XXXX']) say({ type: 'airportFacilityRequest', requestId: icao, icao });
  const facility = { icao: 'UZTC', hasAirport: true, hasRunway: true, hasLandableRunwayEnd: true };
  await expect
    .poll(() => heard.flatMap((message) => (message.type === 'airportFacilityResult' ? [message.data] : [])))
    .toMatchObject([
      { requestId: 'UZTC', ok: true, facility },
      { requestId: 'UA66', ok: true, facility },
      { requestId: 'XXXX', ok: false },
    ]);
});

test("a backend refuses requests that don't contain its key", async () => {
  // Asks for the port that the shared backend holds, so this also tests that a taken port makes
  // way for a free one.
  const closed = await startBackend({ port: Number(new URL(backend.address).port), folder, key: 'secret' });
  // The address ends in the key, as "/#secret"; origin and host leave it out.
  const { origin, host } = new URL(closed.address);
  expect(origin).not.toBe(backend.address);
  for (const authorization of ['', 'other']) {
    const headers = { authorization };
    expect((await fetch(`${origin}/order`, { method: 'POST', headers, body: '{"end":true}' })).status).toBe(403);
    expect((await fetch(`${origin}/flight`, { headers })).status).toBe(403);
    const game = new WebSocket(`ws://${host}`, { headers });
    // A refused handshake shows as an error event that contains the status 401, while plain
    // requests get 403.
    expect(String(await new Promise((resolve) => game.once('error', resolve)))).toContain('401');
  }
  // The full address contains the key, so this flight must be accepted.
  await startFlight({ from: 'RKSI', to: 'RKPC' }, closed.address);
  await closed.close();
});

test('a simulated flight goes on while the backend is closed, but for less than ten minutes', async () => {
  // A folder of its own keeps the shared backend, which stores its flight every second, from
  // overwriting the file. It lies inside the shared folder and is removed with it.
  const ownFolder = mkdtempSync(path.join(folder, 'kept-'));
  const file = path.join(ownFolder, 'wingloom.flight');
  /** Returns the flight that a new backend resumes when it starts this many seconds after the previous backend was closed. */
  const returnAfter = async (seconds: number) => {
    // Moves the stored time back in place of waiting: 300 makes the file look five minutes old.
    writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), at: Date.now() - seconds * 1000 }));
    const next = await startBackend({ folder: ownFolder, key: null });
    const { flight } = (await (await fetch(`${next.address}/flight`)).json()) as SimulatorAndFlightStatus;
    // Closing stores the flight again, so each call goes on from where the previous one left it,
    // and the order of the calls below matters.
    await next.close();
    return flight;
  };
  const first = await startBackend({ folder: ownFolder, key: null });
  await startFlight({ from: 'RKSI', to: 'RKPC', parkedSec: 0, simRate: 8 }, first.address);
  // This writes the file that returnAfter reads, so it must be finished first.
  await first.close();

  expect(await returnAfter(0)).toMatchObject({ from: 'RKSI', to: 'RKPC', simRate: 8, onGround: true });
  expect(await returnAfter(300)).toMatchObject({ from: 'RKSI', to: 'RKPC', simRate: 8, onGround: false });
  // 600 seconds are exactly ten minutes, which is already too long.
  expect(await returnAfter(600)).toBeNull();
});

test('a backend refuses requests from web pages of other origins', async () => {
  // The shared backend has no key, so the origin alone causes the refusal.
  const { game } = connect({ origin: 'http://example.com' });
  const error = await new Promise((resolve) => game.once('error', resolve));
  expect(String(error)).toContain('401');
  const headers = { origin: 'http://example.com' };
  expect((await fetch(`${backend.address}/order`, { method: 'POST', headers, body: '{"end":true}' })).status).toBe(403);
});

test.each([
  ['AIRPORT_NOT_FOUND', { from: 'RKSI', to: 'XXXX' }],
  ['AIRCRAFT_NOT_FOUND', { from: 'RKSI', to: 'RKPC', aircraft: 'UFO' }],
  ['INVALID_SIMRATE', { from: 'RKSI', to: 'RKPC', simRate: 0 }],
  ['INVALID_LANDING', { from: 'RKSI', to: 'RKPC', landing: { fpm: -100 } }],
])('a request for an impossible flight is refused with the error %s', async (code, request) => {
  // The message of the error has to contain the code; the rest of it may differ.
  await expect(startFlight(request, backend.address)).rejects.toThrow(code);
});
