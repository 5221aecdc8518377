import { copyFileSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { checkSaveFile } from '../saveChecks.ts';
import { openSaveFileReadOnly } from '../saveFiles.ts';
import { atomicReplace } from './atomicReplace.ts';
import { recoverSlotSave } from './recoverFromInterruptedMigration.ts';

let root: string;
let slotDir: string;
const at = (name: string): string => path.join(slotDir, name);

beforeAll(() => {
  root = mkdtempSync(path.join(tmpdir(), 'recovery-'));
  const db = new Sqlite(path.join(root, 'sound.db'));
  db.exec(`PRAGMA journal_mode = WAL;
    CREATE TABLE user_status (id INTEGER PRIMARY KEY, active_mission_json, active_mission_phase, save_schema_version);
    CREATE TABLE hired_employees (id); CREATE TABLE owned_aircraft (id);
    INSERT INTO user_status VALUES (1, NULL, 'IDLE', 1);`);
  db.close();
});
beforeEach(() => {
  slotDir = mkdtempSync(path.join(root, 'slot-'));
});
afterAll(() => rmSync(root, { recursive: true }));

const writeSave = (name: string): void => copyFileSync(path.join(root, 'sound.db'), at(name));

const live = 'game_state.db';
const previous = 'game_state.pre-migration.77-1.db';
const second = 'game_state.pre-migration.77-2.db';
const litter = ['game_state.migrating.77-1.db', 'game_state.backup-src.77-1.db', 'game_state.backup-verify.77-1.db-wal'];

test.each<[sound: string[], spoilt: string[], outcome: string, left: string[]]>([
  [[live], [], 'noAction', [live]],
  [[live], litter, 'discardedTemp', [live]],
  [[live, previous], litter, 'clearedStalePreMigration', [live]],
  [[previous], litter, 'restoredOriginal', [live]],
  [[previous], [live], 'recoveryRequired', [live, previous]],
  [[], [previous], 'recoveryRequired', [previous]],
  [[live, previous, second], litter, 'recoveryRequired', [live, previous, second]],
])(
  'after an interrupted migration, the intact save is put back, unless it is unclear which file holds it (intact files: %j, damaged files: %j, result: %s, files left: %j)',
  (sound, spoilt, outcome, left) => {
    for (const name of sound) writeSave(name);
    for (const name of spoilt) writeFileSync(at(name), 'half written');
    const result = recoverSlotSave({ slotDir, openDb: openSaveFileReadOnly });
    expect(result.ok ? result.action : result.code).toBe(outcome);
    expect(readdirSync(slotDir)).toEqual(left);
  },
);

test('when the migrated copy is damaged or missing, the old save is put back', () => {
  writeSave(live);
  writeFileSync(at('wrong'), 'no database');
  const result = atomicReplace(at(live), at('wrong'), at(previous), openSaveFileReadOnly, 1);
  expect(result).toMatchObject({ ok: false, code: 'integrityCheckFailed' });
  expect(checkSaveFile(at(live), openSaveFileReadOnly)).toEqual({ ok: true });
  const missing = atomicReplace(at(live), at('missing'), at(previous), openSaveFileReadOnly, 1);
  expect(missing).toMatchObject({ ok: false, code: 'atomicReplaceFailed' });
  expect(checkSaveFile(at(live), openSaveFileReadOnly)).toEqual({ ok: true });
});
