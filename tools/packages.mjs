/** The packages, and the Node.js among them. Runs in Node.js 18, before anything is installed. */
import { existsSync, mkdirSync, readFileSync, realpathSync, renameSync, unlinkSync } from 'node:fs';
import path from 'node:path';
import { project, report, run } from './runStep.mjs';

const isWindows = process.platform === 'win32';
const inProject = (/** @type {string[]} */ ...names) => path.join(project, ...names);

const system = `${isWindows ? 'win' : process.platform}-${process.arch}`;
const ownNode = inProject('node_modules', `node-${system}`, 'bin', isWindows ? 'node.exe' : 'node');
const nodeBefore = inProject('dist', 'node-before.exe');
/** What npm notes of its work, in the form of the lock file. */
const installed = inProject('node_modules', '.package-lock.json');

/** Gives null when that failed; the player has read why. */
export const installPackages = async () => {
  if (isWindows) attempt(() => unlinkSync(nodeBefore));
  if (arePackagesInstalled()) return 'before';
  if (isWindows && existsSync(ownNode)) leaveOwnNode();
  const step = {
    doing: 'Installing packages',
    // Links come last, and may fail: not every disk knows them. Up to version 10, npm would also leave out the one to the
    // game's Node.js, whose name is that of the one for the other system too.
    command: `npm ci ${options} --no-bin-links && (npm rebuild || exit 0)`,
    // Virus scanners and companies look into connections with a certificate that only the system trusts.
    env: { ...process.env, PATH: playersPath(), NODE_OPTIONS, NODE_USE_SYSTEM_CA: '1' },
  };
  if (!(await report(step, install(step)))) return null;
  if (isWindows) unlinkOwnNode();
  return 'now';
};

/**
 * Then it is the player's own that begins each start. On Windows npm makes a command in place of a link, which breaks where
 * the project's path has an "&".
 */
const unlinkOwnNode = () => {
  for (const name of ['node', 'node.cmd', 'node.ps1']) attempt(() => unlinkSync(inProject('node_modules', '.bin', name)));
};

// Whatever the player's own settings leave out, the game needs. Without a connection, npm would ask for 80 seconds. Some versions
// of npm name the reason of a failure only in the lines about their requests. `report` hides those lines, if they have no colour.
const options =
  '--include=dev --include=optional --no-audit --no-fund --fetch-retry-mintimeout=2000 --fetch-retry-maxtimeout=10000 --loglevel=http --no-color';
const NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --require ./tools/futureNode.cjs`;

/** @param {import('./runStep.mjs').Step} step */
const install = async (step) => {
  const outcome = await run(step);
  // For npm, a file that it can't write is no reason to fail.
  const isDone = outcome.isDone && !outcome.output.includes('TAR_ENTRY_ERROR') && arePackagesInstalled();
  if (!isDone) attempt(() => unlinkSync(installed));
  return { ...outcome, isDone };
};

/**
 * Windows lets nobody delete a program that runs, but move it. The next start removes it. Should this one be broken off,
 * nothing may lead to a Node.js that isn't there.
 */
const leaveOwnNode = () => {
  unlinkOwnNode();
  mkdirSync(inProject('dist'), { recursive: true });
  attempt(() => renameSync(ownNode, nodeBefore));
};

/** @param {() => void} change */
const attempt = (change) => {
  try {
    change();
  } catch {
    // The file isn't there, or a game that still runs holds it: then npm says so.
  }
};

/** npm must not run with the Node.js that it replaces. */
const playersPath = () => {
  const isOutside = (/** @type {string} */ folder) => {
    const inner = path.relative(project, folder);
    return inner.startsWith('..') || path.isAbsolute(inner);
  };
  return (process.env.PATH ?? '').split(path.delimiter).filter(isOutside).join(path.delimiter);
};

/** The one that came with the packages. Where there is none for this system, the player's own, if it is new enough. */
export const findNode = () => {
  if (existsSync(ownNode)) return ownNode;
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  // On Windows, older ones don't delete files whose path has letters beyond ASCII, such as those of the player's name.
  if (major > 24 || (major === 24 && minor >= 14)) return process.execPath;
  console.log(`Wingloom does not include Node.js for ${system}: please install version 24.14 or newer.`);
  return null;
};

/** A path may be written in several ways. @param {string} node */
export const isRunning = (node) => realpathSync.native(node) === realpathSync.native(process.execPath);

const arePackagesInstalled = () => {
  const there = readPackages(installed);
  return Object.entries(readPackages(inProject('package-lock.json'))).every(
    ([name, wanted]) => name === '' || there[name]?.version === wanted.version || (!there[name] && isForOthers(wanted)),
  );
};

/**
 * @typedef {{ version?: string, optional?: boolean, os?: string | string[], cpu?: string | string[], libc?: string[] }} Package
 * @param {Package} wanted
 */
const isForOthers = ({ optional, os = process.platform, cpu = process.arch, libc }) =>
  optional === true && !(os.includes(process.platform) && cpu.includes(process.arch) && !libc?.includes('musl'));

/** @type {(file: string) => Record<string, Package>} */
const readPackages = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).packages;
  } catch {
    // Never installed, or broken off.
    return {};
  }
};
