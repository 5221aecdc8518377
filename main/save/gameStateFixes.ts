/**
 * Corrects outdated or wrong values that older versions of the game left in `game_state.db`. All fixes run each time the save is
 * opened, so each fix changes only rows that need it, or marks the rows that it has changed.
 */
import type { Database } from 'better-sqlite3';
import type { AircraftCategory } from '../../rules/records/aircraft.ts';

const twoPilotTypes = [
  'AL001',
  'AL002',
  'AL003',
  'AL004',
  'AL005',
  'AL006',
  'AL007',
  'AL008',
  'AL009',
  'AL010',
  'AL011',
  'AL012',
  'AL013',
  'AL014',
  'AL015',
  'ML001',
  'ML002',
  'MP002',
  'TP007',
];

export const fixRequiredPilotCount = (db: Database): void => {
  const types = twoPilotTypes.map((type) => `'${type}'`).join(', ');
  db.exec(`UPDATE owned_aircraft SET crew_required = 2 WHERE crew_required <> 2 AND aircraft_id IN (${types})`);
};

/** Deletes each aircraft that has the same type and registration as an earlier one. Aircraft without a registration all stay. */
export const deleteDuplicateAircraft = (db: Database): void => {
  db.exec(`DELETE FROM owned_aircraft WHERE id NOT IN (
    SELECT MIN(id) FROM owned_aircraft GROUP BY aircraft_id, COALESCE(registration, 'NO_REG_' || id)
  )`);
};

/** Fills in `ai_status`, which old saves lack, from other columns. Returns the number of changed aircraft. */
export const backfillAircraftAiState = (db: Database): number =>
  db
    .prepare(
      `UPDATE owned_aircraft SET ai_status_backfilled = 1, ai_status = CASE
         WHEN status = '정비중' THEN 'MAINTENANCE'
         WHEN hub_move_eta IS NOT NULL OR status IN ('FERRY', 'DELIVERY') THEN 'TRANSIT'
         WHEN id IN (SELECT aircraft_own_id FROM ai_missions WHERE status = 'ACTIVE') THEN 'ON_MISSION_AI'
         WHEN is_mission_possible = 0 THEN 'AWAITING_APPROVAL'
         ELSE 'IDLE' END
       WHERE ai_status_backfilled = 0`,
    )
    .run().changes;

/** The lifetime of a new aircraft of each category, in flight hours, before and after the game's rules were changed. */
type Rebalance = Readonly<Record<AircraftCategory, readonly [before: number, after: number]>>;

const LIFE_HOURS_REBALANCE_2026: Rebalance = {
  'Single Piston': [175, 150],
  'Multi Piston': [175, 150],
  Turboprop: [100, 200],
  Jet: [150, 300],
  Airliner: [400, 500],
};

const LIFE_HOURS_REBALANCE_2026_V2: Rebalance = {
  'Single Piston': [150, 250],
  'Multi Piston': [150, 250],
  Turboprop: [200, 500],
  Jet: [300, 1000],
  Airliner: [500, 2500],
};

/**
 * Adapts each aircraft's lifetime to the changed rules, once, and returns how many aircraft it has changed. `marker` is the
 * column that marks an aircraft as adapted.
 */
const rebalanceLife = (db: Database, marker: string, rebalance: Rebalance): number => {
  const change = db.prepare(
    `UPDATE owned_aircraft SET ${marker} = 1,
       max_life_hours = ROUND(COALESCE(max_life_hours, @before) + @after - @before, 2),
       remaining_life_hours = MAX(0.1, ROUND(remaining_life_hours + @after - @before, 2))
     WHERE ${marker} = 0 AND category = @category`,
  );
  let changed = 0;
  for (const [category, [before, after]] of Object.entries(rebalance)) changed += change.run({ category, before, after }).changes;
  db.exec(`UPDATE owned_aircraft SET ${marker} = 1 WHERE ${marker} = 0`);
  return changed;
};

export const rebalanceOwnedAircraftLife = (db: Database): number =>
  rebalanceLife(db, 'life_hours_rebalanced_2026', LIFE_HOURS_REBALANCE_2026);

export const rebalanceOwnedAircraftLife2 = (db: Database): number =>
  rebalanceLife(db, 'life_hours_rebalanced_2026_v2', LIFE_HOURS_REBALANCE_2026_V2);

export const renameAiSeatToCaptain = (db: Database): number =>
  db.prepare("UPDATE hired_employees SET pilot_slot = 'CAPTAIN' WHERE pilot_slot = 'AI'").run().changes;

/**
 * Earlier versions stored some ground staff twice, and assigned both rows to an airport. Only the newer row, whose `hired_at`
 * contains a space, stays assigned.
 */
export const unassignDuplicateStaff = (db: Database): number =>
  db
    .prepare(
      `UPDATE hired_employees SET status = 'UNASSIGNED', assigned_icao = NULL, assigned_aircraft_id = NULL, pilot_slot = NULL
       WHERE role IN ('MECHANIC', 'DISPATCHER', 'HR') AND server_instance_id IS NOT NULL AND instr(hired_at, ' ') = 0
         AND COALESCE(assigned_icao, assigned_aircraft_id, pilot_slot) IS NOT NULL
         AND EXISTS (SELECT 1 FROM hired_employees other
           WHERE other.employee_id = hired_employees.employee_id AND other.hired_id <> hired_employees.hired_id
             AND other.server_instance_id <> hired_employees.server_instance_id AND instr(other.hired_at, ' ') > 0)`,
    )
    .run().changes;

export const renameEmployeeStatus = (db: Database): number =>
  db.prepare("UPDATE hired_employees SET status = 'UNASSIGNED' WHERE status IN ('INACTIVE', 'STANDBY')").run().changes;

/**
 * Sets the status to "ASSIGNED" for pilots with an aircraft and for other employees with an airport, and to "UNASSIGNED" for the
 * rest. Employees on strike stay on strike.
 */
export const deriveEmployeeStatus = (db: Database): void => {
  const posting = "CASE role WHEN 'PILOT' THEN assigned_aircraft_id ELSE assigned_icao END";
  db.exec(`
    UPDATE hired_employees SET status = 'ASSIGNED'
    WHERE COALESCE(status, '') NOT IN ('STRIKE', 'ASSIGNED') AND ${posting} IS NOT NULL;
    UPDATE hired_employees SET status = 'UNASSIGNED'
    WHERE COALESCE(status, '') NOT IN ('STRIKE', 'UNASSIGNED') AND ${posting} IS NULL;
  `);
};

/**
 * If an aircraft has several active missions, cancels all but the first. Returns the aircraft's id for each cancelled mission.
 */
export const cancelDuplicateMissions = (db: Database, now: string): number[] =>
  db
    .prepare<[string], number>(
      `UPDATE ai_missions SET status = 'CANCELLED', completed_at = ?
       WHERE status = 'ACTIVE' AND id <> (SELECT first.id FROM ai_missions first
         WHERE first.status = 'ACTIVE' AND first.aircraft_own_id = ai_missions.aircraft_own_id
         ORDER BY first.started_at, first.id LIMIT 1)
       RETURNING aircraft_own_id`,
    )
    .pluck()
    .all(now);

/** Fills in missing locations of employees: the airport where their aircraft is, or else the airport where they work. */
export const backfillEmployeeLocation = (db: Database): void => {
  db.exec(`
    UPDATE hired_employees SET location_icao = COALESCE(
      (SELECT parked_icao FROM owned_aircraft WHERE owned_aircraft.id = hired_employees.assigned_aircraft_id), assigned_icao)
    WHERE location_icao IS NULL
  `);
};

export const renamePilotRatings = (db: Database): void => {
  for (const column of ['current_rating', 'init_rating']) {
    db.exec(`
      UPDATE hired_employees SET ${column} = CASE ${column} WHEN 'Single Piston' THEN 'Single' ELSE 'Multi' END
      WHERE role = 'PILOT' AND ${column} IN ('Single Piston', 'Multi Piston', 'Turboprop')
    `);
  }
  db.exec(
    "UPDATE hired_employees SET init_rating = 'Jet' WHERE role = 'PILOT' AND employee_id = 'PLT014' AND init_rating IS NOT 'Jet'",
  );
};

/**
 * Removes an active mission that can't be read. The page wouldn't show it, but it would keep the player from other missions and
 * from crew changes.
 */
export const forgetUnreadableMission = (db: Database): number => {
  db.exec('UPDATE user_status SET active_mission_progress_json = NULL WHERE NOT json_valid(active_mission_progress_json)');
  return db
    .prepare(
      `UPDATE user_status SET active_mission_json = NULL, active_mission_phase = 'IDLE', active_mission_progress_json = NULL
       WHERE NOT json_valid(active_mission_json)`,
    )
    .run().changes;
};

/** An id that no company ever reaches. If an id came near the limit of SQLite, no aircraft, employee or mail could be added. */
const MAX_NUMBER = 2 ** 31;

/**
 * Gives rows whose id is `MAX_NUMBER` or higher the next free ids, and lowers the counter for new ids. Such high ids come from a
 * wrong byte or a forged save.
 */
export const renumberHugeIds = (db: Database): void => {
  const sql = `SELECT format('"%w"', name) FROM sqlite_sequence WHERE name IN (SELECT name FROM sqlite_master)`;
  const tables = db.prepare<[], string>(sql).pluck().all();
  for (const table of tables) {
    const highest = db.prepare<[], number>(`SELECT COALESCE(MAX(rowid), 0) FROM ${table} WHERE rowid < ${MAX_NUMBER}`).pluck();
    const beyond = db.prepare<[], bigint>(`SELECT rowid FROM ${table} WHERE rowid >= ${MAX_NUMBER}`).pluck().safeIntegers();
    const renumber = db.prepare(`UPDATE ${table} SET rowid = ? WHERE rowid = ?`);
    for (const row of beyond.all()) renumber.run((highest.get() ?? 0) + 1, row);
    db.prepare(`UPDATE sqlite_sequence SET seq = ? WHERE format('"%w"', name) = ? AND seq >= ${MAX_NUMBER}`).run(
      highest.get(),
      table,
    );
  }
};
