/*
 * Runs the event connection against a real WebSocket server on the local machine, while its timers
 * follow a manual clock. Network steps therefore have to be awaited with `vi.waitFor` or `states`,
 * and pauses and pings happen only when a test advances the clock. The server side records each
 * connection in `peers`, and the callbacks of the client side are collected in `heard`.
 */
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type WebSocket, WebSocketServer } from 'ws';
import { createManualClock } from '../../testClock.ts';
import { createGlobalEventConnection } from './serverEventConnection.ts';

/**
 * Parses as a live frame, so receiving it counts as hearing from the server.
 */
const removed = JSON.stringify({ kind: 'live_user_removed', user_id: 1, updated_at: 0, revision: 0 });

const createConnection = async () => {
  // Port 0 lets the system pick a free port. Without automatic pongs, every ping stays unanswered,
  // which the ping test relies on.
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1', autoPong: false });
  await new Promise((resolve) => server.once('listening', resolve));
  const peers: { readonly socket: WebSocket; readonly frames: unknown[]; readonly headers: unknown }[] = [];
  server.on('connection', (socket, { headers, url }) => {
    const frames: unknown[] = [];
    peers.push({ socket, frames, headers: [url, headers.authorization, headers['x-client-version']] });
    socket.on('message', (data) => frames.push(JSON.parse(String(data))));
  });
  const clock = createManualClock();
  const heard = { states: [] as unknown[], frames: 0 };
  const account = { token: 'secret' as string | null };
  const connection = createGlobalEventConnection({
    clock,
    // Removes the random extra, so the pauses are exactly 1000, 2000 and 4000 ms. With 1, the
    // first would be 1250 ms.
    random: () => 0,
    getClientVersion: () => '1.2.3',
    currentSaveToken: () => account.token,
    workerBase: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    onEvent: () => undefined,
    onLiveFrame: () => {
      heard.frames += 1;
    },
    onConnectionState: (state) => void heard.states.push(state),
  });
  onTestFinished(() => {
    connection.stop();
    for (const { socket } of peers) socket.terminate();
    server.close();
  });
  // `count` is the total since the start, not the number of new states.
  const states = (count: number) => vi.waitFor(() => expect(heard.states).toHaveLength(count));
  return { ...connection, clock, peers, heard, account, states };
};

test('each time the event connection is lost, the program waits longer before it reconnects', async () => {
  const { start, stop, setLiveUsersEnabled, clock, peers, heard, states, send } = await createConnection();
  expect(send({ kind: 'player_live_end' })).toBe(false);
  start();
  await states(1);
  setLiveUsersEnabled(true);
  // The first frame is sent on opening with the default setting, the second by the call above.
  await vi.waitFor(() => expect(peers[0]?.frames).toEqual([false, true].map((enabled) => ({ ...subscription, enabled }))));
  expect(peers[0]?.headers).toEqual(['/v1/events', 'Bearer secret', '1.2.3']);

  for (const pause of [1000, 2000, 4000]) {
    const before = heard.states.length;
    peers.at(-1)?.socket.terminate();
    await states(before + 1);
    // The reconnection is the only timer left, because closing also cancels the next ping.
    expect(clock.waiting).toEqual([pause]);
    await clock.advance(pause);
    await states(before + 2);
  }
  expect(heard.states.slice(1, 3)).toEqual([
    { connected: false, reconnected: false },
    { connected: true, reconnected: true },
  ]);
  // The setting outlives the lost connections: the new one subscribes with true straight away.
  await vi.waitFor(() => expect(peers.at(-1)?.frames).toEqual([{ ...subscription, enabled: true }]));

  // The first pause is short again after a connection that has lasted for 30 s and delivered a valid message.
  peers.at(-1)?.socket.send('{');
  // The broken '{' before it is ignored and doesn't count as a valid message; this one does.
  peers.at(-1)?.socket.send(removed);
  await vi.waitFor(() => expect(heard.frames).toBe(1));
  // Exactly 30 s is enough for the reset. Without it, the next pause would be 8000 ms.
  await clock.advance(30_000);
  peers.at(-1)?.socket.terminate();
  await vi.waitFor(() => expect(clock.waiting).toEqual([1000]));
  stop();
  expect(clock.waiting).toEqual([]);
});
const subscription = { kind: 'live_users_subscription' };

test('an event connection that no longer answers pings counts as lost', async () => {
  const { start, clock, states, heard } = await createConnection();
  start();
  await states(1);
  // The first ping goes out now. That it stays unanswered is only noticed when the next one is
  // due, at 60 s.
  await clock.advance(30_000);
  expect(heard.states).toHaveLength(1);
  await clock.advance(30_000);
  await states(2);
});

test("while nobody is signed in, the program doesn't try to connect to the server's events", async () => {
  const { start, stop, clock, peers, account, states } = await createConnection();
  account.token = null;
  start();
  // Without a token, no retry is scheduled either, so a later sign-in needs a new `start`.
  expect([clock.waiting, peers]).toEqual([[], []]);
  // Needed because `start` does nothing while the connection is already running.
  stop();
  account.token = 'new';
  start();
  await states(1);
});
