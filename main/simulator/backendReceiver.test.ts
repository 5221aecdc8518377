import { renameSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { exampleTelemetry as sample } from '../../rules/flight/testTelemetry.ts';
import { createManualClock } from '../testClock.ts';
import { readPortFile } from './backendPort.ts';
import { createBackendReceiver } from './backendReceiver.ts';
import { replacePortFile, startTestBackend } from './testBackend.ts';

const log = vi.spyOn(console, 'log');
const warn = vi.spyOn(console, 'warn');
const error = vi.spyOn(console, 'error');
beforeEach(() => {
  for (const output of [log, warn, error]) output.mockReset().mockReturnValue(undefined);
});

const soon = (check: () => void) => vi.waitFor(check, { interval: 5 });

const createReceiver = () => {
  const clock = createManualClock();
  const callbacks = {
    stampTelemetry: vi.fn(() => ({ main_received_at: 5 })),
    onTraceSnapshot: vi.fn(),
    onCrash: vi.fn((): boolean | undefined => undefined),
    onDiagnostic: vi.fn(),
    onHealthDiagnostic: vi.fn(),
    onFlightData: vi.fn(),
    onTelemetryUnavailable: vi.fn(),
  };
  const pushToWindow = vi.fn();
  const receiver = createBackendReceiver({
    callbacks,
    pushToWindow,
    clock,
    findBackend: async () => ({ port: readPortFile() ?? 1 }),
  });
  onTestFinished(receiver.destroy);
  /** Waits until the window has received exactly these messages since this function was last called. Returns their contents. */
  const windowHears = async (...channels: readonly string[]) => {
    const pushes = pushToWindow.mock.calls;
    const expected = channels.map((channel) => `sim:${channel}`);
    await soon(() => expect(pushes.map(([channel]) => channel)).toEqual(expected));
    return pushes.splice(0).map(([, message]) => message);
  };
  return { receiver, callbacks, clock, windowHears, pushToWindow };
};

/** Creates a receiver whose backend is connected to a simulator. */
const connect = async () => {
  replacePortFile();
  const backend = await startTestBackend();
  const connected = createReceiver();
  connected.receiver.connect();
  await connected.windowHears('bridge:connected');
  backend.say({ type: 'simConnected', data: { sessionId: 'one' } });
  await connected.windowHears('simConnected');
  return { ...connected, backend };
};

test.each([
  [' 9000 \n', 9000],
  ['0', null],
  ['-9000', null],
  ['99999', null],
  ['port', null],
  [undefined, null],
])('the game accepts only a valid port from the port file of the simulator backend (content: %j, port: %j)', (content, port) => {
  replacePortFile(content);
  expect(readPortFile()).toBe(port);
});

test.skipIf(process.platform === 'win32')(
  "the file with the backend's port is ignored if another user wrote it, or if it is a link",
  () => {
    replacePortFile('9000');
    const own = process.getuid?.() ?? 0;
    const getuid = vi.spyOn(process, 'getuid').mockReturnValue(own + 1);
    onTestFinished(() => getuid.mockRestore());
    expect(readPortFile()).toBeNull();
    getuid.mockReturnValue(own);
    expect(readPortFile()).toBe(9000);

    const file = path.join(tmpdir(), 'wingloom.port');
    renameSync(file, `${file}.other`);
    symlinkSync(`${file}.other`, file);
    expect(readPortFile()).toBeNull();
  },
);

test('the window gets every message from the simulator backend, and each sample with the time at which the game received it', async () => {
  const { receiver, backend, callbacks, windowHears } = await connect();
  expect(receiver.getCurrentSimConnected()).toBe(true);
  expect(receiver.getCurrentFlightState()).toEqual({ simSessionActive: null, simState: null });

  const trace = { backend_seq: 7 };
  const data = { ...sample, backend_seq: 7, main_received_at: 1 };
  backend.say(
    { type: 'simSessionStarted', data: { sessionId: 'one' } },
    { type: 'simState', value: 1 },
    { type: 'simPauseEx1', value: 0 },
    { type: 'flightData', data, trace },
  );
  const stamped = { ...data, main_received_at: 5 };
  expect(await windowHears('simSessionStarted', 'simState', 'simPauseEx1', 'flightData')).toEqual([
    { type: 'simSessionStarted', data: { sessionId: 'one' } },
    { type: 'simState', value: 1 },
    { type: 'simPauseEx1', value: 0 },
    { type: 'flightData', data: stamped, trace },
  ]);
  expect(callbacks.onFlightData).toHaveBeenCalledExactlyOnceWith(stamped);
  expect(callbacks.onTraceSnapshot).toHaveBeenCalledExactlyOnceWith(trace);
  expect(receiver.getCurrentFlightState()).toEqual({ simSessionActive: true, simState: 1 });

  backend.say({ type: 'simSessionEnded' }, { type: 'simDisconnected' });
  await windowHears('simSessionEnded', 'simDisconnected');
  expect(receiver.getCurrentSimConnected()).toBe(false);
  expect(receiver.getCurrentFlightState()).toEqual({ simSessionActive: null, simState: null });
  expect(callbacks.onTelemetryUnavailable).toHaveBeenCalledOnce();
});

test('a game that has lost the simulator backend tries every 3 s to connect again', async () => {
  const { receiver, backend, callbacks, clock, windowHears } = await connect();
  backend.say({ type: 'simState', value: 1 });
  await windowHears('simState');
  backend.end();
  await windowHears('bridge:disconnected');
  expect(receiver.getCurrentSimConnected()).toBe(false);
  expect(receiver.getCurrentFlightState().simState).toBeNull();
  receiver.setPollRate(20);
  for (const _attempt of [1, 2]) {
    expect(clock.waiting).toEqual([3000]);
    await clock.advance(3000);
    await windowHears('bridge:disconnected');
  }

  const next = await startTestBackend();
  await clock.advance(3000);
  await windowHears('bridge:connected');
  await soon(() => expect(next.heard).toEqual([{ type: 'setPollRate', value: 20 }]));
  expect(callbacks.onDiagnostic.mock.calls.flat()).toEqual([
    'BRIDGE_CONNECTED',
    'SIM_CONNECTED',
    ...Array(3).fill('BRIDGE_DISCONNECTED'),
    'BRIDGE_CONNECTED',
  ]);

  receiver.destroy();
  next.end();
  await clock.advance(60_000);
  await windowHears();
});

test("after the game has closed its connection to the simulator backend, it doesn't try to connect again", async () => {
  replacePortFile('1');
  const { receiver, clock, windowHears } = createReceiver();
  receiver.connect();
  await windowHears('bridge:disconnected');
  receiver.destroy();
  expect(clock.waiting).toEqual([]);
});

test.each([
  ['invalid JSON', '{"type":"simDisconnected"', 'NO_MESSAGE'],
  ['a list instead of an object', '["simDisconnected"]', 'NO_MESSAGE'],
  ['an unknown type', { type: 'toString' }, 'UNKNOWN_TYPE'],
  ['a missing value', { type: 'simState' }, 'WRONG_FIELDS:simState'],
  ['an infinite value', '{"type":"simState","value":1e999}', 'WRONG_FIELDS:simState'],
  ['a sample without speed', { type: 'flightData', data: { ...sample, groundSpeed: undefined } }, 'WRONG_FIELDS:flightData'],
  ['a sample without a latitude', { type: 'flightData', data: { ...sample, latitude: null } }, 'WRONG_FIELDS:flightData'],
  ['a crash without a time', { type: 'simCrash', data: { id: 'c', source: 'FLOW', sessionId: 'one' } }, 'WRONG_FIELDS:simCrash'],
])(
  'invalid messages from the simulator backend are dropped, and a thousand of them cause only one line in the log (messages with %s)',
  async (_name, message, code) => {
    const { receiver, backend, callbacks, windowHears } = await connect();
    backend.say(...Array(1000).fill(message), { type: 'simState', value: 1 });
    await windowHears('simState');
    expect(receiver.getCurrentSimConnected()).toBe(true);
    expect(callbacks.onFlightData).not.toHaveBeenCalled();
    expect(warn).toHaveBeenCalledExactlyOnceWith(`[SimBridge] A message of the backend is dropped: ${code}`);
  },
);

test('the window gets at most 6000 samples at once, and after that at most 200 each second', async () => {
  const { backend, callbacks, clock, windowHears } = await connect();
  const flood = Array(7000).fill({ type: 'flightData', data: sample });
  backend.say(...flood, { type: 'simState', value: 1 });
  await windowHears(...Array(6000).fill('flightData'), 'simState');
  expect(warn).toHaveBeenCalledExactlyOnceWith('[SimBridge] A message of the backend is dropped: TOO_MANY_SAMPLES');
  callbacks.onFlightData.mockClear();
  await clock.advance(1000);
  backend.say(...flood, { type: 'simState', value: 1 });
  await windowHears(...Array(200).fill('flightData'), 'simState');
});

test("the page is told of each crash once, and only if the crash belongs to the simulator's current session", async () => {
  const { receiver, backend, callbacks, clock, windowHears } = await connect();
  const crash = { id: 'a', source: 'CRASHED', sessionId: 'one', occurredAt: clock.now() };
  const say = (...signals: readonly Partial<typeof crash>[]) =>
    backend.say(...signals.map((signal) => ({ type: 'simCrash', data: { ...crash, ...signal } })));

  say({ id: 'elsewhere', sessionId: 'two' }, { id: 'early', occurredAt: clock.now() + 1 }, {}, {}, { id: 'b' });
  expect(await windowHears('simCrash', 'simCrash')).toMatchObject([{ data: { id: 'a' } }, { data: { id: 'b' } }]);
  expect(receiver.getCurrentFlightState().crash).toEqual({ ...crash, id: 'b' });

  backend.say({ type: 'simSessionStarted', data: { sessionId: 'one' } });
  await windowHears('simSessionStarted');
  expect(receiver.getCurrentFlightState()).not.toHaveProperty('crash');

  callbacks.onCrash.mockReturnValueOnce(false).mockImplementationOnce(() => {
    throw new Error('SAVE_SEALED');
  });
  say({ id: 'refused' }, { id: 'not stored' });
  await windowHears('simCrash');
  expect(receiver.getCurrentFlightState().crash?.id).toBe('not stored');
  expect(error).toHaveBeenCalledExactlyOnceWith('[SimBridge] Crash persistence failed', expect.any(Error));

  backend.say({ type: 'simConnected', data: { sessionId: 'two' } });
  await windowHears('simConnected');
  expect(receiver.getCurrentFlightState()).not.toHaveProperty('crash');
});

test("the log gets one line when the page stops accepting the simulator's messages, and one when the page accepts them again", async () => {
  const { backend, callbacks, pushToWindow, windowHears } = await connect();
  pushToWindow.mockReturnValueOnce(false).mockReturnValueOnce(false).mockReturnValue(true);
  for (const value of [1, 2, 3, 4]) backend.say({ type: 'simState', value });
  await windowHears('simState', 'simState', 'simState', 'simState');
  expect(callbacks.onHealthDiagnostic.mock.calls).toEqual([
    [{ cause_code: 'RENDERER_SEND_ERROR' }],
    [{ cause_code: 'RENDERER_SEND_RECOVERED' }],
  ]);
});

test('a health report from the simulator backend is recorded, but invalid times in it are left out', async () => {
  const { backend, callbacks } = await connect();
  const trace = { backend_seq: 9, backend_received_at: 'noon' };
  backend.say(
    { type: 'connectionDiagnostic', data: { detail: { cause_code: 'SLOW', backend_seq: 1 }, trace } },
    { type: 'connectionDiagnostic', data: { detail: null, cause_code: 'GONE', exception_code: 3 } },
  );
  await soon(() =>
    expect(callbacks.onHealthDiagnostic.mock.calls).toEqual([
      [{ cause_code: 'SLOW', backend_seq: 9 }],
      [{ cause_code: 'GONE', exception_code: 3 }],
    ]),
  );
});

test("a request for airport data uses the simulator's own airport code, and gets exactly one answer", async () => {
  const { receiver, backend, clock, windowHears } = await connect();
  const asked = () => backend.heard as { readonly requestId: string }[];
  const answers = ['UTSA', 'RKSI', 'RKSS'].map(receiver.requestAirportFacility);
  await soon(() => expect(asked()).toHaveLength(3));
  expect(asked()[0]).toEqual({ type: 'airportFacilityRequest', requestId: expect.any(String), icao: 'UZSA' });

  const data = { requestId: asked()[0]?.requestId, ok: false, reason: 'unknown airport' };
  backend.say({ type: 'airportFacilityResult', data }, { type: 'airportFacilityResult', data });
  expect(await answers[0]).toEqual(data);
  await soon(() =>
    expect(warn).toHaveBeenCalledExactlyOnceWith('[SimBridge] airport facility response has no pending request', data),
  );
  await clock.advance(50_000);
  expect(await answers[1]).toEqual({ ok: false, reason: 'timeout' });

  const last = receiver.requestAirportFacility('RKSS');
  backend.say({ type: 'simDisconnected' });
  await windowHears('simDisconnected');
  expect(await receiver.requestAirportFacility('RKSS')).toEqual({ ok: false, reason: 'not-connected' });
  receiver.destroy();
  expect(await last).toEqual({ ok: false, reason: 'unavailable' });
  expect(clock.waiting).toEqual([]);
});

test('a page that has just loaded is told that the simulator backend is connected, and whether the flight is paused', async () => {
  const { receiver, backend, windowHears } = await connect();
  receiver.informPage();
  await windowHears('bridge:connected');
  backend.say({ type: 'simPauseEx1', value: 4 });
  await windowHears('simPauseEx1');
  receiver.informPage();
  expect(await windowHears('bridge:connected', 'simPauseEx1')).toEqual([undefined, { type: 'simPauseEx1', value: 4 }]);
  backend.end();
  await windowHears('bridge:disconnected');
  receiver.informPage();
  await windowHears();
});
