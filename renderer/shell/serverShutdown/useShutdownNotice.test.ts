import { expect, test } from 'vitest';
import type { MaintenanceState } from '../../../bridge/serverShutdown.ts';
import { isShown, secondsLeft } from './useShutdownNotice.ts';

const notice = { revision: 4, enabled: true, message: '', shutdown_at: '', server_time: '' };
const result = { kind: 'mission', cash: 1, xp: 1, progressRatio: null } as const;
const state = (changes: Partial<MaintenanceState>): MaintenanceState => ({
  sequence: 9,
  notice,
  remainingMs: 0,
  closing: false,
  phase: 'announcing',
  result: null,
  error: null,
  cancelled: false,
  ...changes,
});

test.each([
  ['nothing announced', {}, { notice: null }, false],
  ['scheduled', {}, { phase: 'scheduled' }, false],
  ['announced', {}, {}, true],
  ['announced and read', { read: 4 }, {}, false],
  ['announced anew', { read: 3 }, {}, true],
  ['settling, after it was read', { read: 4 }, { phase: 'settling' }, true],
  ['called off while it settled', {}, { phase: 'settling', cancelled: true }, true],
  ['called off after a settlement', {}, { phase: 'complete', cancelled: true }, true],
  ['called off and put away', { dismissed: 9 }, { phase: 'complete', cancelled: true }, false],
  ['called off, put away, and changed since', { dismissed: 8 }, { phase: 'complete', cancelled: true }, true],
  ['an earlier settlement confirmed', {}, { notice: null, result, phase: 'complete' }, true],
  ['an earlier settlement put away', { dismissed: 9 }, { notice: null, result, phase: 'complete' }, false],
] as const)('%s', (_, { read = null, dismissed = null }: { read?: number | null; dismissed?: number | null }, changes, shown) => {
  expect(isShown(state(changes), read, dismissed)).toBe(shown);
});

test('the countdown shows every begun second and ends at 0', () => {
  const announced = state({ remainingMs: 90_200 });
  expect([0, 300, 100_000].map((passed) => secondsLeft(announced, passed))).toEqual([91, 90, 0]);
});
