/** Gives items to the player, takes them away, and spends coupons. */
import type { ItemEffect } from '../rules/records/items.ts';
import type { EndpointContext } from './endpointDefinition.ts';
import { conflict } from './refusals.ts';

/** Adds one item for each id. The list can contain the same id several times. */
export const addItems = ({ game, time }: EndpointContext, itemIds: readonly string[]): void => {
  for (const item_id of itemIds) {
    const stack = game.inventory.find((item) => item.item_id === item_id);
    if (stack) stack.quantity += 1;
    else game.inventory.push({ item_id, quantity: 1, acquired_at: time });
  }
};

/** Takes pieces of an item from the player. Refuses the request when there are too few. A stack that becomes empty is removed. */
export const removeItems = ({ game }: EndpointContext, itemId: string, quantity = 1): void => {
  const stack = game.inventory.find((item) => item.item_id === itemId);
  if (!stack || stack.quantity < quantity) throw conflict('ITEM_NOT_OWNED');
  stack.quantity -= quantity;
  game.inventory = game.inventory.filter((item) => item.quantity > 0);
};

/**
 * Spends the coupon, and returns its discount as a fraction, or 0 when `itemId` is null. Refuses a coupon whose effect isn't
 * `effect`.
 */
export const spendCoupon = (context: EndpointContext, itemId: string | null, effect: ItemEffect): number => {
  if (itemId === null) return 0;
  const coupon = context.reference.items.getAll().find(({ item_id }) => item_id === itemId);
  if (coupon?.effect_type !== effect) throw conflict('ITEM_NOT_USABLE');
  removeItems(context, itemId);
  return coupon.effect_value ?? 0;
};
