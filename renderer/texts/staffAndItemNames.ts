/** Returns the names and descriptions of skills, employees and items in the player's language. */
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { EmployeeSkill, MasterEmployee } from '../../rules/records/staff.ts';
import { getLang } from './language.ts';

/** In old saves, columns can be missing or null. */
type Loose<T> = { readonly [K in keyof T]?: T[K] | null };

/**
 * Returns the skill's name in the player's language. In English and Japanese, a missing name is replaced by one in another
 * language, but an empty name is kept.
 */
export const getSkillName = (skill: Loose<Pick<EmployeeSkill, 'name' | 'name_ingame' | 'name_jp'>>): string => {
  const english = skill.name_ingame ?? skill.name;
  return { ko: skill.name, en: english, ja: skill.name_jp ?? english }[getLang()] ?? '';
};

/**
 * Returns the employee's name in the player's language. If it is missing, Korean and Japanese use another language's name, but
 * English doesn't.
 */
export const getEmpName = (employee: Loose<Pick<MasterEmployee, 'name' | 'name_kr' | 'name_jp'>>): string | undefined => {
  const korean = employee.name_kr || employee.name;
  return { ko: korean, en: employee.name, ja: employee.name_jp || korean }[getLang()] ?? undefined;
};

/**
 * Returns the item's name in the player's language. If it is missing, English and Japanese use another language's name, but
 * Korean doesn't.
 */
export const getItemName = (item: Loose<Pick<ItemDefinition, 'name_kr' | 'name_en' | 'name_jp'>>): string | undefined => {
  const english = item.name_en || item.name_kr;
  return { ko: item.name_kr, en: english, ja: item.name_jp || english }[getLang()] ?? undefined;
};

type Described = Pick<ItemDefinition, 'description'> & Loose<Pick<ItemDefinition, 'description_en' | 'description_jp'>>;

export const getItemDescription = ({ description, description_en, description_jp }: Described): string =>
  callRequests({ ko: description, en: description_en || description, ja: description_jp || description }[getLang()]);

/**
 * Removes "AI" from the introduction, because the reference data calls some employees an AI, but in the game all of them are
 * people.
 */
export const getEmpIntro = ({ intro }: Pick<MasterEmployee, 'intro'>): string => callRequests(intro.replace(/\bAI\b\s*/g, ''));

/** The reference data says "미션" (mission) where the game says "의뢰" (request). */
const callRequests = (text: string): string => text.replaceAll('미션', '의뢰');
