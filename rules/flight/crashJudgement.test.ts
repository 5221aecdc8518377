import { expect, test } from 'vitest';
import type { FlightValidation } from '../records/missionProgress.ts';
import { canJudgeMissionCrash } from './crashJudgement.ts';

const takeoffPosition = { lat: 1, lon: 2 };
test.each<[Parameters<typeof canJudgeMissionCrash>[0], Partial<FlightValidation> | null, number | undefined, boolean]>([
  ['IDLE', { firstTakeoffAt: 5 }, 9, false],
  ['COMPLETED', { firstTakeoffAt: 5 }, 9, false],
  ['AT_DEPARTURE', null, 9, false],
  ['AT_DEPARTURE', { takeoffPosition }, 9, true],
  ['IN_FLIGHT', { firstTakeoffAt: 5 }, 4, false],
  ['IN_FLIGHT', { firstTakeoffAt: 5 }, 5, true],
  ['INTER_STOP', null, undefined, true],
])(
  'only a crash after the first take-off can make the mission fail (phase: %s, stored flight record: %j, crash at %s ms, can fail: %s)',
  (phase, validation, at, judged) => {
    expect(canJudgeMissionCrash(phase, validation, at)).toBe(judged);
  },
);
