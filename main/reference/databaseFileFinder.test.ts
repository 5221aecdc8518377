/*
 * Checks which database paths the finder returns, using real files in a temporary folder that is
 * made anew for each test. Plain text is enough for the catalogues, but the matching database has
 * to be real SQLite with the right table, because the finder opens and checks it before use.
 * `files` builds a new finder on every call, so only the files on disk carry over from one step to
 * the next.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createDatabaseFileFinder } from './databaseFileFinder.ts';

let root: string;
const place = (...names: string[]) => path.join(root, ...names);
const ship = (folder: string, name: string, text = 'shipped') => {
  mkdirSync(place(folder, 'DB'), { recursive: true });
  writeFileSync(place(folder, 'DB', name), text);
};

beforeEach(() => {
  root = mkdtempSync(path.join(tmpdir(), 'shipped-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  mkdirSync(place('userData'));
});

const files = (packaged: boolean) => {
  const folders = { application: place('application'), resources: place('resources'), userData: place('userData') };
  return createDatabaseFileFinder({ packaged, folders });
};

test('an installed game reads its databases from its resources folder, and a game under development from the project folder', () => {
  // Replaces the real working folder, which is the second place searched during development.
  // Shipping there first and to the application folder afterwards shows that the latter wins.
  vi.spyOn(process, 'cwd').mockReturnValue(place('working'));
  ship('working', 'items.db');
  expect(files(false).getMasterDbPath('items.db')).toBe(place('working', 'DB', 'items.db'));
  ship('application', 'items.db');
  expect(files(false).getMasterDbPath('items.db')).toBe(place('application', 'DB', 'items.db'));

  const log = vi.spyOn(console, 'error').mockReturnValue();
  const missing = place('resources', 'DB', 'items.db');
  expect(files(true).getMasterDbPath('items.db')).toBe(missing);
  expect(log).toHaveBeenCalledWith(`[DB] "items.db" not found (packaged=true). Searched:\n  ${missing}`);
});

const name = 'aircraft_matching.db';
/**
 * The old file is removed first, since CREATE TABLE would fail on an existing table. The finder
 * selects all six columns, so they must exist, though only the title is filled.
 */
const shipMatching = (title: string, file = place('resources', 'DB', name)) => {
  mkdirSync(path.dirname(file), { recursive: true });
  rmSync(file, { force: true });
  const db = new Sqlite(file);
  db.exec('CREATE TABLE aircraft_matching (title, atcType, atcModel, aircraft_id, snapshot_id, capturedAt)');
  db.prepare('INSERT INTO aircraft_matching (title) VALUES (?)').run(title);
  db.close();
};
const readTitle = (packaged = true) => {
  const db = new Sqlite(files(packaged).getWritableMatchingDbPath(), { readonly: true });
  try {
    return db.prepare('SELECT title FROM aircraft_matching').pluck().get();
  } finally {
    db.close();
  }
};

test("an installed game copies the database that assigns the simulator's aircraft to aircraft types, and updates don't replace the copy", () => {
  // With nothing shipped there is nothing to copy, so the shipped path comes back although no file
  // is there.
  expect(files(true).getWritableMatchingDbPath()).toBe(place('resources', 'DB', name));
  expect(existsSync(place('userData', name))).toBe(false);

  shipMatching('first');
  expect(files(true).getWritableMatchingDbPath()).toBe(place('userData', name));
  shipMatching('second');
  expect(readTitle()).toBe('first');

  shipMatching('learnt', place('application', 'DB', name));
  expect(files(false).getWritableMatchingDbPath()).toBe(place('application', 'DB', name));
  expect(readTitle(false)).toBe('learnt');
});

// Each case fails at another point. The empty file opens as a database without the table, the
// folder can't be opened, and the 9000 letters have no SQLite header. In the last case, bytes 4096
// to 8191 are overwritten, so the header on the first page stays intact and the damage lies in the
// table's data.
test.each<[string, (copy: string) => void]>([
  ['emptied', (copy) => writeFileSync(copy, '')],
  ['replaced by a folder', (copy) => mkdirSync(copy)],
  ['not a database', (copy) => writeFileSync(copy, 'x'.repeat(9000))],
  [
    'damaged in its second page',
    (copy) => writeFileSync(copy, readFileSync(place('resources', 'DB', name)).fill(65, 4096, 8192)),
  ],
])(
  "if the database that assigns the simulator's aircraft to aircraft types is damaged, the original one replaces it (the database is %s)",
  (_, damage) => {
    shipMatching('shipped');
    // No copy exists yet, so the damage itself creates the file or folder that the finder must
    // replace.
    damage(place('userData', name));
    expect(readTitle()).toBe('shipped');

    // During development the replacement comes from the known database beside the damaged one, not
    // from the resources folder.
    shipMatching('known', place('application', 'DB', 'aircraft_matching.known.db'));
    damage(place('application', 'DB', name));
    expect(readTitle(false)).toBe('known');
  },
);
