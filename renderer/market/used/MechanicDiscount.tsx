import { getEmpName, getSkillName } from '../../texts/staffAndItemNames.ts';
import { fill, t } from '../../texts/texts.ts';
import { useDiscountThanksToMechanic } from '../aircraftPurchaseLimitsAndDiscounts.ts';

/** Shows the mechanic at the hub who makes used aircraft cheaper. */
export const MechanicDiscount = () => {
  const { discount, mechanic } = useDiscountThanksToMechanic();
  const skill = mechanic?.skills.find(({ skill_id }) => skill_id === 'M07');
  if (discount === 0 || !mechanic) return null;
  return (
    <p className="mechanic-discount">
      🔧 <b>{getEmpName(mechanic)}</b>{' '}
      {fill(t('mkt_used_hub_discount'), { skill: skill ? getSkillName(skill) : '', pct: Math.round(discount * 100) })}
    </p>
  );
};
