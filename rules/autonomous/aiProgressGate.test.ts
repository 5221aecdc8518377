import { expect, test } from 'vitest';
import {
  DEFAULT_AI_PROGRESS_GATE,
  grantArrivalGrace,
  restoreAiProgressGate,
  startAiProgressGate,
  tickAiProgressGate,
} from './aiProgressGate.ts';

const now = 1_000_000_000;
const minute = 60_000;
const seoul = { lat: 37.46, lon: 126.44 };
const tick = { ...seoul, groundSpeed: 120, hasProgressingAiMission: true };
const noGrace = { ...DEFAULT_AI_PROGRESS_GATE, preflightGraceRemainingSec: 0 };
const metres = (distance: number) => ({ lat: seoul.lat + distance / 1852 / 60, lon: seoul.lon });

test.each([
  ['preparing', startAiProgressGate(now), tick, true, [1770, 0]],
  ['preparing, while no crew flies', startAiProgressGate(now), { ...tick, hasProgressingAiMission: false }, true, [1800, 0]],
  ['its time is up', { ...startAiProgressGate(now - 31 * minute), preflightGraceRemainingSec: 600 }, tick, false, [0, 0]],
  ['both graces', { ...startAiProgressGate(now), postArrivalGraceRemainingSec: 1200 }, tick, true, [1770, 1170]],
  ['the first sample', noGrace, tick, false, [0, 0]],
  ['it has moved', { ...noGrace, lastAiTickPos: metres(2) }, tick, true, [0, 0]],
  ['it has hardly moved', { ...noGrace, lastAiTickPos: metres(0.5) }, tick, false, [0, 0]],
  ['it was moved', { ...noGrace, lastAiTickPos: metres(2) }, { ...tick, groundSpeed: 0 }, false, [0, 0]],
  ['an impossible place', { ...noGrace, lastAiTickPos: metres(2) }, { ...tick, lat: 91 }, false, [0, 0]],
  ['blocked', { ...startAiProgressGate(now), blockedByInvalidResume: true }, tick, false, [1800, 0]],
  ['arrived', grantArrivalGrace(noGrace, true, now - 10 * minute), tick, true, [0, 1200]],
  ['arrived long ago', { ...grantArrivalGrace(noGrace, true, now - 31 * minute), lastAiTickPos: metres(2) }, tick, false, [0, 0]],
])('%s', (_, gate, sample, mayAdvance, remaining) => {
  const next = tickAiProgressGate(gate, null, sample, now);
  expect(next.mayAdvance).toBe(mayAdvance);
  expect([next.gate.preflightGraceRemainingSec, next.gate.postArrivalGraceRemainingSec]).toEqual(remaining);
});

test('between two legs the grace is spent by the crews, not by the clock', () => {
  const gate = grantArrivalGrace(noGrace, false, now);
  const later = tickAiProgressGate(gate, { isRoundTrip: true }, tick, now + 60 * minute);
  expect(later).toMatchObject({ mayAdvance: true, gate: { postArrivalGraceRemainingSec: 1170 } });
});

test.each([
  [{}, null, [0, 0]],
  [{ preflightGraceRemainingSec: 5000 }, null, [1800, 0]],
  [{ preflightGraceRemainingSec: -5 }, null, [0, 0]],
  [{ preflightGraceRemainingSec: 1800, preflightGraceExpiresAt: now + minute }, null, [60, 0]],
  [{ postArrivalGraceGranted: true, rewardTiming: { completeBtnActivatedAt: now - 10 * minute } }, null, [0, 1200]],
  [{ postArrivalGraceGranted: true, landingBgm: { touchdownAt: now + 1 } }, null, [0, 0]],
  [{ postArrivalGraceGranted: true, postArrivalGraceRemainingSec: 900 }, { isRoundTrip: true }, [0, 900]],
  [{ postArrivalGraceGranted: true, postArrivalGraceRemainingSec: 900 }, { isRoundTrip: true, leg: 2 as const }, [0, 0]],
])('%j of the mission %j restores the graces %j', (stored, mission, remaining) => {
  const gate = restoreAiProgressGate(stored, mission, now);
  expect([gate.preflightGraceRemainingSec, gate.postArrivalGraceRemainingSec]).toEqual(remaining);
});
