/** Reads what the title screen shows of the save. */
import { existsSync } from 'node:fs';
import type { SaveSummary } from '../../bridge/saves.ts';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { packagePathOf } from './saveFiles.ts';

type Player = Pick<
  UserStatusRow,
  'company_name' | 'company_tag' | 'player_name' | 'level' | 'balance' | 'current_airport_icao' | 'created_at'
>;

/** Returns what the title screen shows. Never opens a missing save, because that would create an empty one. */
export const readSaveSummary = (
  save: Pick<SaveDatabaseAccess, 'getSaveDbPath' | 'getGameStateDb'>,
  reference: Pick<ReferenceQueries, 'airports'>,
): SaveSummary => {
  const dbPath = save.getSaveDbPath('game_state.db');
  if (!existsSync(dbPath) && !existsSync(packagePathOf(dbPath))) return { isEmpty: true };
  try {
    const db = save.getGameStateDb();
    const player = db
      .prepare<[], Player>(
        'SELECT company_name, company_tag, player_name, level, balance, current_airport_icao, created_at FROM user_status',
      )
      .get();
    if (!player) return { isEmpty: true };
    const countAircraft = () => db.prepare<[], number>('SELECT count(*) FROM owned_aircraft').pluck().get() ?? 0;
    const icao = player.current_airport_icao;
    return {
      isEmpty: false,
      ...player,
      aircraft_count: orElse(0, countAircraft),
      iso_country: icao ? orElse(null, () => reference.airports.getByIcao(icao)?.iso_country ?? null) : null,
    };
  } catch (error) {
    console.error('[save:get-summary] 조회 실패', error);
    return { isEmpty: true, isUnreadable: true };
  }
};

const orElse = <Value>(otherwise: Value, read: () => Value): Value => {
  try {
    return read();
  } catch {
    // If this detail can't be read, the title screen still shows all the others.
    return otherwise;
  }
};
