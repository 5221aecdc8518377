import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { noteLostRows, readLostRows } from './lostRows.ts';
import { createTemporarySave } from './testSave.ts';

test('a note of lost flights that is damaged itself may mean any history', () => {
  const { userData, remove } = createTemporarySave();
  onTestFinished(remove);
  const log = path.join(userData, 'flight_log.db');
  expect(readLostRows(log)).toEqual([]);
  noteLostRows(log, ['gacha_log']);
  expect(readLostRows(log)).toEqual(['gacha_log']);
  for (const damaged of ['', '["gacha_log"', '["gachb_log"]']) {
    writeFileSync(path.join(userData, 'flight_log.lost.json'), damaged);
    expect(readLostRows(log), damaged).toEqual(expect.arrayContaining(['flight_log', 'transaction_log', 'gacha_log']));
  }
});
