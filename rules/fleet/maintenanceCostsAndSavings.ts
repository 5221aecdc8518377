/** Breaks down what finished maintenance has cost and how long it took, with the savings by coupons and mechanics. */

import type { MaintenanceQuote } from '../records/server/aircraftMaintenanceCalls.ts';
import type { ServerMaintenanceSession } from '../records/server/autonomousCalls.ts';

/**
 * The page's own estimate from before the maintenance began. It is used when the server's quote for this maintenance is unknown.
 */
interface ReckonedMaintenance {
  readonly cost: number;
  readonly timeMin: number;
  readonly baseCost?: number | undefined;
  readonly timeBeforeCouponMin?: number | undefined;
  readonly costCouponUsed?: boolean | undefined;
  readonly timeCouponUsed?: boolean | undefined;
}

/** Costs are in dollars, times in whole minutes. */
export interface MaintenanceCosts {
  readonly baseCost: number;
  readonly actualCost: number;
  readonly couponCostSaved: number;
  readonly baseTimeMin: number;
  readonly actualTimeMin: number;
  readonly couponTimeSavedMin: number;
  /** The minutes saved by a mechanic who finished the maintenance instantly, or 0 when none did. */
  readonly instantSavedMin: number;
  readonly mechanicEffects: readonly (MaintenanceQuote['mechanicEffects'][number] & { readonly timeSavedMin: number })[];
}

const minutes = (seconds: number): number => Math.round(seconds / 60);

/** Rounds the time that each mechanic's skill saves to whole minutes, so that the parts add up to the rounded total. */
const withMinutes = (effects: MaintenanceQuote['mechanicEffects']): MaintenanceCosts['mechanicEffects'] => {
  let saved = 0;
  return effects.map((effect) => {
    const before = minutes(saved);
    saved += effect.timeSavedSec;
    return { ...effect, timeSavedMin: minutes(saved) - before };
  });
};

export const maintenanceEffectBreakdown = ({
  quote,
  session,
  fallback,
}: {
  readonly quote?: MaintenanceQuote | undefined;
  readonly session: Pick<ServerMaintenanceSession, 'cost' | 'duration_sec' | 'instant'>;
  readonly fallback: ReckonedMaintenance;
}): MaintenanceCosts => {
  const planned = minutes(session.duration_sec);
  const actual = {
    actualCost: session.cost,
    actualTimeMin: session.instant ? 0 : planned,
    instantSavedMin: session.instant ? planned : 0,
  };
  // The quote might belong to another maintenance of the same aircraft. In that case it isn't used.
  if (quote && quote.cost === session.cost && quote.durationSec === session.duration_sec) {
    return {
      ...actual,
      baseCost: quote.baseCost,
      couponCostSaved: Math.max(0, quote.costBeforeCoupon - session.cost),
      baseTimeMin: minutes(quote.baseDurationSec),
      couponTimeSavedMin: Math.max(0, minutes(quote.durationBeforeCouponSec) - planned),
      mechanicEffects: withMinutes(quote.mechanicEffects),
    };
  }
  const { baseCost = fallback.cost, timeBeforeCouponMin: baseTimeMin = fallback.timeMin } = fallback;
  return {
    ...actual,
    baseCost,
    baseTimeMin,
    mechanicEffects: [],
    couponCostSaved: fallback.costCouponUsed ? Math.max(0, baseCost - session.cost) : 0,
    couponTimeSavedMin: fallback.timeCouponUsed ? Math.max(0, baseTimeMin - planned) : 0,
  };
};
