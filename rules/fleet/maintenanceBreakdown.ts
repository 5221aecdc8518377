/** How the time and the price of a finished maintenance came about. */
import type { ServerMaintenanceSession } from '../records/server/autonomousCalls.ts';
import type { MaintenanceQuote } from '../records/server/maintenanceCalls.ts';

/** As the page reckoned before the start: for sessions whose quote isn't known. */
interface ReckonedMaintenance {
  readonly cost: number;
  readonly timeMin: number;
  readonly baseCost?: number | undefined;
  readonly timeBeforeCouponMin?: number | undefined;
  readonly costCouponUsed?: boolean | undefined;
  readonly timeCouponUsed?: boolean | undefined;
}

/** Dollars, and whole minutes. */
export interface MaintenanceBreakdown {
  readonly baseCost: number;
  readonly actualCost: number;
  readonly couponCostSaved: number;
  readonly baseTimeMin: number;
  readonly actualTimeMin: number;
  readonly couponTimeSavedMin: number;
  /** What an instant maintenance would have taken. */
  readonly instantSavedMin: number;
  readonly mechanicEffects: readonly (MaintenanceQuote['mechanicEffects'][number] & { readonly timeSavedMin: number })[];
}

const minutes = (seconds: number): number => Math.round(seconds / 60);

/** Each in whole minutes, so that together they make the minutes of their sum. */
const withMinutes = (effects: MaintenanceQuote['mechanicEffects']): MaintenanceBreakdown['mechanicEffects'] => {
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
}): MaintenanceBreakdown => {
  const planned = minutes(session.duration_sec);
  const actual = {
    actualCost: session.cost,
    actualTimeMin: session.instant ? 0 : planned,
    instantSavedMin: session.instant ? planned : 0,
  };
  // A quote may be of another session of the same aircraft.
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
