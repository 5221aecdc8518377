import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { parseServerTimeMs } from '../../rules/times.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';

beforeEach(() => void stubVisiblePage());
afterEach(() => void vi.useRealTimers());

test("a call runs at the planned server time, even if the machine's clock is corrected after the call was planned", async () => {
  const noon = parseServerTimeMs('2026-12-31T12:00:00Z');
  vi.useFakeTimers({ now: noon - 2 * 3_600_000 });
  vi.spyOn(console, 'log').mockReturnValue(undefined);
  stubVisiblePage({ httpAPI: { get: async () => JSON.stringify({ utc_datetime: new Date(noon) }) } });
  const { initUtcOffset } = await import('./utcTime.ts');
  const { callAtServerTime } = await import('./callAtServerTime.ts');
  const call = vi.fn();
  callAtServerTime(parseServerTimeMs('2026-12-31T12:30:00Z'), call);
  await initUtcOffset();
  await vi.advanceTimersByTimeAsync(30 * 60_000 - 1);
  expect(call).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(call).toHaveBeenCalledTimes(1);
});

test('a planned call never runs if a callback of `callEachMinute` has cancelled it', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-12-31T12:00:00Z') });
  const { callAtServerTime } = await import('./callAtServerTime.ts');
  const { callEachMinute } = await import('./callEachMinute.ts');
  const call = vi.fn();
  const end = callEachMinute(() => {
    cancel();
    end();
  });
  const cancel = callAtServerTime(parseServerTimeMs('2026-12-31T12:30:00Z'), call);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(call).not.toHaveBeenCalled();
  expect(vi.getTimerCount()).toBe(0);
});
