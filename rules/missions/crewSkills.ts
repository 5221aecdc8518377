/** What the skills of the pilots on board come to. Empty seats are skipped. */
import type { MissionType } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from '../staff/skillValue.ts';

export type Pilots = readonly (SkilledEmployee | null | undefined)[];

const valuesOf = (pilots: Pilots, skillId: string): number[] =>
  pilots.flatMap((pilot) => (pilot ? scaledSkillValue(pilot, skillId) : []));

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

export const sumCrewSkill = (pilots: Pilots, skillId: string): number => sum(valuesOf(pilots, skillId));

/** Every pilot's own skill counts even when the catalogue knows no value for level 50. */
export const sumCrewP0P = (pilots: Pilots): number =>
  sum(pilots.flatMap((pilot) => (pilot ? employeeSkillValue(pilot, 'P0P') : [])));

/** Skills that raise the pay for one category of aircraft, and for one type of mission. */
const categoryPaySkill: Readonly<Record<string, string>> = {
  'Single Piston': 'P17',
  'Multi Piston': 'P18',
  Turboprop: 'P20',
  Jet: 'P19',
  Airliner: 'P21',
};
const missionPaySkill: Readonly<Partial<Record<MissionType, string>>> = {
  Cargo: 'P10',
  PAX: 'P11',
  MEDEVAC: 'P11',
  Charter: 'P11',
  VIP: 'P12',
  Smuggling: 'P15',
};

/** What they add to the pay beside their own skill, as a fraction of the base. */
export const sumCrewPay = (pilots: Pilots, category: string, missionType: MissionType): number =>
  sum(
    ['P02', categoryPaySkill[category], missionPaySkill[missionType]].map((skill) => (skill ? sumCrewSkill(pilots, skill) : 0)),
  );

/** Discounts multiply: two of 10 % leave 81 %. */
export const crewSkillDiscountFactor = (pilots: Pilots, skillId: string): number =>
  valuesOf(pilots, skillId).reduce((factor, value) => factor * (1 - value), 1);

export const maxCrewSkill = (pilots: Pilots, skillId: string): number => Math.max(0, ...valuesOf(pilots, skillId));

/** Points of reputation for a completed mission. */
export const userCopilotReputationBonus = (
  copilot: (SkilledEmployee & Pick<HiredEmployee, 'status' | 'pilot_slot'>) | null | undefined,
): number =>
  copilot?.role === 'PILOT' && copilot.status === 'ASSIGNED' && copilot.pilot_slot === 'COPILOT'
    ? sumCrewSkill([copilot], 'P16')
    : 0;
