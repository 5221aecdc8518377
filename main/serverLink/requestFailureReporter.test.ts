import { expect, test } from 'vitest';
import type { DiagnosticRecord } from '../../rules/records/diagnosticEvents.ts';
import type { DiagnosticEvent } from '../diagnostics/localDiagnostics.ts';
import { createManualClock } from '../testClock.ts';
import { createRequestFailureReporter } from './requestFailureReporter.ts';

/** Creates a log that is kept across restarts. `start` begins a new run of the program. */
const createLog = () => {
  const clock = createManualClock();
  const events: DiagnosticEvent[] = [];
  const log = {
    events: () => events,
    record: (input: DiagnosticRecord) => {
      events.push({ ...input, timestamp: '', session_id: 's', context: { ...input.context } });
    },
  };
  return { clock, start: () => createRequestFailureReporter(log, clock) };
};

const failure = {
  code: 'NETWORK_ERROR',
  operation: '/v1/feedback',
  method: 'POST',
  status: 0,
  cause_code: 'ECONNRESET',
} as const;
const read = (headers: Readonly<Record<string, string>>) => JSON.parse(headers['X-WL-Request-Failure'] ?? 'null');

test("every request reports the account's first failed request, until the server has acknowledged the report", async () => {
  const { clock, start } = createLog();
  const first = start();
  first.record(7, failure);
  first.record(7, { ...failure, code: 'LATER' });
  const report = read(first.headers(7));
  expect(report).toEqual({ id: expect.any(String), ...failure, at: clock.now() });
  expect(first.headers(8)).toEqual({});
  first.acknowledge(7, 'another');

  const second = start();
  expect(read(second.headers(7))).toEqual(report);
  second.acknowledge(7, report.id);
  expect(second.headers(7)).toEqual({});
  expect(start().headers(7)).toEqual({});

  second.record(7, failure);
  await clock.advance(24 * 3_600_000);
  expect(second.headers(7)).toEqual({});
});

test.each([
  [undefined, failure],
  [0, failure],
  [7.5, failure],
  [7, { ...failure, code: 'lower' }],
  [7, { ...failure, operation: '/v1/aircraft/A1' }],
  [7, { ...failure, status: 600 }],
])('a failed request is not reported if its account id or its data is invalid (account id %s, data %j)', (account, given) => {
  const reporter = createLog().start();
  reporter.record(account, given);
  expect(reporter.headers(account)).toEqual({});
});
