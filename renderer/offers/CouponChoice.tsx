import type { RewardPreview } from '../../rules/missions/rewardPreview.ts';
import {
  type ChosenCoupons,
  type MissionCoupon,
  missionCouponNames,
  missionCoupons,
} from '../../rules/records/missionCoupons.ts';
import { CouponChooser } from '../market/items/CouponChooser.tsx';
import { type Coupon, findCoupon } from '../market/items/useOwnedCoupons.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';

interface Props {
  readonly coupons: readonly Coupon[];
  readonly chosen: ChosenCoupons;
  readonly preview: RewardPreview | null;
  readonly onChoose: (chosen: ChosenCoupons) => void;
}

interface Words {
  readonly label: TextKey;
  readonly describe: (effect: number) => string;
  /** Returns a text that says what the chosen coupon does for this flight. */
  readonly promise: (effect: number, preview: RewardPreview | null) => string | null;
}

const words: Readonly<Record<MissionCoupon, Words>> = {
  fuel: {
    label: 'mds_coupon_fuel',
    describe: (effect) => `${Math.round(effect * 100)}% ${t('mds_coupon_discount_suffix')}`,
    promise: (_, preview) =>
      preview &&
      `${t('mds_coupon_fuel_pre')}${formatNumber(preview.fuelSaved)}${t('mds_coupon_fuel_mid')}${formatNumber(preview.fuelCost)}`,
  },
  xp: {
    label: 'mds_coupon_xp',
    describe: (factor) => `×${factor} XP`,
    promise: (mult) => fill(t('mds_coupon_xp_prev'), { mult }),
  },
};

const kinds = missionCouponNames.map(
  (coupon) => ({ id: `${coupon}ItemId`, ...missionCoupons[coupon], ...words[coupon] }) as const,
);

/** Lets the player choose coupons for the flight. Shows nothing to a player who has none. */
export const CouponChoice = ({ coupons, chosen, preview, onChoose }: Props) => {
  if (!coupons.some(({ effectType }) => kinds.some(({ effect }) => effect === effectType))) return null;
  return (
    <section className="coupons">
      <h3>{t('mds_coupon_title')}</h3>
      {kinds.map(({ id, effect, label, describe }) => (
        <CouponChooser
          key={id}
          label={t(label)}
          none={t('mds_coupon_none')}
          coupons={coupons}
          effectType={effect}
          chosen={chosen[id]}
          describe={describe}
          onChoose={(itemId) => onChoose({ ...chosen, [id]: itemId })}
        />
      ))}
      {kinds.map(({ id, promise }) => {
        const coupon = findCoupon(coupons, chosen[id]);
        const promised = coupon && promise(coupon.effect, preview);
        return (
          promised && (
            <p key={id} className="success">
              {promised}
            </p>
          )
        );
      })}
    </section>
  );
};
