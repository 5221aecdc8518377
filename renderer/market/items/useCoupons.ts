/** The coupons and boosters that the player can spend, the best first. */
import { usePlayerStore } from '../../state/playerStore.ts';
import { getItemName } from '../../texts/recordTexts.ts';
import { useAnswer } from '../../widgets/useAnswer.ts';

export interface Coupon {
  readonly itemId: string;
  readonly effectType: string | null;
  readonly name: string;
  /** The fraction that it saves. Of experience it is a factor. */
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

/** `complaint` begins the log's line when they can't be read. */
export const useCoupons = (complaint: string): readonly Coupon[] => {
  const balance = usePlayerStore((player) => player.balance);
  // Whatever brings money may have sold some of them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the balance only says when
  return useAnswer(readCoupons, [balance], noCoupons, complaint, 'last');
};
