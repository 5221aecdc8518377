/**
 * Installs the packages, among them the Node.js that runs the game. This file runs in Node.js 18, before anything is installed.
 */
import { existsSync, mkdirSync, readFileSync, realpathSync, renameSync, unlinkSync } from 'node:fs';
import path from 'node:path';
import { printStepOutcome, projectFolder, runCommand } from './runCommand.mjs';

const isWindows = process.platform === 'win32';
const inProject = (/** @type {string[]} */ ...names) => path.join(projectFolder, ...names);

const system = `${isWindows ? 'win' : process.platform}-${process.arch}`;
const ownNode = inProject('node_modules', `node-${system}`, 'bin', isWindows ? 'node.exe' : 'node');
const nodeBefore = inProject('dist', 'node-before.exe');
/** npm's list of the packages that it has installed, in the form of the lock file. */
const installed = inProject('node_modules', '.package-lock.json');

/**
 * Installs missing packages. Returns `before` if none were missing, and `now` after an installation. If the installation fails,
 * tells the player why, and returns null.
 */
export const installNpmPackages = async () => {
  if (isWindows) attempt(() => unlinkSync(nodeBefore));
  if (arePackagesInstalled()) return 'before';
  if (isWindows && existsSync(ownNode)) leaveOwnNode();
  const step = {
    doing: 'Installing packages',
    // The links are created by `npm rebuild`, not by `npm ci`, because `npm rebuild` is allowed to fail: not every disk supports
    // links. Besides, `npm ci` up to version 10 would leave out the link to the game's Node.js, because the packages with Node.js
    // for Linux and for Windows both have a link called `node`.
    command: `npm ci ${options} --no-bin-links && (npm rebuild || exit 0)`,
    // npm must trust the system's certificates: virus scanners and companies inspect connections with certificates of their own.
    env: { ...process.env, PATH: playersPath(), NODE_OPTIONS, NODE_USE_SYSTEM_CA: '1' },
  };
  if (!(await printStepOutcome(step, install(step)))) return null;
  if (isWindows) unlinkOwnNode();
  return 'now';
};

/**
 * For Windows: deletes the commands that npm creates for the game's Node.js, so that each start begins with the player's own
 * Node.js. The commands would fail if the project's path has an "&".
 */
const unlinkOwnNode = () => {
  for (const name of ['node', 'node.cmd', 'node.ps1']) attempt(() => unlinkSync(inProject('node_modules', '.bin', name)));
};

// `include`: the player's own settings for npm might leave out packages that the game needs. `fetch-retry`: without a connection,
// npm would try for 80 seconds. `loglevel`: some versions of npm name the reason of a failure only in the lines about their
// requests. `no-color`: `printStepOutcome` hides these lines only if they have no colours.
const options =
  '--include=dev --include=optional --no-audit --no-fund --fetch-retries=2 --fetch-retry-mintimeout=2000 --fetch-retry-maxtimeout=10000 --loglevel=http --no-color';
const NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --require ./tools/futureNode.cjs`;

/** @param {import('./runCommand.mjs').Step} step */
const install = async (step) => {
  const outcome = await runCommand(step);
  // npm reports success even if it could not write some of the files.
  const isDone = outcome.isDone && !outcome.output.includes('TAR_ENTRY_ERROR') && arePackagesInstalled();
  if (!isDone) attempt(() => unlinkSync(installed));
  return { ...outcome, isDone };
};

/**
 * First deletes the commands that run the game's Node.js, because they would fail if the installation is interrupted. Then moves
 * this Node.js out of `node_modules`, because Windows can't delete a program that runs. The next start deletes it.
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
    // If the file is missing, nothing needs to be done. If a running game holds the file, npm reports that.
  }
};

/** Returns `PATH` without the project's own folders, because npm must not run with the Node.js that it replaces. */
const playersPath = () => {
  const isOutside = (/** @type {string} */ folder) => {
    const inner = path.relative(projectFolder, folder);
    return inner.startsWith('..') || path.isAbsolute(inner);
  };
  return (process.env.PATH ?? '').split(path.delimiter).filter(isOutside).join(path.delimiter);
};

/** Returns the Node.js from the packages. If there is none for this system, returns the player's own, if it is new enough. */
export const findNodeJs = () => {
  if (existsSync(ownNode)) return ownNode;
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  // On Windows, older versions of Node.js don't delete files whose path has letters beyond ASCII, such as a Korean user name.
  if (major > 24 || (major === 24 && minor >= 14)) return process.execPath;
  console.log(`Wingloom does not include Node.js for ${system}: please install version 24.14 or newer.`);
  return null;
};

/** Whether this process runs in the Node.js at the path `node`, which can be written in several ways. @param {string} node */
export const isNodeJsOfThisProcess = (node) => realpathSync.native(node) === realpathSync.native(process.execPath);

const arePackagesInstalled = () => {
  const there = readPackages(installed);
  return Object.entries(readPackages(inProject('package-lock.json'))).every(
    ([name, wanted]) => name === '' || there[name]?.version === wanted.version || (!there[name] && isForOthers(wanted)),
  );
};

/**
 * Whether a package is needed only on other systems. If an optional package names no system, only such packages use it.
 * @typedef {{ version?: string, optional?: boolean, os?: string | string[], cpu?: string | string[], libc?: string[] }} Package
 * @param {Package} wanted
 */
const isForOthers = ({ optional, os = '', cpu = '', libc }) =>
  optional === true && !(os.includes(process.platform) && cpu.includes(process.arch) && !libc?.includes('musl'));

/** @type {(file: string) => Record<string, Package>} */
const readPackages = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).packages;
  } catch {
    // Without this file, the packages were never installed, or not completely.
    return {};
  }
};
