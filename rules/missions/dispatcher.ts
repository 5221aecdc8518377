/** Which dispatcher a mission has, and what the dispatcher adds to its reward. */
import type { ActiveMission, DispatcherSnapshot } from '../records/mission.ts';
import type { HiredEmployee } from '../records/staff.ts';
import { GRADE_ORDER } from '../staff/promotion.ts';
import { getSkillEnhancement } from '../staff/skillTables.ts';
import { getTierCap50, type SkilledEmployee, scaledSkillValue } from '../staff/skillValue.ts';

type Ranked = Pick<HiredEmployee, 'grade' | 'current_level' | 'server_instance_id' | 'hired_id'>;

const identityOf = ({ server_instance_id, hired_id }: Ranked): string =>
  server_instance_id ?? `local:${String(hired_id).padStart(12, '0')}`;

/** For sorting, best first. */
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
  /** By skill id, as the server signed them with the offer. They count before the tables. */
  readonly skillValues?: Readonly<Record<string, number>>;
};

export const getDispatcherSkillVal = (dispatcher: Dispatcher | null | undefined, skillId: string): number => {
  const skill = dispatcher?.skills.find(({ skill_id }) => skill_id === skillId);
  if (!dispatcher || typeof skill?.val_cap !== 'number') return 0;
  return dispatcher.skillValues?.[skillId] ?? scaledSkillValue(dispatcher, skillId);
};

/** At the hub always, elsewhere as far as his skill reaches. Null: nobody knows how far away the hub is. */
export const isDispatcherWithinRadius = (dispatcher: Dispatcher | null, hubDistanceNm: number | null): boolean => {
  if (!dispatcher || hubDistanceNm === null) return false;
  const radiusNm = getDispatcherSkillVal(dispatcher, 'D0P');
  return hubDistanceNm === 0 || (radiusNm > 0 && hubDistanceNm <= radiusNm);
};

/** By the continent of the departure. */
const DISPATCH_CONTINENT_SKILL: Readonly<Record<string, string>> = {
  AF: 'D13',
  AS: 'D14',
  EU: 'D15',
  NA: 'D16',
  OC: 'D17',
  SA: 'D18',
};

/** The skills of a dispatcher that raise the pay of a flight, if he has them. */
export const dispatcherPaySkills = (isRoundTrip: boolean, depContinent: string | null | undefined): readonly string[] => {
  const continentSkill = DISPATCH_CONTINENT_SKILL[depContinent ?? ''];
  return ['D02', ...(isRoundTrip ? ['D07'] : []), ...(continentSkill ? [continentSkill] : [])];
};

/** Fractions: more pay, and less loss of reputation. */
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

/** The dispatcher that the server signed with the offer. Skills without a place in the tables are dropped. */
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

/** The one of the signed offer; for an unsigned offer the best that the company has now. */
export const resolveMissionDispatcher = (
  mission: Pick<ActiveMission, 'dispatcherSnapshot'>,
  employees: readonly HiredEmployee[],
): MissionDispatcher | null => {
  const { dispatcherSnapshot } = mission;
  if (dispatcherSnapshot === undefined) return pickBestDispatcherClient(employees);
  return dispatcherSnapshot && fromSnapshot(dispatcherSnapshot);
};
