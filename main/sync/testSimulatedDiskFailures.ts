/**
 * For tests: controls the disk of a program that runs within the test. When the disk is full, the program can write neither files
 * nor databases. A power cut takes away what hasn't been flushed.
 */
import fs, { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { onTestFinished, vi } from 'vitest';

const writers = ['openSync', 'writeFileSync', 'copyFileSync'] as const;
/** The lowest value of the pragma `synchronous` with which SQLite flushes its `-wal` file at each commit. */
const FULL = 2;

/** Lets the test fill the disk and cut the power. To be called before the program starts. */
export const simulateDiskFailures = () => {
  /** The folder that is full, or null while there is room. */
  let fullFolder: string | null = null;
  const isFull = (place: unknown) => fullFolder !== null && String(place).startsWith(fullFolder);
  const databases = new Set<Database>();
  const readPragma = Sqlite.prototype.pragma;
  const limit = (db: Database) => readPragma.call(db, `query_only = ${isFull(db.name) ? 'ON' : 'OFF'}`);
  /** What each file held before it was replaced. Until its folder is flushed, a power cut may bring the old content back. */
  const replaced = new Map<string, Buffer | null>();
  const folders = new Map<number, string>();
  const { renameSync, fsyncSync, statfsSync } = fs;
  // The program calls `pragma` on each database that it opens, so this spy finds them all.
  const spies = [
    vi.spyOn(Sqlite.prototype, 'pragma').mockImplementation(function (this: Database, ...args) {
      databases.add(this);
      limit(this);
      return readPragma.apply(this, args);
    }),
    ...writers.map((name) => {
      const write: (...args: never[]) => unknown = fs[name];
      return vi.spyOn(fs, name).mockImplementation(((...args: never[]) => {
        const [from, to] = args;
        const isRead = name === 'openSync' && (to === undefined || to === 'r');
        if (!isRead && isFull(name === 'copyFileSync' ? to : from)) {
          throw Object.assign(new Error('ENOSPC: no space left on device'), { code: 'ENOSPC', syscall: 'write' });
        }
        const answer = write(...args);
        if (name === 'openSync') folders.set(Number(answer), String(from));
        return answer;
      }) as never);
    }),
    vi.spyOn(fs, 'statfsSync').mockImplementation(((place: string) => ({
      ...statfsSync(place),
      ...(fullFolder !== null && { bavail: 0 }),
    })) as never),
    vi.spyOn(fs, 'renameSync').mockImplementation((from, to) => {
      const file = String(to);
      if (file.endsWith('.json') && !replaced.has(file)) replaced.set(file, existsSync(file) ? readFileSync(file) : null);
      renameSync(from, to);
    }),
    vi.spyOn(fs, 'fsyncSync').mockImplementation((file) => {
      fsyncSync(file);
      for (const name of replaced.keys()) if (path.dirname(name) === folders.get(file)) replaced.delete(name);
    }),
  ];
  syncBuiltinESMExports();
  const setFull = (folder: string | null) => {
    fullFolder = folder;
    for (const db of databases) {
      if (db.open) limit(db);
      else databases.delete(db);
    }
  };
  /** Takes away from `copy` what a power cut would lose. `copy` must have been made of `folder` at the moment of the cut. */
  const forgetUnflushed = (folder: string, copy: string) => {
    const inCopy = (file: string) => path.join(copy, path.relative(folder, file));
    const isThere = (file: string) => file.startsWith(folder + path.sep);
    for (const db of databases) {
      const isFlushed = !db.open || Number(readPragma.call(db, 'synchronous', { simple: true })) >= FULL;
      if (!isFlushed && isThere(db.name)) rmSync(inCopy(`${db.name}-wal`), { force: true });
    }
    for (const [file, before] of replaced) {
      if (!isThere(file)) continue;
      if (before) writeFileSync(inCopy(file), before);
      else rmSync(inCopy(file), { force: true });
    }
  };
  onTestFinished(() => {
    setFull(null);
    for (const spy of spies) spy.mockRestore();
    syncBuiltinESMExports();
  });
  return { setFull, forgetUnflushed };
};
