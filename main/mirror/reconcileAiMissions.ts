/** Brings the save's autonomous missions in line with those on the server. */
import type { Database } from 'better-sqlite3';
import type { AiReconcilePlan, CrewMissionsReconciledWithServer } from '../../bridge/v1/autonomous.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { findServerIdOfLastCompletedMission } from '../save/aiMissionRows.ts';
import {
  incrementAiCompletionCount,
  persistAiCompletionReceipt,
  readAiCompletionReceipt,
} from '../save/crewMissionPayReceipts.ts';
import { type AiMissionEndServices, aircraftFieldsAfterMission } from './aiMissionEnd.ts';
import { applyMirrorRow } from './mirrorRows.ts';

/** Writes everything or nothing. Throws when the save lacks the aircraft or the captain of a mission. */
export const applyAiReconcile = (
  db: Database,
  plan: AiReconcilePlan,
  sessions: readonly ServerCrewMission[],
  now: string,
  services: AiMissionEndServices = {},
): CrewMissionsReconciledWithServer =>
  db.transaction(() => {
    // Stands before the first write. One mission that can't be matched stops the whole run, and
    // the message names the session ids, as in 'AI_RECONCILE_UNMAPPED:new'.
    if (plan.unmappable.length > 0) throw new Error(`AI_RECONCILE_UNMAPPED:${plan.unmappable.join(',')}`);
    const link = db.prepare('UPDATE ai_missions SET server_session_id = @sessionId WHERE id = @localId');
    // Comes first because the later steps find missions by `server_session_id`. A mission linked
    // only afterwards would miss its receipt and the server's columns in this run.
    for (const linked of plan.link) link.run(linked);
    storeReceipts(db, sessions);
    complete(db, plan.completed, now);
    // Old missions are deleted before new ones are added, because an aircraft has one active mission at most.
    const remove = db.prepare("DELETE FROM ai_missions WHERE id = ? AND status = 'ACTIVE'");
    // The condition on the status keeps missions that are already 'DONE', including those
    // completed just above.
    for (const id of plan.cleanup) remove.run(id);
    const reconstructed = reconstruct(db, plan, sessions, now);

    // Limited to active sessions, so that the estimated reward doesn't replace the amount paid for
    // a completed mission.
    for (const session of sessions) if (session.status === 'ACTIVE') writeSession(db, session, now);
    // The save's progress stays if it is ahead of the server's.
    const progress = db.prepare(
      'UPDATE ai_missions SET elapsed_sec = max(elapsed_sec, @elapsedSec), total_sec = @totalSec WHERE id = @localId',
    );
    // With 1500 seconds in the save and 1200 from the server, 1500 stays, while `total_sec` is
    // taken from the server in any case.
    for (const update of plan.updateProgress) progress.run(update);

    // Both steps on aircraft look at which missions are 'ACTIVE', so they have to follow all
    // changes to the missions.
    const onMissionAircraftIds = holdFlyingAircraft(db);
    releaseLandedAircraft(db, sessions, services);
    return {
      linked: plan.link,
      progressed: plan.updateProgress,
      reconstructed,
      cleaned: plan.cleanup,
      completed: plan.completed,
      unmappable: plan.unmappable,
      statusMismatch: plan.statusMismatch,
      onMissionAircraftIds,
    };
  })();

const storeReceipts = (db: Database, sessions: readonly ServerCrewMission[]): void => {
  const find = db.prepare<[string], AiMissionRow>('SELECT * FROM ai_missions WHERE server_session_id = ?');
  for (const { session_id, status, completion_receipt, completed_at } of sessions) {
    const row = status === 'COMPLETED' && completion_receipt ? find.get(session_id) : undefined;
    // A receipt that is already stored isn't written again, so repeated runs leave it as it is.
    // Sessions without a row in the save are skipped.
    if (row && !readAiCompletionReceipt(row)) persistAiCompletionReceipt(db, session_id, completion_receipt, completed_at);
  }
};

const complete = (db: Database, ids: readonly number[], now: string): void => {
  const sessionOf = db.prepare<[number], string | null>('SELECT server_session_id FROM ai_missions WHERE id = ?').pluck();
  const finish = db.prepare(
    "UPDATE ai_missions SET status = 'DONE', completed_at = COALESCE(completed_at, ?) WHERE id = ? AND status = 'ACTIVE'",
  );
  for (const id of ids) {
    const sessionId = sessionOf.get(id);
    // The count is kept by session id. A mission without one is finished but not counted.
    if (sessionId) incrementAiCompletionCount(db, sessionId);
    // A completion time that is already in the row is kept, and `now` only fills a gap.
    finish.run(now, id);
  }
};

/** Returns null when the time can't be read. */
const isoOf = (time: string | null | undefined): string | null => {
  const ms = parseServerTimeMs(time ?? '');
  // `toISOString` throws on an invalid date, so NaN has to be caught first. '2025-12-31 23:00:00'
  // becomes '2025-12-31T23:00:00.000Z'.
  return Number.isNaN(ms) ? null : new Date(ms).toISOString();
};

/** Returns the columns that the server decides, except for the progress. */
const missionColumns = (session: ServerCrewMission, now: string) => {
  // The list of sessions wasn't checked on arrival, so `reward_snapshot` might be missing.
  const offer: Partial<ServerCrewMission['reward_snapshot']> = session.reward_snapshot ?? {};
  // The keys serve as column names and as parameter names in the SQL of `reconstruct` and
  // `writeSession`. A key added here is written by both and must be a column of `ai_missions`.
  return {
    from_icao: session.dep_icao,
    to_icao: session.arr_icao,
    mission_type: session.mission_type,
    distance_nm: session.distance_nm,
    reward: Math.round(offer.estimated_reward ?? 0) || 0,
    // Without a speed, the flight would never end.
    cruise_speed_kts: (offer.cruise_speed_kts ?? 0) > 0 ? offer.cruise_speed_kts : 100,
    load_factor: offer.load_factor ?? 0.85,
    cargo_capacity_kg: offer.cargo_capacity_kg ?? null,
    total_sec: session.total_sec,
    started_at: isoOf(session.started_at) ?? now,
  } satisfies Partial<Record<keyof AiMissionRow, unknown>>;
};

/**
 * Adds the missions that only the server has and returns their new local ids. The aircraft's own
 * id and type are copied from its row in the save, and progress starts at the server's value, for
 * example 1200 seconds.
 */
const reconstruct = (db: Database, plan: AiReconcilePlan, sessions: readonly ServerCrewMission[], now: string) =>
  plan.reconstruct.flatMap((crew) => {
    const session = sessions.find(({ session_id }) => session_id === crew.sessionId);
    if (!session) return [];
    const columns = missionColumns(session, now);
    // An array in a template string is joined with commas. Both lists come from the same object,
    // so names and values stay in the same order.
    const { lastInsertRowid } = db
      .prepare(
        `INSERT INTO ai_missions (status, server_session_id, pilot_hired_id, copilot_hired_id, aircraft_own_id, aircraft_id,
           elapsed_sec, ${Object.keys(columns)})
         SELECT 'ACTIVE', @sessionId, @pilotLocalId, @copilotLocalId, id, aircraft_id,
           @elapsed, ${Object.keys(columns).map((name) => `@${name}`)}
         FROM owned_aircraft WHERE id = @aircraftLocalId`,
      )
      .run({ ...columns, ...crew, elapsed: session.anchor_elapsed_sec });
    // better-sqlite3 types the row id as a number or a bigint, hence the conversion.
    return [{ localId: Number(lastInsertRowid), sessionId: crew.sessionId, aircraftLocalId: crew.aircraftLocalId }];
  });

/**
 * Overwrites what the server decides but leaves `elapsed_sec` alone, which is updated separately
 * so that it can't go backwards. Without an active row for the session, nothing happens.
 */
const writeSession = (db: Database, session: ServerCrewMission, now: string): void => {
  const columns = missionColumns(session, now);
  db.prepare(
    `UPDATE ai_missions SET ${Object.keys(columns).map((name) => `${name} = @${name}`)}
     WHERE server_session_id = @sessionId AND status = 'ACTIVE'`,
  ).run({ ...columns, sessionId: session.session_id });
};

/**
 * Shared by the two steps below, so that neither changes the status of an aircraft that is in
 * transit or in maintenance.
 */
const onGround = "COALESCE(transit_to_icao, '') = '' AND status <> '정비중'";

const holdFlyingAircraft = (db: Database): number[] => {
  const flying = "SELECT DISTINCT aircraft_own_id FROM ai_missions WHERE status = 'ACTIVE' AND server_session_id IS NOT NULL";
  db.exec(`UPDATE owned_aircraft SET ai_status = 'ON_MISSION_AI', dispatch_countdown_until = NULL
    WHERE id IN (${flying}) AND ${onGround}`);
  // This query doesn't apply `onGround`, so the ids can include aircraft whose row wasn't changed
  // above.
  return db.prepare<[], number>(flying).pluck().all();
};

const releaseLandedAircraft = (
  db: Database,
  sessions: readonly ServerCrewMission[],
  { maintenanceOverdue, onWaitAfterMission }: AiMissionEndServices,
): void => {
  // Any active mission keeps its aircraft from being released, even one without a session id,
  // although `holdFlyingAircraft` ignores such missions.
  const landed = db
    .prepare<[], OwnedAircraftRow>(
      `SELECT * FROM owned_aircraft
       WHERE server_instance_id IS NOT NULL AND ai_status = 'ON_MISSION_AI' AND ${onGround}
         AND id NOT IN (SELECT aircraft_own_id FROM ai_missions WHERE status = 'ACTIVE')`,
    )
    .all();
  for (const aircraft of landed) {
    applyMirrorRow(
      db,
      'owned_aircraft',
      aircraft.id,
      aircraftFieldsAfterMission(aircraft, maintenanceOverdue?.(aircraft) ?? false),
    );
    // `aircraft` was read before the update above, so this is the wish to wait as it stood when
    // the mission ended.
    const sessionId = aircraft.wait_after_mission ? findServerIdOfLastCompletedMission(db, aircraft.id) : null;
    // The aircraft must be parked where its last completed mission arrived. After a cancelled
    // mission, or if the session isn't in the list, it is released without a call to
    // `onWaitAfterMission`.
    const landedHere = sessions.find(
      ({ session_id, status, aircraft_instance_id, arr_icao }) =>
        session_id === sessionId &&
        status === 'COMPLETED' &&
        aircraft_instance_id === aircraft.server_instance_id &&
        arr_icao === aircraft.parked_icao,
    );
    // Runs inside the transaction of `applyAiReconcile`: if the callback throws, the whole
    // reconciliation is rolled back.
    if (landedHere) onWaitAfterMission?.(aircraft.id, landedHere.session_id);
  }
};
