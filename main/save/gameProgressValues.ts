/**
 * Reads and writes `game_progress`, a table of keys and string values. The page stores there what it must find again after a
 * restart, such as maintenance jobs and notices. The main process also has some private entries there.
 */
import type { Database } from 'better-sqlite3';
import type { RequestContext } from '../accountAndSaveOfRequest.ts';
import { ensureGameProgressSchema } from './schema/gameStateTables.ts';

/** The key of an entry that only the main process reads and writes, never the page. */
type PrivateKey = `@${string}`;

/** The key that is set once the entries of older versions have been imported. */
const MIGRATED: PrivateKey = '@legacy-import-v1';

/**
 * The key for the revision of a restored cloud save that has no row for the player. Once the server's data has created this row,
 * the revision is copied into it.
 */
export const RESTORED_SAVE_REVISION_KEY: PrivateKey = '@restored-revision';

type GameProgress = Readonly<Record<string, string>>;

/** Whether the page may write this entry. A `value` of null removes it. */
const validGameProgressEntry = (key: unknown, value: unknown): value is string | null =>
  typeof key === 'string' && /^[A-Za-z][A-Za-z0-9_.:-]{0,127}$/.test(key) && (value === null || typeof value === 'string');

/** Returns the entries that the page may see. */
export const readGameProgress = (db: Database): GameProgress =>
  Object.fromEntries(
    db.prepare<[], [string, string]>("SELECT key, value FROM game_progress WHERE key NOT LIKE '@%' ORDER BY key").raw().all(),
  );

const write = (db: Database, key: string, value: string | null): void => {
  if (value === null) {
    db.prepare('DELETE FROM game_progress WHERE key = ?').run(key);
    return;
  }
  db.prepare('INSERT INTO game_progress (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value').run(
    key,
    value,
  );
};

export const writeGameProgress = (db: Database, key: unknown, value: unknown): void => {
  if (!validGameProgressEntry(key, value)) throw new Error('INVALID_GAME_PROGRESS');
  write(db, String(key), value);
};

export const readValueHiddenFromPage = (db: Database, key: PrivateKey): string | null =>
  db.prepare<[string], string>('SELECT value FROM game_progress WHERE key = ?').pluck().get(key) ?? null;

export const writeValueHiddenFromPage = (db: Database, key: PrivateKey, value: string | null): void => write(db, key, value);

/** Whether earlier versions kept this key in the page's `localStorage`, and not in the save. */
const isLegacyGameProgressKey = (key: string): boolean =>
  ['wl_ferry_pending', 'wl_hub_reserve', 'wl_maintenance_complete_notices'].includes(key) ||
  /^wl_(maint_[0-9]+|craft_[A-Za-z0-9_]+)$/.test(key);

/**
 * Creates the table if it is missing. If `adoptLegacy` is true, the first call for a save also imports `legacy`: the entries that
 * older versions kept in the page's `localStorage`.
 */
export const bootstrapGameProgress = (db: Database, legacy: unknown, adoptLegacy: boolean): GameProgress => {
  ensureGameProgressSchema(db);
  const bootstrap = db.transaction(() => {
    const { changes } = db.prepare("INSERT OR IGNORE INTO game_progress (key, value) VALUES (?, '1')").run(MIGRATED);
    if (changes === 0 || !adoptLegacy || typeof legacy !== 'object' || legacy === null || Array.isArray(legacy)) return;
    const adopt = db.prepare('INSERT OR IGNORE INTO game_progress (key, value) VALUES (?, ?)');
    for (const [key, value] of Object.entries(legacy)) {
      if (isLegacyGameProgressKey(key) && validGameProgressEntry(key, value) && value !== null) adopt.run(key, value);
    }
  });
  bootstrap.immediate();
  return readGameProgress(db);
};

/**
 * Returns a string that identifies the signed-in account. The page sends it back with each write, so that entries that were read
 * for an earlier account can't get into the save.
 */
export const progressEpoch = ({ accountId, generation }: RequestContext): string => JSON.stringify({ accountId, generation });
