import { expect, test } from 'vitest';
import {
  allowCrewFlightsAfterLanding,
  allowCrewFlightsBeforeTakeoff,
  DEFAULT_AI_PROGRESS_GATE,
  restoreAiProgressGate,
  updateCrewFlightPermission,
} from './crewFlightsDuringPlayerMission.ts';

const now = 1_000_000_000;
const minute = 60_000;
const seoul = { lat: 37.46, lon: 126.44 };
const tick = { ...seoul, groundSpeed: 120, hasProgressingAiMission: true };
const noGrace = { ...DEFAULT_AI_PROGRESS_GATE, preflightGraceRemainingSec: 0 };
const metres = (distance: number) => ({ lat: seoul.lat + distance / 1852 / 60, lon: seoul.lon });

test.each([
  ['they fly on during the grace period before take-off', allowCrewFlightsBeforeTakeoff(now), tick, true, [1770, 0]],
  [
    "the grace period isn't used up while no hired crew flies",
    allowCrewFlightsBeforeTakeoff(now),
    { ...tick, hasProgressingAiMission: false },
    true,
    [1800, 0],
  ],
  [
    'they stop when the grace period before take-off has run out',
    { ...allowCrewFlightsBeforeTakeoff(now - 31 * minute), preflightGraceRemainingSec: 600 },
    tick,
    false,
    [0, 0],
  ],
  [
    'the grace periods before take-off and after an arrival run at the same time',
    { ...allowCrewFlightsBeforeTakeoff(now), postArrivalGraceRemainingSec: 1200 },
    tick,
    true,
    [1770, 1170],
  ],
  ["the first sample alone doesn't count as movement", noGrace, tick, false, [0, 0]],
  ["they fly on when the player's aircraft has moved", { ...noGrace, lastAiTickPos: metres(2) }, tick, true, [0, 0]],
  ["half a metre doesn't count as movement", { ...noGrace, lastAiTickPos: metres(0.5) }, tick, false, [0, 0]],
  [
    "a new position without speed doesn't count as movement",
    { ...noGrace, lastAiTickPos: metres(2) },
    { ...tick, groundSpeed: 0 },
    false,
    [0, 0],
  ],
  [
    "an impossible position doesn't count as movement",
    { ...noGrace, lastAiTickPos: metres(2) },
    { ...tick, lat: 91 },
    false,
    [0, 0],
  ],
  [
    "they stop when the player's flight was resumed in an invalid way",
    { ...allowCrewFlightsBeforeTakeoff(now), blockedByInvalidResume: true },
    tick,
    false,
    [1800, 0],
  ],
  [
    'they fly on during the grace period after the arrival',
    allowCrewFlightsAfterLanding(noGrace, true, now - 10 * minute),
    tick,
    true,
    [0, 1200],
  ],
  [
    'they stop when the grace period after the arrival has run out',
    { ...allowCrewFlightsAfterLanding(noGrace, true, now - 31 * minute), lastAiTickPos: metres(2) },
    tick,
    false,
    [0, 0],
  ],
])(
  "the flights of hired crews progress only while the player's aircraft moves, or during a grace period: %s",
  (_, gate, sample, mayAdvance, remaining) => {
    const next = updateCrewFlightPermission(gate, null, sample, now);
    expect(next.mayAdvance).toBe(mayAdvance);
    expect([next.gate.preflightGraceRemainingSec, next.gate.postArrivalGraceRemainingSec]).toEqual(remaining);
  },
);

test('while the player makes a stopover, the flights of hired crews can progress for 20 more minutes', () => {
  const gate = allowCrewFlightsAfterLanding(noGrace, false, now);
  const later = updateCrewFlightPermission(gate, { isRoundTrip: true }, tick, now + 60 * minute);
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
])(
  'after a restart, hired crews keep the rest of their grace periods (stored state: %j, mission: %j, seconds left before take-off and after arrival: %j)',
  (stored, mission, remaining) => {
    const gate = restoreAiProgressGate(stored, mission, now);
    expect([gate.preflightGraceRemainingSec, gate.postArrivalGraceRemainingSec]).toEqual(remaining);
  },
);
