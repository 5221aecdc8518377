/*
 * Pins down where the cost breakdown gets its numbers: the actual cost and time come from the
 * session, the rest from a matching quote or else from the page's estimate. One table of overrides
 * runs against shared sample data. The last test guards the rounding of the mechanics' savings.
 */
import { expect, test } from 'vitest';
import { maintenanceEffectBreakdown } from './maintenanceCostsAndSavings.ts';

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

// In the last case the estimate drops from 10 to 6 min, but `timeCouponUsed` isn't set, so no
// minutes are credited to a coupon.
test.each<[string, Partial<Parameters<typeof maintenanceEffectBreakdown>[0]>, object]>([
  [
    "the server's quote",
    { quote },
    { baseCost: 1000, actualCost: 700, couponCostSaved: 150, baseTimeMin: 15, actualTimeMin: 6, couponTimeSavedMin: 5 },
  ],
  [
    "the server's quote, even if the maintenance was finished instantly",
    { quote, session: { ...session, instant: true } },
    { actualTimeMin: 0, instantSavedMin: 6 },
  ],
  [
    "the server's record of the maintenance if the quote is for other maintenance",
    { quote: { ...quote, cost: 1 } },
    { baseCost: 700, baseTimeMin: 6, mechanicEffects: [] },
  ],
  [
    "the page's own estimate if there is no quote",
    { fallback: { ...fallback, baseCost: 900, timeBeforeCouponMin: 10, costCouponUsed: true } },
    { baseCost: 900, couponCostSaved: 200, baseTimeMin: 10, couponTimeSavedMin: 0 },
  ],
])('the cost and the duration of finished maintenance are taken from %s', (_, given, expected) => {
  // `given` is spread last so that a case can replace the shared session or fallback.
  expect(maintenanceEffectBreakdown({ session, fallback, ...given })).toMatchObject(expected);
});

test('the minutes that each mechanic saved are rounded so that they add up to the rounded total', () => {
  const { mechanicEffects } = maintenanceEffectBreakdown({ quote, session, fallback });
  // Rounding each 90 s alone would give 2 + 2 + 2 = 6 min, but 270 s in total round to 5.
  expect(mechanicEffects.map(({ timeSavedMin }) => timeSavedMin)).toEqual([2, 1, 2]);
});
