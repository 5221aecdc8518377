/** The coupons and boosters that the player can spend, the best first. */
import { usePlayerStore } from '../../state/playerStore.ts';
import { getItemName } from '../../texts/staffAndItemNames.ts';
import { useAsyncResult } from '../../widgets/useAsyncResult.ts';

export interface Coupon {
  readonly itemId: string;
  readonly effectType: string | null;
  readonly name: string;
  /** The fraction that the coupon saves. For a booster, the factor by which experience grows. */
  readonly effect: number;
  readonly quantity: number;
}

export const findCoupon = (coupons: readonly Coupon[], itemId: string | null): Coupon | null =>
  coupons.find((coupon) => coupon.itemId === itemId) ?? null;

const noCoupons: readonly Coupon[] = [];

export const readCoupons = async (): Promise<readonly Coupon[]> => {
  const [stacks, items] = await Promise.all([window.inventoryAPI.getAll(), window.itemsAPI.getAll()]);
  return stacks
    .flatMap(({ item_id: itemId, quantity }) => {
      const item = items.find(({ item_id }) => item_id === itemId);
      if (!item || quantity <= 0) return [];
      return { itemId, effectType: item.effect_type, quantity, name: getItemName(item) ?? '', effect: item.effect_value ?? 0 };
    })
    .sort((a, b) => b.effect - a.effect);
};

/** Returns the coupons. If they can't be read, the error is logged after the text `complaint`. */
export const useOwnedCoupons = (complaint: string): readonly Coupon[] => {
  const balance = usePlayerStore((player) => player.balance);
  // If the balance has changed, coupons might have been sold, so they are read again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `balance` only decides when the coupons are read
  return useAsyncResult(readCoupons, [balance], noCoupons, complaint, 'last');
};
