import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, existsSync, mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { connect, createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createInterface } from 'node:readline';
import { expect, onTestFinished, test } from 'vitest';
import { removeFolder } from '../desktop/system/removeFolder.ts';
import { createTestPlayer } from '../gameServer/testPlayer.ts';
import { createTokenSigner } from '../gameServer/transport/tokenSigner.ts';

/** A program that starts the local game server just as `npm start` does, and prints a line for each process of the server. */
const game = `
  import { spawn } from 'node:child_process';
  import { startLocalGameServer } from ${JSON.stringify(new URL('localGameServer.mjs', import.meta.url))};
  await startLocalGameServer((...args) => {
    const server = spawn(process.execPath, args, { stdio: ['ignore', 'ignore', 'inherit', 'ipc'] });
    const { WL_DEV_WORLD_URL: address, WL_DEV_SAVE_SECRET: secret } = process.env;
    console.log(JSON.stringify({ address, secret, pid: server.pid }));
    return server;
  });
  setInterval(() => undefined, 1000);
`;

interface Server {
  readonly address: string;
  readonly secret: string;
  readonly pid: number;
}

const createHome = (): string => {
  const home = mkdtempSync(path.join(tmpdir(), 'world-'));
  onTestFinished(() => removeFolder(home));
  return home;
};

const startGame = async (home: string, ...args: string[]) => {
  const env = { ...process.env, HOME: home, USERPROFILE: home, XDG_CONFIG_HOME: home, APPDATA: home };
  const options = ['--input-type=module', '--eval', game, '--', ...args];
  const running = spawn(process.execPath, options, { env, stdio: ['ignore', 'pipe', 'pipe'] });
  running.stderr.pipe(process.stderr, { end: false });
  // The server writes to the game's error output, too. So `close` means that the server has also ended, and closed its files.
  const ended = once(running, 'close');
  const kill = async () => {
    running.kill('SIGKILL');
    await ended;
  };
  onTestFinished(kill);
  const servers = createInterface({ input: running.stdout })[Symbol.asyncIterator]();
  const nextServer = async (): Promise<Server> => JSON.parse(String((await servers.next()).value));
  const first = await nextServer();
  const { address, secret } = first;
  const player = createTestPlayer({ address, signIn: (name) => createTokenSigner(secret).issue(name, 0) });
  const readHub = async () => (await player.call('GET /v1/state/sync', {})).company?.hub?.icao;
  return { ...player, first, nextServer, readHub, kill };
};

test("a copy of a save's folder also contains the career that the local game server has stored", async () => {
  const [home, elsewhere, updated] = [createHome(), createHome(), createHome()];
  const usual = await startGame(home);
  const other = await startGame(home, `--wl-user-data-dir=${path.join(home, 'other')}`);
  // These requests come before the servers have started, and are answered afterwards.
  await Promise.all([usual.foundCompany('RKPU'), other.foundCompany('RKSI')]);
  expect(await Promise.all([usual.readHub(), other.readHub()])).toEqual(['RKPU', 'RKSI']);
  if (process.platform !== 'win32') expect(statSync(path.join(home, 'other/server')).mode & 0o077).toBe(0);
  const stranger = { authorization: `Bearer ${createTokenSigner(other.first.secret).issue('ann', 0)}` };
  for (const door of ['/v1/state/ping', '/_test/offline']) {
    expect((await fetch(usual.first.address + door, { method: 'POST', headers: stranger })).status).toBe(401);
  }

  await usual.kill();
  cpSync(path.join(home, 'Wingloom'), path.join(elsewhere, 'Wingloom'), { recursive: true });
  // Earlier versions kept the server's files in `.wingloom`.
  cpSync(path.join(home, 'Wingloom', 'server'), path.join(updated, '.wingloom', 'server'), { recursive: true });
  const games = await Promise.all([home, elsewhere, updated].map((place) => startGame(place)));
  expect(await Promise.all(games.map(({ readHub }) => readHub()))).toEqual(['RKPU', 'RKPU', 'RKPU']);
  expect(existsSync(path.join(home, '.wingloom'))).toBe(false);
});

test('a local game server that has crashed starts again at the same port, which no other program can take meanwhile', async () => {
  const { first, nextServer, foundCompany, readHub } = await startGame(createHome());
  await foundCompany('RKPU');
  // Pauses the server, so that the next connection is still on its way to the server when the server is killed.
  if (process.platform !== 'win32') process.kill(first.pid, 'SIGSTOP');
  const caller = connect(Number(new URL(first.address).port), '127.0.0.1').on('error', () => undefined);
  onTestFinished(() => void caller.destroy());
  await once(caller, 'connect');
  process.kill(first.pid, 'SIGKILL');
  const thief = createServer().listen(Number(new URL(first.address).port), '127.0.0.1');
  expect((await once(thief, 'error'))[0]).toMatchObject({ code: 'EADDRINUSE' });
  expect(await nextServer()).toMatchObject({ address: first.address });
  expect(await readHub()).toBe('RKPU');
});

test('the local game server answers the player even when other programs open thousands of connections and send nothing', async () => {
  const { first, foundCompany, readHub } = await startGame(createHome());
  const { port } = new URL(first.address);
  const others = new Set<Socket>();
  onTestFinished(() => others.forEach((caller) => void caller.destroy()));
  const callAll = async () => {
    for (let calls = 1500; calls > 0; calls -= 1) {
      const caller = connect(Number(port), '127.0.0.1').on('error', () => undefined);
      others.add(caller.on('close', () => others.delete(caller)));
    }
    // On a busy computer, some connect only after a second. If they came after the player's request, they could push it out.
    await expect.poll(() => [...others].some(({ connecting }) => connecting)).toBe(false);
  };
  // The other programs connect before the server has started, and again while it runs.
  await callAll();
  await foundCompany('RKPU');
  await callAll();
  expect(await readHub()).toBe('RKPU');
  // On a busy computer, the system drops some connections before the server gets them. The callers only notice when they write.
  for (const caller of others) caller.write('G');
  await expect.poll(() => others.size).toBeLessThanOrEqual(500);
});

test('the local game server keeps running when another program opens a WebSocket and hangs up at once', async () => {
  const { first, foundCompany } = await startGame(createHome());
  await foundCompany('RKPU');
  for (let call = 0; call < 20; call += 1) {
    const stranger = connect(Number(new URL(first.address).port), '127.0.0.1');
    await once(stranger, 'connect');
    stranger.write('GET / HTTP/1.1\r\nHost: here\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n');
    stranger.resetAndDestroy();
    await fetch(first.address);
  }
  expect(process.kill(first.pid, 0)).toBe(true);
});

test("requests fail soon while the local game server can't start, and succeed once it has started", async () => {
  const home = createHome();
  mkdirSync(path.join(home, 'Wingloom'));
  const obstacle = path.join(home, 'Wingloom', 'server');
  writeFileSync(obstacle, '');
  const { nextServer, foundCompany, readHub } = await startGame(home);
  // After the first failed start, requests still wait. After the second one, they fail.
  await expect(foundCompany('RKPU')).rejects.toThrow('fetch failed');
  await nextServer();
  rmSync(obstacle);
  await nextServer();
  await foundCompany('RKPU');
  expect(await readHub()).toBe('RKPU');
});
