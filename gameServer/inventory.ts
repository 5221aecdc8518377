/** The player's items, in stacks. */
import type { ItemEffect } from '../rules/records/items.ts';
import type { Turn } from './endpoint.ts';
import { conflict } from './refusals.ts';

/** Each id named is one piece. */
export const addItems = ({ game, time }: Turn, itemIds: readonly string[]): void => {
  for (const item_id of itemIds) {
    const stack = game.inventory.find((item) => item.item_id === item_id);
    if (stack) stack.quantity += 1;
    else game.inventory.push({ item_id, quantity: 1, acquired_at: time });
  }
};

/** An empty stack is gone. */
export const takeItem = ({ game }: Turn, itemId: string, quantity = 1): void => {
  const stack = game.inventory.find((item) => item.item_id === itemId);
  if (!stack || stack.quantity < quantity) throw conflict('ITEM_NOT_OWNED');
  stack.quantity -= quantity;
  game.inventory = game.inventory.filter((item) => item.quantity > 0);
};

/** Takes a coupon, if one is named, and gives its discount: a fraction. It has to be of this kind. */
export const spendCoupon = (turn: Turn, itemId: string | null, effect: ItemEffect): number => {
  if (itemId === null) return 0;
  const coupon = turn.reference.items.getAll().find(({ item_id }) => item_id === itemId);
  if (coupon?.effect_type !== effect) throw conflict('ITEM_NOT_USABLE');
  takeItem(turn, itemId);
  return coupon.effect_value ?? 0;
};
