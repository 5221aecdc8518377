import Sqlite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { createEmployeeQueries } from './employees.ts';

const createCatalogue = () => {
  const db = new Sqlite(':memory:');
  for (const table of ['pilot_skills', 'hr_skills']) {
    db.exec(`CREATE TABLE ${table} (id, name_kr, name_ingame, name_jp, val_c, val_r, val_sr, val_ssr, val_cap)`);
  }
  db.exec(`
    INSERT INTO pilot_skills (id, name_kr, name_jp, val_cap) VALUES ('P0P', '의뢰 보상', '', 0.5), ('P01', '연료비', '燃料費', 0.4);
    INSERT INTO hr_skills (id, name_kr) VALUES ('H0P', '월급');
    CREATE TABLE employee_skills (employee_id, slot, name, description, value);
    INSERT INTO employee_skills VALUES ('STW001', 2, 'Tea', NULL, 1), ('STW001', 1, 'Coffee', 'Black', 2);
    CREATE TABLE employees (id, name, name_kr, name_jp, nationality, intro, role, skill_1, skill_2, skill_3, skill_4);
    INSERT INTO employees VALUES ('PLT001', 'Nova', '노바', NULL, NULL, NULL, 'PILOT', 'P99', 'P01', '', NULL),
      ('DSP001', 'Haze', '헤이즈', 'ヘイズ', 'Korean', '안녕', 'DISPATCHER', 'D01', NULL, NULL, NULL),
      ('HRM001', 'Yui', '유이', 'ユイ', 'Japanese', '안녕', 'HR', NULL, NULL, NULL, NULL),
      ('STW001', 'Ann', '앤', 'アン', 'French', '안녕', 'STEWARD', NULL, NULL, NULL, NULL)`);
  return { db, ...createEmployeeQueries(db) };
};

const values = { val_c: null, val_r: null, val_sr: null, val_ssr: null };

test("an employee's skills are read from the skill table for the employee's role", () => {
  const { getById, getAll } = createCatalogue();
  const pilot = getById('PLT001');
  expect(pilot).toMatchObject({ name: 'Nova', nationality: '', intro: '', skill_1: 'P99' });
  expect(pilot).not.toHaveProperty('name_jp');
  expect(pilot?.skills).toEqual([
    { slot: 0, name: '의뢰 보상', description: '', value: 0, skill_id: 'P0P', ...values, val_cap: 0.5 },
    { slot: 2, name: '연료비', name_jp: '燃料費', description: '', value: 0, skill_id: 'P01', ...values, val_cap: 0.4 },
  ]);
  expect(getAll('HR').map(({ id, skills }) => [id, skills[0]?.skill_id])).toEqual([['HRM001', 'H0P']]);
  expect(getById('PLT999')).toBeNull();
});

test("if a role has no skill table, each employee's own stored skills are used", () => {
  const { getById } = createCatalogue();
  expect(getById('DSP001')?.skills).toEqual([]);
  expect(getById('STW001')?.skills).toEqual([
    { slot: 1, name: 'Coffee', description: 'Black', value: 2 },
    { slot: 2, name: 'Tea', description: '', value: 1 },
  ]);
  const { db, getAll } = createCatalogue();
  db.exec('DROP TABLE pilot_skills');
  expect(getAll).toThrow('pilot_skills');
});
