/** Skills and what they are worth, as screens write them. */
import type { EmployeeRole, EmployeeSkill, HiredEmployee } from '../../rules/records/staff.ts';
import { getSkillEnhancement } from '../../rules/staff/skillTables.ts';
import { calcEmployeeSkillValueTiered } from '../../rules/staff/skillValue.ts';
import { grouped } from '../texts/amounts.ts';
import { getSkillName } from '../texts/recordTexts.ts';
import { counted, t } from '../texts/texts.ts';

/** Without decimals when it is whole, else with one. */
const plain = (value: number): string => (Number.isInteger(value) ? String(value) : (Math.round(value * 10) / 10).toFixed(1));

/** Binary fractions put 7 % a hair above 7. */
const percent = (share: number): string => `${plain(Math.round(share * 1e6) / 1e4)}%`;

export const formatDispSkillVal = (skillId: string | undefined, value: number): string => {
  switch (skillId) {
    case undefined:
      return String(value);
    case 'H09':
      return `+${Math.round(value)}${t('hud_aircraft_unit')}`;
    case 'D03':
      return `+${Math.round(value)} ${counted('stf_slot_unit', Math.round(value))}`;
    case 'D04':
    case 'D10':
    case 'D11':
      return `${Math.round(value)} ${t('stf_times_unit')}`;
    case 'D0P':
      return `${grouped(Math.round(value))} nm`;
    default:
      return `+${percent(value)}`;
  }
};

/** Of pilots, mechanics and HR staff; those of dispatchers are of many kinds. */
export const formatSkillPreviewValue = (role: EmployeeRole, skillId: string | undefined, value: number): string => {
  if (skillId === 'P16') return `+${value}`;
  return role === 'DISPATCHER' || skillId === 'H09' ? formatDispSkillVal(skillId, value) : percent(value);
};

type Skilled = Pick<HiredEmployee, 'role' | 'grade' | 'current_level' | 'enhancement_tier'>;

/** At his present level, and at the tier that he has or would have. */
export const skillValue = (employee: Skilled, skill: EmployeeSkill, tier = employee.enhancement_tier): number =>
  calcEmployeeSkillValueTiered(employee.role, skill, employee.grade, employee.current_level, tier);

type Format = typeof formatSkillPreviewValue;
export type DescribeSkill = (employee: Skilled, skill: EmployeeSkill) => string;

const describeBy =
  (format: Format): DescribeSkill =>
  (employee, skill) =>
    // The oldest lists hold the finished figure.
    skill.skill_id ? format(employee.role, skill.skill_id, skillValue(employee, skill)) : `${plain(skill.value)}%`;

/** In his profile. */
export const describeSkillValue = describeBy((role, skillId, value) =>
  role === 'PILOT' ? formatSkillPreviewValue(role, skillId, value) : formatDispSkillVal(skillId, value),
);
/** On his name plate, without the plus sign of percentages. */
export const describePlateSkill = describeBy(formatSkillPreviewValue);

export const candidateSkillName = (role: EmployeeRole, skillId: string): string => {
  const known = getSkillEnhancement(role, skillId);
  return known ? getSkillName({ name: known.nameKr, name_ingame: known.nameEn, name_jp: known.nameJp }) : skillId;
};
