/** Reads the configuration files of the installed add-on aircraft. Unchanged files aren't read again. */
import fileSystem from 'node:fs/promises';
import path from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { errorText } from '../../errorText.ts';
import { fieldsOf, textOrEmpty } from '../../readUntypedValues.ts';
import { parseAircraftConfig } from './aircraftConfig.ts';
import {
  type AircraftIndexCache,
  type CachedAddOn,
  type CachedAircraftConfigFile,
  EMPTY_AIRCRAFT_INDEX_CACHE,
  LARGE_FILE_BYTES,
} from './installedAircraftCache.ts';

export interface ScanStats {
  /**
   * Includes `manifest.json` and `layout.json` when they are read, not only aircraft configuration
   * files.
   */
  readonly filesRead: number;
  readonly bytesRead: number;
  /** The number of files that were taken from the cache instead of being read. */
  readonly configsReused: number;
  readonly elapsedMs: number;
}

/**
 * `path` is either a root or the folder of one add-on. The scan goes on after a failure.
 */
export interface ScanFailure {
  readonly path: string;
  readonly error: string;
}

/**
 * `packages` includes add-ons that were kept from the cache after a failure, but `configs` doesn't
 * include their files.
 */
interface ScanProgress {
  readonly packages: number;
  readonly configs: number;
  readonly stats: ScanStats;
}

interface ScanOptions {
  readonly files?: Pick<typeof fileSystem, 'readdir' | 'realpath' | 'stat' | 'readFile'>;
  readonly progress?: ((progress: ScanProgress) => void) | undefined;
}

interface Scan {
  readonly cache: AircraftIndexCache;
  readonly stats: ScanStats;
  readonly failures: readonly ScanFailure[];
}

/**
 * The limit for `manifest.json` and for each configuration file. `layout.json` may be as large as
 * `LARGE_FILE_BYTES`.
 */
const CONFIG_BYTES = 2_000_000;
/** After this many files, the scan pauses for a moment, so that the thread can do other work. */
const TURN = 32;

/**
 * Expects forward slashes. Folders between the second and the last part don't matter, so
 * `SimObjects/Airplanes/X/config/aircraft.cfg` passes.
 */
const isAircraftConfig = (listed: string): boolean => {
  const [root, kind, ...rest] = listed.toLowerCase().split('/');
  const names = ['aircraft.cfg', 'livery.cfg', 'attachment.cfg', 'attached_objects.cfg'];
  return root === 'simobjects' && (kind === 'airplanes' || kind === 'rotorcraft') && names.includes(rest.at(-1) ?? '');
};

/** Whether the listed file lies in the add-on's folder. The list comes from the add-on, and could name any path. */
const isInside = (folder: string, listed: string): boolean => {
  // `path.relative` returns an empty string for the folder itself, and an absolute path for
  // another drive on Windows. The separator in the check for `..` still allows names that merely
  // begin with two dots.
  const way = path.relative(folder, path.resolve(folder, listed));
  return way !== '' && way !== '..' && !way.startsWith(`..${path.sep}`) && !path.isAbsolute(way);
};

/**
 * Goes through the roots one by one and catches errors per root or add-on. An add-on that has gone
 * from a readable root drops out of the new cache, while one that can't be read keeps its old
 * data.
 */
export const scanAircraftIndex = async (
  roots: readonly string[],
  previous: AircraftIndexCache = EMPTY_AIRCRAFT_INDEX_CACHE,
  { files = fileSystem, progress }: ScanOptions = {},
): Promise<Scan> => {
  const startedAt = performance.now();
  const counts = { filesRead: 0, bytesRead: 0, configsReused: 0, configs: 0 };
  const packages: CachedAddOn[] = [];
  const failures: ScanFailure[] = [];
  const stats = (): ScanStats => {
    const { configs: _, ...read } = counts;
    return { ...read, elapsedMs: Math.round(performance.now() - startedAt) };
  };
  const report = (): void => {
    try {
      progress?.({ packages: packages.length, configs: counts.configs, stats: stats() });
    } catch {
      // An error in `progress` doesn't stop the scan.
    }
  };

  /** Returns null when there is no such file or folder. */
  const statusOf = async (place: string) => {
    try {
      return await files.stat(place);
    } catch (error) {
      const { code } = fieldsOf(error);
      // Other errors, such as a refused access, must not look like a missing file: the add-on
      // would silently drop out of the cache instead of being kept as unavailable.
      if (code === 'ENOENT' || code === 'ENOTDIR') return null;
      throw error;
    }
  };
  const isFolder = async (place: string): Promise<boolean> => (await statusOf(place))?.isDirectory() ?? false;
  const read = async (file: string, limit: number): Promise<string> => {
    // The size is checked first, so that a file over the limit isn't loaded into memory.
    if ((await files.stat(file)).size > limit) throw new Error('INDEX_FILE_TOO_LARGE');
    const text = await files.readFile(file, 'utf8');
    counts.filesRead += 1;
    counts.bytesRead += Buffer.byteLength(text);
    return text;
  };
  // `trim` removes the byte order mark that some editors put first, and that `JSON.parse` refuses.
  const readJson = async (file: string, limit: number): Promise<unknown> => JSON.parse((await read(file, limit)).trim());

  const stampsOf = async (folder: string) => {
    const [manifestStamp = '', layoutStamp = ''] = await Promise.all(
      ['manifest.json', 'layout.json'].map(async (name) => {
        const { size, mtimeMs } = await files.stat(path.join(folder, name));
        // A size of 1200 and a time of 5000 become `1200:5000`.
        return `${size}:${mtimeMs}`;
      }),
    );
    return { manifestStamp, layoutStamp };
  };

  const listConfigs = async (folder: string): Promise<readonly string[]> => {
    // The content isn't needed, but a manifest that can't be read or parsed makes the add-on fail
    // here.
    await readJson(path.join(folder, 'manifest.json'), CONFIG_BYTES);
    const { content } = fieldsOf(await readJson(path.join(folder, 'layout.json'), LARGE_FILE_BYTES));
    if (!Array.isArray(content)) throw new Error('INDEX_INVALID_LAYOUT');
    return content
      .map((item) => textOrEmpty(fieldsOf(item).path).replaceAll('\\', '/'))
      .filter((listed) => isAircraftConfig(listed) && isInside(folder, listed));
  };

  /** Returns the file's data, from the cache if the file hasn't changed. Returns null for a file that is listed but missing. */
  const indexFile = async (
    file: string,
    vfs: string,
    known: CachedAircraftConfigFile | undefined,
  ): Promise<CachedAircraftConfigFile | null> => {
    const status = await statusOf(file);
    if (!status) return null;
    if (known && known.size === status.size && known.mtime === status.mtimeMs) {
      counts.configsReused += 1;
      return known;
    }
    const data = parseAircraftConfig(await read(file, CONFIG_BYTES));
    const { size, mtimeMs: mtime } = await files.stat(file);
    // If the file changed while it was read, the cache could pair old data with the new size and
    // time, and later scans would keep reusing it.
    if (size !== status.size || mtime !== status.mtimeMs) throw new Error('INDEX_CHANGED_DURING_SCAN');
    return { path: file, vfs, size, mtime, data };
  };

  const indexPackage = async (folder: string, real: string, known: CachedAddOn | undefined): Promise<CachedAddOn> => {
    const stamps = await stampsOf(folder);
    const { manifestStamp, layoutStamp } = stamps;
    // `real` is compared too, since a link can point to another folder while its own path stays
    // the same. If anything differs, the list and all configuration files are read anew. If
    // nothing does, `indexFile` still checks each file for changes.
    const isSame = known?.real === real && known.manifestStamp === manifestStamp && known.layoutStamp === layoutStamp;
    const paths = isSame ? known.paths : await listConfigs(folder);
    const knownFiles = new Map(isSame ? known.files.map((file) => [file.path, file]) : []);
    const indexed: CachedAircraftConfigFile[] = [];
    for (const vfs of paths) {
      const file = path.resolve(folder, vfs);
      const entry = await indexFile(file, vfs, knownFiles.get(file));
      // A missing file stays in `paths`, so a later scan finds it once it exists, even with
      // unchanged stamps.
      if (!entry) continue;
      indexed.push(entry);
      counts.configs += 1;
      if (indexed.length % TURN === 0) {
        report();
        await nextTurn();
      }
    }
    // The lists could have changed since the first stamps were taken, and `paths` would then no
    // longer belong to them.
    if (JSON.stringify(await stampsOf(folder)) !== JSON.stringify(stamps)) throw new Error('INDEX_PACKAGE_CHANGED');
    return { path: folder, real, ...stamps, paths, files: indexed, available: true };
  };

  const isAircraftPackage = async (folder: string): Promise<boolean> => {
    if (!(await statusOf(path.join(folder, 'manifest.json')))) return false;
    const kinds = ['Airplanes', 'Rotorcraft'].map((kind) => isFolder(path.join(folder, 'SimObjects', kind)));
    return (await Promise.all(kinds)).includes(true);
  };

  // The kept entries retain their stamps and files, so the next scan can reuse them if the add-on
  // is readable again and unchanged.
  const fail = (place: string, error: unknown, kept: readonly CachedAddOn[]): void => {
    failures.push({ path: place, error: errorText(error) });
    packages.push(...kept.map((entry) => ({ ...entry, available: false })));
  };

  for (const root of roots) {
    let names: readonly string[];
    try {
      names = await files.readdir(root);
    } catch (error) {
      // Without the names in the root, its add-ons can only be recognised by the parent folder of
      // their cached paths.
      const isHere = (entry: CachedAddOn) => path.dirname(entry.path).toLowerCase() === root.toLowerCase();
      fail(root, error, previous.packages.filter(isHere));
      continue;
    }
    for (const name of names) {
      const folder = path.join(root, name);
      const known = previous.packages.find((entry) => entry.path === folder);
      const before = counts.configs;
      try {
        if (!(await isFolder(folder))) continue;
        const real = await files.realpath(folder);
        if (!(await isAircraftPackage(folder))) continue;
        packages.push(await indexPackage(folder, real, known));
      } catch (error) {
        // Takes back the files counted for this add-on: with 40 before and 5 indexed until the
        // error, the count returns to 40. `filesRead` and `bytesRead` stay, since that reading did
        // take place.
        counts.configs = before;
        fail(folder, error, known ? [known] : []);
      }
      report();
    }
  }
  // `version` and `misses` are carried over from the previous cache, and only the add-ons are
  // replaced.
  return { cache: { ...previous, packages }, stats: stats(), failures };
};
