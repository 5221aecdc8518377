import { spawn } from 'node:child_process';
import { generateKeyPairSync } from 'node:crypto';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import http from 'node:http';
import https from 'node:https';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findProfilesFolder } from '../desktop/chromium/browserReachableFolder.ts';
import { findBrowser } from '../desktop/chromium/findBrowser.ts';
import { ignoreClosedPage } from '../desktop/chromium/testIgnoreClosedPage.ts';
import { removeFolder } from '../desktop/system/removeFolder.ts';
import { attachToGame, deleteDevtoolsPortFile } from '../e2e/player.ts';
import { findProcesses } from '../e2e/processes.ts';
import { cipherSettings, createSaveCipher } from '../main/save/saveCipher.ts';
import { workerBase } from '../main/serverLink/gameServerBaseAddress.ts';
import { packProgram, runtimeForThisSystem, writeUpdateFiles } from './packProgram.ts';
import { certificateShownByVirusScanner } from './testCertificate.ts';

/**
 * Whether the test's server answers with a virus scanner's certificate. On Windows it doesn't, because the whole system would
 * have to trust the certificate, and not only the tested program.
 */
const isScanned = process.platform !== 'win32';

/** Acts as the game server that offers the update, and as the download host. Returns the address that both share. */
const serve = async (folder: string): Promise<string> => {
  const answer: http.RequestListener = ({ url = '' }, response) => {
    if (url.startsWith('/update/latest?')) response.end(JSON.stringify({ feedUrl: `${address}/feed`, accessToken: 'access' }));
    else if (url.startsWith('/feed/')) response.end(readFileSync(path.join(folder, path.basename(url))));
    else response.writeHead(503).end();
  };
  const server = isScanned ? https.createServer(certificateShownByVirusScanner, answer) : http.createServer(answer);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const address = `${isScanned ? 'https' : 'http'}://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return address;
};

/** Makes a packed program call `address` instead of the released game's server. */
const pointTo = (address: string, folder: string): void => {
  const bundles = path.join(folder, 'dist/main/assets');
  for (const file of readdirSync(bundles).map((name) => path.join(bundles, name)))
    writeFileSync(file, readFileSync(file, 'utf8').replaceAll(workerBase(true, {}), address));
};
/**
 * Runs in the packed program before its own code: gives its browser a debugging port, without which the test can't press buttons,
 * and makes all hosts on the internet unreachable.
 */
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

const homeVariables = ['HOME', 'USERPROFILE', 'APPDATA', 'LOCALAPPDATA', 'XDG_CONFIG_HOME', 'XDG_CACHE_HOME', 'XDG_STATE_HOME'];

/** Ends all processes of the program that still run, and deletes its folder. */
const endAll = async (folder: string): Promise<void> => {
  const list = () => findProcesses(path.basename(folder));
  for (const { pid } of list()) {
    try {
      process.kill(pid, 'SIGKILL');
    } catch {
      // If the process has just ended by itself, there is nothing left to end.
    }
  }
  await expect.poll(list).toEqual([]);
  await removeFolder(folder);
};

test('a packed program starts and updates itself, even if a virus scanner inspects its connections', async () => {
  const root = mkdtempSync(path.join(tmpdir(), 'packed-'));
  onTestFinished(() => endAll(root));
  // The path has a space and Korean letters, because a player's user name, which is part of the path, can have them, too.
  const home = path.join(root, '한 글');
  const game = path.join(home, 'Wingloom');
  const userData = path.join(home, 'saves');
  const next = path.join(home, 'next/Wingloom');
  const { privateKey } = generateKeyPairSync('ed25519');
  packProgram(game, '1.0.0', runtimeForThisSystem, privateKey);
  packProgram(next, '1.1.0', runtimeForThisSystem, privateKey);
  const address = await serve(path.dirname(next));
  for (const folder of [game, next]) pointTo(address, folder);
  // To save time, the update comes without these large folders.
  for (const name of ['dist/pictures', 'renderer']) rmSync(path.join(next, name), { recursive: true });
  writeUpdateFiles(next, '1.1.0', runtimeForThisSystem.system, privateKey);

  mkdirSync(userData);
  const trusted = path.join(home, 'trusted.pem');
  writeFileSync(trusted, certificateShownByVirusScanner.cert);
  const account = Buffer.from(JSON.stringify({ google_sub: 'player', save_token: 'token' }));
  writeFileSync(path.join(userData, 'auth.dat'), createSaveCipher(cipherSettings).encryptBuffer(account));
  const starter = path.join(game, process.platform === 'win32' ? 'Wingloom.cmd' : 'Wingloom');
  const program = spawn(`"${starter}" "--wl-user-data-dir=${userData}"`, {
    env: {
      ...process.env,
      ...Object.fromEntries(homeVariables.map((name) => [name, home])),
      // Without D-Bus, the program keeps its key in a file, and not in the key store of the developer who runs this test.
      DBUS_SESSION_BUS_ADDRESS: '',
      // Makes the system trust the virus scanner's certificate.
      SSL_CERT_FILE: trusted,
      NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(preload)}`,
    },
    shell: true,
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  for (const stream of [program.stdout, program.stderr]) stream.on('data', (text) => console.log(`${text}`));
  const profile = path.join(findProfilesFolder(findBrowser(), userData, { XDG_STATE_HOME: home }, home), 'browser');
  const page = await attachToGame(profile);
  await page.getByText('v1.0.0 → v1.1.0').waitFor();
  const loaded = ['images/bgimage/main/name.png', 'data/airports.csv', 'sounds/ui/rewards.mp3', 'videos/gacha/gacha.webp'];
  const load = (name: string) => page.evaluate(async (address) => (await fetch(address)).ok, `/${name}`);
  expect(await Promise.all(loaded.map(load))).not.toContain(false);
  // Deletes the address of the old browser, so that `attachToGame` waits for the next browser.
  deleteDevtoolsPortFile(profile);
  await ignoreClosedPage(page.getByRole('button', { name: '업데이트', exact: true }).click());
  const renewed = await attachToGame(profile);
  expect(await renewed.evaluate('appAPI.getVersion()')).toBe('1.1.0');
  await ignoreClosedPage(renewed.evaluate('void appAPI.quit()'));
  await expect.poll(() => readdirSync(path.join(userData, 'save'))).toContain('game_state.wldb');
});
