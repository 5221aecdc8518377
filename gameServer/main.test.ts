import { type ChildProcess, fork } from 'node:child_process';
import { mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createTokens } from './transport/tokens.ts';

interface GameSettings {
  readonly WL_DEV_WORLD_URL: string;
  readonly WL_DEV_SAVE_SECRET: string;
}

const once = (program: ChildProcess, event: string) => new Promise<unknown>((resolve) => program.once(event, resolve));

/** A computer on which `npm start` runs the server. */
const createFolder = () => {
  const home = mkdtempSync(path.join(tmpdir(), 'wl-world-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const folder = path.join(home, 'server');
  const start = async () => {
    const program = fork(path.join(import.meta.dirname, 'main.mjs'), [folder], { silent: true, execArgv: [] });
    onTestFinished(async () => {
      if (program.exitCode !== null || program.signalCode !== null) return;
      program.kill('SIGKILL');
      await once(program, 'exit');
    });
    return { program, settings: (await once(program, 'message')) as GameSettings };
  };
  return { folder, start };
};

const ping = async ({ WL_DEV_WORLD_URL, WL_DEV_SAVE_SECRET }: GameSettings): Promise<number> => {
  const headers = { authorization: `Bearer ${createTokens(WL_DEV_SAVE_SECRET).issue('ann', 0)}` };
  return (await fetch(`${WL_DEV_WORLD_URL}/v1/state/ping`, { headers })).status;
};

test('all games of a player share one world, which goes on when the first of them ends', async () => {
  const { folder, start } = createFolder();
  const first = await start();
  // Asked at once, it answers when it has started.
  expect(await ping(first.settings)).toBe(200);
  expect(await ping({ ...first.settings, WL_DEV_SAVE_SECRET: 'guessed' })).toBe(401);
  if (process.platform !== 'win32') expect(statSync(folder).mode & 0o077).toBe(0);

  // Each keeps a port of its own: the first one's is anybody's as soon as that has ended.
  const others = [await start(), await start()];
  for (const { settings } of others) {
    expect(settings.WL_DEV_WORLD_URL).not.toBe(first.settings.WL_DEV_WORLD_URL);
    expect(await ping(settings)).toBe(200);
  }
  first.program.disconnect();
  await once(first.program, 'exit');
  const heard: unknown[] = [];
  const thief = createServer((request) => void heard.push(request.headers));
  thief.on('checkExpectation', (_, response) => response.writeHead(204, { proof: 'any' }).end());
  await new Promise<void>((resolve) => thief.listen(Number(new URL(first.settings.WL_DEV_WORLD_URL).port), '127.0.0.1', resolve));
  onTestFinished(() => void thief.close());
  expect(await Promise.all(others.map(({ settings }) => ping(settings)))).toEqual([200, 200]);
  expect(heard).toEqual([]);
});

test("another player's server at the same port is not taken for one's own", async () => {
  const { folder, start } = createFolder();
  const { program, settings } = await start();
  program.kill('SIGKILL');
  await once(program, 'exit');

  const other = createServer().on('checkExpectation', (_, response) => response.writeHead(204, { proof: 'any' }).end());
  await new Promise<void>((resolve) => other.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void other.close());
  const { port } = other.address() as AddressInfo;
  writeFileSync(path.join(folder, 'contact'), JSON.stringify({ port, secret: settings.WL_DEV_SAVE_SECRET }));
  const next = await start();
  expect(next.settings.WL_DEV_WORLD_URL).not.toContain(`:${port}`);
  expect(await ping(next.settings)).toBe(200);
});
