/**
 * The coupons that the player can spend when accepting a mission. To add a coupon, begin here: the compiler then reports the
 * places that lack it.
 */
import type { ItemEffect } from './items.ts';

/**
 * For each coupon, its `effect_type` in the catalogue of items, and the `field` in which the accepted mission stores how strong
 * the effect is.
 */
export const missionCoupons = {
  fuel: { effect: 'FUEL_DISCOUNT', field: 'fuelCouponDisc' },
  xp: { effect: 'XP_BOOST', field: 'xpBoostMult' },
} as const satisfies Readonly<Record<string, { readonly effect: ItemEffect; readonly field: string }>>;

export type MissionCoupon = keyof typeof missionCoupons;
export const missionCouponNames = Object.keys(missionCoupons) as readonly MissionCoupon[];

export type CouponEffects = Readonly<Record<(typeof missionCoupons)[MissionCoupon]['field'], number>>;
/** The effects that change what a flight pays or costs. */
export type MoneyCouponEffects = Omit<CouponEffects, 'xpBoostMult'>;

/** Returns the effects as the accepted mission stores them. Coupons that aren't spent are left out. */
export const buildCouponEffects = (effectOf: (coupon: MissionCoupon) => number | undefined): Partial<CouponEffects> =>
  Object.fromEntries(
    missionCouponNames.map((coupon) => [missionCoupons[coupon].field, effectOf(coupon)]).filter(([, effect]) => effect),
  );

const forEachCoupon =
  <Ending extends string>(ending: Ending) =>
  <Value>(answer: (coupon: MissionCoupon) => Value) =>
    Object.fromEntries(missionCouponNames.map((coupon) => [coupon + ending, answer(coupon)])) as Readonly<
      Record<`${MissionCoupon}${Ending}`, Value>
    >;

/**
 * Calls a function for each coupon, and returns the results under the names that page and main process use, such as `fuelItemId`.
 */
export const buildChosenCoupons = forEachCoupon('ItemId');
export type ChosenCoupons = ReturnType<typeof buildChosenCoupons<string | null>>;

/** Calls a function for each coupon, and returns the results under the names in server messages, such as `fuel_item_id`. */
export const buildSpentCoupons = forEachCoupon('_item_id');
export type SpentCoupons = ReturnType<typeof buildSpentCoupons<string | null>>;
