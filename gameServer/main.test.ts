import { type ChildProcess, fork } from 'node:child_process';
import { mkdtempSync, rmSync, statSync, truncateSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { ServerState } from '../rules/records/server/accountCalls.ts';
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

test('all games of a player share one world, which goes on when the first of them ends', async () => {
  const { folder, start } = createFolder();
  const first = await start();
  // Asked at once, it answers when it has started.
  expect(await ping(first.settings)).toBe(200);
  expect(await ping({ ...first.settings, WL_DEV_SAVE_SECRET: 'guessed' })).toBe(401);
  if (process.platform !== 'win32') expect(statSync(folder).mode & 0o077).toBe(0);

  const second = await start();
  expect(second.settings).toEqual(first.settings);
  first.program.disconnect();
  await once(first.program, 'exit');
  await vi.waitFor(async () => expect(await ping(second.settings)).toBe(200));
});

test.each<[string, (file: string) => void]>([
  ['deleted', (file) => rmSync(file)],
  ['emptied', (file) => writeFileSync(file, '')],
  ['cut in half', (file) => truncateSync(file, statSync(file).size / 2)],
  ['overwritten', (file) => writeFileSync(file, 'x'.repeat(9999))],
])('a career whose file was %s goes on as it was at the last start', async (_, damage) => {
  const { folder, start } = createFolder();
  const play = async (work: (player: ReturnType<typeof createTestPlayer>) => Promise<unknown>) => {
    const { program, settings } = await start();
    const signIn = (googleSub: string) => createTokens(settings.WL_DEV_SAVE_SECRET).issue(googleSub, 0);
    const answer = await work(createTestPlayer({ address: settings.WL_DEV_WORLD_URL, signIn }));
    program.disconnect();
    await once(program, 'exit');
    return answer;
  };
  const borrow = ({ call }: ReturnType<typeof createTestPlayer>) => call('POST /v1/economy/loan/borrow', { amount: 5000 });
  await play(async (player) => {
    await player.foundCompany();
    await borrow(player);
  });
  await play(borrow);
  damage(path.join(folder, 'server.db'));
  const state = (await play(({ call }) => call('GET /v1/state/sync', {}))) as ServerState;
  expect(state.economy).toMatchObject({ balance: 105_000, loan_amount: 5000 });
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
