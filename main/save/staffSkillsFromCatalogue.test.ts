import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, test, vi } from 'vitest';
import { createEmployeeQueries } from '../../reference/employees.ts';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { tableDefinitionsOfEmptySave } from './schema/emptySaves.ts';
import { rebuildSkillsFromMaster, syncStaffSkillsWithCatalogue } from './staffSkillsFromCatalogue.ts';

const createCatalogue = () => {
  const db = new Sqlite(':memory:');
  const tables = { pilot_skills: 'P', dispatcher_skills: 'D', hr_skills: 'H' };
  for (const [table, letter] of Object.entries(tables)) {
    db.exec(`CREATE TABLE ${table} (id, name_kr, name_ingame, name_jp, val_c, val_r, val_sr, val_ssr, val_cap)`);
    const insert = db.prepare(`INSERT INTO ${table} VALUES (?, ?, 'Name', NULL, NULL, 0.1, 0.2, 0.3, 0.5)`);
    for (const number of ['0P', '01', '02', '03', '04', '05']) insert.run(letter + number, `${letter}${number} 이름`);
  }
  db.exec(`
    CREATE TABLE employees (id, name_kr, role, grade, skill_1, skill_2, skill_3, skill_4);
    INSERT INTO employees VALUES ('PLT001', '', 'PILOT', 'SR', 'P01', 'P02', 'P03', NULL),
      ('HRM001', '', 'HR', 'R', 'H01', 'H02', NULL, NULL)`);
  return { db, employees: createEmployeeQueries(db) };
};

/** Describes skills in a short text. "2:P04/SSR" is the skill P04 in slot 2, with the grade SSR. */
const summary = (json: string | null) =>
  (JSON.parse(json ?? '') as { slot: number; skill_id: string; enhancement_grade?: string }[])
    .map(({ slot, skill_id, enhancement_grade }) => `${slot}:${skill_id}${enhancement_grade ? `/${enhancement_grade}` : ''}`)
    .join(' ');

const stored = JSON.stringify([
  { slot: 2, skill_id: 'P04', enhancement_grade: 'SSR' },
  { slot: 3, skill_id: 'P03' },
  { slot: 5, skill_id: 'P05', enhancement_grade: 'R' },
]);
const pilot = { employee_id: 'PLT001', role: 'PILOT', grade: 'SR', skills: stored, enhancement_tier: 3 } as HiredEmployeeRow;
const ofServer: Partial<HiredEmployeeRow> = {
  server_instance_id: 'a1',
  swap_slot_skill_id: 'P05',
  swap_slot_original_skill_id: 'P03',
  bonus_skill_id: 'P04',
};

test.each<[who: string, change: Partial<HiredEmployeeRow>, skills: string]>([
  ['unknown to the server keeps a skill that was swapped in', {}, '0:P0P 1:P01 2:P04/SSR 3:P03'],
  [
    'unknown to the server keeps the bonus skill of the highest tier',
    { enhancement_tier: 4 },
    '0:P0P 1:P01 2:P04/SSR 3:P03 5:P05/R',
  ],
  ['with a damaged list gets the skills of the catalogue', { skills: '[{' }, '0:P0P 1:P01 2:P02 3:P03'],
  ['known to the server has the swapped skill that the server names', ofServer, '0:P0P 1:P01 2:P02 3:P05/SSR'],
  [
    'known to the server has the bonus skill that the server names',
    { ...ofServer, enhancement_tier: 4, grade: 'C' },
    '0:P0P 1:P01 2:P02 3:P05/R 5:P04/R',
  ],
  [
    'whose second swap brought the first skill back keeps its higher grade',
    { ...ofServer, swap_slot_skill_id: 'P03' },
    '0:P0P 1:P01 2:P02 3:P03/SSR',
  ],
  [
    'whose bonus skill was swapped has the new one',
    { ...ofServer, enhancement_tier: 4, swap_slot_original_skill_id: 'P04' },
    '0:P0P 1:P01 2:P02 3:P03 5:P05/SSR',
  ],
])(
  "when an employee's skills are rebuilt from the catalogue, skills that were swapped or added as a bonus are kept (an employee %s)",
  (_, change, skills) => {
    expect(summary(rebuildSkillsFromMaster(createCatalogue(), { ...pilot, ...change }))).toBe(skills);
  },
);

test('rebuilt skills get their names and values from the catalogue, but skills that the catalogue lacks stay as they are', () => {
  const { employees } = createCatalogue();
  expect(JSON.parse(rebuildSkillsFromMaster({ employees }, pilot))[1]).toEqual({
    slot: 1,
    name: 'P01 이름',
    name_ingame: 'Name',
    description: '',
    value: 0,
    skill_id: 'P01',
    val_c: null,
    val_r: 0.1,
    val_sr: 0.2,
    val_ssr: 0.3,
    val_cap: 0.5,
  });
  expect(rebuildSkillsFromMaster({ employees }, { ...pilot, employee_id: 'PLT999' })).toBe(stored);
  // This catalogue has no table for mechanics.
  expect(rebuildSkillsFromMaster({ employees }, { ...pilot, role: 'MECHANIC' })).toBe(stored);
});

test("when the catalogue of employees can't be read, the stored skills stay as they are", () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const folder = mkdtempSync(path.join(tmpdir(), 'catalogue-'));
  const reference = createReferenceQueries(folder);
  const openSlotGameStateDb = vi.fn(() => null);
  for (const content of [null, 'rubbish'.repeat(1000)]) {
    if (content) writeFileSync(path.join(folder, 'master_employees.db'), content);
    expect(rebuildSkillsFromMaster(reference, pilot)).toBe(stored);
    syncStaffSkillsWithCatalogue({ openSlotGameStateDb }, reference, 'HR');
  }
  expect(openSlotGameStateDb).not.toHaveBeenCalled();
  reference.close();
  rmSync(folder, { recursive: true });
});

test('when the program starts, it updates the skills of HR staff and the passive skill of dispatchers', () => {
  const save = new Sqlite(':memory:');
  save.exec(`${tableDefinitionsOfEmptySave['game_state.db']} ALTER TABLE user_status ADD COLUMN save_schema_version INTEGER`);
  // `syncStaffSkillsWithCatalogue` closes the save, which would delete this one, because it is only in memory.
  vi.spyOn(save, 'close').mockReturnValue(save);
  const insert = save.prepare("INSERT INTO hired_employees (employee_id, role, skills, current_rating) VALUES (?, ?, ?, '')");
  const lists = [
    ['HRM001', 'HR', '[{"slot":2,"skill_id":"H05","enhancement_grade":"SR"}]'],
    ['HRM999', 'HR', 'kept'],
    ['DSP001', 'DISPATCHER', '[{"slot":1,"skill_id":"D02"},{"slot":0,"skill_id":"D0P"},{"slot":0,"skill_id":"D0P"}]'],
    ['MEC001', 'MECHANIC', 'kept'],
  ];
  for (const list of lists) insert.run(list);
  const catalogue = createCatalogue();
  for (const role of ['HR', 'DISPATCHER', 'MECHANIC'] as const) {
    syncStaffSkillsWithCatalogue({ openSlotGameStateDb: () => save }, catalogue, role);
  }
  const skills = save.prepare<[], string>('SELECT skills FROM hired_employees ORDER BY hired_id').pluck().all();
  expect(skills.map((list) => (list === 'kept' ? list : summary(list)))).toEqual([
    '0:H0P 1:H01 2:H05/SR',
    'kept',
    '0:D0P 1:D02',
    'kept',
  ]);
});
