/** Reads and writes the `ai_missions` table: the missions that hired crews fly. */
import type { Database } from 'better-sqlite3';
import type { AiMissionProgress, AiMissionResult, NewAiMission } from '../../bridge/aiMissions.ts';
import type { AiMissionRow, CompletedAiMission } from '../../rules/records/autonomousMissions.ts';
import { aiCompletionRow, readAiCompletionReceipt } from './crewMissionPayReceipts.ts';
import { isLocalId } from './crewSnapshotInMission.ts';

const readMission = (db: Database, id: number): AiMissionRow | undefined =>
  db.prepare<[number], AiMissionRow>('SELECT * FROM ai_missions WHERE id = ?').get(id);

export const readActiveMissions = (db: Database): AiMissionRow[] =>
  db.prepare<[], AiMissionRow>("SELECT * FROM ai_missions WHERE status = 'ACTIVE' ORDER BY id").all();

/** Returns the missions completed in the last 30 days, and those whose time of completion can't be read. */
export const readCompletedMissions = (db: Database): CompletedAiMission[] =>
  db
    .prepare<[], AiMissionRow>(
      `SELECT * FROM ai_missions
       WHERE status = 'DONE' AND COALESCE(datetime(completed_at) > datetime('now', '-30 days'), 1) ORDER BY id`,
    )
    .all()
    .map(aiCompletionRow);

export const findServerIdOfLastCompletedMission = (db: Database, aircraftId: number): string | null =>
  db
    .prepare<[number], string | null>(
      `SELECT server_session_id FROM ai_missions WHERE aircraft_own_id = ? AND status = 'DONE'
       ORDER BY julianday(completed_at) DESC, id DESC LIMIT 1`,
    )
    .pluck()
    .get(aircraftId) ?? null;

/**
 * Returns the local id of the active mission that has this `sessionId` on the server, or null when the aircraft isn't flying it.
 */
export const findActiveMissionId = (db: Database, aircraftId: number, sessionId: unknown): number | null => {
  if (typeof sessionId !== 'string' || !sessionId) return null;
  const find = db
    .prepare<[string, number], number>(
      "SELECT id FROM ai_missions WHERE server_session_id = ? AND aircraft_own_id = ? AND status = 'ACTIVE'",
    )
    .pluck();
  return find.get(sessionId, aircraftId) ?? null;
};

export const writeMissionProgress = (db: Database, { id, elapsed_sec }: AiMissionProgress): void => {
  db.prepare('UPDATE ai_missions SET elapsed_sec = ? WHERE id = ?').run(elapsed_sec, id);
};

const optionalColumns = {
  copilot_hired_id: null,
  base_amt: null,
  lv15_amt: null,
  p0p_amt: null,
  d02_amt: null,
  d02_pct: null,
  d02_hired_id: null,
  load_factor: null,
  cargo_capacity_kg: null,
} satisfies Partial<AiMissionRow>;

const newMissionColumns = [
  'pilot_hired_id',
  'aircraft_own_id',
  'aircraft_id',
  'from_icao',
  'to_icao',
  'mission_type',
  'distance_nm',
  'reward',
  'cruise_speed_kts',
  'total_sec',
  'elapsed_sec',
  'status',
  'started_at',
  ...Object.keys(optionalColumns),
];

/**
 * Adds a mission that the server doesn't know, and returns its id. Returns null when the aircraft is already flying a mission, or
 * when `mission` lacks a required field.
 */
export const insertMissionUnknownToServer = (db: Database, mission: NewAiMission, now: string): number | null => {
  if (db.prepare("SELECT 1 FROM ai_missions WHERE aircraft_own_id = ? AND status = 'ACTIVE'").get(mission.aircraft_own_id))
    return null;
  const values = newMissionColumns.map((column) => `@${column}`).join(', ');
  try {
    const { lastInsertRowid } = db
      .prepare(`INSERT INTO ai_missions (${newMissionColumns.join(', ')}) VALUES (${values})`)
      .run({ ...optionalColumns, elapsed_sec: 0, status: 'ACTIVE', started_at: now, ...mission });
    return Number(lastInsertRowid);
  } catch (error) {
    console.warn('[ai:upsert] the mission is not stored:', error);
    return null;
  }
};

/**
 * Completes the mission and returns it. If the server knows the mission, only the server can complete it. Returns null as long as
 * the server hasn't done so, and when no stored mission matches `result`.
 */
export const completeMission = (db: Database, result: AiMissionResult, now: string): CompletedAiMission | null => {
  const row = readMission(db, result.id);
  if (!row || (result.server_session_id && result.server_session_id !== row.server_session_id)) return null;
  if (!row.server_session_id) completeLocalMission(db, result, now);
  else if (row.status !== 'DONE') return null;
  else if (isLocalId(result.d02_hired_id) && readAiCompletionReceipt(row)) {
    // The dispatcher's id comes from the page, because the server doesn't know the local ids of employees.
    db.prepare('UPDATE ai_missions SET d02_hired_id = ? WHERE id = ?').run(result.d02_hired_id, row.id);
  }
  const completed = readMission(db, row.id);
  return completed ? aiCompletionRow(completed) : null;
};

const completeLocalMission = (db: Database, result: AiMissionResult, now: string): void => {
  db.prepare(
    `UPDATE ai_missions SET status = 'DONE', completed_at = @now, reward = @reward, base_amt = @base_amt, lv15_amt = @lv15_amt,
       p0p_amt = 0, d02_amt = 0, d02_pct = NULL, region_amt = @region_amt, continent_amt = @continent_amt,
       weather_amt = @weather_amt, pilot_skill_amt = @pilot_skill_amt, dispatcher_skill_amt = @dispatcher_skill_amt,
       fuel_amt = @fuel_amt, d02_hired_id = @d02_hired_id
     WHERE id = @id`,
  ).run({
    base_amt: null,
    region_amt: null,
    continent_amt: null,
    weather_amt: null,
    pilot_skill_amt: null,
    dispatcher_skill_amt: null,
    fuel_amt: null,
    d02_hired_id: null,
    ...result,
    lv15_amt: result.lv15_amt ?? 0,
    now,
  });
};

export const deleteMission = (db: Database, id: number): void => {
  db.prepare('DELETE FROM ai_missions WHERE id = ?').run(id);
};

export const deleteActiveMissionsOfPilot = (db: Database, pilotHiredId: number): void => {
  db.prepare("DELETE FROM ai_missions WHERE pilot_hired_id = ? AND status = 'ACTIVE'").run(pilotHiredId);
};

export const deleteAllAiMissions = (db: Database): void => {
  db.exec('DELETE FROM ai_missions');
};
