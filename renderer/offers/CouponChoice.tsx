import type { RewardPreview } from '../../rules/missions/rewardPreview.ts';
import { fill, t } from '../texts/texts.ts';
import { grouped } from './figures.ts';
import type { Coupon, Coupons } from './useCoupons.ts';

export interface Chosen {
  readonly fuel: Coupon | null;
  readonly xp: Coupon | null;
}

const effectOf: Readonly<Record<keyof Chosen, (coupon: Coupon) => string>> = {
  fuel: ({ effect }) => `${Math.round(effect * 100)}% ${t('mds_coupon_discount_suffix')}`,
  xp: ({ effect }) => `×${effect} XP`,
};

interface Props {
  readonly coupons: Coupons;
  readonly chosen: Chosen;
  readonly preview: RewardPreview | null;
  readonly onChoose: (chosen: Chosen) => void;
}

/** Nothing for a player who has none. */
export const CouponChoice = ({ coupons, chosen, preview, onChoose }: Props) => {
  if (coupons.fuel.length + coupons.xp.length === 0) return null;
  const choice = (kind: keyof Chosen, label: string) =>
    coupons[kind].length > 0 && (
      <label>
        {label}
        <select
          value={chosen[kind]?.itemId ?? ''}
          onChange={({ target }) =>
            onChoose({ ...chosen, [kind]: coupons[kind].find(({ itemId }) => itemId === target.value) ?? null })
          }
        >
          <option value="">{t('mds_coupon_none')}</option>
          {coupons[kind].map((coupon) => (
            <option key={coupon.itemId} value={coupon.itemId}>
              {`${coupon.name} (${effectOf[kind](coupon)})${coupon === chosen[kind] ? '' : ` ×${coupon.quantity}`}`}
            </option>
          ))}
        </select>
      </label>
    );
  return (
    <section className="coupons">
      <h3>{t('mds_coupon_title')}</h3>
      {choice('fuel', t('mds_coupon_fuel'))}
      {choice('xp', t('mds_coupon_xp'))}
      {chosen.fuel && preview && (
        <p className="success">
          {`${t('mds_coupon_fuel_pre')}${grouped(preview.fuelSaved)}${t('mds_coupon_fuel_mid')}${grouped(preview.fuelCost)}`}
        </p>
      )}
      {chosen.xp && <p className="success">{fill(t('mds_coupon_xp_prev'), { mult: chosen.xp.effect })}</p>}
    </section>
  );
};
