/**
 * What has to stand before the game can start or be tested. Plain JavaScript on Node's own modules: it
 * runs before anything is installed.
 */
import { spawn } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, rmSync, statSync, unlinkSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';

/**
 * @typedef {object} Step
 * @property {string} doing  What the player reads meanwhile.
 * @property {string} command
 * @property {() => boolean | Promise<boolean>} isDue
 * @property {string} [result]  Its newest part, when the step builds files.
 * @property {boolean} [isAlone]  Nothing after it needs its result, so that the others needn't wait.
 * @property {boolean} [isOnline]  Fails without a network.
 * @property {boolean} [outlivesCtrlC]  Has to be killed, or it would get in the way of the next start.
 * @property {Purpose} [purpose]  Only for this.
 * @typedef {'play' | 'test' | 'pack'} Purpose
 */

const project = path.dirname(import.meta.dirname);

/** @type {(doing: string, result: string, sources: string[], command: string) => Step} */
const build = (doing, result, sources, command) => ({
  doing,
  command,
  result,
  isDue: () => lastChange(result) < Math.max(...[...sources, 'package-lock.json'].map(lastChange)),
});

const allPictures = build(
  'Drawing all pictures',
  'dist/pictures/whole',
  ['tools/pictures', 'renderer/videos/idle'],
  'node --import tsx tools/pictures/build.ts',
);

/** Those that no first screen needs are drawn beside the running game. */
export const { isDue: arePicturesDue } = allPictures;

/**
 * In this order. A new builder of data or pictures is one more line.
 * @type {Step[]}
 */
const steps = [
  {
    doing: 'Installing packages',
    command: 'npm ci --no-audit --no-fund',
    isDue: () => !arePackagesInstalled(),
    isOnline: true,
    outlivesCtrlC: true,
  },
  {
    ...build(
      'Drawing the first pictures',
      'dist/pictures/opening',
      ['tools/pictures'],
      'node --import tsx tools/pictures/build.ts --first',
    ),
    isAlone: true,
    purpose: 'play',
  },
  {
    ...build(
      'Sketching the pictures',
      'dist/pictures/drafted',
      ['tools/pictures'],
      'node --import tsx tools/pictures/build.ts --drafts',
    ),
    isAlone: true,
    purpose: 'test',
  },
  { ...allPictures, isAlone: true, purpose: 'pack' },
  build(
    'Drawing the icon',
    'resources/icon.ico',
    ['resources/icon.svg', 'tools/drawIcon.ts'],
    'node --import tsx tools/drawIcon.ts',
  ),
  build(
    'Building the world',
    'DB/flight_log.db',
    [
      'tools/data',
      'simulatedFlight/flight/identity.ts',
      'rules/staff/skillTables.ts',
      'rules/missions/generalMissionPolicy.ts',
      'main/save/schema/emptySaves.ts',
    ],
    'node --import tsx tools/data/build.ts',
  ),
  build(
    'Building the main process',
    'dist/main/main.js',
    ['main', 'desktop', 'bridge', 'reference', 'rules', 'tools/buildMain.mjs'],
    'node tools/buildMain.mjs',
  ),
  build(
    'Building the page',
    'dist/renderer/index.html',
    ['renderer', 'rules', 'resources/icon.svg', 'vite.config.ts'],
    'node node_modules/vite/bin/vite.js build',
  ),
  {
    doing: 'Installing a browser for the window',
    command: 'apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install --yes chromium',
    isDue: async () => maySetUpDebian && !(await hasBrowser()),
    isOnline: true,
  },
];

// Whoever may not install packages reads what to install from the game itself.
const maySetUpDebian = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');

const hasBrowser = async () => {
  const { findBrowser } = await import(pathToFileURL(path.join(project, 'dist/main/findBrowser.js')).href);
  try {
    return findBrowser() !== '';
  } catch {
    return false;
  }
};

/**
 * Some versions of Node.js on Windows say nothing and delete nothing where a path has letters beyond ASCII, such as those
 * of the player's name: he could never sign out, and old files would get into his save.
 */
export const deletesFiles = (remove = rmSync) => {
  const file = path.join(tmpdir(), `wingloom-한-${process.pid}`);
  writeFileSync(file, '');
  remove(file);
  if (!existsSync(file)) return true;
  unlinkSync(file);
  return false;
};

/**
 * False when a step failed; the player has read why.
 * @param {Purpose} purpose
 */
export const setUp = async (purpose = 'play') => {
  if (!deletesFiles()) {
    console.log(`Node.js ${process.version} doesn't delete files as it should: please install version 24.13.1 or newer, or 22.`);
    return false;
  }
  /** @type {[Step, ReturnType<typeof run>][]} */
  const running = [];
  for (const step of steps) {
    if ((step.purpose ?? purpose) !== purpose || !(await step.isDue())) continue;
    if (step.isAlone) running.push([step, run(step)]);
    else if (!(await report(step, run(step)))) return false;
  }
  for (const [step, outcome] of running) if (!(await report(step, outcome))) return false;
  return true;
};

const endings = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']);

/** @param {Step} step */
const run = async ({ command, result, outlivesCtrlC }) => {
  const started = Date.now();
  const hasGroup = outlivesCtrlC === true && process.platform !== 'win32';
  const child = spawn(command, { cwd: project, shell: true, detached: hasGroup, stdio: ['ignore', 'pipe', 'pipe'] });
  const endGroup = () => {
    if (child.pid) process.kill(-child.pid, 'SIGKILL');
    process.exit(1);
  };
  if (hasGroup) for (const signal of endings) process.on(signal, endGroup);
  let output = '';
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (piece) => {
      output += piece;
    });
  const isDone = await new Promise((resolve) => child.on('close', (code) => resolve(code === 0)));
  for (const signal of endings) process.off(signal, endGroup);
  // What was edited during the build is newer than its result.
  if (isDone && result) utimesSync(path.join(project, result), started / 1000, started / 1000);
  return { isDone, output, seconds: (Date.now() - started) / 1000 };
};

/** @type {(step: Step, outcome: ReturnType<typeof run>) => Promise<boolean>} */
const report = async ({ doing, isOnline }, outcome) => {
  process.stdout.write(`${doing} ...`);
  const { isDone, output, seconds } = await outcome;
  console.log(isDone ? ` ${seconds.toFixed(1)} s` : ` failed:\n${output}`);
  if (!isDone && isOnline) console.log('This step needs an internet connection. The next start goes on from here.');
  return isDone;
};

/**
 * When a file, or anything in a folder, last changed. A folder changes too when a file in it goes.
 * @param {string} name
 * @returns {number}
 */
const lastChange = (name) => {
  const file = path.join(project, name);
  if (!existsSync(file)) return 0;
  const info = statSync(file);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(file).map((inner) => lastChange(path.join(name, inner))));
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
