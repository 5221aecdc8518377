import fs, { chmodSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { copyFolder } from '../testFolderCopier.ts';
import type { SaveDatabaseAccess } from './saveDatabaseAccess.ts';
import { CURRENT_SAVE_SCHEMA_VERSION } from './saveSchemaVersion.ts';
import { createTemporarySave, type TemporarySave } from './testSave.ts';

const isRoot = process.getuid?.() === 0;
let save: TemporarySave;
/** A copy of the save folder as a killed program leaves it. */
let killed: string;

const write = (run: SaveDatabaseAccess, state: string): void => {
  run
    .getGameStateDb()
    .prepare('INSERT OR REPLACE INTO user_status (id, company_name, save_schema_version) VALUES (1, ?, ?)')
    .run(state, CURRENT_SAVE_SCHEMA_VERSION);
  run.getFlightLogDb().prepare('INSERT INTO transaction_log (type) VALUES (?)').run(state);
};

const read = (run: SaveDatabaseAccess) => ({
  game: run.getGameStateDb().prepare('SELECT company_name FROM user_status').pluck().get(),
  log: run.getFlightLogDb().prepare('SELECT type FROM transaction_log ORDER BY id DESC').pluck().get(),
});

beforeAll(() => {
  // The other user might not be allowed to read the project's folder, so the database's library is loaded first.
  new Sqlite(':memory:').close();
  // Root can read every file, even an "unreadable" one, so the test runs as another user.
  if (isRoot) process.seteuid?.(65_534);
  save = createTemporarySave();
  killed = path.join(save.userData, 'killed');
  const first = save.start();
  write(first, 'sealed');
  first.finalizeAllSaves();
  const second = save.start();
  write(second, 'newest');
  copyFolder(save.saveDir, killed);
  second.finalizeAllSaves();
});
afterAll(() => {
  // This comes first, because the next test files run in the same process, and would fail as another user.
  if (isRoot) process.seteuid?.(0);
  save.remove();
});

const damages: Readonly<Record<string, (file: string) => void>> = {
  'cut short': (file) => {
    const content = readFileSync(file);
    writeFileSync(file, content.subarray(0, content.length * 0.6));
  },
  'changed in one byte': (file) => {
    const content = readFileSync(file);
    const at = Math.floor(content.length / 2);
    writeFileSync(file, content.fill((content[at] ?? 0) ^ 0x55, at, at + 1));
  },
  'cut to 99 bytes': (file) => writeFileSync(file, readFileSync(file).subarray(0, 99)),
  emptied: (file) => writeFileSync(file, ''),
  unreadable: (file) => chmodSync(file, 0),
  'a folder': (file) => {
    rmSync(file);
    mkdirSync(file);
  },
};

const files = ['game_state', 'flight_log'].flatMap((name) =>
  ['.db', '.db-wal', '.db-shm', '.wldb'].map((ending) => name + ending),
);

test.each(files.flatMap((file) => Object.keys(damages).map((damage) => [file, damage] as const)))(
  'when one file of the save is damaged, the program opens the newest save that can still be read (file: %s, damage: %s)',
  (file, damage) => {
    save.close();
    rmSync(save.saveDir, { recursive: true });
    copyFolder(killed, save.saveDir);
    damages[damage]?.(path.join(save.saveDir, file));

    const run = save.start();
    const found = read(run);
    const [damaged, other] = file.startsWith('game') ? [found.game, found.log] : [found.log, found.game];
    expect(other).toBe('newest');
    expect(/-shm|wldb/.test(file) ? ['newest'] : ['newest', 'sealed']).toContain(damaged);
    run.finalizeAllSaves();
    expect(read(save.start())).toEqual(found);
  },
);

const onFullDisk = (work: () => void): void => {
  const write = vi.spyOn(fs, 'writeFileSync').mockImplementation(() => {
    throw new Error('ENOSPC');
  });
  syncBuiltinESMExports();
  try {
    work();
  } finally {
    write.mockRestore();
    syncBuiltinESMExports();
  }
};

test.each([
  [
    'game_state.wldb',
    () => {
      const readFile = fs.readFileSync;
      vi.spyOn(fs, 'readFileSync').mockImplementation((file, options) => {
        if (String(file).endsWith('game_state.wldb')) throw Object.assign(new Error('EIO: i/o error'), { syscall: 'read' });
        return readFile(file, options);
      });
      syncBuiltinESMExports();
    },
  ],
  [
    'game_state.db',
    () => {
      vi.spyOn(Sqlite.prototype, 'prepare').mockImplementation(() => {
        throw new Sqlite.SqliteError('disk I/O error', 'SQLITE_IOERR_READ');
      });
    },
  ],
])("if a disk error makes %s unreadable, the program doesn't start, and the error names the file", (file, failToRead) => {
  save.close();
  rmSync(save.saveDir, { recursive: true });
  copyFolder(killed, save.saveDir);
  if (file.endsWith('.wldb')) save.start().finalizeAllSaves();
  const run = save.start();
  failToRead();
  try {
    expect(run.ensureCanonicalSaveDir).toThrow(expect.objectContaining({ file: path.join(save.saveDir, file) }));
  } finally {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  }
  expect(read(save.start())).toEqual({ game: 'newest', log: 'newest' });
});

test("only one copy of a damaged save is kept, even if the program first fails to start because it can't read a package", () => {
  save.close();
  rmSync(save.saveDir, { recursive: true });
  copyFolder(killed, save.saveDir);
  damages['cut short']?.(path.join(save.saveDir, 'flight_log.db'));
  rmSync(path.join(save.saveDir, 'flight_log.db-wal'));
  const readFile = fs.readFileSync;
  vi.spyOn(fs, 'readFileSync').mockImplementation((file, options) => {
    if (String(file).endsWith('flight_log.wldb')) throw Object.assign(new Error('EIO: i/o error'), { syscall: 'read' });
    return readFile(file, options);
  });
  syncBuiltinESMExports();
  try {
    expect(save.start().ensureCanonicalSaveDir).toThrow('EIO');
  } finally {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  }
  const copies = () => (existsSync(path.join(save.saveDir, 'backups')) ? readdirSync(path.join(save.saveDir, 'backups')) : []);
  expect(copies()).toEqual([]);
  expect(read(save.start()).game).toBe('newest');
  expect(copies()).toHaveLength(1);
});

test('no saved data is lost when the disk is full, whether the program is closing or starting', () => {
  save.close();
  rmSync(save.saveDir, { recursive: true });
  copyFolder(killed, save.saveDir);
  const run = save.start();
  write(run, 'last');
  onFullDisk(run.finalizeAllSaves);
  expect(existsSync(path.join(save.saveDir, 'game_state.db'))).toBe(true);
  const next = save.start();
  expect(read(next)).toEqual({ game: 'last', log: 'last' });
  next.finalizeAllSaves();

  onFullDisk(() => expect(() => save.start().getGameStateDb()).toThrow('ENOSPC'));
  expect(read(save.start())).toEqual({ game: 'last', log: 'last' });
});

test('the program starts even if a database and its package are both empty', () => {
  save.close();
  rmSync(save.saveDir, { recursive: true });
  copyFolder(killed, save.saveDir);
  rmSync(path.join(save.saveDir, 'game_state.db-wal'));
  for (const ending of ['db', 'wldb']) writeFileSync(path.join(save.saveDir, `game_state.${ending}`), '');
  expect(read(save.start()).log).toBe('newest');
});
