/*
 * Checks the path from a backend's messages to the game's state and to the page. The first three
 * tests build only the simulator link, with a test backend, a database in memory and a manual
 * clock. The last one starts the whole program on a simulated desktop and listens as a page would.
 * Messages arrive some time after they are sent, so the tests wait for a visible effect before
 * they check what follows from it.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSimulatedDesktop } from '../../desktop/simulated/simulatedDesktop.ts';
import { exampleTelemetry as sample } from '../../rules/flight/testTelemetry.ts';
import { startBackend } from '../../simulatedFlight/backend.ts';
import { startFlight } from '../../simulatedFlight/startFlight.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import type { Step } from '../shell/runStartAndEndSteps.ts';
import { startProgram } from '../shell/startProgram.ts';
import { createManualClock } from '../testClock.ts';
import { createSimulatorLink } from './simulatorLink.ts';
import { replacePortFile, startTestBackend } from './testBackend.ts';
// This import loads the program before the tests start. On a busy computer, loading it within a test could exceed the time limit.
import '../shell/runProgram.ts';

/**
 * Without `startsBackend`, the link looks for a backend through the port file. With it, the
 * packaged start finds no program under `/nowhere`, and the link then has no place to connect to.
 */
const createLink = async ({ startsBackend = false } = {}) => {
  replacePortFile();
  const backend = await startTestBackend();
  const db = new Sqlite(':memory:');
  // The single row starts without a mission, so no crash counts as stored until a test writes a
  // token.
  db.exec(`CREATE TABLE user_status (id INTEGER, active_mission_json TEXT, active_mission_phase TEXT,
    active_mission_progress_json TEXT); INSERT INTO user_status (id) VALUES (1)`);
  const diagnostics = createSilentDiagnostics();
  const livePositionPublisher = { handleTelemetry: vi.fn(), telemetryUnavailable: vi.fn() };
  const storedFlightCrashed = vi.fn((token: string) => token === 'crashed');
  const clock = createManualClock();
  const link = createSimulatorLink({
    livePositionPublisher,
    storedFlightCrashed,
    diagnostics,
    clock,
    // Undefined doesn't refuse the crash; only false would.
    recordSimulatorCrash: () => undefined,
    desktop: { packaged: true, folders: { application: '', resources: '/nowhere', userData: '' } },
    save: { getGameStateDb: () => db },
    pushToWindow: vi.fn(),
  });
  // The first test also disconnects by itself, so `disconnect` has to bear a second call.
  onTestFinished(link.disconnect);
  if (startsBackend) link.startBackend();
  link.connect();
  const state = diagnostics.simulatorState;
  // Matches both BRIDGE_CONNECTED and BRIDGE_DISCONNECTED, so the helper serves tests with and
  // without a connection.
  await vi.waitFor(() => expect(state.diagnosticConnectionState).toMatch('BRIDGE_'));
  return { link, backend, db, state, livePositionPublisher, clock };
};

test("the aircraft's position comes from the latest sample, and is forgotten when the simulator disconnects", async () => {
  const { link, backend, state, livePositionPublisher, clock } = await createLink();
  backend.say({ type: 'simConnected' }, { type: 'flightData', data: sample });
  const { latitude, groundSpeed, onGround, title, liveryFolder } = sample;
  const expected = { latitude, groundSpeed, onGround, title, liveryFolder, at: clock.now() };
  await vi.waitFor(() => expect(state.departureGroundSample).toMatchObject(expected));
  expect(state).toMatchObject({ diagnosticTelemetryAt: clock.now(), diagnosticConnectionState: 'SIM_CONNECTED' });
  // Compared loosely, because the link merges its stamps into the sample before passing it on.
  expect(livePositionPublisher.handleTelemetry).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(sample));

  backend.say({ type: 'simDisconnected' });
  await vi.waitFor(() => expect(livePositionPublisher.telemetryUnavailable).toHaveBeenCalledOnce());
  // Needs no waiting: the link clears the sample before it calls `telemetryUnavailable`.
  expect(state.departureGroundSample).toBeNull();

  // Fills the sample again; otherwise the check after `disconnect` would pass on the null left by
  // the simulator's leaving.
  backend.say({ type: 'flightData', data: sample });
  await vi.waitFor(() => expect(state.departureGroundSample).not.toBeNull());
  link.disconnect();
  expect(state.departureGroundSample).toBeNull();
});

test('a game that was installed without its simulator backend ignores a port file that another program has written', async () => {
  const { state } = await createLink({ startsBackend: true });
  // The test backend is running, so reading the port file would have led to BRIDGE_CONNECTED.
  expect(state.diagnosticConnectionState).toBe('BRIDGE_DISCONNECTED');
});

test('the page is told of a crash only if the crash is recorded in the stored flight', async () => {
  const { link, backend, db, clock } = await createLink();
  const crash = { id: 'a', source: 'FLOW', sessionId: 'one', occurredAt: clock.now() };
  // `simState` comes last on purpose. Once the answer shows 1, the crash before it has been
  // handled, and its absence from the answer means it was held back, not late.
  backend.say(
    { type: 'simSessionStarted', data: { sessionId: 'one' } },
    { type: 'simCrash', data: crash },
    { type: 'simState', value: 1 },
  );
  const read = link.handlers['sim:get-current-flight-state'];
  await vi.waitFor(() => expect(read()).toEqual({ simSessionActive: true, simState: 1 }));
  const store = db.prepare('UPDATE user_status SET active_mission_json = ?');
  store.run('{"token":"safe"}');
  expect(read()).not.toHaveProperty('crash');
  // Only the stored token changes, not the crash: the handler looks into the database at each
  // request.
  store.run('{"token":"crashed"}');
  expect(read()).toHaveProperty('crash', crash);
});

test("a page that is loaded again during a flight gets the simulator's state and every further sample", async () => {
  const desktop = createSimulatedDesktop();
  onTestFinished(desktop.machine.remove);
  const backend = await startBackend({ folder: desktop.folders.userData, key: null });
  onTestFinished(backend.close);
  replacePortFile(new URL(backend.address).port);
  const bundle = path.join(desktop.folders.application, 'dist', 'main');
  mkdirSync(bundle, { recursive: true });
  writeFileSync(path.join(bundle, 'bridge.js'), '// bridge');
  // Skips the step that would start a backend, as one already runs here. The link then finds it
  // through the port file written above.
  const runStep = ({ name, run }: Step) => (name === 'start the simulator backend' ? undefined : run());
  await startProgram(desktop, { args: [], env: {}, runStep });
  const [window] = desktop.windows;
  if (!window) throw new Error('NO_WINDOW');
  // Vitest runs these hooks in reverse order, so the program ends before its backend closes and
  // its folder is removed.
  onTestFinished(async () => {
    window.destroy();
    await vi.waitFor(() => expect(desktop.exitCodes).toEqual([0]));
  });

  /** Listens to the simulator as a page does when it starts. */
  const listen = async () => {
    const { page } = window;
    const heard: string[] = [];
    const sequence: number[] = [];
    // These listeners must be in place before the status request below, because its handler pushes
    // both messages before it answers.
    for (const channel of ['sim:bridge:connected', 'sim:simPauseEx1']) page.on(channel, () => heard.push(channel));
    page.on('sim:flightData', (message) => sequence.push(Object(message).data.backend_seq));
    heard.push(`connected: ${await page.request('sim:get-current-status', [])}`);
    return { heard, sequence, flight: await page.request('sim:get-current-flight-state', []) };
  };
  await listen();
  await startFlight({ from: 'RKSI', to: 'RKPC' }, backend.address);
  // Set once, before the reloads. At 20 ms a sample, the six samples awaited below take about 120
  // ms.
  expect(await window.page.request('sim:set-poll-rate', [20])).toBe(true);

  for (const _load of [1, 2, 3]) {
    await window.reload();
    const { heard, sequence, flight } = await listen();
    // The exact list also fails if a message comes twice or after the answer.
    expect(heard).toEqual(['sim:bridge:connected', 'sim:simPauseEx1', 'connected: true']);
    expect(flight).toEqual({ simSessionActive: true, simState: 1 });
    await vi.waitFor(() => expect(sequence.length).toBeGreaterThan(5));
    const [first = 0] = sequence;
    // Each number must be one above the last, so a lost or doubled sample fails: a first number of
    // 41 demands 41, 42, 43 and so on.
    expect(sequence).toEqual(sequence.map((_, index) => first + index));
  }
});
