import { chmodSync, existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { writeFileAtomicSync } from './writeFileAtomic.ts';

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'atomic-'));
});

afterEach(() => rmSync(folder, { recursive: true }));

test('an atomic write replaces the old content, even of a read-only file, and leaves no other file behind', () => {
  const file = path.join(folder, 'state.json');
  writeFileAtomicSync(file, 'a long old content');
  chmodSync(file, 0o400);
  writeFileAtomicSync(file, Uint8Array.of(110, 101, 119));
  expect(readFileSync(file, 'utf8')).toBe('new');
  expect(readdirSync(folder)).toEqual(['state.json']);
});

test('a failed atomic write throws its error, and leaves no temporary file', () => {
  // A folder can't be replaced by a file, so the last step of the write fails.
  const taken = path.join(folder, 'taken');
  mkdirSync(path.join(taken, 'inner'), { recursive: true });
  expect(() => writeFileAtomicSync(taken, 'text')).toThrow(/EISDIR|ENOTEMPTY|EPERM|EEXIST/);
  expect(readdirSync(folder)).toEqual(['taken']);

  expect(() => writeFileAtomicSync(path.join(folder, 'missing', 'file'), 'text')).toThrow('ENOENT');
  expect(existsSync(path.join(folder, 'missing'))).toBe(false);
});
