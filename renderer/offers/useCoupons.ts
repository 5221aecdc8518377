/** The coupons and boosters of the player that a flight can use. */
import { useEffect, useState } from 'react';
import { getItemName } from '../texts/recordTexts.ts';

export interface Coupon {
  readonly itemId: string;
  readonly name: string;
  /** Of fuel a fraction, of experience a factor. */
  readonly effect: number;
  readonly quantity: number;
}

export interface Coupons {
  /** Best first. */
  readonly fuel: readonly Coupon[];
  readonly xp: readonly Coupon[];
}

const none: Coupons = { fuel: [], xp: [] };

const readCoupons = async (): Promise<Coupons> => {
  const [stacks, items] = await Promise.all([window.inventoryAPI.getAll(), window.itemsAPI.getAll()]);
  const find = (effectType: string): Coupon[] =>
    items
      .filter(({ effect_type }) => effect_type === effectType)
      .flatMap((item) => {
        const quantity = stacks.find(({ item_id }) => item_id === item.item_id)?.quantity ?? 0;
        const coupon = { itemId: item.item_id, name: getItemName(item) ?? '', effect: item.effect_value ?? 0, quantity };
        return quantity > 0 ? coupon : [];
      })
      .sort((a, b) => b.effect - a.effect);
  return { fuel: find('FUEL_DISCOUNT'), xp: find('XP_BOOST') };
};

export const useCoupons = (): Coupons => {
  const [coupons, setCoupons] = useState(none);
  useEffect(() => {
    let isOver = false;
    readCoupons().then(
      (found) => isOver || setCoupons(found),
      (error) => console.warn('[offers] no coupons:', error),
    );
    return () => {
      isOver = true;
    };
  }, []);
  return coupons;
};
