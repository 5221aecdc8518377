import { expect, test } from 'vitest';
import type { MaintenanceState } from '../../../bridge/serverShutdownAndFlightPay.ts';
import { isNoticeShown, secondsLeft } from './useShutdownNotice.ts';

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
  ['is hidden when nothing is announced', {}, { notice: null }, false],
  ['is hidden while the shutdown is only scheduled', {}, { phase: 'scheduled' }, false],
  ['is shown once the shutdown is announced', {}, {}, true],
  ['is hidden once the player has read it', { read: 4 }, {}, false],
  ['is shown again when the announcement has changed', { read: 3 }, {}, true],
  ['is shown while the flight is settled, even if the player has read it before', { read: 4 }, { phase: 'settling' }, true],
  ['is shown when the shutdown is called off during the settlement', {}, { phase: 'settling', cancelled: true }, true],
  ['is shown when the shutdown is called off after the settlement', {}, { phase: 'complete', cancelled: true }, true],
  [
    'is hidden once the player has read that the shutdown is called off',
    { dismissed: 9 },
    { phase: 'complete', cancelled: true },
    false,
  ],
  [
    'is shown again when anything has changed since the player closed it',
    { dismissed: 8 },
    { phase: 'complete', cancelled: true },
    true,
  ],
  ['is shown when a flight from an earlier shutdown was settled', {}, { notice: null, result, phase: 'complete' }, true],
  [
    'is hidden once the player has read about the flight from an earlier shutdown',
    { dismissed: 9 },
    { notice: null, result, phase: 'complete' },
    false,
  ],
] as const)(
  'the notice about a server shutdown %s',
  (_, { read = null, dismissed = null }: { read?: number | null; dismissed?: number | null }, changes, shown) => {
    expect(isNoticeShown(state(changes), read, dismissed)).toBe(shown);
  },
);

test('the countdown rounds up to whole seconds, and ends at 0', () => {
  const announced = state({ remainingMs: 90_200 });
  expect([0, 300, 100_000].map((passed) => secondsLeft(announced, passed))).toEqual([91, 90, 0]);
});
