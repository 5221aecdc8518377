/** Names and descriptions that records carry in several languages. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { EmployeeSkill, MasterEmployee } from '../../rules/records/staff.ts';
import { getLang } from './language.ts';

/** Columns may be missing in old saves, or null. */
type Loose<T> = { readonly [K in keyof T]?: T[K] | null };

/** An empty name counts: the skill then shows none. */
export const getSkillName = (skill: Loose<Pick<EmployeeSkill, 'name' | 'name_ingame' | 'name_jp'>>): string => {
  const english = skill.name_ingame ?? skill.name;
  return { ko: skill.name, en: english, ja: skill.name_jp ?? english }[getLang()] ?? '';
};

/** English never falls back to the Korean name. */
export const getEmpName = (employee: Loose<Pick<MasterEmployee, 'name' | 'name_kr' | 'name_jp'>>): string | undefined => {
  const korean = employee.name_kr || employee.name;
  return { ko: korean, en: employee.name, ja: employee.name_jp || korean }[getLang()] ?? undefined;
};

/** Korean never falls back to the English name. */
export const getItemName = (item: Loose<Pick<ItemDefinition, 'name_kr' | 'name_en' | 'name_jp'>>): string | undefined => {
  const english = item.name_en || item.name_kr;
  return { ko: item.name_kr, en: english, ja: item.name_jp || english }[getLang()] ?? undefined;
};

type Described = Pick<ItemDefinition, 'description'> & Loose<Pick<ItemDefinition, 'description_en' | 'description_jp'>>;

export const getItemDescription = ({ description, description_en, description_jp }: Described): string =>
  callRequests({ ko: description, en: description_en || description, ja: description_jp || description }[getLang()]);

/** Whoever is hired is a person, also where the reference data calls him something else. */
export const getEmpIntro = ({ intro }: Pick<MasterEmployee, 'intro'>): string => callRequests(intro.replace(/\bAI\b\s*/g, ''));

/** The reference data says "mission" where the game says "request". */
const callRequests = (text: string): string => text.replaceAll('미션', '의뢰');
