/** The packages, and the Node.js among them. Runs in Node.js 18, before anything is installed. */
import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs';
import path from 'node:path';
import { project, report, run } from './runStep.mjs';

const system = `${process.platform === 'win32' ? 'win' : process.platform}-${process.arch}`;
const ownNode = path.join(project, 'node_modules', `node-${system}`, 'bin', process.platform === 'win32' ? 'node.exe' : 'node');

/** False when that failed; the player has read why. */
export const installPackages = async () => {
  if (arePackagesInstalled()) return true;
  // Windows lets nobody delete a program that runs, but move it.
  if (process.platform === 'win32' && process.execPath === ownNode) {
    mkdirSync(path.join(project, 'dist'), { recursive: true });
    renameSync(ownNode, path.join(project, 'dist', 'node-before.exe'));
  }
  // npm must not run with the Node.js that it replaces.
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter((folder) => !folder.startsWith(project));
  const env = { ...process.env, PATH: folders.join(path.delimiter), NODE_OPTIONS: '--require ./tools/futureNode.cjs' };
  const step = {
    doing: 'Installing packages',
    command: 'npm ci --no-audit --no-fund',
    isOnline: true,
    outlivesCtrlC: true,
    env,
  };
  return report(step, run(step));
};

/** The one that came with the packages. Where there is none for this system, the player's own, if it is new enough. */
export const findNode = () => {
  if (existsSync(ownNode)) return ownNode;
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  // On Windows, older ones don't delete files whose path has letters beyond ASCII, such as those of the player's name.
  if (major > 24 || (major === 24 && minor >= 14)) return process.execPath;
  console.log(`Wingloom brings no Node.js for ${system}: please install version 24.14 or newer.`);
  return null;
};

/** npm notes what it installed in the same form as the lock file, without what other systems need. */
const arePackagesInstalled = () => {
  const installed = readPackages('node_modules/.package-lock.json');
  return Object.entries(readPackages('package-lock.json')).every(
    ([name, { version, optional }]) => name === '' || (installed[name]?.version ?? (optional && version)) === version,
  );
};

/** @type {(file: string) => Record<string, { version?: string, optional?: boolean }>} */
const readPackages = (file) => {
  const name = path.join(project, file);
  return existsSync(name) ? JSON.parse(readFileSync(name, 'utf8')).packages : {};
};
