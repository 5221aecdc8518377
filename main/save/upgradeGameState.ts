/** Brings a game state of any age to today's layout, and corrects wrong values that older versions left in it. */
import Sqlite, { type Database } from 'better-sqlite3';
import { seedFallbackYuiIfMissing } from './fallbackHrEmployee.ts';
import {
  backfillAircraftAiState,
  backfillEmployeeLocation,
  cancelDuplicateMissions,
  deleteDuplicateAircraft,
  deriveEmployeeStatus,
  fixRequiredPilotCount,
  forgetUnreadableMission,
  rebalanceOwnedAircraftLife,
  rebalanceOwnedAircraftLife2,
  renameAiSeatToCaptain,
  renameEmployeeStatus,
  renamePilotRatings,
  renumberHugeIds,
  unassignDuplicateStaff,
} from './gameStateFixes.ts';
import { CLEANUP_EMAIL_SQL, ensureEmailsSchema } from './schema/emails.ts';
import {
  AIRPORT_MISSIONS_TABLE,
  ensureGameProgressSchema,
  ensureInventorySchema,
  ensureUsedMarketSchema,
  LEASE_RETURN_SEEN_TABLE,
} from './schema/gameStateTables.ts';
import { ensureHiredEmployeesSchema } from './schema/hiredEmployees.ts';
import { ensureAiSearchSchema, ensureOwnedAircraftLocationSchema, ensureOwnedAircraftSchema } from './schema/ownedAircraft.ts';
import { ensureAiFlightHistorySchema, ensureAiMissionsSchema, pruneAiGameDetails } from './schema/recentCrewMissions.ts';

/** Upgrades everything or nothing: a save that can't be upgraded stays as it was. */
export const upgradeGameState = (db: Database, getMasterEmployeesDb: () => Database, now: Date): void => {
  // `immediate` takes the write lock before the first step reads anything, so no other connection
  // can write in between. A step that throws undoes all earlier ones. The time is turned into ISO
  // text once, so every step that needs it gets the same moment.
  db.transaction(upgrade).immediate(db, getMasterEmployeesDb, now.toISOString());
};

/**
 * The order matters: a table gets its columns before the fixes that read or write them. The steps
 * that define tables run unprotected, so an error in one of them undoes the whole upgrade. Fixes
 * of rows and unique indexes go through `unlessRowsForbid`, since a save can be played without
 * them.
 */
const upgrade = (db: Database, getMasterEmployeesDb: () => Database, now: string): void => {
  ensureGameProgressSchema(db);
  unlessRowsForbid(() => logCount('읽을 수 없는 진행 중 미션 정리', forgetUnreadableMission(db), '건'));
  if (ensureOwnedAircraftLocationSchema(db)) console.log('[save] removed legacy RKSI default from owned_aircraft.parked_icao');
  ensureOwnedAircraftSchema(db);
  ensureHiredEmployeesSchema(db);
  unlessRowsForbid(() => fixRequiredPilotCount(db));
  // If there are duplicate aircraft, this index can't be created yet. They are deleted next, and the next opening creates the
  // index.
  createUniqueIndex(db, 'idx_aircraft_registration', 'owned_aircraft (registration) WHERE registration IS NOT NULL');
  unlessRowsForbid(() => deleteDuplicateAircraft(db));
  ensureInventorySchema(db, now);
  ensureEmailsSchema(db);
  unlessRowsForbid(() => db.exec(CLEANUP_EMAIL_SQL));
  ensureAiMissionsSchema(db);
  unlessRowsForbid(() => renumberHugeIds(db));
  unlessRowsForbid(() => logCount('ai_status 백필', backfillAircraftAiState(db), '대'), 'ai_status 백필 실패');
  unlessRowsForbid(() => logCount('총수명 재조정(2026-07)', rebalanceOwnedAircraftLife(db), '대'), '총수명 재조정 실패');
  unlessRowsForbid(() => logCount('총수명 재조정 2차(2026-07)', rebalanceOwnedAircraftLife2(db), '대'), '총수명 재조정 2차 실패');
  db.exec(LEASE_RETURN_SEEN_TABLE);
  createUniqueIndex(
    db,
    'idx_aircraft_server_instance',
    'owned_aircraft (server_instance_id) WHERE server_instance_id IS NOT NULL',
  );
  createUniqueIndex(db, 'idx_ai_missions_server_session', 'ai_missions (server_session_id) WHERE server_session_id IS NOT NULL');
  unlessRowsForbid(() => logCount("pilot_slot='AI' → 'CAPTAIN' 변환", renameAiSeatToCaptain(db), '건'));
  unlessRowsForbid(() => logCount('고아 배치 직원(정비사/디스패처/HR) 배치 상태 정리', unassignDuplicateStaff(db), '건'));
  unlessRowsForbid(() => logCount('status INACTIVE/STANDBY → UNASSIGNED 변환', renameEmployeeStatus(db), '건'));
  unlessRowsForbid(() => deriveEmployeeStatus(db));
  unlessRowsForbid(() => {
    // The result names an aircraft once for each cancelled mission. `[7, 7]` is logged as 1
    // aircraft and 2 missions.
    const aircraft = cancelDuplicateMissions(db, now);
    logCount('기체당 중복 ACTIVE AI 미션 정리', new Set(aircraft).size, `대, ${aircraft.length}건 CANCELLED`);
  });
  // Has to follow the cancelling above. With two active missions for one aircraft, the index
  // couldn't be created and would be missing until the next opening.
  createUniqueIndex(db, 'idx_ai_missions_active_aircraft', "ai_missions (aircraft_own_id) WHERE status = 'ACTIVE'");
  unlessRowsForbid(() => backfillEmployeeLocation(db));
  ensureUsedMarketSchema(db);
  db.exec(AIRPORT_MISSIONS_TABLE);
  unlessRowsForbid(() => renamePilotRatings(db));
  seedFallbackHr(db, getMasterEmployeesDb, now);
  ensureAiSearchSchema(db);
  ensureAiFlightHistorySchema(db);
  pruneAiGameDetails(db);
};

/**
 * While duplicates exist, SQLite refuses the index with a constraint error. That is tolerated: the
 * save opens without the index, and the next upgrade tries again.
 */
const createUniqueIndex = (db: Database, name: string, on: string): void =>
  unlessRowsForbid(() => db.exec(`CREATE UNIQUE INDEX IF NOT EXISTS ${name} ON ${on}`));

/**
 * Runs a fix. If it fails because of the rows in a table, the save is opened all the same. Errors of the file itself are thrown.
 */
const unlessRowsForbid = (fix: () => unknown, failure?: string): void => {
  try {
    fix();
  } catch (error) {
    // `code` holds the extended name, such as `SQLITE_CONSTRAINT_UNIQUE`, so only its beginning is
    // compared. `SQLITE_CORRUPT`, `SQLITE_FULL` or `SQLITE_IOERR` don't match; they are thrown on
    // and roll back the upgrade, as does an error that isn't SQLite's.
    const ofRows = error instanceof Sqlite.SqliteError && /^SQLITE_(ERROR|CONSTRAINT|MISMATCH)/.test(error.code);
    if (!ofRows) throw error;
    if (failure) console.error(`[Migration] ${failure}:`, error);
  }
};

const logCount = (what: string, count: number, unit: string): void => {
  // Stays silent at 0, so opening a save that is already corrected logs nothing.
  if (count > 0) console.log(`[Migration] ${what}: ${count}${unit}`);
};

const seedFallbackHr = (db: Database, getMasterEmployeesDb: () => Database, now: string): void => {
  // The catalogue is opened inside the `try`. If that fails, the company goes without this
  // employee for now, but the save still opens.
  try {
    // The first 10 characters of the ISO time are its date, such as `2026-07-15`.
    seedFallbackYuiIfMissing(db, getMasterEmployeesDb(), now.slice(0, 10));
  } catch (error) {
    console.error('[seed-yui]', error);
  }
};
