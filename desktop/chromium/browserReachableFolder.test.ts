import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findProfilesFolder } from './browserReachableFolder.ts';

test("a browser's profile is outside the save's folder, and in a visible folder if the browser is from a snap package", () => {
  const home = mkdtempSync(path.join(tmpdir(), 'snap-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const write = (name: string, text: string) => {
    writeFileSync(path.join(home, name), text);
    return path.join(home, name);
  };
  const find = (program: string, save = 'save') => path.relative(home, findProfilesFolder(program, save, {}, home));
  const found = find(write('chromium-browser', '#!/bin/sh\nexec /snap/bin/chromium "$@"\n'));
  expect(found).toMatch(/^snap.chromium.common.wingloom-\w+$/);
  expect(find('/snap/bin/chromium')).toBe(found);
  expect(find('/snap/bin/chromium', 'other save')).not.toBe(found);
  expect(find(write('chromium', '#!/bin/sh\nexec /usr/lib/chromium/chromium "$@"\n'))).toMatch(/^.local.state.wingloom-\w+$/);
});
