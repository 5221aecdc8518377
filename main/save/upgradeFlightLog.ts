/** Brings a flight log of any age to today's layout. */
import type { Database } from 'better-sqlite3';
import {
  ensureCashHistorySchema,
  ensureFlightLogSchema,
  ensureNetWorthHistorySchema,
} from './schema/flightLogAndLedgerColumns.ts';
import { pruneAiLogDetails } from './schema/recentCrewMissions.ts';

export const upgradeFlightLog = (db: Database): void => {
  const upgrade = db.transaction(() => {
    ensureFlightLogSchema(db);
    ensureCashHistorySchema(db);
    ensureNetWorthHistorySchema(db);
    pruneAiLogDetails(db);
  });
  // `immediate` takes the write lock at the start, so no other connection can write between the
  // steps. If one step throws, all of them are rolled back.
  upgrade.immediate();
};
