import { type ChildProcess, fork } from 'node:child_process';
import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { writeBackendAddressFile } from './backendAddressFile.ts';
import { findBackendAddress, startFlight } from './startFlight.ts';

const once = (program: ChildProcess, event: string) => new Promise<unknown>((resolve) => program.once(event, resolve));

test('if the game starts the backend again, the backend keeps its address', async () => {
  const home = mkdtempSync(path.join(tmpdir(), 'wl-home-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  vi.stubEnv('HOME', home).stubEnv('USERPROFILE', home);
  // Port 0 stands for any free port. The usual one could be taken by another game before the backend starts again.
  writeBackendAddressFile({ game: process.pid, address: 'http://127.0.0.1:0' });
  const start = async () => {
    const program = fork(path.join(import.meta.dirname, 'main.ts'), { silent: true });
    onTestFinished(() => void program.kill('SIGKILL'));
    return { program, told: await once(program, 'message') };
  };
  const { program, told } = await start();
  const address = findBackendAddress(home) ?? '';
  expect(told).toEqual({ port: Number(new URL(address).port), key: new URL(address).hash.slice(1) });
  const { report } = await startFlight({ from: 'RKSI', to: 'RKPC' }, address);
  if (process.platform !== 'win32') expect(statSync(path.join(home, '.wingloom', 'simulator')).mode & 0o077).toBe(0);

  program.kill('SIGKILL');
  await once(program, 'exit');
  const next = await start();
  expect(findBackendAddress(home)).toBe(address);
  expect(await report()).toMatchObject({ connected: true });

  next.program.disconnect();
  expect(await once(next.program, 'exit')).toBe(0);
});
