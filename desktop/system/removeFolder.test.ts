import { existsSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { removeFolder } from './removeFolder.ts';

test.runIf(process.platform === 'win32')(
  'when another program has a file open, the rest of the folder is deleted and the error names this file',
  async () => {
    const folder = mkdtempSync(path.join(tmpdir(), 'held-'));
    const held = path.join(folder, 'a/b/c/held.db');
    mkdirSync(path.dirname(held), { recursive: true });
    for (const name of ['a/before', 'a/b/later', 'last']) writeFileSync(path.join(folder, name), '');
    const db = new Sqlite(held);
    await expect(removeFolder(folder)).rejects.toThrow(`hold ${held}`);
    expect(existsSync(path.join(folder, 'last'))).toBe(false);
    db.close();
    await removeFolder(folder);
    expect(existsSync(folder)).toBe(false);
  },
);
