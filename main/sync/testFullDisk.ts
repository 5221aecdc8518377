/** For tests: a disk on which the program can write nothing more, neither files nor into its databases. */
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import Sqlite, { type Database } from 'better-sqlite3';
import { onTestFinished, vi } from 'vitest';

const writers = ['openSync', 'writeFileSync', 'copyFileSync'] as const;

/** To be called before the program starts. */
export const watchDisk = () => {
  /** Null while there is room. */
  let fullFolder: string | null = null;
  const isFull = (place: unknown) => fullFolder !== null && String(place).startsWith(fullFolder);
  const databases = new Set<Database>();
  const readPragma = Sqlite.prototype.pragma;
  const limit = (db: Database) => readPragma.call(db, `query_only = ${isFull(db.name) ? 'ON' : 'OFF'}`);
  // The program sets one for each database that it opens.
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
        return write(...args);
      }) as never);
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
  onTestFinished(() => {
    setFull(null);
    for (const spy of spies) spy.mockRestore();
    syncBuiltinESMExports();
  });
  return { setFull };
};
