/** Creates the few rows that a save needs before the server's state can be written into it. */
import type { Database } from 'better-sqlite3';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import type { ServerMs } from '../../rules/times.ts';
import { RESTORED_SAVE_REVISION_KEY, readValueHiddenFromPage } from '../save/gameProgressValues.ts';
import { CURRENT_SAVE_SCHEMA_VERSION } from '../save/saveSchemaVersion.ts';

/** Returns false when the server has no company either, or the save can't be written. `now`: milliseconds since the epoch. */
export const createSaveToFillFromServer = (db: Database, state: CompanyStateOnServer, now: ServerMs): boolean => {
  if (!state.migration?.economy_imported) return false;
  const today = new Date(now).toISOString().slice(0, 10);
  const hub = state.company?.hub?.icao;
  try {
    db.transaction(() => {
      db.prepare(
        `INSERT INTO user_status (id, company_name, balance, current_airport_icao, reputation, loan_amount, last_interest_date,
           special_currency, gacha_pity_count, xp, level, active_mission_phase, created_at, save_schema_version,
           cloud_synced_revision)
         VALUES (1, @name, 0, @airport, 20, 0, @today, 0, 0, 0, 1, 'IDLE', @today, @version, @revision)`,
      ).run({
        name: state.account?.company_name || 'My Airline',
        airport: state.company?.current_airport_icao ?? null,
        today,
        version: CURRENT_SAVE_SCHEMA_VERSION,
        revision: Number(readValueHiddenFromPage(db, RESTORED_SAVE_REVISION_KEY)),
      });
      if (hub) db.prepare('INSERT OR IGNORE INTO hubs (icao) VALUES (?)').run(hub);
    })();
    return true;
  } catch (error) {
    console.error('[v1:bootstrap] 복구 shell 생성 실패', error);
    return false;
  }
};
