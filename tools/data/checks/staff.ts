/** Checks what the rules of the game take for granted about staff and their skills. */
import { isDeepStrictEqual } from 'node:util';
import type { EmployeeRole } from '../../../rules/records/staff.ts';
import { GRADE_ORDER } from '../../../rules/staff/promotion.ts';
import { idleSkillIds } from '../../../rules/staff/skillEffectsByGrade.ts';
import type { EmployeeRow } from '../employees.ts';
import type { SkillRow } from '../skills.ts';
import { type Check, checkEveryRow, checkWholeTable, noDuplicates, type Rule } from './rule.ts';

type Skills = Readonly<Record<EmployeeRole, readonly SkillRow[]>>;

const roles: Readonly<Record<EmployeeRole, { id: string; picture: string; ratings: readonly (string | null)[] }>> = {
  PILOT: { id: 'PLT', picture: 'p_', ratings: ['Single', 'Multi', 'Jet', 'Airliner', 'Heavy'] },
  DISPATCHER: { id: 'DSP', picture: 'd_', ratings: ['국내선', '국외선'] },
  MECHANIC: { id: 'MEC', picture: 'm_', ratings: ['Piston', 'Turboprop', 'Jet', 'Airliner'] },
  HR: { id: 'HRM', picture: 'h_', ratings: [null] },
};

const valueColumn = { C: 'val_c', R: 'val_r', SR: 'val_sr', SSR: 'val_ssr' } as const;

const idOf = (row: { readonly id: string }) => row.id;
const skillsOf = (row: EmployeeRow) => [row.skill_1, row.skill_2, row.skill_3, row.skill_4].filter((id) => id !== null);

export const skillChecks: readonly Check<SkillRow>[] = [
  noDuplicates(idOf, 'an id', idOf),
  checkEveryRow(
    (row) => row.id,
    [
      ['have three names', (row) => Boolean(row.name_kr && row.name_ingame && row.name_jp)],
      // Most rules ignore a skill that is worth nothing at level 50.
      ['be worth something at level 50', (row) => row.val_cap > 0],
    ],
  ),
];

const staffRules = (skills: Skills): readonly Rule<EmployeeRow>[] => {
  const worthOf = (row: EmployeeRow, skillId: string) =>
    skills[row.role].find(({ id }) => id === skillId)?.[valueColumn[row.grade]] ?? 0;

  return [
    ['have an id of the role', (row) => new RegExp(`^${roles[row.role].id}\\d{3}$`).test(row.id)],
    ['have a Latin name', (row) => /^[\p{Script=Latin} -]+$/u.test(row.name)],
    ['have a Korean name', (row) => /^[\p{Script=Hangul} ]+$/u.test(row.name_kr)],
    ['have a Japanese name', (row) => /^[\p{Script=Katakana}\p{Script=Han}・ー＝]+$/u.test(row.name_jp ?? '')],
    ['have a nationality', (row) => row.nationality !== ''],
    // The game would change an introduction with these words: it leaves out "AI", and writes another word for "미션" (mission).
    ['introduce himself or herself in Korean', (row) => /\p{Script=Hangul}/u.test(row.intro) && !/\bAI\b|미션/.test(row.intro)],
    ['have a rating that the role knows', (row) => roles[row.role].ratings.includes(row.init_rating)],
    // Recruitment never offers people without a picture.
    ['have a picture', (row) => row.image_file?.startsWith(roles[row.role].picture) === true && row.image_file.endsWith('.png')],
    ['have as many skills as the grade brings', (row) => new Set(skillsOf(row)).size === GRADE_ORDER.indexOf(row.grade) + 1],
    ['have skills that are worth something at the grade', (row) => skillsOf(row).every((id) => worthOf(row, id) > 0)],
    // M05 still has an effect if an old save lists an aircraft as being built.
    ['have no skill without an effect', (row) => !skillsOf(row).some((id) => id !== 'M05' && idleSkillIds.includes(id))],
    ['have M05 at SSR only', (row) => row.grade === 'SSR' || !skillsOf(row).includes('M05')],
  ];
};

/** Employees whose ids are written in the code of the interface or the save, with the values that this code relies on. */
const expected: Readonly<Record<string, Partial<EmployeeRow>>> = {
  DSP009: { name: 'Hitomi', grade: 'SSR', image_file: 'd_hitomi.png' },
  DSP010: { name: 'Haze', grade: 'SSR', image_file: 'd_haze.png' },
  DSP011: { name: 'Sieun', grade: 'SR', image_file: 'd_sieun.png' },
  DSP012: { name: 'Roux', grade: 'SR', image_file: 'd_roux.png' },
  DSP013: { name: 'Sable', grade: 'R', image_file: 'd_sable.png' },
  DSP014: { name: 'Nell', grade: 'R', image_file: 'd_nell.png' },
  DSP015: { name: 'Coda', grade: 'R', image_file: 'd_coda.png' },
  DSP016: { name: 'Willa', grade: 'C', image_file: 'd_willa.png' },
  DSP017: { name: 'Tove', grade: 'C', image_file: 'd_tove.png' },
  DSP018: { name: 'Remi', grade: 'C', image_file: 'd_remi.png' },
  HRM005: { name: 'Yui', image_file: 'h_yui.png' },
  PLT014: { name: 'Mira', init_rating: 'Jet' },
};

/** The kinds of employees that help a new company most. There must be somebody of each kind to hire. */
const beginners: Readonly<Record<string, (row: EmployeeRow) => boolean>> = {
  'Pilot C, Single': (row) => row.role === 'PILOT' && row.grade === 'C' && row.init_rating === 'Single',
  'Pilot C, Multi': (row) => row.role === 'PILOT' && row.grade === 'C' && row.init_rating === 'Multi',
  'Mechanic for pistons': (row) => row.grade === 'C' && skillsOf(row).includes('M08'),
  'Dispatcher with more offers': (row) => row.grade === 'C' && skillsOf(row).includes('D03'),
  'HR with room for aircraft': (row) => skillsOf(row).includes('H09'),
  'HR with cheaper leases': (row) => skillsOf(row).includes('H11'),
};

const isAsExpected = (rows: readonly EmployeeRow[], id: string) => {
  const row = rows.find((each) => each.id === id);
  return isDeepStrictEqual({ ...row, ...expected[id] }, row);
};

/** With fewer people of the same role and grade, recruiting would bring no surprise. */
const hasSeveral = (rows: readonly EmployeeRow[], kind: string) =>
  rows.filter(({ role, grade }) => `${role} ${grade}` === kind).length >= 3;
const kinds = Object.keys(roles).flatMap((role) => GRADE_ORDER.map((grade) => `${role} ${grade}`));

export const staffChecks = (skills: Skills): readonly Check<EmployeeRow>[] => [
  checkEveryRow(idOf, staffRules(skills)),
  noDuplicates(idOf, 'an id', idOf),
  noDuplicates(idOf, 'a picture', (row: EmployeeRow) => row.image_file),
  checkWholeTable(Object.keys(expected), 'be the person whom the game expects', isAsExpected),
  checkWholeTable(kinds, 'have at least three people', hasSeveral),
  checkWholeTable(Object.keys(beginners), 'be there to be hired', (rows, kind) => rows.some((row) => beginners[kind]?.(row))),
];
