/** Builds the databases in the folder `DB`: the reference databases, and the two empty ones from which a new game starts. */
import { mkdirSync, renameSync, rmSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { SAVE_NAMES } from '../../main/save/saveFiles.ts';
import { createEmptySave } from '../../main/save/schema/emptySaves.ts';
import { skillTableNames } from '../../reference/skills.ts';
import { employeeRoles } from '../../rules/records/staff.ts';
import { readAirports } from './airports.ts';
import { allAircraftStaffAndItems, checkAircraftStaffAndItems } from './checkAircraftStaffAndItems.ts';
import { airportChecks } from './checks/airports.ts';
import { fillTable } from './fillTable.ts';
import { aircraftSchema, airportsIndexes, airportsSchema, employeesSchema, itemsSchema } from './schema.ts';
import { addKnownAircraftNames } from './simulatorAircraftNames.ts';

const folder = path.join(import.meta.dirname, '..', '..', 'DB');

const buildAll = () => {
  const airports = readAirports();
  const open = airports.filter(({ closed }) => closed === 0);
  const regions = new Set(open.map(({ iso_country, iso_region }) => (iso_region === 'US-AK' ? 'AK' : iso_country)));
  const faults = [
    ...airportChecks.flatMap((check) => check(airports)),
    ...checkAircraftStaffAndItems(allAircraftStaffAndItems, [...regions]),
  ];
  if (faults.length > 0) throw new Error(`The data breaks its rules:\n${faults.join('\n')}`);

  mkdirSync(folder, { recursive: true });
  const { aircraft, employees, skills, items } = allAircraftStaffAndItems;
  build('airports.db', (db) => {
    db.exec(airportsSchema);
    fillTable(db, 'airports', airports);
    db.exec(airportsIndexes);
  });
  build('aircraft.db', (db) => {
    db.exec(aircraftSchema);
    fillTable(db, 'aircraft', aircraft);
  });
  build('master_employees.db', (db) => {
    db.exec(employeesSchema);
    fillTable(db, 'employees', employees);
    for (const role of employeeRoles) fillTable(db, skillTableNames[role], skills[role]);
  });
  build('items.db', (db) => {
    db.exec(itemsSchema);
    fillTable(db, 'item_definitions', items);
  });
  replace('aircraft_matching.known.db', addKnownAircraftNames);
  // This file is never replaced, because games started from the project folder also store aircraft names in it.
  try {
    addKnownAircraftNames(path.join(folder, 'aircraft_matching.db'));
  } catch (error) {
    if (!(error instanceof Sqlite.SqliteError)) throw error;
    console.warn("aircraft_matching.db can't be read: the game puts the known aircraft in its place");
  }
  for (const name of SAVE_NAMES) replace(name, (file) => createEmptySave(file, name));
};

/**
 * Replaces a database once the new one is complete. The old one stays if the build fails or, on Windows, if a running game has it
 * open.
 */
const replace = (name: string, create: (file: string) => void) => {
  const unfinished = path.join(folder, `${name}.new`);
  rmSync(unfinished, { force: true });
  create(unfinished);
  renameSync(unfinished, path.join(folder, name));
};

const build = (name: string, fill: (db: Database) => void) =>
  replace(name, (file) => {
    const db = new Sqlite(file);
    try {
      // No journal is needed: nobody else reads the file yet, and after a crash the build starts again.
      db.pragma('journal_mode = OFF');
      db.pragma('synchronous = OFF');
      db.transaction(fill)(db);
    } finally {
      db.close();
    }
  });

buildAll();
