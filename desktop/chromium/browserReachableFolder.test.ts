import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findBrowserReachableFolder } from './browserReachableFolder.ts';

test("a browser from a snap package can't reach hidden folders, so its data are stored in a visible folder", () => {
  const home = mkdtempSync(path.join(tmpdir(), 'snap-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const write = (name: string, text: string) => {
    writeFileSync(path.join(home, name), text);
    return path.join(home, name);
  };
  const hidden = path.join(home, '.config', 'Wingloom');
  const caller = write('chromium-browser', '#!/bin/sh\nexec /snap/bin/chromium "$@"\n');
  const found = findBrowserReachableFolder(caller, hidden, home);
  expect(path.relative(home, found)).toMatch(/^snap.chromium.common.wingloom-\w+$/);
  expect(existsSync(path.join(home, 'snap'))).toBe(false);
  expect(findBrowserReachableFolder('/snap/bin/chromium', hidden, home)).toBe(found);
  expect(findBrowserReachableFolder('/snap/bin/chromium', `${hidden} 2`, home)).not.toBe(found);
  expect(findBrowserReachableFolder(write('chromium', '#!/bin/sh\nexec /usr/lib/chromium/chromium "$@"\n'), hidden, home)).toBe(
    hidden,
  );
});
