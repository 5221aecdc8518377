/** Lists the parts of the pay for a hired crew's flight. */
import { AI_TYPICAL_PAX, isPaidPerPassenger } from '../../rules/autonomous/crewMissionPayReceipt.ts';
import { calcReward } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import { sumCrewP0P } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { staffIncomeBonus } from '../../rules/staff/playerLevelBonuses.ts';
import { employeeSkillValue } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { getEmpName, getSkillName } from '../texts/staffAndItemNames.ts';
import { fill, t } from '../texts/texts.ts';
import type { CrewFlightReceipt } from './crewFlightReceipts.ts';
import { type MoneyRow, signedDollars } from './moneyRows.ts';

/** The company's current staff, aircraft and level, which help to explain the receipt of an earlier flight. */
export interface CurrentStaffAircraftAndLevel {
  readonly employees: readonly HiredEmployee[];
  readonly aircraft: OwnedAircraft | undefined;
  readonly playerLevel: number;
}

export const findPilotsOfFlight = (
  { pilot_hired_id, copilot_hired_id }: CrewFlightReceipt,
  employees: readonly HiredEmployee[],
) => {
  const find = (hiredId: number | null) => employees.find(({ hired_id }) => hired_id === hiredId);
  return { captain: find(pilot_hired_id), copilot: find(copilot_hired_id) };
};

type Snapshot = Readonly<Record<'base' | 'level' | 'passive' | 'd02' | 'd02Rate', number>> & {
  readonly dispatcher: HiredEmployee | undefined;
};

/** Computes the parts of the pay by today's rules, because old saves hold only the sum. */
const recompute = (row: CrewFlightReceipt, { employees, aircraft, playerLevel }: CurrentStaffAircraftAndLevel): Snapshot => {
  const { captain, copilot } = findPilotsOfFlight(row, employees);
  const known = { base: row.reward, level: 0, passive: 0, d02: 0, d02Rate: 0, dispatcher: undefined };
  if (!aircraft || !captain || row.server_session_id) return known;
  const { category } = aircraft;
  const isPax = isPaidPerPassenger(row);
  const cargoKg = row.cargo_capacity_kg ?? aircraft.cargo_capacity_kg;
  const pax = isPax ? (AI_TYPICAL_PAX[category] ?? 3) : null;
  const type = isPax ? 'PAX' : 'Cargo';
  const base = calcReward(row.distance_nm, type, 1, row.load_factor ?? 0.85, category, pax, isPax ? null : cargoKg);
  const withLevel = Math.round(base * (1 + staffIncomeBonus(playerLevel)));
  const passive = Math.round(withLevel * sumCrewP0P([captain, copilot]));
  const dispatcher = pickBestDispatcherClient(employees) ?? undefined;
  const d02Rate = dispatcher ? employeeSkillValue(dispatcher, 'D02') : 0;
  const d02 = Math.round((withLevel + passive) * d02Rate);
  return { base, level: withLevel - base, passive, d02, d02Rate, dispatcher };
};

const snapshotOf = (row: CrewFlightReceipt, context: CurrentStaffAircraftAndLevel): Snapshot => {
  if (row.base_amt === null) return recompute(row, context);
  return {
    base: row.base_amt,
    level: row.lv15_amt ?? 0,
    passive: row.p0p_amt ?? 0,
    d02: row.d02_amt ?? 0,
    d02Rate: row.d02_pct ?? 0,
    dispatcher: context.employees.find(({ hired_id }) => hired_id === row.d02_hired_id),
  };
};

/** Returns a text such as " (+2.5%)", or an empty one when there is no bonus. */
const formatAiSkillBonusPercent = (amount: number, basis: number): string =>
  amount > 0 && basis > 0 ? ` (+${Number(((amount / basis) * 100).toFixed(2))}%)` : '';

/** Returns the lines and their sum, or null when the server has paid but its receipt is incomplete. */
export const receiptLines = (
  row: CrewFlightReceipt,
  context: CurrentStaffAircraftAndLevel,
): { readonly rows: readonly MoneyRow[]; readonly total: number } | null => {
  const isFromServer = row.server_session_id !== null;
  if (isFromServer && (row.base_amt === null || row.fuel_amt === null)) return null;
  const { base, level, passive, d02, d02Rate, dispatcher } = snapshotOf(row, context);
  const [region, continent, weather] = [row.region_amt ?? 0, row.continent_amt ?? 0, row.weather_amt ?? 0];
  const [pilotSkill, dispatcherSkill, fuel] = [row.pilot_skill_amt ?? 0, row.dispatcher_skill_amt ?? 0, row.fuel_amt ?? 0];
  const lines = base + level + passive + d02 + region + continent + weather + pilotSkill + dispatcherSkill - fuel;
  // If the server has paid the flight, this line shows by how much its pay differs from the sum of the other lines.
  const other = isFromServer ? row.reward - lines : 0;

  const { captain, copilot } = findPilotsOfFlight(row, context.employees);
  const names = [captain, copilot].flatMap((pilot) => (pilot && getEmpName(pilot)) || []).join(' · ');
  const crew = names || t('mas_ai_pilot');
  const office = (dispatcher && getEmpName(dispatcher)) || t('mas_dispatcher_label');
  const d02Skill = dispatcher?.skills.find(({ skill_id }) => skill_id === 'D02');
  const percent = (share: number) => (base > 0 ? Math.round((share / base) * 100) : 0);
  const all: readonly (readonly [label: string, amount: number])[] = [
    [t('mas_ai_lv15'), level],
    [crew + t('mas_ai_passive') + formatAiSkillBonusPercent(passive, base + level), passive],
    [`${office} · ${(d02Skill && getSkillName(d02Skill)) || 'D02'}${formatAiSkillBonusPercent(d02Rate, 1)}`, d02],
    [fill(t('mas_modal_region'), { pct: percent(region) }), region],
    [t('mas_modal_continent'), continent],
    [fill(t('mas_modal_weather'), { mult: (1 + (base > 0 ? weather / base : 0)).toFixed(2) }), weather],
    [crew + t('mas_modal_skill') + formatAiSkillBonusPercent(pilotSkill, base), pilotSkill],
    [office + t('mas_modal_skill') + formatAiSkillBonusPercent(dispatcherSkill, base), dispatcherSkill],
    [t('mas_modal_other_bonus'), other],
    [t('mas_modal_fuel'), -fuel],
  ];
  const line = (label: string, amount: number): MoneyRow => ({
    label,
    value: signedDollars(amount),
    kind: amount < 0 ? 'cost' : 'income',
  });
  return {
    rows: [
      line(t('mas_ai_base'), base),
      ...all.filter(([, amount]) => amount !== 0).map(([label, amount]) => line(label, amount)),
    ],
    total: lines + other,
  };
};
