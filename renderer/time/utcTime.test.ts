import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => {
  vi.resetModules();
  for (const output of ['log', 'warn'] as const) vi.spyOn(console, output).mockReturnValue(undefined);
});

afterEach(() => void vi.useRealTimers());

const HOUR = 3_600_000;
const inAnHour = () => new Date(Date.now() + HOUR);

test.each<[string, worldTime: () => string, trace: () => string, offset: number]>([
  ['the time service', () => JSON.stringify({ utc_datetime: inAnHour() }), () => '', HOUR],
  [
    "the second time service, when the first doesn't answer in JSON",
    () => '<html>',
    () => `h=x\nts=${+inAnHour() / 1000}\nip=::1`,
    HOUR,
  ],
  ["the machine's own clock, when no service tells the time", () => '{}', () => 'h=x', 0],
])('the time comes from the first source that answers (%s)', async (_, worldTime, trace, offset) => {
  vi.useFakeTimers({ now: Date.parse('2026-12-31T12:00:00Z'), toFake: ['Date', 'performance'] });
  const get = vi.fn(async (address: string) => (address.endsWith('/api/timezone/Etc/UTC') ? worldTime() : trace()));
  vi.stubGlobal('window', { httpAPI: { get } });
  const { getUtcNow, initUtcOffset } = await import('./utcTime.ts');
  await initUtcOffset();
  expect(getUtcNow()).toBe(Date.now() + offset);
  const asked = get.mock.calls.length;
  await initUtcOffset();
  expect(get).toHaveBeenCalledTimes(asked);
});

test("when the machine's clock is changed, the page keeps its measured time and asks the time services again", async () => {
  const noon = Date.parse('2026-12-31T12:00:00Z');
  vi.useFakeTimers({ now: noon + 24 * HOUR, toFake: ['Date', 'performance'] });
  const get = vi.fn(async () => JSON.stringify({ utc_datetime: new Date(noon) }));
  vi.stubGlobal('window', { httpAPI: { get } });
  const { getUtcNow, initUtcOffset } = await import('./utcTime.ts');
  await initUtcOffset();
  expect(getUtcNow()).toBe(noon);
  get.mockRejectedValue(new Error('offline'));
  vi.setSystemTime(noon);
  for (const askedTimes of [3, 3, 5]) {
    expect(getUtcNow()).toBe(Date.now());
    await new Promise((done) => setTimeout(done));
    expect(get).toHaveBeenCalledTimes(askedTimes);
    vi.advanceTimersByTime(2 * 60_000);
  }
});
