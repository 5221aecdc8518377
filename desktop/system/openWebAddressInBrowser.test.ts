import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { browserCommands, openExternal } from './openWebAddressInBrowser.ts';

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'browser-'));
  vi.stubEnv('PATH', folder);
  installProgram('chromium', 'exit 1');
  vi.stubEnv('CHROME_PATH', path.join(folder, 'chromium'));
});

afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

const installProgram = (name: string, script: string): void => {
  writeFileSync(path.join(folder, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
};

test.runIf(process.platform === 'linux')('a web address is opened by the first program that can open it', async () => {
  const seen = path.join(folder, 'seen');
  installProgram('xdg-open', 'exit 3');
  installProgram('gio', `for part in "$@"; do echo "$part"; done > '${seen}'`);
  const address = "https://example.com/?text=one+two&then=$(reboot);`reboot`|'%20";
  await openExternal(address);
  // On a busy computer, `openExternal` can return before the programs have run.
  await vi.waitFor(() => expect(readFileSync(seen, 'utf8')).toBe(`open\n${new URL(address).href}\n`));
});

test.runIf(process.getuid?.() === 0)(
  'if the game runs as root, it opens web addresses in Chromium after the usual programs have failed',
  async () => {
    const seen = path.join(folder, 'seen');
    installProgram('xdg-open', '/bin/sleep 4; exit 1');
    installProgram('chromium', `echo "$@" > '${seen}'`);
    await openExternal('https://example.com/');
    await vi.waitFor(() => expect(readFileSync(seen, 'utf8')).toBe('--no-sandbox https://example.com/\n'));
  },
);

test.runIf(process.platform === 'linux')('opening a web address fails when there is no program for it', async () => {
  await expect(openExternal('https://example.com/')).rejects.toThrow('NO_BROWSER_STARTED');
});

test.each(['file:///etc/passwd', 'javascript:alert(1)', '--version', 'C:\\Windows\\notepad.exe'])(
  "the address %s isn't opened, because it isn't a web address",
  async (url) => {
    await expect(openExternal(url)).rejects.toThrow();
  },
);

test.each(['win32', 'darwin', 'linux'] as const)('on %s a web address is opened without a shell', (platform) => {
  for (const [program, ...args] of browserCommands(platform, 'https://example.com/')) {
    expect(program).not.toMatch(/cmd|sh$|start$/);
    expect(args.at(-1)).toBe('https://example.com/');
  }
});
