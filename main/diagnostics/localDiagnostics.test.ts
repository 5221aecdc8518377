import { appendFileSync, existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { Fields } from '../readUntypedValues.ts';
import { createManualClock } from '../testClock.ts';
import { normalized } from './diagnosticEventWithAllowedFields.ts';
import { diagnosticErrorContext, recordV1Failure } from './failedServerCalls.ts';
import { createLocalDiagnostics } from './localDiagnostics.ts';
import { createSyncFailureReporter } from './syncFailureReporter.ts';

const HOUR = 3_600_000;

const createLog = (clock = createManualClock(), root = mkdtempSync(path.join(tmpdir(), 'log-'))) => {
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  const folder = path.join(root, 'diagnostics');
  return { ...createLocalDiagnostics(folder, clock), clock, root, folder, names: () => readdirSync(folder).sort() };
};

test.each<[string, object, object | null]>([
  ['an unknown event is not recorded', { event: 'CHAT' }, null],
  ['an event that is named like a method of every object is not recorded', { event: 'toString' }, null],
  ['a failed flight without a reason is not recorded', { event: 'DIRECT_FLIGHT_FAILED' }, null],
  ['a failed flight with a reason is kept', { event: 'DIRECT_FLIGHT_FAILED', reason: 'CRASH' }, { context: {}, reason: 'CRASH' }],
  [
    'fields that are not allowed are left out',
    {
      event: 'WORKER_FAILURE',
      context: { status: '500', error_code: 'NO NAMES', operation: '/v1/x', email: 'a@b.c', token: 'secret', retryable: true },
      correlation_id: 'a b',
    },
    { context: { operation: '/v1/x', retryable: true } },
  ],
  [
    'values of a wrong form are left out',
    { event: 'MISSION_PHASE_CHANGED', context: { dep: 'TOOLONGER', arr: 'RKSI', phase: 7, mission_id: 'a-1' } },
    { context: { arr: 'RKSI', mission_id: 'a-1' } },
  ],
])('the diagnostic log accepts only known events, and only their allowed fields: %s', (_, input, told) => {
  const event = normalized(input, 'now', 'me');
  expect(event).toEqual(told && { timestamp: 'now', session_id: 'me', event: Object(input).event, ...told });
});

test('the diagnostic log keeps at most five files, and no file for longer than a day', async () => {
  const { record, events, clock, names } = createLog();
  const write = (attempts: number) => record({ event: 'PENDING_RETRY_FAILED', context: { attempts } });
  write(0);
  await clock.advance(HOUR - 1);
  write(1);
  expect(names()).toHaveLength(1);
  for (const attempts of [2, 3, 4, 5, 6, 7]) {
    await clock.advance(HOUR);
    write(attempts);
  }
  expect(names()).toHaveLength(5);
  expect(events().map(({ context }) => context.attempts)).toEqual([3, 4, 5, 6, 7]);
  await clock.advance(24 * HOUR);
  expect(events()).toEqual([]);
  expect(names()).toEqual([]);
});

test("a damaged line in the diagnostic log doesn't hide the events before and after it", () => {
  const { record, events, folder, names } = createLog();
  record({ event: 'SIM_CONNECTED' });
  appendFileSync(path.join(folder, names()[0] ?? ''), `{"half\n${' '.repeat(1024 * 1024)}\n`);
  record({ event: 'SIM_DISCONNECTED' });
  expect(names()).toHaveLength(2);
  expect(events().map(({ event }) => event)).toEqual(['SIM_CONNECTED', 'SIM_DISCONNECTED']);
});

test("recording an event never fails, even when the log can't be written", () => {
  const log = createLog();
  writeFileSync(log.folder, 'a file in the place of the folder');
  log.record({ event: 'SIM_CONNECTED' });
  expect(log.events()).toEqual([]);
  rmSync(log.folder);
  mkdirSync(log.folder);
  log.record({ event: 'SIM_CONNECTED' });
  expect(log.events()).toHaveLength(1);
});

test('the page can add only events about flights to the diagnostic log', () => {
  const { recordRenderer, events } = createLog();
  expect([recordRenderer({ event: 'WORKER_FAILURE' }), recordRenderer([]), recordRenderer(null)]).toEqual([null, null, null]);
  const enrich = (context: Fields) => ({ ...context, pipeline_status: 'MISSING_TRACE', secret: 'no' });
  const context = { mission_id: 'm', phase: 'IN_FLIGHT' };
  recordRenderer({ event: 'MAP_MARKER_REMOVED', context }, enrich);
  expect(events()[0]?.context).toEqual({ ...context, pipeline_status: 'MISSING_TRACE' });
  recordRenderer({ event: 'MAP_MARKER_REMOVED', context: { mission_id: 'competitive:c:r' } }, () => {
    throw new Error('no telemetry');
  });
  expect(events()[1]?.context).toEqual({ mission_id: 'competitive:c:r' });
});

test('an error is logged with its type and its position in the code, but without its message', () => {
  const error = Object.assign(new TypeError('token=secret'), { code: 'ECONNRESET' });
  expect(diagnosticErrorContext(error)).toEqual({
    error_name: 'TypeError',
    cause_code: 'ECONNRESET',
    error_site: expect.stringMatching(/^[\w-]+\.\w+:\d+:\d+$/),
  });
  const rude = {
    get name() {
      throw new Error('no');
    },
  };
  expect([diagnosticErrorContext('text'), diagnosticErrorContext(rude)]).toEqual(Array(2).fill({ error_name: 'UnknownError' }));
});

test.each([
  ['GET', 404, 'NOT_FOUND', 0],
  ['POST(mutate)', 409, 'CONFLICT', 1],
  ['POST(query)', 0, 'NETWORK_ERROR', 1],
  ['GET', 503, 'UNAVAILABLE', 1],
] as const)(
  'every failed call to the server is logged, except a GET request that the server has refused (method: %s, status: %i, code: %s, log lines: %i)',
  (method, status, code, times) => {
    const { record, events } = createLog();
    recordV1Failure({ record }, { ok: false, status, code, retryable: false }, { method, path: '/v1/state/sync' });
    expect(events()).toHaveLength(times);
  },
);

test('after a failed synchronisation, each request carries a report of the failure until the server acknowledges the report', async () => {
  const log = createLog();
  const first = createSyncFailureReporter(log, log.clock);
  first.record(7, 'SYNC_FAILED', 'apply_state', { error_name: 'Error', cause_code: 'EIO' });
  first.record(7, 'OTHER', 'state_sync');
  first.record(8, '저장 실패', 'state_sync');
  await log.clock.advance(1);
  const again = createSyncFailureReporter(createLog(log.clock, log.root), log.clock);
  expect(again.headers(7)).toEqual(first.headers(7));
  const report = JSON.parse(again.headers(7)['X-WL-Sync-Failure'] ?? '');
  expect(report).toMatchObject({ code: 'SYNC_FAILED', stage: 'apply_state', cause_code: 'EIO' });
  // A header can't contain Korean letters. With them, every request that carries the report would fail.
  expect(first.headers(8)['X-WL-Sync-Failure']).toMatch(/^[ -~]+$/);
  again.acknowledge(7, 'other');
  again.acknowledge(7, report.id);
  expect([again.headers(7), createSyncFailureReporter(log, log.clock).headers(7)]).toEqual([{}, {}]);
  expect(existsSync(log.folder) && readFileSync(path.join(log.folder, log.names()[0] ?? ''), 'utf8')).not.toContain('저장');
});
