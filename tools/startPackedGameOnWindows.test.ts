import { spawnSync } from 'node:child_process';
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';

const createFolder = () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'start-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const place = (name: string) => path.join(folder, name);
  copyFileSync('tools/startPackedGameOnWindows.mjs', place('start.mjs'));
  mkdirSync(place('dist/main'), { recursive: true });
  writeFileSync(place('dist/main/main.js'), "require('node:fs').writeFileSync(__dirname + '/started', process.argv[2])");
  writeFileSync(place('needed.txt'), 'needed.txt\nother.js');
  const start = () => spawnSync(process.execPath, [place('start.mjs'), 'argument'], { encoding: 'utf8' });
  return { place, start };
};

test('the packed game starts as soon as each file that it needs is there and can be opened', async () => {
  const { place, start } = createFolder();
  expect(start()).toMatchObject({ status: 1, stderr: expect.stringMatching(/ENOENT.*other\.js/) });
  if (process.platform !== 'win32') {
    // A socket exists, but can't be opened, like a file that a virus scanner holds on Windows.
    const socket = createServer().listen(place('other.js'));
    await vi.waitFor(() => expect(socket.listening).toBe(true));
    expect(start()).toMatchObject({ status: 1, stderr: expect.stringMatching(/ENXIO.*other\.js/) });
    await new Promise((resolve) => socket.close(resolve));
  }
  writeFileSync(place('other.js'), '');
  expect(start()).toMatchObject({ status: 0, stderr: '' });
  await vi.waitFor(() => expect(readFileSync(place('dist/main/started'), 'utf8')).toBe('argument'));
});
