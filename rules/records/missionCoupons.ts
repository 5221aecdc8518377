/** What the player can spend on a mission when he accepts it. Whoever adds a coupon begins here: the compiler asks for the rest. */
import type { ItemEffect } from './items.ts';

/** `field` of the accepted mission keeps what the coupon does: a fraction that it saves, or a factor. */
export const missionCoupons = {
  fuel: { effect: 'FUEL_DISCOUNT', field: 'fuelCouponDisc' },
  xp: { effect: 'XP_BOOST', field: 'xpBoostMult' },
} as const satisfies Readonly<Record<string, { readonly effect: ItemEffect; readonly field: string }>>;

export type MissionCoupon = keyof typeof missionCoupons;
export const missionCouponNames = Object.keys(missionCoupons) as readonly MissionCoupon[];

export type CouponEffects = Readonly<Record<(typeof missionCoupons)[MissionCoupon]['field'], number>>;
/** Of those that change what a flight pays or costs. */
export type MoneyCoupons = Omit<CouponEffects, 'xpBoostMult'>;

/** As the accepted mission keeps them: only of coupons that are spent. */
export const couponEffects = (effectOf: (coupon: MissionCoupon) => number | undefined): Partial<CouponEffects> =>
  Object.fromEntries(
    missionCouponNames.map((coupon) => [missionCoupons[coupon].field, effectOf(coupon)]).filter(([, effect]) => effect),
  );

const forEachCoupon =
  <Ending extends string>(ending: Ending) =>
  <Value>(answer: (coupon: MissionCoupon) => Value) =>
    Object.fromEntries(missionCouponNames.map((coupon) => [coupon + ending, answer(coupon)])) as Readonly<
      Record<`${MissionCoupon}${Ending}`, Value>
    >;

/** Ids of items, or null, as page and main process name them: `fuelItemId`. */
export const chosenCoupons = forEachCoupon('ItemId');
export type ChosenCoupons = ReturnType<typeof chosenCoupons<string | null>>;

/** The same in the server's messages and in stored requests: `fuel_item_id`. */
export const spentCoupons = forEachCoupon('_item_id');
export type SpentCoupons = ReturnType<typeof spentCoupons<string | null>>;
