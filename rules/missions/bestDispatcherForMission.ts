/** Tells which dispatcher a mission has, and what the dispatcher adds to its reward. */
import type { ActiveMission, DispatcherSnapshot } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { getTierCap50, type SkilledEmployee, scaledSkillValue } from '../staff/skillEffectByLevelAndTier.ts';
import { getSkillEnhancement } from '../staff/skillEffectsByGrade.ts';

type Ranked = Pick<HiredEmployee, 'grade' | 'current_level' | 'server_instance_id' | 'hired_id'>;

const identityOf = ({ server_instance_id, hired_id }: Ranked): string =>
  server_instance_id ?? `local:${String(hired_id).padStart(12, '0')}`;

/** Compares two dispatchers, so that sorting puts the best first. */
export const compareDispatcherPriority = (a: Ranked, b: Ranked): number =>
  GRADE_ORDER.indexOf(b.grade) - GRADE_ORDER.indexOf(a.grade) ||
  b.current_level - a.current_level ||
  (identityOf(a) < identityOf(b) ? -1 : 1);

export const pickBestDispatcherClient = <Employee extends Ranked & Pick<HiredEmployee, 'role' | 'status'>>(
  employees: readonly Employee[],
): Employee | null =>
  employees.filter(({ role, status }) => role === 'DISPATCHER' && status === 'ASSIGNED').sort(compareDispatcherPriority)[0] ??
  null;

export type Dispatcher = SkilledEmployee & {
  /** The values that the server has signed with the offer, by skill id. They replace the values of the skill tables. */
  readonly skillValues?: Readonly<Record<string, number>>;
};

export const getDispatcherSkillVal = (dispatcher: Dispatcher | null | undefined, skillId: string): number => {
  const skill = dispatcher?.skills.find(({ skill_id }) => skill_id === skillId);
  if (!dispatcher || typeof skill?.val_cap !== 'number') return 0;
  return dispatcher.skillValues?.[skillId] ?? scaledSkillValue(dispatcher, skillId);
};

/**
 * Whether the dispatcher serves an airport: the hub always, and other airports within the radius of the skill D0P.
 * `hubDistanceNm` is the airport's distance from the hub, or null when it isn't known.
 */
export const isDispatcherWithinRadius = (dispatcher: Dispatcher | null, hubDistanceNm: number | null): boolean => {
  if (!dispatcher || hubDistanceNm === null) return false;
  const radiusNm = getDispatcherSkillVal(dispatcher, 'D0P');
  return hubDistanceNm === 0 || (radiusNm > 0 && hubDistanceNm <= radiusNm);
};

/** The skill that raises the pay for departures from each continent. */
const DISPATCH_CONTINENT_SKILL: Readonly<Record<string, string>> = {
  AF: 'D13',
  AS: 'D14',
  EU: 'D15',
  NA: 'D16',
  OC: 'D17',
  SA: 'D18',
};

/** Returns the skills by which a dispatcher can raise the pay of a flight. */
export const dispatcherPaySkills = (isRoundTrip: boolean, depContinent: string | null | undefined): readonly string[] => {
  const continentSkill = DISPATCH_CONTINENT_SKILL[depContinent ?? ''];
  return ['D02', ...(isRoundTrip ? ['D07'] : []), ...(continentSkill ? [continentSkill] : [])];
};

/** Returns the fractions by which the dispatcher raises the pay, and reduces a loss of reputation. */
export const calcDispatcherPayBonus = (
  dispatcher: Dispatcher | null | undefined,
  isRoundTrip: boolean,
  depContinent: string | null | undefined,
): { readonly payBonus: number; readonly d12RepDefense: number } => ({
  payBonus: dispatcherPaySkills(isRoundTrip, depContinent).reduce(
    (sum, skillId) => sum + getDispatcherSkillVal(dispatcher, skillId),
    0,
  ),
  d12RepDefense: getDispatcherSkillVal(dispatcher, 'D12'),
});

/** Returns the dispatcher that the server has signed with the offer. Skills that the skill tables lack are left out. */
const fromSnapshot = ({ name, name_kr, name_jp, member }: DispatcherSnapshot) => {
  const { grade, level, tier, skills, skill_values, skill_grades } = member;
  return {
    role: 'DISPATCHER' as const,
    name,
    name_kr,
    name_jp: name_jp ?? undefined,
    grade,
    current_level: level,
    enhancement_tier: tier,
    skillValues: skill_values,
    skills: skills.flatMap((skillId, slot) => {
      const enhancement = getSkillEnhancement('DISPATCHER', skillId);
      if (!enhancement) return [];
      const enhancement_grade = skill_grades?.[skillId] ?? grade;
      return {
        slot,
        skill_id: skillId,
        name: enhancement.nameKr,
        name_ingame: enhancement.nameEn,
        name_jp: enhancement.nameJp,
        description: '',
        value: skill_values[skillId] ?? 0,
        enhancement_grade,
        val_cap: getTierCap50(enhancement, enhancement_grade, tier),
      };
    }),
  };
};

type MissionDispatcher = Dispatcher & Pick<HiredEmployee, 'name' | 'name_kr' | 'name_jp'>;

/** Returns the dispatcher that was signed with the offer. For an unsigned offer, returns the company's best dispatcher. */
export const resolveMissionDispatcher = (
  mission: Pick<ActiveMission, 'dispatcherSnapshot'>,
  employees: readonly HiredEmployee[],
): MissionDispatcher | null => {
  const { dispatcherSnapshot } = mission;
  if (dispatcherSnapshot === undefined) return pickBestDispatcherClient(employees);
  return dispatcherSnapshot && fromSnapshot(dispatcherSnapshot);
};
