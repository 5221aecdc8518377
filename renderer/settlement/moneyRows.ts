/** Lists the parts of a flight's pay, which add up to what the player got. */

import { dispatcherPaySkills, getDispatcherSkillVal } from '../../rules/missions/bestDispatcherForMission.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import { buildServerBreakdown } from '../../rules/missions/flightPaySplitIntoShares.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { MoneyCouponEffects } from '../../rules/records/missionCoupons.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { dollars, percent } from '../texts/amounts.ts';
import { getEmpName, getSkillName } from '../texts/staffAndItemNames.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { getWeatherPayFactor } from './flightLogAndLedger.ts';
import type { FlownFlight } from './flownFlight.ts';

export interface MoneyRow {
  readonly label: string;
  readonly value: string;
  /** A `weekly` cost is charged with the next weekly settlement, and isn't part of the sum. */
  readonly kind: 'income' | 'cost' | 'weekly' | 'critical';
}

export const signedDollars = (amount: number): string => `${amount < 0 ? '−' : '+'}${dollars(Math.abs(amount))}`;

const withPercent = (key: TextKey, rate: number): string => fill(t(key), { pct: percent(rate), rate: percent(rate) });

type Line = 'mas_modal_base' | 'mas_modal_fuel' | 'mas_modal_final_landing' | 'mas_modal_lighting';

/** For each coupon, the line of the receipt that mentions the coupon, and the text for it. */
const couponNotes: Readonly<Record<keyof MoneyCouponEffects, { readonly line: Line; readonly note: TextKey }>> = {
  fuelCouponDisc: { line: 'mas_modal_fuel', note: 'mas_modal_coupon_disc' },
};

/** Returns the line's name and, in brackets, what has changed its amount: the reasons in `others`, and the coupons. */
const lineLabel = (line: Line, mission: ActiveMission, others: readonly (string | false)[] = []): string => {
  const coupons = (Object.keys(couponNotes) as (keyof MoneyCouponEffects)[]).map((coupon) => {
    const effect = couponNotes[coupon].line === line ? (mission[coupon] ?? 0) : 0;
    return effect > 0 && withPercent(couponNotes[coupon].note, effect);
  });
  const notes = [...others, ...coupons].filter(Boolean);
  return notes.length > 0 ? `${t(line)} (${notes.join(' ')})` : t(line);
};

/** Names the reasons for the discounts on the fuel: a departure from the hub, the region and the player's level. */
const fuelLabel = ({ rates, mission }: FlownFlight): string =>
  lineLabel('mas_modal_fuel', mission, [
    rates.isFromHub && t('mas_modal_hub_disc'),
    rates.region > 0 && `+${withPercent('mas_modal_reg_disc', rates.region)}`,
    rates.levelFuelDiscount > 0 && withPercent('mas_modal_lv10_disc', rates.levelFuelDiscount),
  ]);

/** Names the dispatcher, and those of the dispatcher's skills that have raised the pay. */
const dispatcherLabel = ({ dispatcher, isSecondLeg, departure, dispatcherPayBonus }: FlownFlight): string => {
  const used = dispatcherPaySkills(isSecondLeg, departure?.continent).filter((id) => getDispatcherSkillVal(dispatcher, id) > 0);
  const names = used.map((id) => {
    const skill = dispatcher?.skills.find(({ skill_id }) => skill_id === id);
    return (skill && getSkillName(skill)) || id;
  });
  const name = (dispatcher && getEmpName(dispatcher)) || t('mas_dispatcher_label');
  return `${name} · ${names.join('+') || 'D02'} (×${(1 + dispatcherPayBonus).toFixed(2)})`;
};

const criticalLabel = ({ captain, copilot }: FlownFlight): string => {
  const lucky = [captain, copilot].flatMap((pilot) =>
    pilot && sumCrewSkill([pilot], 'P07') > 0 ? (getEmpName(pilot) ?? []) : [],
  );
  return lucky.length > 0 ? fill(t('mas_modal_critical_by'), { names: lucky.join(', ') }) : t('mas_modal_critical');
};

export const moneyRows = (flight: FlownFlight, settlement: ServerSettlement): readonly MoneyRow[] => {
  const { mission, rates, captain, copilot, crewAmounts, isSecondLeg } = flight;
  const paid = buildServerBreakdown(settlement, crewAmounts, isSecondLeg);
  const nameOf = (pilot: typeof captain) => (pilot && getEmpName(pilot)) || t('mas_ai_pilot');
  const bonuses: readonly (readonly [label: string, amount: number])[] = [
    [t('reward_airport'), paid.airportBonus],
    [withPercent('mas_modal_region', rates.region), paid.regionBonus],
    [t('mas_modal_continent'), paid.continentBonus],
    [t('mas_modal_roundtrip'), paid.roundTripBonus],
    [fill(t('mas_modal_weather'), { mult: getWeatherPayFactor(settlement).toFixed(2) }), paid.weatherBonus],
    [withPercent('mas_modal_lv5', rates.levelPay), paid.userLv5Amt],
    [nameOf(captain) + t('mas_modal_passive'), paid.captainP0PAmt],
    [nameOf(captain) + t('mas_modal_skill'), paid.captainOtherAmt],
    [nameOf(copilot) + t('mas_modal_passive'), paid.copilotP0PAmt],
    [nameOf(copilot) + t('mas_modal_skill'), paid.copilotOtherAmt],
    [t('mas_modal_other_bonus'), paid.otherBonus],
    [dispatcherLabel(flight), paid.dispatcherBonusAmt],
  ];
  const income = (label: string, amount: number): MoneyRow => ({ label, value: signedDollars(amount), kind: 'income' });
  const less = (kind: 'cost' | 'weekly', label: string, amount: number): MoneyRow => ({
    kind,
    label,
    value: `−${dollars(amount)}`,
  });
  return [
    income(lineLabel('mas_modal_base', mission), paid.baseReward),
    ...bonuses.filter(([, amount]) => amount !== 0).map(([label, amount]) => income(label, amount)),
    less('cost', fuelLabel(flight), paid.fuelCost),
    less('weekly', lineLabel('mas_modal_final_landing', mission), settlement.landing_fee),
    ...(settlement.lighting_fee > 0 ? [less('weekly', lineLabel('mas_modal_lighting', mission), settlement.lighting_fee)] : []),
    ...(paid.isCritical ? [{ label: criticalLabel(flight), value: '×2', kind: 'critical' } as const] : []),
  ];
};
