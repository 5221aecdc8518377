/*
 * Tests the upgrade of a game state on a database in memory, which is created anew before each
 * test from the table definitions of an empty save. Most tests put old or damaged rows in, call
 * `upgrade` and compare what the tables hold afterwards. Many upgrade once before the inserts too,
 * so that today's columns and indexes exist, and the second run then corrects the rows. `upgrade`
 * passes a fixed time and a catalogue that can't be opened; only the last test supplies a real
 * one.
 */
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { tableDefinitionsOfEmptySave } from './schema/emptySaves.ts';
import { ensureUserStatusSchema } from './schema/playerAndCompanyColumns.ts';
import { upgradeGameState } from './upgradeGameState.ts';

/**
 * The upgrade reports its fixes and the failures it tolerates on the console. Both methods are
 * silenced, and their calls are recorded so that a test can look for a message.
 */
const log = vi.spyOn(console, 'log').mockReturnValue(undefined);
const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
const now = new Date('2026-07-15T09:30:00.000Z');
/**
 * The upgrade catches this error and logs it, so these tests run without the HR employee that a
 * catalogue could add to the rows they compare.
 */
const noCatalogue = (): Database => {
  throw new Error('no catalogue');
};
let db: Database;

beforeEach(() => {
  log.mockClear();
  error.mockClear();
  db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave['game_state.db']);
});

const upgrade = (): void => upgradeGameState(db, noCatalogue, now);

type Values = Readonly<Record<string, string | number | null>>;

const insert = (table: string, values: Values): void => {
  const names = Object.keys(values);
  db.prepare(`INSERT INTO ${table} (${names}) VALUES (${names.map((name) => `@${name}`)})`).run(values);
};

const read = (sql: string): unknown[] => db.prepare(sql).all();

/**
 * Holds the definition of each table beside its rows, so a rebuilt table or an added column counts
 * as a change too.
 */
const dump = () =>
  read("SELECT name, sql FROM sqlite_master WHERE type = 'table'").map((table) => [
    table,
    read(`SELECT * FROM "${(table as { name: string }).name}"`),
  ]);

test('upgrading a save a second time changes nothing', () => {
  // These rows give several fixes something to do in the first run: a jet's lifetime, a pilot's
  // old status and his old rating. A fix that applied itself again, for instance by adding hours
  // once more, would show in the second dump.
  insert('user_status', { id: 1, company_name: 'mine' });
  insert('owned_aircraft', { aircraft_id: 'JT001', category: 'Jet', status: '대기중' });
  insert('hired_employees', { employee_id: 'PLT001', role: 'PILOT', current_rating: 'Turboprop', status: 'STANDBY' });
  upgrade();
  const before = dump();
  upgrade();
  expect(dump()).toEqual(before);
});

test.each([
  [
    'the highest possible id has been given',
    "UPDATE sqlite_sequence SET seq = 9223372036854775807 WHERE name = 'owned_aircraft'",
    [1, 2],
  ],
  ['an aircraft has the highest possible id', 'UPDATE owned_aircraft SET id = 9223372036854775807', [1, 2]],
  ['the last aircraft was deleted', 'DELETE FROM owned_aircraft', [2]],
  [
    'the highest possible id has been given, also in an unknown table',
    `CREATE TABLE "group" (id INTEGER PRIMARY KEY AUTOINCREMENT); INSERT INTO "group" DEFAULT VALUES;
    UPDATE sqlite_sequence SET rowid = -rowid, seq = 9223372036854775807`,
    [1, 2],
  ],
])('after an upgrade, the next aircraft gets an id that no aircraft has ever had (case: %s)', (_, sql, numbers) => {
  // This aircraft gets id 1. Once `AUTOINCREMENT` has given the highest possible id, SQLite
  // refuses every further row, so the upgrade has to bring down the stored sequence, and in the
  // second case the aircraft's own id as well. The next aircraft is then number 2. After a
  // deletion the sequence has to survive: the new aircraft must be 2, not 1 again.
  insert('owned_aircraft', { aircraft_id: 'JT001' });
  db.exec(sql);
  upgrade();
  insert('owned_aircraft', { aircraft_id: 'JT002' });
  expect(db.prepare('SELECT id FROM owned_aircraft').pluck().all()).toEqual(numbers);
});

// Where several states fit, the cases fix which one wins: maintenance comes before a move to the
// hub. In the lifetime cases, the hours already flown are kept. A jet with 100 of 150 hours left
// has flown 50, so 950 of its new 1000 remain. The airliner gains 2500 - 500 = 2000 hours, and
// 1.236 + 2000 is rounded to 2001.24. A category without a new lifetime keeps its hours but is
// still marked as done.
test.each<[what: string, before: Values, after: Values]>([
  ['in maintenance that is also moving', { status: '정비중', hub_move_eta: 'soon' }, { ai_status: 'MAINTENANCE' }],
  ['moving to its hub', { status: '대기중', hub_move_eta: 'soon' }, { ai_status: 'TRANSIT' }],
  ['being delivered', { status: 'DELIVERY' }, { ai_status: 'TRANSIT' }],
  ['on a mission of its crew', { status: '대기중', id: 77 }, { ai_status: 'ON_MISSION_AI' }],
  ['held back by the player', { status: '대기중', is_mission_possible: 0 }, { ai_status: 'AWAITING_APPROVAL' }],
  ['without a task', { status: '대기중' }, { ai_status: 'IDLE' }],
  [
    'whose state is known already',
    { status: '정비중', ai_status: 'GROUNDED', ai_status_backfilled: 1 },
    { ai_status: 'GROUNDED' },
  ],
  [
    'of the category Jet',
    { category: 'Jet', max_life_hours: 150, remaining_life_hours: 100 },
    { max_life_hours: 1000, remaining_life_hours: 950 },
  ],
  [
    'with one piston engine and little life left',
    { category: 'Single Piston', remaining_life_hours: 20 },
    { max_life_hours: 250, remaining_life_hours: 100.1 },
  ],
  [
    'whose lifetime was changed once before',
    { category: 'Airliner', max_life_hours: 500, remaining_life_hours: 1.236, life_hours_rebalanced_2026: 1 },
    { max_life_hours: 2500, remaining_life_hours: 2001.24 },
  ],
  ['of no known category', { category: 'Drone', max_life_hours: 10 }, { max_life_hours: 10, life_hours_rebalanced_2026_v2: 1 }],
  ['that needs two pilots', { aircraft_id: 'AL015' }, { crew_required: 2 }],
])("an upgrade fills in or corrects an aircraft's state, lifetime and crew size (an aircraft %s)", (_what, before, after) => {
  // Runs before the insert so that the columns which the cases fill exist. The run after the
  // insert corrects the row.
  upgrade();
  // An active mission of aircraft 77. Only the case that sets `id: 77` matches it and becomes
  // `ON_MISSION_AI`.
  insert('ai_missions', {
    pilot_hired_id: 1,
    aircraft_own_id: 77,
    aircraft_id: '',
    from_icao: '',
    to_icao: '',
    mission_type: '',
    distance_nm: 1,
    reward: 1,
    cruise_speed_kts: 1,
    total_sec: 1,
    started_at: '',
  });
  insert('owned_aircraft', before);
  upgrade();
  expect(read('SELECT * FROM owned_aircraft')).toEqual([expect.objectContaining(after)]);
});

test('an upgrade removes the old default value of the column `parked_icao`, and keeps all rows', () => {
  // The default stands in parentheses after irregular spacing, and one column name holds a space
  // and quotes. The upgrade has to recognise the default in this spelling and carry over a column
  // it doesn't know.
  db.exec(`
    DROP TABLE owned_aircraft;
    CREATE TABLE owned_aircraft (id INTEGER PRIMARY KEY, aircraft_id TEXT, category TEXT, status TEXT,
      parked_icao text  not null DEFAULT ('RKSI'), "odd ""name" TEXT);
    CREATE INDEX by_type ON owned_aircraft (aircraft_id);
    INSERT INTO owned_aircraft VALUES (5, 'SP001', NULL, '대기중', 'RJTT', 'kept');
  `);
  upgrade();
  upgrade();
  expect(read('SELECT id, aircraft_id, parked_icao, "odd ""name" AS odd FROM owned_aircraft')).toEqual([
    { id: 5, aircraft_id: 'SP001', parked_icao: 'RJTT', odd: 'kept' },
  ]);
  // `NOT NULL` goes together with the default, since a row inserted without an airport would
  // otherwise be refused.
  expect(read("SELECT dflt_value, \"notnull\" FROM pragma_table_info('owned_aircraft') WHERE name = 'parked_icao'")).toEqual([
    { dflt_value: null, notnull: 0 },
  ]);
  // SQLite drops a table's indexes along with the table, so the index has to exist again if the
  // table was rebuilt.
  expect(read("SELECT name FROM sqlite_master WHERE name = 'by_type'")).toHaveLength(1);
  // Two upgrades ran, but the message appears once: the second run finds no default left to
  // remove.
  expect(log.mock.calls.flat().filter((line) => String(line).includes('legacy RKSI'))).toHaveLength(1);
});

test.each(['owned_aircraft', 'by_type'])(
  'SQL statements that a forged save hides in the definition of a table or index are never run (name: %s)',
  (name) => {
    const folder = mkdtempSync(path.join(tmpdir(), 'hostile-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    // `VACUUM INTO` would create this file, so its absence shows that the hidden statement didn't
    // run.
    const written = path.join(folder, 'written');
    db.exec(`
    DROP TABLE owned_aircraft;
    CREATE TABLE owned_aircraft (id INTEGER PRIMARY KEY, aircraft_id TEXT, parked_icao TEXT NOT NULL DEFAULT 'RKSI');
    CREATE INDEX by_type ON owned_aircraft (aircraft_id);
  `);
    // better-sqlite3 keeps `sqlite_master` from being edited, even with `writable_schema` on,
    // unless unsafe mode is enabled first.
    db.unsafeMode(true).pragma('writable_schema = ON');
    // The hidden text begins with `COMMIT` because `VACUUM` can't run inside a transaction, and
    // the upgrade runs in one.
    db.prepare('UPDATE sqlite_master SET sql = sql || ? WHERE name = ?').run(`; COMMIT; VACUUM INTO '${written}'`, name);
    // `RESET` also makes SQLite discard the definitions it has in memory. The next statement reads
    // the altered text, as it would in a file that has just been opened.
    db.unsafeMode(false).pragma('writable_schema = RESET');
    expect(upgrade).toThrow('malformed database schema');
    expect(existsSync(written)).toBe(false);
  },
);

test('of two aircraft with the same registration, an upgrade keeps only the first', () => {
  upgrade();
  // The first upgrade created this index, which would refuse the second twin.
  db.exec('DROP INDEX idx_aircraft_registration');
  const twin = { aircraft_id: 'SP001', registration: 'HL1234' };
  // The aircraft get the ids 1 to 4. The last two have no registration and must not count as
  // duplicates of each other.
  for (const aircraft of [twin, twin, { aircraft_id: 'SP001' }, { aircraft_id: 'SP001' }]) insert('owned_aircraft', aircraft);
  upgrade();
  expect(read('SELECT id FROM owned_aircraft')).toEqual([{ id: 1 }, { id: 3 }, { id: 4 }]);
  // The previous run tried to create the index before it deleted aircraft 2, so the index is still
  // missing. This run finds no twins and creates it.
  upgrade();
  expect(() => insert('owned_aircraft', twin)).toThrow('UNIQUE');
});

const noMission = { active_mission_json: null, active_mission_phase: 'IDLE', active_mission_progress_json: null };
const flight = { active_mission_json: '{"id":"m"}', active_mission_phase: 'IN_FLIGHT', active_mission_progress_json: '{}' };
// Unreadable progress costs only the progress, and the mission goes on in its phase. An unreadable
// mission takes phase and progress with it, since both would refer to nothing.
test.each<[what: string, before: Values, after: Values]>([
  ['readable', flight, flight],
  ['damaged', { ...flight, active_mission_json: '{"id":"m' }, noMission],
  [
    'without readable progress',
    { ...flight, active_mission_progress_json: '{"' },
    { ...flight, active_mission_progress_json: null },
  ],
  ['missing', noMission, noMission],
])("an upgrade removes the parts of the stored mission that can't be read (mission: %s)", (_what, before, after) => {
  // Only this table is completed here, so that the damaged row is already in place when the one
  // full upgrade runs.
  ensureUserStatusSchema(db);
  insert('user_status', { id: 1, ...before });
  upgrade();
  expect(read(`SELECT ${Object.keys(noMission)} FROM user_status`)).toEqual([after]);
});

test('an upgrade imports the items of the oldest saves with their quantities', () => {
  db.exec(`
    CREATE TABLE inventory (item_id TEXT, qty INTEGER);
    INSERT INTO inventory VALUES ('ITM_FUEL_S', 2), ('ITM_FUEL_C', 0);
  `);
  upgrade();
  // The item with quantity 0 isn't taken over. The other one gets an id, and the time passed to
  // the upgrade as its date of acquisition.
  expect(read('SELECT * FROM inventory')).toEqual([
    { id: 1, item_id: 'ITM_FUEL_S', quantity: 2, acquired_at: now.toISOString(), source: 'LEGACY_MIGRATION' },
  ]);
});

test('when an upgrade fails, the save stays as it was', () => {
  // The steps for `airport_missions` and `ai_flight_history` come after `inventory` has been
  // converted. A failure there leaves changes behind that only a rollback of the whole upgrade can
  // undo.
  db.exec(`
    CREATE TABLE inventory (item_id TEXT, qty INTEGER);
    INSERT INTO inventory VALUES ('ITM_FUEL_S', 2);
    CREATE VIEW airport_missions AS SELECT 1;
    CREATE TABLE ai_flight_history (other TEXT);
  `);
  const before = dump();
  expect(upgrade).toThrow();
  expect(dump()).toEqual(before);
});

test('an upgrade deletes old mails that are marked with `auto_delete`, except those with an unclaimed reward', () => {
  upgrade();
  const mail = { type: 'NOTICE', from_name: '', subject: '', body: '', created_at: '2020-01-01T00:00:00.000Z', auto_delete: 1 };
  insert('emails', { ...mail, subject: 'local' });
  insert('emails', { ...mail, subject: 'notice', server_reward_mail_id: 'campaign 1', attached_special_currency: 0 });
  insert('emails', { ...mail, subject: 'reward', server_reward_mail_id: 'campaign 2', attached_special_currency: 5 });
  insert('emails', { ...mail, subject: 'claimed', server_reward_mail_id: '3', attached_special_currency: 5, claimed_at: 'then' });
  insert('emails', { ...mail, subject: 'kept', auto_delete: 0 });
  upgrade();
  // `reward` stays because its 5 units are unclaimed, and `kept` because it isn't marked.
  // `claimed` had a reward too, but `claimed_at` is set, so it may go.
  expect(read('SELECT subject FROM emails')).toEqual([{ subject: 'reward' }, { subject: 'kept' }]);
  // Of the three deleted mails, only the notice without a reward leaves its id here. The local
  // mail has no such id, and the claimed reward isn't recorded.
  expect(read('SELECT * FROM deleted_server_notices')).toEqual([{ campaign_id: 'campaign 1' }]);
});

// A pilot counts as assigned only through an aircraft. An airport alone leaves him `UNASSIGNED`,
// but becomes his location. A strike isn't overwritten by a status derived from the assignment.
// The old ratings are renamed for pilots only, so the mechanic keeps `Turboprop`.
test.each<[what: string, before: Values, after: Values]>([
  ['pilot with the old status STANDBY', { role: 'PILOT', status: 'STANDBY' }, { status: 'UNASSIGNED' }],
  [
    'pilot with an aircraft',
    { role: 'PILOT', assigned_aircraft_id: 1, pilot_slot: 'AI' },
    { status: 'ASSIGNED', pilot_slot: 'CAPTAIN' },
  ],
  [
    'pilot who is assigned only to an airport',
    { role: 'PILOT', assigned_icao: 'RKSI' },
    { status: 'UNASSIGNED', location_icao: 'RKSI' },
  ],
  [
    'pilot whose aircraft is at another airport',
    { role: 'PILOT', assigned_aircraft_id: 1, assigned_icao: 'RKSI' },
    { location_icao: 'RJTT' },
  ],
  ['striking mechanic', { role: 'MECHANIC', status: 'STRIKE', assigned_icao: 'RKSI' }, { status: 'STRIKE' }],
  [
    'pilot with old ratings',
    { role: 'PILOT', current_rating: 'Turboprop', init_rating: 'Single Piston' },
    { current_rating: 'Multi', init_rating: 'Single' },
  ],
  ['mechanic for turboprops', { role: 'MECHANIC', current_rating: 'Turboprop' }, { current_rating: 'Turboprop' }],
])("an upgrade corrects an employee's status, location and ratings (a %s)", (_what, before, after) => {
  upgrade();
  // The pilots with `assigned_aircraft_id: 1` belong to this aircraft. Its airport decides their
  // location, even where `assigned_icao` names another one.
  insert('owned_aircraft', { id: 1, parked_icao: 'RJTT' });
  insert('hired_employees', { current_rating: '', ...before });
  upgrade();
  expect(read('SELECT * FROM hired_employees')).toEqual([expect.objectContaining(after)]);
});

test('when an old save has the same mechanic twice, only the newer entry stays assigned to an airport', () => {
  upgrade();
  const mechanic = { employee_id: 'MEC001', role: 'MECHANIC', current_rating: '', assigned_icao: 'RKSI' };
  insert('hired_employees', { ...mechanic, server_instance_id: 'old', hired_at: '2026-01-01T00:00:00Z' });
  // This time is written with a space and without a zone, unlike the one above, and the two still
  // have to be compared as times.
  insert('hired_employees', { ...mechanic, server_instance_id: 'new', hired_at: '2026-02-01 00:00:00' });
  // Both entries for `MEC002` were hired at the same moment. Neither is newer, so both keep their
  // airport.
  for (const server_instance_id of ['one', 'two']) {
    insert('hired_employees', { ...mechanic, employee_id: 'MEC002', server_instance_id, hired_at: '2026-01-01T00:00:00Z' });
  }
  upgrade();
  expect(read('SELECT server_instance_id, assigned_icao, status FROM hired_employees')).toEqual([
    { server_instance_id: 'old', assigned_icao: null, status: 'UNASSIGNED' },
    ...['new', 'one', 'two'].map((server_instance_id) => ({ server_instance_id, assigned_icao: 'RKSI', status: 'ASSIGNED' })),
  ]);
});

test('when an aircraft has several active missions, only the earliest stays active', () => {
  upgrade();
  // The index from the first upgrade allows one active mission per aircraft and would refuse the
  // second insert.
  db.exec('DROP INDEX idx_ai_missions_active_aircraft');
  const mission = {
    pilot_hired_id: 1,
    aircraft_own_id: 7,
    aircraft_id: '',
    from_icao: '',
    to_icao: '',
    mission_type: '',
    distance_nm: 1,
    reward: 1,
    cruise_speed_kts: 1,
    total_sec: 1,
  };
  // The missions get the ids 1 to 3. Numbers 2 and 3 share the earliest start, and the lower id
  // then decides, so 2 stays active.
  for (const started_at of ['2026-02', '2026-01', '2026-01']) insert('ai_missions', { ...mission, started_at });
  upgrade();
  expect(read('SELECT id, status, completed_at FROM ai_missions')).toEqual([
    { id: 1, status: 'CANCELLED', completed_at: now.toISOString() },
    { id: 2, status: 'ACTIVE', completed_at: null },
    { id: 3, status: 'CANCELLED', completed_at: now.toISOString() },
  ]);
  expect(log).toHaveBeenCalledWith('[Migration] 기체당 중복 ACTIVE AI 미션 정리: 1대, 2건 CANCELLED');
  // No further upgrade is needed here, unlike with registrations: the index on active missions is
  // created after the duplicates are cancelled, in the same run.
  expect(() => insert('ai_missions', { ...mission, started_at: '' })).toThrow('UNIQUE');
});

test('a company without HR staff gets one HR employee at its hub', () => {
  const catalogue = new Sqlite(':memory:');
  catalogue.exec(`
    CREATE TABLE employees (id, name, name_kr, role, grade, nationality, gender, image_file);
    INSERT INTO employees VALUES ('HRM005', 'Yui', '유이', 'HR', 'R', NULL, NULL, 'h_yui.png');
  `);
  insert('hubs', { icao: 'RJTT' });
  // The second opening has to find the employee from the first one and add no other, so a single
  // row is expected below.
  for (const _opening of [1, 2]) upgradeGameState(db, () => catalogue, now);
  // The catalogue has null for nationality and gender; the row gets an empty text and `F` instead.
  // `hired_at` holds only the date of `now`, and the airport is that of the one hub.
  expect(read('SELECT * FROM hired_employees')).toEqual([
    expect.objectContaining({
      employee_id: 'HRM005',
      name_kr: '유이',
      nationality: '',
      gender: 'F',
      loyalty: 90,
      status: 'ASSIGNED',
      hired_at: '2026-07-15',
      assigned_icao: 'RJTT',
      location_icao: 'RJTT',
    }),
  ]);
});
