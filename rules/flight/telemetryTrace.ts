/** Reads the times and numbers by which a sample can be followed on its way from the simulator to the page. */
import type { TelemetryTrace } from '../records/simulatorMessages.ts';

const times = ['backend_received_at', 'backend_monotonic_ms', 'main_received_at', 'main_monotonic_ms'] as const;
const streamId = /^[A-Za-z0-9_-]{1,96}$/;

const isStamp = (value: unknown): value is number => Number.isFinite(value) && Number(value) >= 0;

/** Returns only the valid times and numbers of `value`, which can be anything. */
export const readTelemetryTrace = (value: unknown): TelemetryTrace => {
  if (typeof value !== 'object' || value === null) return {};
  const stamps = value as Readonly<Partial<Record<keyof TelemetryTrace, unknown>>>;
  const trace: { -readonly [Stamp in keyof TelemetryTrace]: TelemetryTrace[Stamp] } = {};
  const { backend_stream_id, backend_seq } = stamps;
  if (typeof backend_stream_id === 'string' && streamId.test(backend_stream_id)) trace.backend_stream_id = backend_stream_id;
  if (isStamp(backend_seq) && Number.isSafeInteger(backend_seq)) trace.backend_seq = backend_seq;
  for (const name of times) {
    const time = stamps[name];
    if (isStamp(time)) trace[name] = time;
  }
  return trace;
};
