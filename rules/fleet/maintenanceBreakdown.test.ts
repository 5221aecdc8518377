/*
 * Checks that the breakdown takes its base figures from the quote only when its cost and duration
 * match the session, and from the fallback otherwise. The cases share one session, quote and
 * fallback, and each overrides only what it tests. A separate test covers how the effects' minutes
 * are rounded.
 */
import { expect, test } from 'vitest';
import { maintenanceEffectBreakdown } from './maintenanceBreakdown.ts';

const session = { cost: 700, duration_sec: 330, instant: false };
const effect = { source: 'M01', costSaved: 50, timeSavedSec: 90 };
const quote = {
  cost: 700,
  durationSec: 330,
  baseCost: 1000,
  costBeforeCoupon: 850,
  baseDurationSec: 900,
  durationBeforeCouponSec: 630,
  mechanicEffects: [effect, effect, effect],
  instantChance: 0,
};
const fallback = { cost: 700, timeMin: 6 };

// 330 s are 5.5 min and round to 6, while 630 s round to 11, so the coupon is credited with 11 - 6
// = 5 min.
test.each<[string, Partial<Parameters<typeof maintenanceEffectBreakdown>[0]>, object]>([
  [
    'the server’s quote',
    { quote },
    { baseCost: 1000, actualCost: 700, couponCostSaved: 150, baseTimeMin: 15, actualTimeMin: 6, couponTimeSavedMin: 5 },
  ],
  ['an instant maintenance', { quote, session: { ...session, instant: true } }, { actualTimeMin: 0, instantSavedMin: 6 }],
  ['the quote of another session', { quote: { ...quote, cost: 1 } }, { baseCost: 700, baseTimeMin: 6, mechanicEffects: [] }],
  [
    'what the page reckoned',
    { fallback: { ...fallback, baseCost: 900, timeBeforeCouponMin: 10, costCouponUsed: true } },
    { baseCost: 900, couponCostSaved: 200, baseTimeMin: 10, couponTimeSavedMin: 0 },
  ],
])('from %s', (_, given, expected) => {
  expect(maintenanceEffectBreakdown({ session, fallback, ...given })).toMatchObject(expected);
});

test('the minutes of all effects make those of their sum', () => {
  const { mechanicEffects } = maintenanceEffectBreakdown({ quote, session, fallback });
  // The running total of 90, 180 and 270 s rounds to 2, 3 and 5 min, and each effect gets the
  // increase.
  expect(mechanicEffects.map(({ timeSavedMin }) => timeSavedMin)).toEqual([2, 1, 2]);
});
