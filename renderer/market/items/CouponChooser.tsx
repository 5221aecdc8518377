import type { ItemEffect } from '../../../rules/records/items.ts';
import type { Coupon } from './useOwnedCoupons.ts';

interface Props {
  readonly label: string;
  /** The text of the option to spend no coupon. */
  readonly none: string;
  readonly coupons: readonly Coupon[];
  readonly effectType: ItemEffect;
  /** The `itemId` of the chosen coupon. */
  readonly chosen: string | null;
  readonly describe: (effect: number) => string;
  readonly onChoose: (itemId: string | null) => void;
}

/** Lets the player choose a coupon with this effect. Shows nothing when the player has none. */
export const CouponChooser = ({ label, none, coupons, effectType, chosen, describe, onChoose }: Props) => {
  const fitting = coupons.filter((coupon) => coupon.effectType === effectType);
  if (fitting.length === 0) return null;
  return (
    <label className="coupon-field">
      {label}
      <select value={chosen ?? ''} onChange={({ target }) => onChoose(target.value || null)}>
        <option value="">{none}</option>
        {fitting.map((coupon) => (
          <option key={coupon.itemId} value={coupon.itemId}>
            {`${coupon.name} (${describe(coupon.effect)})${coupon.itemId === chosen ? '' : ` ×${coupon.quantity}`}`}
          </option>
        ))}
      </select>
    </label>
  );
};
