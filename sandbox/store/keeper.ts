/** Keeps plain objects on disk: rules change them in place, and what differs afterwards is written. */
import type { Database } from 'better-sqlite3';

interface Kept<State> {
  readonly state: State;
  /** Each stored row as it stands on disk. */
  readonly rows: ReadonlyMap<string, string>;
}

/**
 * Each field is one row. A list named in `recordKeys` has one for each of its records, so that a large one
 * costs little; its order on disk is that in which the records came.
 */
export const createKeeper = <State extends object>(
  db: Database,
  recordKeys: Readonly<Partial<Record<keyof State, string>>>,
  createEmpty: () => State,
) => {
  const read = db.prepare<[number], { part: string; id: string; value: string }>(
    'SELECT part, id, value FROM records WHERE owner = ? ORDER BY place',
  );
  const write = db.prepare(
    'INSERT INTO records (owner, part, id, value) VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value',
  );
  const remove = db.prepare('DELETE FROM records WHERE owner = ? AND part = ? AND id = ?');
  const removeAll = db.prepare('DELETE FROM records WHERE owner = ?');
  const cache = new Map<number, Kept<State>>();
  const keyOf = (part: string): string | undefined => new Map<string, string | undefined>(Object.entries(recordKeys)).get(part);

  const toRows = (state: State): Map<string, string> => {
    const rows = new Map<string, string>();
    for (const [part, value] of Object.entries(state)) {
      const key = keyOf(part);
      if (!key) rows.set(`${part}/`, JSON.stringify(value));
      else for (const record of value) rows.set(`${part}/${record[key]}`, JSON.stringify(record));
    }
    return rows;
  };

  const load = (owner: number): Kept<State> | null => {
    const found = read.all(owner);
    if (found.length === 0) return null;
    const parts: Record<string, unknown> = {};
    for (const { part, id, value } of found) {
      const parsed: unknown = JSON.parse(value);
      const list = parts[part];
      if (!id) parts[part] = parsed;
      else if (Array.isArray(list)) list.push(parsed);
      else parts[part] = [parsed];
    }
    return { state: { ...createEmpty(), ...parts }, rows: new Map(found.map(({ part, id, value }) => [`${part}/${id}`, value])) };
  };

  return {
    get: (owner: number): State | null => {
      const kept = cache.get(owner) ?? load(owner);
      if (kept) cache.set(owner, kept);
      return kept?.state ?? null;
    },

    /** Within the transaction of the change. */
    set: (owner: number, state: State | null): void => {
      const before = cache.get(owner)?.rows;
      if (!state) {
        if (before) removeAll.run(owner);
        cache.delete(owner);
        return;
      }
      if (!before) removeAll.run(owner);
      const rows = toRows(state);
      for (const [name, value] of rows) {
        const cut = name.indexOf('/');
        if (before?.get(name) !== value) write.run(owner, name.slice(0, cut), name.slice(cut + 1), value);
      }
      for (const name of before?.keys() ?? []) {
        const cut = name.indexOf('/');
        if (!rows.has(name)) remove.run(owner, name.slice(0, cut), name.slice(cut + 1));
      }
      cache.set(owner, { state, rows });
    },

    /** After a change that was given up: the next reader gets what is on disk. */
    forget: (owner: number): void => void cache.delete(owner),
  };
};

export type Keeper<State extends object> = ReturnType<typeof createKeeper<State>>;
