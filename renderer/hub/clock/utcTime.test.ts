import { beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => {
  vi.resetModules();
  for (const output of ['log', 'warn'] as const) vi.spyOn(console, output).mockReturnValue(undefined);
});

const HOUR = 3_600_000;
const inAnHour = () => new Date(Date.now() + HOUR);

test.each<[string, worldTime: () => string, trace: () => string, offset: number]>([
  ['the time service', () => JSON.stringify({ utc_datetime: inAnHour() }), () => '', HOUR],
  ['the trace, when the service answers no JSON', () => '<html>', () => `h=x\nts=${+inAnHour() / 1000}\nip=::1`, HOUR],
  ['the machine, when the trace tells no time either', () => '{}', () => 'h=x', 0],
])('the time comes from %s', async (_, worldTime, trace, offset) => {
  const get = vi.fn(async (address: string) => (address.endsWith('/api/timezone/Etc/UTC') ? worldTime() : trace()));
  vi.stubGlobal('window', { httpAPI: { get } });
  const { getUtcNow, initUtcOffset } = await import('./utcTime.ts');
  await initUtcOffset();
  expect(Math.abs(getUtcNow() - Date.now() - offset)).toBeLessThan(1000);
  const asked = get.mock.calls.length;
  await initUtcOffset();
  expect(get).toHaveBeenCalledTimes(asked);
});
