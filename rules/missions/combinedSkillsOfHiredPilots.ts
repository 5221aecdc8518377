/** Computes the combined effect of the skills of all pilots on board. Empty seats are skipped. */
import type { MissionType } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { employeeSkillValue, type SkilledEmployee, scaledSkillValue } from '../staff/skillEffectByLevelAndTier.ts';

export type Pilots = readonly (SkilledEmployee | null | undefined)[];

const valuesOf = (pilots: Pilots, skillId: string): number[] =>
  pilots.flatMap((pilot) => (pilot ? scaledSkillValue(pilot, skillId) : []));

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

export const sumCrewSkill = (pilots: Pilots, skillId: string): number => sum(valuesOf(pilots, skillId));

/**
 * Returns the total value of the pilots' skill P0P. Unlike other skills, P0P counts even when the catalogue has no value for
 * level 50.
 */
export const sumCrewP0P = (pilots: Pilots): number =>
  sum(pilots.flatMap((pilot) => (pilot ? employeeSkillValue(pilot, 'P0P') : [])));

/** The skill that raises the pay for each category of aircraft. */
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

/** Returns what the pilots' skills add to the pay, without P0P, as a fraction of the base reward. */
export const sumCrewPayBonus = (pilots: Pilots, category: string, missionType: MissionType): number =>
  sum(
    ['P02', categoryPaySkill[category], missionPaySkill[missionType]].map((skill) => (skill ? sumCrewSkill(pilots, skill) : 0)),
  );

/**
 * Returns the share of a cost that is left after the pilots' discounts. Discounts multiply: two of 10 % leave 81 % of the cost.
 */
export const crewSkillDiscountFactor = (pilots: Pilots, skillId: string): number =>
  valuesOf(pilots, skillId).reduce((factor, value) => factor * (1 - value), 1);

export const maxCrewSkill = (pilots: Pilots, skillId: string): number => Math.max(0, ...valuesOf(pilots, skillId));

/** Returns the points of reputation that the copilot's skill adds to a completed mission. */
export const userCopilotReputationBonus = (
  copilot: (SkilledEmployee & Pick<HiredEmployee, 'status' | 'pilot_slot'>) | null | undefined,
): number =>
  copilot?.role === 'PILOT' && copilot.status === 'ASSIGNED' && copilot.pilot_slot === 'COPILOT'
    ? sumCrewSkill([copilot], 'P16')
    : 0;
