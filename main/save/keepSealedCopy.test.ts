import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { keepSealedCopy } from './keepSealedCopy.ts';
import { createTemporarySave } from './testSave.ts';

test('of the copies of damaged saves, only the five newest are kept, even if the clock was wrong', () => {
  const save = createTemporarySave();
  onTestFinished(save.remove);
  mkdirSync(save.saveDir);
  const dbPath = path.join(save.saveDir, 'game_state.db');
  for (const file of [dbPath, `${dbPath}-wal`]) writeFileSync(file, 'the player’s career');
  const keep = (why: 'damaged' | 'replaced', day: number) => keepSealedCopy(save, dbPath, why, Date.UTC(2026, 0, day));
  keep('replaced', 1);
  for (const day of [10, 11, 12, 13, 14, 15, 2]) keep('damaged', day);

  const names = readdirSync(path.join(save.saveDir, 'backups'));
  const days = names.map((name) => name.replace(/^game_state\.|-202601|T0+|\.wldb/g, ''));
  const newest = ['damaged02', 'damaged12', 'damaged13', 'damaged14', 'damaged15', 'replaced01'];
  expect(days).toEqual(newest.flatMap((day) => [day, `${day}-wal`]));
  expect(save.cipher.decryptBuffer(readFileSync(path.join(save.saveDir, 'backups', names[0] ?? ''))).toString()).toContain(
    'career',
  );
});
