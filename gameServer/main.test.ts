import { type ChildProcess, fork } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createTestPlayer } from './testPlayer.ts';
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

test('it answers as soon as it can, and only who plays here', async () => {
  const { folder, start } = createFolder();
  const first = await start();
  // Asked at once, it answers when it has started.
  expect(await ping(first.settings)).toBe(200);
  expect(await ping({ ...first.settings, WL_DEV_SAVE_SECRET: 'guessed' })).toBe(401);
  if (process.platform !== 'win32') expect(statSync(folder).mode & 0o077).toBe(0);
});

test('all games of a player share one world, and nobody else hears them when the one that has it ends', async () => {
  const { folder, start } = createFolder();
  const games = await Promise.all([start(), start(), start()]);
  const readHub = async ({ WL_DEV_WORLD_URL: address, WL_DEV_SAVE_SECRET }: GameSettings) => {
    const { call } = createTestPlayer({ address, signIn: (name) => createTokens(WL_DEV_SAVE_SECRET).issue(name, 0) });
    return (await call('GET /v1/state/sync', {})).company?.hub?.icao;
  };
  const [{ settings }] = games;
  const signIn = (name: string) => createTokens(settings.WL_DEV_SAVE_SECRET).issue(name, 0);
  await createTestPlayer({ address: settings.WL_DEV_WORLD_URL, signIn }).foundCompany('RKPU');
  expect(await Promise.all(games.map((game) => readHub(game.settings)))).toEqual(['RKPU', 'RKPU', 'RKPU']);

  const { port } = JSON.parse(readFileSync(path.join(folder, 'contact'), 'utf8'));
  const first = games.find((game) => game.settings.WL_DEV_WORLD_URL.endsWith(`:${port}`));
  if (!first) throw new Error('NOBODY_ANSWERS');
  first.program.disconnect();
  await once(first.program, 'exit');
  const heard: unknown[] = [];
  const thief = createServer((request) => void heard.push(request.headers));
  thief.on('checkExpectation', (_, response) => response.writeHead(204, { proof: 'any' }).end());
  await new Promise<void>((resolve) => thief.listen(port, '127.0.0.1', resolve));
  onTestFinished(() => void thief.close());
  const others = games.filter((game) => game !== first);
  expect(await Promise.all(others.map((game) => readHub(game.settings)))).toEqual(['RKPU', 'RKPU']);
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
