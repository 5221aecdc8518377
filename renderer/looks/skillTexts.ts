/** Writes the names and values of skills, as screens show them. */
import type { EmployeeRole, EmployeeSkill, HiredEmployee } from '../../rules/records/staff.ts';
import { calcEmployeeSkillValueTiered } from '../../rules/staff/skillEffectByLevelAndTier.ts';
import { getSkillEnhancement } from '../../rules/staff/skillEffectsByGrade.ts';
import { formatNumber } from '../texts/amounts.ts';
import { getSkillName } from '../texts/staffAndItemNames.ts';
import { t, textForCount } from '../texts/texts.ts';

/** Writes a whole number without decimals, and any other number with one. */
const plain = (value: number): string => (Number.isInteger(value) ? String(value) : (Math.round(value * 10) / 10).toFixed(1));

/**
 * Writes a fraction as a percentage. The fraction is rounded first, because 0.07 times 100 is slightly more than 7 in binary
 * fractions.
 */
const percent = (share: number): string => `${plain(Math.round(share * 1e6) / 1e4)}%`;

export const formatDispSkillVal = (skillId: string | undefined, value: number): string => {
  switch (skillId) {
    case undefined:
      return String(value);
    case 'H09':
      return `+${Math.round(value)}${t('hud_aircraft_unit')}`;
    case 'D03':
      return `+${Math.round(value)} ${textForCount('stf_slot_unit', Math.round(value))}`;
    case 'D04':
    case 'D10':
    case 'D11':
      return `${Math.round(value)} ${t('stf_times_unit')}`;
    case 'D0P':
      return `${formatNumber(Math.round(value))} nm`;
    default:
      return `+${percent(value)}`;
  }
};

/** Writes a skill's value. Most values are percentages, but some are numbers of slots, aircraft or nautical miles. */
export const formatSkillPreviewValue = (role: EmployeeRole, skillId: string | undefined, value: number): string => {
  if (skillId === 'P16') return `+${value}`;
  return role === 'DISPATCHER' || skillId === 'H09' ? formatDispSkillVal(skillId, value) : percent(value);
};

type Skilled = Pick<HiredEmployee, 'role' | 'grade' | 'current_level' | 'enhancement_tier'>;

/** Returns the skill's value at the employee's current level, and at the current tier if no other `tier` is passed. */
export const calculateSkillValue = (employee: Skilled, skill: EmployeeSkill, tier = employee.enhancement_tier): number =>
  calcEmployeeSkillValueTiered(employee.role, skill, employee.grade, employee.current_level, tier);

type Format = typeof formatSkillPreviewValue;
export type DescribeSkill = (employee: Skilled, skill: EmployeeSkill) => string;

const describeBy =
  (format: Format): DescribeSkill =>
  (employee, skill) =>
    // Skills in the oldest saves have no id, and their `value` is already the percentage to show.
    skill.skill_id ? format(employee.role, skill.skill_id, calculateSkillValue(employee, skill)) : `${plain(skill.value)}%`;

/** Writes the skill's value for the employee's profile. */
export const describeSkillValue = describeBy((role, skillId, value) =>
  role === 'PILOT' ? formatSkillPreviewValue(role, skillId, value) : formatDispSkillVal(skillId, value),
);
/** Writes the skill's value for the name plate. There, a percentage has a plus sign only if the employee is a dispatcher. */
export const describeSkillOnNamePlate = describeBy(formatSkillPreviewValue);

export const candidateSkillName = (role: EmployeeRole, skillId: string): string => {
  const known = getSkillEnhancement(role, skillId);
  return known ? getSkillName({ name: known.nameKr, name_ingame: known.nameEn, name_jp: known.nameJp }) : skillId;
};
