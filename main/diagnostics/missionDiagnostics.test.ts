import { existsSync, mkdtempSync, readFileSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createManualClock } from '../testClock.ts';
import { createRuntimeDiagnostics } from './clockAndTelemetryRecorder.ts';
import { createMissionDiagnosticHistory } from './missionDiagnosticHistory.ts';
import { createMissionStateCapture } from './missionStateCapture.ts';

const ACCOUNT = 'account:7';

const createHistory = () => {
  const root = mkdtempSync(path.join(tmpdir(), 'history-'));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  const file = path.join(root, 'diagnostics', 'mission-history.json');
  const clock = createManualClock();
  const again = () => createMissionDiagnosticHistory(file, clock);
  return { ...again(), again, file, clock };
};

test("a mission's history keeps the mission's first event and its latest events", () => {
  const { record, again, export: read } = createHistory();
  for (let gap_ms = 0; gap_ms < 66; gap_ms += 1) record(ACCOUNT, 'PLAYER', 'm', 'STATE', { gap_ms });
  record(ACCOUNT, 'PLAYER', 'm', 'STATE', { gap_ms: 65 });
  const [entry] = read(ACCOUNT).entries;
  expect(entry).toMatchObject({ omitted_events: 2, terminal: false, state: { gap_ms: 65 } });
  expect(entry?.events.map(({ state }) => state.gap_ms)).toEqual([0, ...Array.from({ length: 63 }, (_, n) => n + 3)]);
  record(ACCOUNT, 'PLAYER', 'm', 'CLEARED', {});
  record(ACCOUNT, 'PLAYER', 'm', 'SIM_CONNECTED', {});
  expect(again().export(ACCOUNT).entries).toMatchObject([{ terminal: true, state: { gap_ms: 65 } }]);
});

test('the mission history is shown neither to another account, nor while nobody is signed in', () => {
  const { record, file, export: read } = createHistory();
  record(ACCOUNT, 'PLAYER', 'm', 'STATE', { phase: 'IDLE' });
  expect(read(null)).toMatchObject({ entries: [], oldest_included_event_at: null });
  expect(read('account:8').entries).toEqual([]);
  record('account:8', 'PLAYER', 'n', 'STATE', { phase: 'IDLE' });
  expect(read(ACCOUNT).entries).toEqual([]);
  expect(readFileSync(file, 'utf8')).not.toContain('account');
});

test("the mission history contains a hired crew's mission from its start to its end", () => {
  const page = createSaveWithSimulatedPage();
  const db = page.gameState;
  const history = createHistory();
  const capture = createMissionStateCapture({
    history,
    openGameState: () => db,
    currentAccountScope: () => ACCOUNT,
    simulatorState: { diagnosticTelemetryAt: 5 },
  });
  db.exec(`INSERT INTO ai_missions (id, pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao, mission_type,
    distance_nm, reward, cruise_speed_kts, total_sec, started_at) VALUES (1, 2, 3, 'SP001', 'RKSI', 'RKPC', 'PAX', 1, 1, 1, 9, 'x')`);
  expect(capture()).toMatchObject({ ai: [{ id: 1, status: 'ACTIVE' }], errors: [] });
  db.exec("UPDATE ai_missions SET server_session_id = 's-1'");
  capture();
  const { mtimeMs } = statSync(history.file);
  db.exec('UPDATE ai_missions SET elapsed_sec = 4');
  capture();
  expect(statSync(history.file).mtimeMs).toBe(mtimeMs);
  expect(history.export(ACCOUNT).entries).toMatchObject([{ kind: 'AI', id: 's-1', events: [{}, {}] }]);
  db.exec('DELETE FROM ai_missions');
  capture();
  expect(history.export(ACCOUNT).entries).toMatchObject([{ terminal: true }]);
});

test('the mission history keeps the ten latest ended missions of hired crews, including cancelled ones', () => {
  const db = createSaveWithSimulatedPage().gameState;
  const history = createHistory();
  const capture = createMissionStateCapture({
    history,
    openGameState: () => db,
    currentAccountScope: () => ACCOUNT,
    simulatorState: { diagnosticTelemetryAt: null },
  });
  const insert = db.prepare(`INSERT INTO ai_missions (id, pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao,
    mission_type, distance_nm, reward, cruise_speed_kts, total_sec, started_at, status, completed_at)
    VALUES (?, 2, ?, 'A', 'B', 'C', 'PAX', 1, 1, 1, 9, 'x', ?, ?)`);
  for (let id = 10; id < 20; id += 1) insert.run(id, id, 'DONE', `2023-12-${id} 10:00:00`);
  insert.run(20, 20, 'ACTIVE', null);
  capture();
  db.exec('DELETE FROM ai_missions WHERE id = 20');
  capture();
  const held = () =>
    history
      .export(ACCOUNT)
      .entries.map(({ id }) => id)
      .sort();
  const { mtimeMs } = statSync(history.file);
  capture();
  expect(statSync(history.file).mtimeMs).toBe(mtimeMs);
  expect(held()).toEqual(['11', '12', '13', '14', '15', '16', '17', '18', '19', '20']);
});

test('with 200 crews in the air, the mission history keeps only 128 missions', () => {
  const db = createSaveWithSimulatedPage().gameState;
  const history = createHistory();
  const capture = createMissionStateCapture({
    history,
    openGameState: () => db,
    currentAccountScope: () => ACCOUNT,
    simulatorState: { diagnosticTelemetryAt: null },
  });
  const insert = db.prepare(`INSERT INTO ai_missions (id, pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao,
    mission_type, distance_nm, reward, cruise_speed_kts, total_sec, started_at) VALUES (?, 2, ?, 'A', 'B', 'C', 'PAX', 1, 1, 1, 9, 'x')`);
  for (let id = 1; id <= 200; id += 1) insert.run(id, id);
  expect(capture().ai).toHaveLength(200);
  const { mtimeMs } = statSync(history.file);
  capture();
  expect(statSync(history.file).mtimeMs).toBe(mtimeMs);
  expect(history.export(ACCOUNT)).toMatchObject({ omitted_active_history: 0, entries: { length: 128 } });
});

test('a closed save is not opened for diagnostics', () => {
  const history = createHistory();
  const services = { history, currentAccountScope: () => ACCOUNT, simulatorState: { diagnosticTelemetryAt: null } };
  const capture = createMissionStateCapture({ ...services, openGameState: () => null });
  expect(capture()).toEqual({ player: null, ai: [], errors: ['SAVE_NOT_OPEN'] });
  expect(existsSync(history.file)).toBe(false);
});

test('the diagnostic log records when the system time jumps, and when the computer wakes from sleep', () => {
  let [wall, mono] = [1000, 0];
  const record = vi.fn();
  const { observeClock, attachPower } = createRuntimeDiagnostics(record, { now: () => wall, monotonicNow: () => mono });
  let tell = (_: 'suspend' | 'resume'): void => undefined;
  const stop = attachPower({
    watchPower: (listener) => {
      tell = listener;
      return () => undefined;
    },
  });
  const pass = (wallMs: number, monoMs: number) => {
    wall += wallMs;
    mono += monoMs;
  };
  pass(5999, 1000);
  observeClock();
  expect(record).not.toHaveBeenCalled();
  pass(10_000, 1000);
  tell('resume');
  expect(record.mock.calls).toEqual([
    ['CLOCK_DISCONTINUITY', expect.objectContaining({ clock_delta_ms: 9000 })],
    ['SYSTEM_RESUME', expect.objectContaining({ power_last_resume_at: wall, clock_last_discontinuity_at: wall })],
  ]);
  stop();
  stop();
  tell('suspend');
  expect(record).toHaveBeenCalledTimes(2);
});

test.each([
  ['the page has the latest sample of the main process', { backend_stream_id: 'a', backend_seq: 5 }, 'NO_NEW_MAIN_DATA'],
  ['the page is behind', { backend_stream_id: 'a', backend_seq: 4 }, 'RENDERER_BEHIND_MAIN'],
  ['the page is ahead', { backend_stream_id: 'a', backend_seq: 6 }, 'OUT_OF_ORDER_EVIDENCE'],
  ['the backend has restarted', { backend_stream_id: 'b', backend_seq: 5 }, 'STREAM_CHANGED'],
  ['the page has no samples', {}, 'MISSING_TRACE'],
])(
  'when an event from the page is logged, the log says whether the page has the latest simulator sample (case: %s)',
  (_, context, pipeline_status) => {
    const { receive, backend, enrich } = createRuntimeDiagnostics(() => undefined, createManualClock());
    receive({ backend_stream_id: 'a', backend_seq: 5 });
    expect(enrich(context)).toMatchObject({ pipeline_status, main_latest_backend_seq: 5 });
    backend({ backend_stream_id: 'a', backend_seq: 9 });
    if (pipeline_status === 'NO_NEW_MAIN_DATA') expect(enrich(context)).toMatchObject({ pipeline_status: 'MAIN_BEHIND_BACKEND' });
  },
);
