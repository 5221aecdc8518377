import { spawn } from 'node:child_process';
import { generateKeyPairSync } from 'node:crypto';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import http from 'node:http';
import https from 'node:https';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { lastWord } from '../desktop/chromium/testLastWord.ts';
import { removeFolder } from '../desktop/system/removeFolder.ts';
import { attachToGame, forgetDevtools } from '../e2e/player.ts';
import { findProcesses } from '../e2e/processes.ts';
import { createSaveCipher, saveCipherSettings } from '../main/save/saveCipher.ts';
import { workerBase } from '../main/serverLink/serverAddress.ts';
import { ownRuntime, packProgram, publishUpdate } from './packProgram.ts';
import { scanner } from './testCertificate.ts';

/** Nobody can tell Windows to trust a certificate for one program alone. */
const isScanned = process.platform !== 'win32';

/** Answers as the game server that offers the update, and as the host that has it. */
const serve = async (folder: string): Promise<string> => {
  const answer: http.RequestListener = ({ url = '' }, response) => {
    if (url.startsWith('/update/latest?')) response.end(JSON.stringify({ feedUrl: `${address}/feed`, accessToken: 'access' }));
    else if (url.startsWith('/feed/')) response.end(readFileSync(path.join(folder, path.basename(url))));
    else response.writeHead(503).end();
  };
  const server = isScanned ? https.createServer(scanner, answer) : http.createServer(answer);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const address = `${isScanned ? 'https' : 'http'}://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return address;
};

/** The packed program knows only the server of the released game, asks others for the time, and has a window that nobody can drive. */
const pointTo = (address: string, folder: string): void => {
  const bundles = path.join(folder, 'dist/main/assets');
  for (const file of readdirSync(bundles).map((name) => path.join(bundles, name)))
    writeFileSync(file, readFileSync(file, 'utf8').replaceAll(workerBase(true, {}), address));
};
const preload = `
  import processes from 'node:child_process';
  import dns from 'node:dns';
  import { syncBuiltinESMExports } from 'node:module';
  const { spawn } = processes;
  const { lookup } = dns;
  const isBrowser = (args) => args.some((arg) => String(arg).startsWith('--user-data-dir='));
  processes.spawn = (program, args, ...rest) =>
    spawn(program, isBrowser(args) ? ['--remote-debugging-port=0', ...args] : args, ...rest);
  dns.lookup = (host, ...rest) => host === '127.0.0.1' ? lookup(host, ...rest) : rest.at(-1)(new Error('OFFLINE'));
  syncBuiltinESMExports();`;

/** What still runs of the program, and its folder. */
const endAll = async (folder: string): Promise<void> => {
  const list = () => findProcesses(path.basename(folder));
  for (const { pid } of list()) {
    try {
      process.kill(pid, 'SIGKILL');
    } catch {
      // It has ended just now.
    }
  }
  await expect.poll(list).toEqual([]);
  await removeFolder(folder);
};

test('a packed program starts, and makes itself the next version, also where a virus scanner looks into its connections', async () => {
  const root = mkdtempSync(path.join(tmpdir(), 'packed-'));
  onTestFinished(() => endAll(root));
  // A player may have any name.
  const home = path.join(root, '한 글');
  const game = path.join(home, 'Wingloom');
  const userData = path.join(home, 'saves');
  const next = path.join(home, 'next/Wingloom');
  const { privateKey } = generateKeyPairSync('ed25519');
  packProgram(game, '1.0.0', ownRuntime, privateKey);
  packProgram(next, '1.1.0', ownRuntime, privateKey);
  const address = await serve(path.dirname(next));
  for (const folder of [game, next]) pointTo(address, folder);
  // They take as long as all the rest.
  for (const name of ['dist/pictures', 'renderer']) rmSync(path.join(next, name), { recursive: true });
  publishUpdate(next, '1.1.0', ownRuntime.system, privateKey);

  mkdirSync(userData);
  const trusted = path.join(home, 'trusted.pem');
  writeFileSync(trusted, scanner.cert);
  const account = Buffer.from(JSON.stringify({ google_sub: 'player', save_token: 'token' }));
  writeFileSync(path.join(userData, 'auth.dat'), createSaveCipher(saveCipherSettings).encryptBuffer(account));
  const starter = path.join(game, process.platform === 'win32' ? 'Wingloom.cmd' : 'Wingloom');
  const program = spawn(`"${starter}" "--wl-user-data-dir=${userData}"`, {
    env: {
      ...process.env,
      ...Object.fromEntries(['HOME', 'USERPROFILE', 'APPDATA', 'XDG_CONFIG_HOME', 'XDG_CACHE_HOME'].map((name) => [name, home])),
      // His key then lies in a file, and not in the store of whoever runs this test.
      DBUS_SESSION_BUS_ADDRESS: '',
      // Of this system.
      SSL_CERT_FILE: trusted,
      NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(preload)}`,
    },
    shell: true,
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  for (const stream of [program.stdout, program.stderr]) stream.on('data', (text) => console.log(`${text}`));
  const profile = path.join(userData, 'browser');
  const page = await attachToGame(profile);
  await page.getByText('v1.0.0 → v1.1.0').waitFor();
  const loaded = ['images/bgimage/main/name.png', 'data/airports.csv', 'sounds/ui/rewards.mp3', 'videos/gacha/gacha.webp'];
  const load = (name: string) => page.evaluate(async (address) => (await fetch(address)).ok, `/${name}`);
  expect(await Promise.all(loaded.map(load))).not.toContain(false);
  // The next browser writes it again.
  forgetDevtools(profile);
  await lastWord(page.getByRole('button', { name: '업데이트', exact: true }).click());
  const renewed = await attachToGame(profile);
  expect(await renewed.evaluate('appAPI.getVersion()')).toBe('1.1.0');
  await lastWord(renewed.evaluate('void appAPI.quit()'));
  await expect.poll(() => readdirSync(path.join(userData, 'save'))).toContain('game_state.wldb');
});
