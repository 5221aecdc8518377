import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';
import { callEachMinute } from './callEachMinute.ts';

let hide: (hidden: boolean) => void;

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-12-31T12:00:40Z') });
  hide = stubVisiblePage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('all callbacks run at the whole minute, with a single timer, even if one of them throws', () => {
  const report = vi.spyOn(console, 'error').mockReturnValue(undefined);
  const called: string[] = [];
  const call = (name: string) => () => void called.push(`${name} ${new Date().toISOString().slice(14, 19)}`);
  const ends = [
    callEachMinute(() => {
      throw new Error('one of them');
    }),
    callEachMinute(call('a')),
    callEachMinute(call('b')),
  ];
  expect(vi.getTimerCount()).toBe(1);
  vi.advanceTimersByTime(80_000);
  expect(called).toEqual(['a 01:00', 'b 01:00', 'a 02:00', 'b 02:00']);
  expect(report).toHaveBeenCalledTimes(2);
  for (const end of ends) end();
  expect(vi.getTimerCount()).toBe(0);
});

test('callbacks run only twice an hour while the page is hidden, and run at once when the page is shown again', () => {
  const called: string[] = [];
  const end = callEachMinute(() => void called.push(new Date().toISOString().slice(14, 19)));
  const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000);
  minutes(1);
  hide(true);
  minutes(35);
  hide(false);
  // This time the hidden page runs its callbacks only seconds before the player comes back. They still run again for the visible
  // page.
  hide(true);
  minutes(23);
  vi.advanceTimersByTime(30_000);
  hide(false);
  // Hiding the page for a moment causes no extra call.
  hide(true);
  hide(false);
  minutes(1);
  end();
  expect(called).toEqual(['01:00', '30:00', '36:40', '00:00', '00:10', '01:00']);
});
