import { expect, test } from 'vitest';
import { readTelemetryTrace } from './telemetryTrace.ts';

test.each([
  [{ backend_stream_id: 'a_B-1', backend_seq: 7, backend_received_at: 0.5, main_monotonic_ms: 0, latitude: 37 }, 4],
  [{ backend_stream_id: 'two words', backend_seq: 1.5, backend_received_at: -1, main_received_at: Number.NaN }, 0],
  [{ backend_stream_id: 'x'.repeat(97), backend_seq: 2 ** 53, backend_monotonic_ms: '1' }, 0],
  [null, 0],
  ['text', 0],
])('invalid timestamps and sequence numbers of a telemetry sample are ignored (sample: %j)', (value, kept) => {
  const trace = readTelemetryTrace(value);
  expect(Object.keys(trace)).toHaveLength(kept);
  expect(value ?? {}).toMatchObject(trace);
});
