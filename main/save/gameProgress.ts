/** What travels with the career under keys of its own: the page's sessions, jobs and notices, and what the page never sees. */
import type { Database } from 'better-sqlite3';
import type { RequestContext } from '../requestContext.ts';
import { ensureGameProgressSchema } from './schema/gameStateTables.ts';

/** Of the main process alone: the page can neither read nor write a key that begins like this. */
type PrivateKey = `@${string}`;

/** Says that the progress of older versions has been taken over. */
const MIGRATED: PrivateKey = '@legacy-import-v1';

/** The revision of a copy that had lost its player: the one who is made from what the server knows takes it over. */
export const RESTORED_KEY: PrivateKey = '@restored-revision';

type GameProgress = Readonly<Record<string, string>>;

/** A null removes the key. */
const validGameProgressEntry = (key: unknown, value: unknown): value is string | null =>
  typeof key === 'string' && /^[A-Za-z][A-Za-z0-9_.:-]{0,127}$/.test(key) && (value === null || typeof value === 'string');

/** What the page may see. */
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

export const readPrivateProgress = (db: Database, key: PrivateKey): string | null =>
  db.prepare<[string], string>('SELECT value FROM game_progress WHERE key = ?').pluck().get(key) ?? null;

export const writePrivateProgress = (db: Database, key: PrivateKey, value: string | null): void => write(db, key, value);

/** Earlier versions kept these in the storage of the window. */
const isLegacyGameProgressKey = (key: string): boolean =>
  ['wl_ferry_pending', 'wl_hub_reserve', 'wl_maintenance_complete_notices'].includes(key) ||
  /^wl_(maint_[0-9]+|craft_[A-Za-z0-9_]+)$/.test(key);

/** Makes the table ready. `legacy`, what the window still keeps, is taken over once in the life of a save. */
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

/** The page sends it back with each write: what it read for an earlier account stays out of the save. */
export const progressEpoch = ({ accountId, generation }: RequestContext): string => JSON.stringify({ accountId, generation });
