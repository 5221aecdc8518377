/**
 * The server's file is the career of all who play here. A copy of it is kept at each start and end, and when somebody founds
 * a company. The next start takes it when the file is gone or can't be read any more. When only what has been is damaged,
 * the rest goes on.
 */
import { copyFileSync, existsSync, renameSync, rmSync, statSync } from 'node:fs';
import Sqlite, { type Database } from 'better-sqlite3';

/** Without these nobody plays on. The others hold what has been. */
const neededTables = ['settings', 'accounts', 'records'];

const copyOf = (file: string): string => `${file}.copy`;

/** The newest changes may still lie beside the file itself. */
const endings = ['', '-wal', '-shm'];

const isThere = (file: string): boolean => existsSync(file) && statSync(file).size > 0;

/** Anything else, such as a locked file or a full disk, is a trouble of the moment. */
const isDamage = (error: unknown): boolean =>
  /^SQLITE_(CORRUPT|NOTADB|CANTOPEN|IOERR_READ|IOERR_SHORT_READ)/.test(String(Object(error).code));

/** A disk or a virus scanner may keep the file back for a moment: only what stays so is damage. */
const insist = <Result>(work: () => Result): Result => {
  for (let left = 8; ; left -= 1) {
    try {
      return work();
    } catch (error) {
      if (left === 0 || !/^SQLITE_(CANTOPEN|IOERR_READ)/.test(String(Object(error).code))) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 250);
    }
  }
};

/** Raises what keeps it from being read. */
const checkTable = (db: Database, table: string): void => {
  const found = db.pragma(`quick_check(${table})`, { simple: true });
  if (found !== 'ok') throw Object.assign(new Error(String(found)), { code: 'SQLITE_CORRUPT' });
};

/** Somebody may still read more of it. */
const setAside = (file: string): void => {
  const aside = `${file}.damaged-${Date.now()}`;
  for (const ending of endings) if (existsSync(file + ending)) renameSync(file + ending, aside + ending);
  console.error(`[sandbox] the games can't be read any more; what is left of them: ${aside}`);
};

const takeCopy = (file: string): void => {
  for (const ending of endings) rmSync(file + ending, { force: true });
  copyFileSync(copyOf(file), file);
  console.warn('[sandbox] the games go on from their last copy');
};

/** Row by row from both ends, as far as the pages can be read. */
const copyRows = (from: Database, to: Database, table: string): void => {
  const columns = to.pragma(`table_info(${table})`) as readonly { readonly name: string; readonly pk: number }[];
  const key = columns.filter(({ pk }) => pk > 0).sort((a, b) => a.pk - b.pk);
  const insert = to.prepare(`INSERT OR IGNORE INTO ${table} VALUES (${columns.map(() => '?').join()})`);
  for (const direction of ['ASC', 'DESC']) {
    const order = key.map(({ name }) => `${name} ${direction}`).join();
    try {
      for (const row of from.prepare(`SELECT * FROM ${table} ORDER BY ${order}`).raw().iterate()) insert.run(row);
      return;
    } catch (error) {
      if (!isDamage(error)) throw error;
    }
  }
};

/** Puts what can still be read of the file into another one. False when that isn't enough to play on. */
const mend = (file: string, mended: string, open: (file: string) => Database): boolean => {
  let damaged: Database | undefined;
  try {
    const from = new Sqlite(file, { readonly: true });
    damaged = from;
    for (const table of neededTables) checkTable(from, table);
    const db = open(mended);
    const tables = db.prepare<[], string>("SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
    db.transaction(() => {
      for (const table of tables.pluck().all()) copyRows(from, db, table);
    })();
    db.close();
    return true;
  } catch (error) {
    if (!isDamage(error)) throw error;
    return false;
  } finally {
    damaged?.close();
  }
};

/** In one piece: whoever ends the server meanwhile leaves the older one. Raises an error only for damaged pages. */
const keepCopy = (db: Database, file: string): void => {
  const unfinished = `${copyOf(file)}.new`;
  try {
    rmSync(unfinished, { force: true });
    // By the database itself: a program that opens its file once more, and closes it, loses its lock.
    db.prepare('VACUUM INTO ?').run(unfinished);
    renameSync(unfinished, copyOf(file));
  } catch (error) {
    if (isDamage(error)) throw error;
    console.error('[sandbox] the games have no new copy:', error);
  }
};

interface Opened {
  readonly db: Database;
  /** What has been since it was made is lost. */
  readonly isCopy: boolean;
  /** Makes a new one, unless there is damage: then the older one stays. */
  readonly keepCopy: () => void;
}

/** `open` raises when it can't read the file. */
export const openWithCopy = (file: string, open: (file: string) => Database): Opened => {
  const opened = openSound(file, open);
  return {
    ...opened,
    keepCopy: () => {
      try {
        keepCopy(opened.db, file);
      } catch (error) {
        console.error('[sandbox] the games are damaged, and keep their older copy:', error);
      }
    },
  };
};

const openSound = (file: string, open: (file: string) => Database): Omit<Opened, 'keepCopy'> => {
  const openNow = (): Database => {
    const db = open(file);
    try {
      keepCopy(db, file);
      return db;
    } catch (error) {
      db.close();
      throw error;
    }
  };
  const hasCopy = isThere(copyOf(file));
  const isGone = !isThere(file) && hasCopy;
  if (isGone) takeCopy(file);
  try {
    return { db: insist(openNow), isCopy: isGone };
  } catch (error) {
    if (!isDamage(error)) throw error;
    const mended = `${file}.mended`;
    for (const ending of endings) rmSync(mended + ending, { force: true });
    const isMended = mend(file, mended, open);
    setAside(file);
    if (isMended) renameSync(mended, file);
    else if (hasCopy) takeCopy(file);
    return { db: openNow(), isCopy: !isMended && hasCopy };
  }
};
