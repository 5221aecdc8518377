/** Stores plain objects on disk. Rules change an object in place, and only what has changed is written. */
import type { Database } from 'better-sqlite3';
import { withChecksum } from './databaseRowChecksums.ts';

/** The stored values, by the field of the state and then by the record's id. A field that is stored as one row has the id "". */
type Rows = Map<string, Map<string, unknown>>;

interface Kept<State> {
  readonly state: State;
  /** The rows as they are on disk. They are compared with `state` to find out what has changed. */
  readonly rows: Rows;
}

/**
 * Compares two JSON values. This has to be fast, because it runs over the whole company after each request. So it builds no lists
 * of keys.
 */
const isSame = (one: unknown, other: unknown): boolean => {
  if (one === other) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  const [a, b] = [one as Record<string, unknown>, other as Record<string, unknown>];
  let left = 0;
  for (const key in a) {
    if (a[key] !== b[key] && !isSame(a[key], b[key])) return false;
    left += 1;
  }
  for (const _ in b) left -= 1;
  return left === 0;
};

/**
 * Each field of the state is stored as one row. A list named in `recordKeys` has one row for each of its records, so that a
 * change in a long list writes little. Its records are read back in the order in which they were added.
 */
export const createPersistentStateStore = <State extends object>(
  db: Database,
  recordKeys: Readonly<Partial<Record<keyof State, string>>>,
  createEmpty: () => State,
) => {
  const read = db.prepare<[number], { part: string; id: string; value: string }>(
    'SELECT part, id, value FROM records WHERE owner = ? ORDER BY place',
  );
  const write = db.prepare(
    `INSERT INTO records (owner, part, id, value, checksum) VALUES (?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET value = excluded.value, checksum = excluded.checksum`,
  );
  const remove = db.prepare('DELETE FROM records WHERE owner = ? AND part = ? AND id = ?');
  const removeAll = db.prepare('DELETE FROM records WHERE owner = ?');
  const cache = new Map<number, Kept<State>>();
  const keys = new Map<string, string | undefined>(Object.entries(recordKeys));

  const load = (owner: number): Kept<State> | null => {
    const found = read.all(owner);
    if (found.length === 0) return null;
    const rows: Rows = new Map();
    const parts: Record<string, unknown> = {};
    for (const { part, id, value } of found) {
      const list = parts[part];
      if (!id) parts[part] = JSON.parse(value);
      else if (Array.isArray(list)) list.push(JSON.parse(value));
      else parts[part] = [JSON.parse(value)];
      rows.set(part, (rows.get(part) ?? new Map()).set(id, JSON.parse(value)));
    }
    return { state: { ...createEmpty(), ...parts }, rows };
  };

  const savePart = (owner: number, part: string, value: unknown, before: Map<string, unknown>): void => {
    const key = keys.get(part);
    const records: readonly Record<string, unknown>[] | null = key && Array.isArray(value) ? value : null;
    const gone = new Set(before.keys());
    for (const record of records ?? [value]) {
      const id = records ? String(Object(record)[key ?? '']) : '';
      gone.delete(id);
      if (before.has(id) && isSame(before.get(id), record)) continue;
      const text = JSON.stringify(record);
      write.run(...withChecksum(owner, part, id, text));
      before.set(id, JSON.parse(text));
    }
    for (const id of gone) {
      remove.run(owner, part, id);
      before.delete(id);
    }
  };

  return {
    get: (owner: number): State | null => {
      const kept = cache.get(owner) ?? load(owner);
      if (kept) cache.set(owner, kept);
      return kept?.state ?? null;
    },

    /** Stores the state. To be called within the transaction that changes it. */
    set: (owner: number, state: State | null): void => {
      const before = cache.get(owner);
      if (!before || !state) removeAll.run(owner);
      cache.delete(owner);
      if (!state) return;
      const rows: Rows = before?.rows ?? new Map();
      for (const [part, value] of Object.entries(state)) {
        const known = rows.get(part) ?? new Map<string, unknown>();
        rows.set(part, known);
        savePart(owner, part, value, known);
      }
      cache.set(owner, { state, rows });
    },

    /** To be called after a change that has failed: the next `get` reads the state from disk. */
    forget: (owner: number): void => void cache.delete(owner),
  };
};
