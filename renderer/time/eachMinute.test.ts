import { expect, test, vi } from 'vitest';
import { eachMinute } from './eachMinute.ts';

test('all are called with the minute, in one wake, whatever one of them does', () => {
  vi.useFakeTimers({ now: Date.parse('2026-12-31T12:00:40Z') });
  const report = vi.spyOn(console, 'error').mockReturnValue(undefined);
  const called: string[] = [];
  const call = (name: string) => () => void called.push(`${name} ${new Date().toISOString().slice(14, 19)}`);
  const ends = [
    eachMinute(() => {
      throw new Error('one of them');
    }),
    eachMinute(call('a')),
    eachMinute(call('b')),
  ];
  expect(vi.getTimerCount()).toBe(1);
  vi.advanceTimersByTime(80_000);
  expect(called).toEqual(['a 01:00', 'b 01:00', 'a 02:00', 'b 02:00']);
  expect(report).toHaveBeenCalledTimes(2);
  for (const end of ends) end();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
