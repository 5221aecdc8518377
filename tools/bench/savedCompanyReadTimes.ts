/** Measures how long the page is blocked while it reads a large company from the save. */
import type { Database } from 'better-sqlite3';
import { createSaveWithSimulatedPage } from '../../main/shell/testSaveWithSimulatedPage.ts';

const rounds = 50;

type Row = Readonly<Record<string, string | number>>;

const insertRows = (db: Database, table: string, count: number, rowOf: (place: number) => Row): void => {
  const columns = Object.keys(rowOf(0));
  const insert = db.prepare(`INSERT INTO ${table} (${columns}) VALUES (${columns.map((column) => `@${column}`)})`);
  db.transaction(() => {
    for (let place = 0; place < count; place += 1) insert.run(rowOf(place));
  })();
};

const createLargeCompany = () => {
  const page = createSaveWithSimulatedPage();
  const types = page.reference.aircraft.getAll();
  const people = page.reference.employees.getAll();
  const pick = <Value>(values: readonly Value[], place: number): Value => values[place % values.length] as Value;
  page.gameState.exec("INSERT INTO user_status (id, company_name) VALUES (1, 'Bench Air')");
  insertRows(page.gameState, 'owned_aircraft', 200, (place) => {
    const { aircraft_id, display_name } = pick(types, place);
    return { aircraft_id, name: display_name, registration: `HL${place}`, server_instance_id: `aircraft-${place}` };
  });
  insertRows(page.gameState, 'hired_employees', 300, (place) => {
    const { id, name, role, grade, skills } = pick(people, place);
    return { employee_id: id, name, role, grade, current_rating: '', skills: JSON.stringify(skills) };
  });
  insertRows(page.flightLog, 'transaction_log', 20_000, (place) => ({ type: 'MISSION_REWARD', amount: place }));
  insertRows(page.flightLog, 'flight_log', 5000, (place) => ({ net_earned: place, dep: 'RKSI', arr: 'RJTT' }));
  return page;
};

/** Returns the milliseconds of each read, including the conversion of the answer to JSON for the page. */
export const timeSavedCompanyReads = (): number[] => {
  const page = createLargeCompany();
  return Array.from({ length: rounds }, () => {
    const startedAt = performance.now();
    JSON.stringify(page.sync('gamestate:load-sync'));
    return performance.now() - startedAt;
  });
};
