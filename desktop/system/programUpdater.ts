/**
 * Installs new versions of a program that runs from its own folder. Only versions that the game's developers have signed are
 * unpacked. The new folder is made beside the old one, and takes its place after the program has ended.
 */
import { spawn } from 'node:child_process';
import { createHash, verify } from 'node:crypto';
import {
  accessSync,
  closeSync,
  constants,
  copyFileSync,
  createWriteStream,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  realpathSync,
  rmSync,
} from 'node:fs';
import path from 'node:path';
import { Readable, Transform } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import type { DownloadProgress, ShellUpdater } from '../programUpdaterTypes.ts';
import { isDiskFull } from './diskFull.ts';
import { getSystem32ProgramPath } from './getSystem32ProgramPath.ts';
import { readProgramVersion } from './programFoldersAndVersion.ts';
import { removeFolder } from './removeFolder.ts';
import { folderInUseMarkerFile, scriptThatInstallsUpdate } from './scriptThatInstallsUpdate.ts';

/**
 * The content of `latest.json`, which describes the newest version. `signature` (Ed25519, base64) signs the result of
 * `textForUpdateSignature`.
 */
export interface UpdateManifest {
  readonly version: string;
  readonly releaseNotes?: unknown;
  /** The address of the archive (tar, gzip) with the new program folder, absolute or relative to the manifest. */
  readonly url: string;
  readonly size: number;
  /** In hexadecimal digits. */
  readonly sha512: string;
  readonly signature: string;
}

interface ProgramUpdaterOptions {
  readonly application: string;
  /** The folder for the download. Everything else in it is deleted. */
  readonly workFolder: () => string;
  /** The file with the public key, in PEM format. */
  readonly keyFile: string;
  /** How this process was started. The new version is started in the same way. */
  readonly start: { readonly program: string; readonly args: readonly string[] };
  readonly exit: () => void;
}

const PROGRESS_EVERY_MS = 250;
const CHECK_TIMEOUT_MS = 15_000;
/** Leaves room for long release notes. Without a limit, an endless reply would fill the memory before the timeout. */
const LONGEST_MANIFEST_BYTES = 1024 * 1024;

/**
 * Returns the text that the signature covers. It names the operating system, because an update for another system could be
 * installed here, but couldn't start.
 */
export const textForUpdateSignature = (
  { version, size, sha512 }: Pick<UpdateManifest, 'version' | 'size' | 'sha512'>,
  system = `${process.platform}-${process.arch}`,
): Buffer => Buffer.from([system, version, size, sha512].join('\n'));

/** Throws unless the address uses HTTPS or is on this computer, since the request might contain the access token. */
const safeAddress = (address: string, base?: string): string => {
  const url = new URL(address, base);
  const isLocal = url.protocol === 'http:' && url.hostname === '127.0.0.1';
  if (url.protocol !== 'https:' && !isLocal) throw new Error('UPDATE_ADDRESS_NOT_SAFE');
  return url.href;
};

/** Replaces the errors of a lost connection by one that the game can explain to the player. */
const nameLostConnection = (error: unknown): unknown => {
  const isLost = error instanceof Error && (error.name === 'TimeoutError' || (error.name === 'TypeError' && error.cause));
  return isLost ? new Error('UPDATE_SERVER_UNREACHABLE', { cause: error }) : error;
};

/** What a virus scanner still reads may stay: the next download deletes it. */
const deleteIfPossible = (place: string): Promise<void> => removeFolder(place).catch(() => undefined);

const readJson = async ({ body }: Response): Promise<unknown> => {
  const pieces: Uint8Array[] = [];
  let left = LONGEST_MANIFEST_BYTES;
  for await (const piece of body ?? []) {
    left -= piece.length;
    if (left < 0) throw new Error('UPDATE_FEED_UNREADABLE');
    pieces.push(piece);
  }
  return JSON.parse(Buffer.concat(pieces).toString('utf8'));
};

const readManifest = (value: unknown, keyFile: string): UpdateManifest => {
  const { version, releaseNotes, url, size, sha512, signature } = Object(value) as Readonly<Record<string, unknown>>;
  const texts = [version, url, sha512, signature];
  if (texts.some((text) => typeof text !== 'string') || !Number.isSafeInteger(size)) throw new Error('UPDATE_FEED_UNREADABLE');
  const manifest = { version, releaseNotes, url, size, sha512, signature } as UpdateManifest;
  let key: string;
  try {
    key = readFileSync(keyFile, 'utf8');
  } catch (cause) {
    throw new Error('UPDATE_KEY_MISSING', { cause });
  }
  if (!verify(null, textForUpdateSignature(manifest), key, Buffer.from(manifest.signature, 'base64')))
    throw new Error('UPDATE_NOT_GENUINE');
  return manifest;
};

export const createProgramUpdater = (options: ProgramUpdaterOptions): ShellUpdater => {
  const { application, workFolder, keyFile, start } = options;
  const next = `${application}.next`;
  const progressListeners = new Set<(progress: DownloadProgress) => void>();
  let feed = '';
  let headers: Readonly<Record<string, string>> = {};
  let offered: UpdateManifest | null = null;
  let isReady = false;

  const get = async (address: string, signal: AbortSignal | null = null): Promise<Response> => {
    // Only the feed's own host gets the access token. The manifest's `url` isn't signed, and might name another host.
    const isFeedHost = new URL(address).origin === new URL(feed).origin;
    const response = await fetch(address, { headers: isFeedHost ? headers : {}, signal });
    if (response.ok) return response;
    await response.body?.cancel();
    throw Object.assign(new Error(`HTTP ${response.status}`), { statusCode: response.status });
  };

  /**
   * Creates the folder for the new version, or throws when the program isn't allowed to. On Windows, the program can't find that
   * out without trying.
   */
  const makeRoom = async (): Promise<void> => {
    try {
      accessSync(application, constants.W_OK);
      await removeFolder(next);
      mkdirSync(next);
    } catch (cause) {
      throw new Error(Object(cause).code === 'ENOSPC' ? 'UPDATE_DISK_FULL' : 'UPDATE_FOLDER_READ_ONLY', { cause });
    }
  };

  /**
   * Throws when the program's folder contains the player's data: this update would move the data, and the next would delete it.
   */
  const assertHoldsNoSave = (userFolder: string): void => {
    if (isInsideFolder(realpathSync(application), realpathSync(userFolder))) throw new Error('UPDATE_FOLDER_HOLDS_SAVE');
  };

  /**
   * Downloads the archive and returns its path. Throws "UPDATE_DAMAGED" when it isn't the archive that the manifest describes.
   */
  const load = async ({ url, size, sha512 }: UpdateManifest): Promise<string> => {
    const file = path.join(workFolder(), 'update.tar.gz');
    const { body } = await get(safeAddress(url, feed));
    if (!body) throw new Error('UPDATE_DAMAGED');
    const hash = createHash('sha512');
    const startedAt = performance.now();
    let transferred = 0;
    let toldAt = Number.NEGATIVE_INFINITY;
    const watch = new Transform({
      transform: (chunk: Buffer, _encoding, pass) => {
        transferred += chunk.length;
        hash.update(chunk);
        const now = performance.now();
        if (now - toldAt > PROGRESS_EVERY_MS) {
          toldAt = now;
          const bytesPerSecond = Math.round((transferred * 1000) / (now - startedAt));
          for (const tell of progressListeners) tell({ transferred, total: size, bytesPerSecond });
        }
        // An endless reply must not fill the disk.
        pass(transferred > size ? new Error('UPDATE_DAMAGED') : null, chunk);
      },
    });
    await pipeline(Readable.fromWeb(body as ReadableStream), watch, createWriteStream(file));
    if (transferred !== size || hash.digest('hex') !== sha512.toLowerCase()) throw new Error('UPDATE_DAMAGED');
    return file;
  };

  const unpack = async (file: string, version: string): Promise<void> => {
    const packed = openSync(file, 'r');
    try {
      await unpackInto(next, packed);
    } finally {
      closeSync(packed);
    }
    if (readProgramVersion(next) !== version) throw new Error('UPDATE_DAMAGED');
  };

  return {
    setFeedURL: (url) => {
      feed = `${url.replace(/\/+$/, '')}/`;
    },
    setRequestHeaders: (given) => {
      headers = given;
    },
    checkForUpdates: async () => {
      offered = null;
      try {
        const response = await get(safeAddress('latest.json', feed), AbortSignal.timeout(CHECK_TIMEOUT_MS));
        offered = readManifest(await readJson(response), keyFile);
        return { updateInfo: offered };
      } catch (error) {
        throw nameLostConnection(error);
      }
    },
    downloadUpdate: async () => {
      if (!offered) throw new Error('NO_UPDATE_OFFERED');
      isReady = false;
      await makeRoom();
      const folder = workFolder();
      try {
        await removeFolder(folder);
        mkdirSync(folder, { recursive: true });
        assertHoldsNoSave(folder);
        await unpack(await load(offered), offered.version);
        isReady = true;
      } catch (error) {
        const isFull = [next, folder].filter((place) => existsSync(place)).some(isDiskFull);
        await deleteIfPossible(next);
        throw isFull ? new Error('UPDATE_DISK_FULL', { cause: error }) : nameLostConnection(error);
      } finally {
        await deleteIfPossible(path.join(folder, 'update.tar.gz'));
      }
    },
    takeInstallFailure: () => {
      const note = path.join(workFolder(), folderInUseMarkerFile);
      if (!existsSync(note)) return null;
      rmSync(note, { force: true });
      return 'UPDATE_FOLDER_HELD';
    },
    quitAndInstall: (_silent, runAfterwards) => {
      if (!isReady) throw new Error('NO_UPDATE_OFFERED');
      const cwd = workFolder();
      let runner = process.execPath;
      if (isInsideFolder(application, runner)) {
        // Node.js is copied out of the program's folder, because Windows can't move a folder in which a program runs.
        runner = path.join(cwd, path.basename(process.execPath));
        copyFileSync(process.execPath, runner);
      }
      const restart = runAfterwards ? [start.program, ...start.args] : [];
      const args = ['--input-type=module', '-e', scriptThatInstallsUpdate, String(process.pid), application, next, ...restart];
      const swap = spawn(runner, args, { cwd, detached: true, stdio: 'ignore', windowsHide: true });
      swap.once('error', (error) => console.error('[update] the new version was not put in place', error));
      swap.unref();
      options.exit();
    },
    onProgress: (listener) => {
      progressListeners.add(listener);
      return () => void progressListeners.delete(listener);
    },
    // This updater never reports errors as events. If a call fails, its caller gets the error.
    onError: () => () => undefined,
  };
};

/** True also for `folder` itself. On Windows, upper and lower case make no difference. */
export const isInsideFolder = (folder: string, file: string, { relative, isAbsolute, sep } = path): boolean => {
  const way = relative(folder, file);
  return way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way);
};

export const tarProgramNameOrPath = (): string => (process.platform === 'win32' ? getSystem32ProgramPath('tar.exe') : 'tar');

/**
 * Unpacks the archive into `folder`. On Windows `tar` can't read every letter in a path, so it gets the open file `packed` as its
 * input, and `folder` as its working folder.
 */
const unpackInto = (folder: string, packed: number): Promise<void> =>
  new Promise((resolve, reject) => {
    const child = spawn(tarProgramNameOrPath(), ['-xzf', '-'], {
      cwd: folder,
      stdio: [packed, 'ignore', 'ignore'],
      windowsHide: true,
    });
    child.once('error', (cause) => reject(new Error('UPDATE_NOT_UNPACKED', { cause })));
    child.once('exit', (code) => (code === 0 ? resolve() : reject(new Error('UPDATE_NOT_UNPACKED'))));
  });
