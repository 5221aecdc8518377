import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { cipherSettings, createSaveCipher } from '../saveCipher.ts';
import { openSaveFileReadOnly } from '../saveFiles.ts';
import { createSaveBackup, pruneOldBackups } from './saveBackups.ts';

const cipher = createSaveCipher(cipherSettings);
let slotDir: string;
let backupDir: string;
beforeEach(() => {
  slotDir = mkdtempSync(path.join(tmpdir(), 'backups-'));
  backupDir = path.join(slotDir, 'backups');
});
afterEach(() => rmSync(slotDir, { recursive: true }));

test('when there are too many backups, the oldest are deleted, whatever their schema version', () => {
  const newestFirst = [
    'game_state.schema1.20260301T120000000.wlbak',
    'game_state.schema2.20260228T235959999-10.wlbak',
    'game_state.schema2.20260228T235959999-9.wlbak',
    'game_state.schema3.20260228T235959999.wlbak',
  ];
  const others = ['game_state.replaced-20200101T000000000.wldb', 'game_state.schema1.20200101T000000000.wlbak.tmp'];
  mkdirSync(backupDir);
  for (const name of [...newestFirst, ...others]) writeFileSync(path.join(backupDir, name), '');
  expect(pruneOldBackups(backupDir, -1)).toEqual([]);
  expect(pruneOldBackups(backupDir, 2)).toEqual(newestFirst.slice(2));
  expect(readdirSync(backupDir).sort()).toEqual([...newestFirst.slice(0, 2), ...others].sort());
});

test('the sixth backup replaces the oldest, even when all are made within one millisecond', () => {
  const sourcePath = path.join(slotDir, 'game_state.db');
  const db = new Sqlite(sourcePath);
  db.exec('PRAGMA journal_mode = WAL; CREATE TABLE user_status (id)');
  db.close();
  const now = () => new Date(2026, 0, 31, 9, 45, 0, 123).getTime();
  const results = Array.from({ length: 6 }, () =>
    createSaveBackup({ sourcePath, slotDir, schemaVersion: 1, cipher, openDb: openSaveFileReadOnly, now }),
  );
  const first = 'game_state.schema1.20260131T094500123.wlbak';
  expect(results.map((result) => result.ok && result.pruned)).toEqual([[], [], [], [], [], [first]]);
  expect(readdirSync(backupDir).at(-1)).toBe('game_state.schema1.20260131T094500123-5.wlbak');
  expect(readdirSync(slotDir)).toEqual(['backups', 'game_state.db']);
});
