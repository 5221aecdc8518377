import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { createHash, generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createProgramUpdater, isInsideFolder, textForUpdateSignature, type UpdateManifest } from './programUpdater.ts';
import { scriptThatInstallsUpdate } from './scriptThatInstallsUpdate.ts';

const { publicKey, privateKey } = generateKeyPairSync('ed25519');

/** Creates a program folder with version 1.0.0, and an update feed that offers version 1.1.0. */
const createWorld = async (changes: Partial<UpdateManifest> = {}, key: string | null = 'own', system?: string, work = 'work') => {
  const root = mkdtempSync(path.join(tmpdir(), 'updater-'));
  const [application, packed] = [path.join(root, 'game'), path.join(root, 'packed')];
  const write = (folder: string, version: string) => {
    mkdirSync(folder);
    writeFileSync(path.join(folder, 'package.json'), JSON.stringify({ version }));
  };
  write(application, '1.0.0');
  write(packed, '1.1.0');
  const archive = path.join(root, 'new.tar.gz');
  execFileSync('tar', ['-czf', archive, '-C', packed, '.']);
  const bytes = readFileSync(archive);
  const facts = { version: '1.1.0', size: bytes.length, sha512: createHash('sha512').update(bytes).digest('hex') };
  const signature = sign(null, textForUpdateSignature(facts, system), privateKey).toString('base64');
  const manifest = { ...facts, url: 'new.tar.gz', signature, ...changes };

  const keyFile = path.join(root, 'key.pem');
  if (key) writeFileSync(keyFile, publicKey.export({ type: 'spki', format: 'pem' }));
  const server = createServer(({ url, headers }, response) => {
    if (headers.authorization !== 'Bearer access') response.writeHead(401).end();
    else response.end(url === '/feed/latest.json' ? JSON.stringify(manifest) : bytes);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.close();
    rmSync(root, { recursive: true, force: true });
  });
  const exit = vi.fn();
  const updater = createProgramUpdater({
    application,
    keyFile,
    exit,
    workFolder: () => path.join(root, work),
    start: { program: process.execPath, args: [] },
  });
  const feed = `http://127.0.0.1:${(server.address() as AddressInfo).port}/feed`;
  updater.setFeedURL(feed);
  updater.setRequestHeaders({ Authorization: 'Bearer access' });
  const version = () => JSON.parse(readFileSync(path.join(application, 'package.json'), 'utf8')).version;
  return { root, application, updater, exit, version, feed, keyFile };
};

test('a signed update is downloaded, and replaces the old version after the program has ended', async () => {
  const { root, application, updater, version, feed, keyFile } = await createWorld();
  const progress = vi.fn();
  updater.onProgress(progress);
  expect(await updater.checkForUpdates()).toMatchObject({ updateInfo: { version: '1.1.0' } });
  await updater.downloadUpdate();
  expect(progress).toHaveBeenCalled();
  expect(version()).toBe('1.0.0');

  const restarted = path.join(root, 'restarted');
  const start = { program: process.execPath, args: ['-e', `fs.writeFileSync(${JSON.stringify(restarted)}, '')`] };
  const program = `
    const { createProgramUpdater } = await import(${JSON.stringify(new URL('programUpdater.ts', import.meta.url))});
    const [options, feed] = JSON.parse(process.argv[1]);
    const updater = createProgramUpdater({ ...options, workFolder: () => options.work, exit: () => setTimeout(process.exit, 500) });
    updater.setFeedURL(feed);
    updater.setRequestHeaders({ Authorization: 'Bearer access' });
    await updater.checkForUpdates();
    await updater.downloadUpdate();
    updater.quitAndInstall(false, true);`;
  const options = { application, keyFile, start, work: path.join(root, 'work') };
  const running = spawn(process.execPath, ['-e', program, JSON.stringify([options, feed])], {
    stdio: 'inherit',
  });
  expect(await new Promise((resolve) => running.once('exit', resolve))).toBe(0);
  await vi.waitFor(() => expect(existsSync(restarted)).toBe(true));
  expect(version()).toBe('1.1.0');
  expect(existsSync(`${application}.previous`)).toBe(true);
});

/** Runs the script that installs an update, on behalf of a program that has ended. */
const install = (script: string, cwd: string, ...args: string[]): void => {
  const { pid: ended } = spawnSync(process.execPath, ['--version']);
  spawnSync(process.execPath, ['--input-type=module', '-e', script, `${ended}`, ...args], { cwd });
};

test("if an update can't move the program's folder, the old version starts again and reports the failure once", async () => {
  const { root, updater } = await createWorld();
  // The folder's name is so long that the update can't append `.previous` to it.
  const application = path.join(root, 'g'.repeat(250));
  const [next, work] = [path.join(root, 'next'), path.join(root, 'work')];
  for (const folder of [application, next, work]) mkdirSync(folder);
  const restart = [process.execPath, '-e', `fs.writeFileSync(${JSON.stringify(path.join(root, 'restarted'))}, '')`];
  const impatient = scriptThatInstallsUpdate.replaceAll('wait(200)', 'wait(0)');
  install(impatient, work, application, next, ...restart);
  await vi.waitFor(() => expect(existsSync(path.join(root, 'restarted'))).toBe(true));
  expect([updater.takeInstallFailure(), updater.takeInstallFailure()]).toEqual(['UPDATE_FOLDER_HELD', null]);
});

test.each([
  ['short', 5, 'game'],
  ['long', 1000, 'game.previous'],
])("if another program blocks an update's folders for a %s time, the old version starts again", async (_, tries, home) => {
  const root = mkdtempSync(path.join(tmpdir(), 'swap-'));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  const application = path.join(root, 'game');
  const start = path.join(application, 'start.mjs');
  for (const folder of [application, `${application}.next`]) mkdirSync(folder);
  writeFileSync(
    start,
    `import { writeFileSync } from 'node:fs'; writeFileSync(import.meta.dirname + '/../restarted', import.meta.dirname);`,
  );
  const holder = `
    let refusals = 0;
    const isHeld = (from) => !existsSync('restarted') && (from === next || from === application + '.previous' && ++refusals < ${tries});
    const move = (from, to) => {
      if (isHeld(from)) return;`;
  const script = scriptThatInstallsUpdate.replace('const move = (from, to) => {', holder).replace(/wait\(\d+\)/g, 'wait(0)');
  install(script, root, application, `${application}.next`, process.execPath, start);
  await vi.waitFor(() => expect(readFileSync(path.join(root, 'restarted'), 'utf8')).toBe(path.join(root, home)));
  expect(existsSync(application)).toBe(true);
});

test("while another program blocks an update's folder, the old version remains at its usual path", () => {
  const root = mkdtempSync(path.join(tmpdir(), 'swap-'));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  for (const name of ['game', 'game.next']) mkdirSync(path.join(root, name));
  const script = scriptThatInstallsUpdate
    .replace('const move = (from, to) => {', 'const move = (from, to) => { if (from === next) return;')
    .replaceAll('await wait(200)', "appendFileSync('places', existsSync(application) ? '+' : '-')")
    .replace('existsSync,', 'appendFileSync, existsSync,');
  install(script, root, path.join(root, 'game'), path.join(root, 'game.next'));
  expect(readFileSync(path.join(root, 'places'), 'utf8')).toMatch(/^[+]+$/);
});

test('an update waits while another program uses a file that the last update has left', () => {
  const root = mkdtempSync(path.join(tmpdir(), 'swap-'));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  for (const name of ['game', 'game.next/new', 'game.previous/used']) mkdirSync(path.join(root, name), { recursive: true });
  // The first deletion fails.
  const failure = "if (!existsSync('tried')) throw writeFileSync('tried', '');";
  const script = scriptThatInstallsUpdate.replace('rmSync(previous', `${failure} $&`);
  install(script, root, path.join(root, 'game'), path.join(root, 'game.next'));
  expect(existsSync(path.join(root, 'game', 'new'))).toBe(true);
});

test.each([
  ['whose version differs from the signed one', { version: '9.0.0' }, 'own', 'UPDATE_NOT_GENUINE'],
  ['whose contents differ from the signed ones', { sha512: '00' }, 'own', 'UPDATE_NOT_GENUINE'],
  ['when the key that could verify it is missing', {}, null, 'UPDATE_KEY_MISSING'],
  ['without a valid size', { size: 0.5 }, 'own', 'UPDATE_FEED_UNREADABLE'],
  ['for another operating system', {}, 'own', 'UPDATE_NOT_GENUINE', 'other-x64'],
])('the game refuses an update %s', async (_, changes, key, code, system?: string) => {
  const { updater, exit } = await createWorld(changes, key, system);
  await expect(updater.checkForUpdates()).rejects.toThrow(code);
  await expect(updater.downloadUpdate()).rejects.toThrow('NO_UPDATE_OFFERED');
  expect(() => updater.quitAndInstall(false, true)).toThrow('NO_UPDATE_OFFERED');
  expect(exit).not.toHaveBeenCalled();
});

test('a damaged download is deleted', async () => {
  // The download is the manifest itself, and not the archive that was signed.
  const { updater, application } = await createWorld({ url: 'latest.json' });
  await updater.checkForUpdates();
  await expect(updater.downloadUpdate()).rejects.toThrow('UPDATE_DAMAGED');
  expect(existsSync(`${application}.next`)).toBe(false);
  updater.setRequestHeaders({});
  await expect(updater.checkForUpdates()).rejects.toMatchObject({ statusCode: 401 });
  updater.setFeedURL('http://example.com/feed');
  await expect(updater.checkForUpdates()).rejects.toThrow('UPDATE_ADDRESS_NOT_SAFE');
});

test("if an update comes from another host than the feed, that host doesn't get the access token", async () => {
  const asked: unknown[] = [];
  const other = createServer(({ headers }, response) => {
    asked.push(headers.authorization);
    response.writeHead(404).end();
  });
  await new Promise<void>((resolve) => other.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void other.close());
  const { updater } = await createWorld({ url: `http://127.0.0.1:${(other.address() as AddressInfo).port}/new.tar.gz` });
  await updater.checkForUpdates();
  await expect(updater.downloadUpdate()).rejects.toMatchObject({ statusCode: 404 });
  expect(asked).toEqual([undefined]);
});

test('if the update feed sends an endless answer, the download is stopped at once', async () => {
  const { updater } = await createWorld();
  const left = vi.fn();
  const endless = createServer((_, response) => {
    response.on('close', left);
    const go = () => {
      while (!response.destroyed && response.write(' '.repeat(65_536)));
    };
    response.on('drain', go);
    go();
  });
  await new Promise<void>((resolve) => endless.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void endless.close());
  updater.setFeedURL(`http://127.0.0.1:${(endless.address() as AddressInfo).port}`);
  await expect(updater.checkForUpdates()).rejects.toThrow('UPDATE_FEED_UNREADABLE');
  await vi.waitFor(() => expect(left).toHaveBeenCalled());
});

test('if the connection to the update server fails or breaks off, the error is UPDATE_SERVER_UNREACHABLE', async () => {
  const { updater, feed } = await createWorld({ url: 'http://127.0.0.1:9/new.tar.gz' });
  await updater.checkForUpdates();
  await expect(updater.downloadUpdate()).rejects.toThrow('UPDATE_SERVER_UNREACHABLE');
  const broken = createServer((_, response) => {
    response.writeHead(200, { 'content-length': 1000 }).write('{', () => response.destroy());
  });
  await new Promise<void>((resolve) => broken.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void broken.close());
  updater.setFeedURL(feed.replace(/\d+\/feed/, `${(broken.address() as AddressInfo).port}`));
  await expect(updater.checkForUpdates()).rejects.toThrow('UPDATE_SERVER_UNREACHABLE');
});

test("an update is refused when the program's folder contains the save", async () => {
  const { updater } = await createWorld({}, 'own', undefined, 'game/saves/updates');
  await updater.checkForUpdates();
  await expect(updater.downloadUpdate()).rejects.toThrow('UPDATE_FOLDER_HOLDS_SAVE');
  expect(() => updater.quitAndInstall(false, true)).toThrow('NO_UPDATE_OFFERED');
});

test.each([
  ['c:\\games\\Wingloom\\node.exe', true],
  ['C:\\Games\\Wingloom', true],
  ['C:\\Games\\Wingloom.next\\node.exe', false],
  ['D:\\Games\\Wingloom\\node.exe', false],
  ['\\\\server\\Games\\Wingloom\\node.exe', false],
])('the Windows path %s counts as inside the folder C:\\Games\\Wingloom: %s', (file, inside) => {
  expect(isInsideFolder('C:\\Games\\Wingloom', file, path.win32)).toBe(inside);
});
