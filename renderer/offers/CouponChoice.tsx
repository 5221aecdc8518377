import type { RewardPreview } from '../../rules/missions/rewardPreview.ts';
import { CouponField } from '../market/items/CouponField.tsx';
import { type Coupon, findCoupon } from '../market/items/useCoupons.ts';
import { grouped } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';

/** Their `itemId`s. */
export interface Chosen {
  readonly fuel: string | null;
  readonly xp: string | null;
}

interface Props {
  readonly coupons: readonly Coupon[];
  readonly chosen: Chosen;
  readonly preview: RewardPreview | null;
  readonly onChoose: (chosen: Chosen) => void;
}

/** Nothing for a player who has none. */
export const CouponChoice = ({ coupons, chosen, preview, onChoose }: Props) => {
  if (!coupons.some(({ effectType }) => effectType === 'FUEL_DISCOUNT' || effectType === 'XP_BOOST')) return null;
  const booster = findCoupon(coupons, chosen.xp);
  const field = { none: t('mds_coupon_none'), coupons };
  return (
    <section className="coupons">
      <h3>{t('mds_coupon_title')}</h3>
      <CouponField
        label={t('mds_coupon_fuel')}
        effectType="FUEL_DISCOUNT"
        chosen={chosen.fuel}
        describe={(effect) => `${Math.round(effect * 100)}% ${t('mds_coupon_discount_suffix')}`}
        onChoose={(fuel) => onChoose({ ...chosen, fuel })}
        {...field}
      />
      <CouponField
        label={t('mds_coupon_xp')}
        effectType="XP_BOOST"
        chosen={chosen.xp}
        describe={(factor) => `×${factor} XP`}
        onChoose={(xp) => onChoose({ ...chosen, xp })}
        {...field}
      />
      {findCoupon(coupons, chosen.fuel) && preview && (
        <p className="success">
          {`${t('mds_coupon_fuel_pre')}${grouped(preview.fuelSaved)}${t('mds_coupon_fuel_mid')}${grouped(preview.fuelCost)}`}
        </p>
      )}
      {booster && <p className="success">{fill(t('mds_coupon_xp_prev'), { mult: booster.effect })}</p>}
    </section>
  );
};
