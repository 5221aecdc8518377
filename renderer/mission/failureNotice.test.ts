import { expect, test, vi } from 'vitest';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });
const { describeMissionFailure } = await import('./MissionFailureNotice.tsx');
type Failure = Parameters<typeof describeMissionFailure>[0];

const noReward = 'No reward will be paid.';
test.each<[Failure['evidence'], number | undefined, boolean, readonly string[]]>([
  [
    { cause: 'SIMULATOR' },
    -7,
    false,
    ['The simulator reported a crash. The mission has failed.', 'Reputation change: -7', noReward],
  ],
  [
    { cause: 'TOUCHDOWN', touchdownFpm: 1479.6, gForce: 3.12 },
    0,
    false,
    [
      'The touchdown was rated Crash. The mission has failed.',
      'Measured G-force: 3.12 G',
      'Touchdown descent rate: -1,480 fpm',
      'Reputation change: 0',
      noReward,
    ],
  ],
  [
    { cause: 'CHECK_RIDE_G_FORCE', gForce: 2.734 },
    -7,
    true,
    [
      'G-Force exceeded 2.5G.',
      'Measured G-force: 2.73 G',
      'Exam fee is non-refundable.',
      'Your next try is free. Go to My Info → Pilot Rating → Details to apply.',
    ],
  ],
  [
    { cause: 'CRASH', gForce: 0, touchdownFpm: Number.NaN },
    undefined,
    false,
    ['The mission failed because a crash was detected.', noReward],
  ],
])(
  'a player whose mission has failed reads the cause and the consequences (evidence: %j)',
  (evidence, reputationDelta, isCheckRide, lines) => {
    expect(describeMissionFailure({ mission: { isCheckRide }, evidence, reputationDelta } as Failure)).toEqual(lines);
  },
);
