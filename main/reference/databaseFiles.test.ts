/*
 * Checks which paths createDatabaseFiles returns for an installed program and for the project
 * folder. The tests work on real files in a temporary folder made for each of them. Short texts
 * stand for databases, because the code under test only looks whether a file exists and copies its
 * bytes.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createDatabaseFiles } from './databaseFiles.ts';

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
  return createDatabaseFiles({ packaged, folders });
};

test('an installed program reads its resources, the project folder its own DB, then that of the working folder', () => {
  vi.spyOn(process, 'cwd').mockReturnValue(place('working'));
  ship('working', 'items.db');
  expect(files(false).getMasterDbPath('items.db')).toBe(place('working', 'DB', 'items.db'));
  ship('application', 'items.db');
  expect(files(false).getMasterDbPath('items.db')).toBe(place('application', 'DB', 'items.db'));

  // Silences the message and records it, so that its exact wording can be checked below.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const missing = place('resources', 'DB', 'items.db');
  expect(files(true).getMasterDbPath('items.db')).toBe(missing);
  expect(log).toHaveBeenCalledWith(`[DB] "items.db" not found (packaged=true). Searched:\n  ${missing}`);
});

test('an installed program learns aircraft in a copy that no update replaces', () => {
  const name = 'aircraft_matching.db';
  // Nothing is shipped yet: the shipped path is returned all the same, and no copy appears in the
  // user-data folder.
  expect(files(true).getWritableMatchingDbPath()).toBe(place('resources', 'DB', name));
  expect(existsSync(place('userData', name))).toBe(false);

  ship('resources', name, 'first');
  expect(files(true).getWritableMatchingDbPath()).toBe(place('userData', name));
  // Plays the part of an update. The copy made from the first text exists by now, so it is
  // returned unread and keeps that text.
  ship('resources', name, 'second');
  expect(files(true).getWritableMatchingDbPath()).toBe(place('userData', name));
  expect(readFileSync(place('userData', name), 'utf8')).toBe('first');

  // In the project folder the shipped file itself is used, without a copy.
  ship('application', name);
  expect(files(false).getWritableMatchingDbPath()).toBe(place('application', 'DB', name));
});
