import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { replaceProfileInSave } from './profile.ts';

test("of a profile in the save's folder, only what the page has stored is taken over, and only once", () => {
  const home = mkdtempSync(path.join(tmpdir(), 'profile-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const [old, profile] = [path.join(home, 'old'), path.join(home, 'new')];
  const store = (setting: string) => {
    const storage = path.join(old, 'Default', 'Local Storage');
    for (const folder of [storage, path.join(old, 'WidevineCdm')]) mkdirSync(folder, { recursive: true });
    writeFileSync(path.join(storage, setting), '');
    writeFileSync(path.join(old, 'Default', 'Preferences'), '{}');
    symlinkSync(home, path.join(storage, 'link'), 'junction');
  };
  const list = () => readdirSync(home, { recursive: true, withFileTypes: true }).filter((entry) => !entry.isDirectory());
  for (const setting of ['ours', 'theirs']) {
    store(setting);
    replaceProfileInSave(old, profile);
    expect(list().map(({ parentPath, name }) => path.join(parentPath, name))).toEqual([
      path.join(profile, 'Default', 'Local Storage', 'ours'),
    ]);
  }
});

test("a folder of the player's own stays, even if it has the name of an old profile", () => {
  const home = mkdtempSync(path.join(tmpdir(), 'profile-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const notes = path.join(home, 'browser', 'notes.txt');
  mkdirSync(path.dirname(notes));
  writeFileSync(notes, '');
  replaceProfileInSave(path.dirname(notes), path.join(home, 'new'));
  expect(existsSync(notes)).toBe(true);
});
