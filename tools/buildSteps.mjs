/** Builds what the game and its tests need, once the packages are installed. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { printStepOutcome, projectFolder, runCommand, stopRunningSteps } from './runCommand.mjs';

/**
 * @typedef {import('./runCommand.mjs').Step & {
 *   isDue: () => boolean | Promise<boolean>,
 *   noteDone?: () => void,
 *   isAlone?: boolean,
 *   mayFail?: boolean,
 *   purpose?: Purpose,
 * }} Step  With `isAlone`, the steps after this one don't wait for it, because they don't need its result. A step
 *   with a `purpose` runs only for that purpose.
 * @typedef {'play' | 'test' | 'pack'} Purpose
 */

/**
 * Returns a step that builds `result` whenever the sources differ from those of the last complete build, which stores their state
 * in a file. It isn't enough to look for sources that are newer than `result`: if the player unpacks a new version over an old
 * one, its sources can be older than the last build.
 * @param {string} doing
 * @param {string} result
 * @param {string[]} sources
 * @param {string[]} command
 */
export const createBuildStep = (doing, result, sources, ...command) => {
  const record = path.join(projectFolder, 'dist/built', path.basename(result));
  let state = '';
  return {
    doing,
    command,
    isDue: () => {
      state = stateOf([...sources, 'package-lock.json']);
      return !existsSync(path.join(projectFolder, result)) || !existsSync(record) || readFileSync(record, 'utf8') !== state;
    },
    /** Stores the state that the sources had before the build, so that a source edited during the build is built again. */
    noteDone: () => {
      mkdirSync(path.dirname(record), { recursive: true });
      writeFileSync(record, state);
    },
  };
};

/**
 * Returns `file` and every project file that it imports, directly or through other files. Imports of types don't count.
 * @param {string} file
 * @param {Set<string>} known
 */
export const collectImports = (file, known = new Set()) => {
  known.add(file);
  const whole = path.join(projectFolder, file);
  // If a file is missing, the build itself reports it.
  const source = existsSync(whole) ? readFileSync(whole, 'utf8') : '';
  for (const [, target = ''] of source.matchAll(/^(?:import|export)\s(?!type\s)(?:[^'"]*\sfrom\s)?'(\.[^']+)'/gm)) {
    const imported = path.posix.join(path.posix.dirname(file), target);
    if (!known.has(imported)) collectImports(imported, known);
  }
  return known;
};

const allPictures = createBuildStep(
  'Drawing all pictures',
  'dist/pictures/whole',
  ['tools/pictures', 'renderer/videos/idle'],
  'tools/pictures/build.ts',
);

/** The first screens need only a few pictures. All others are drawn while the game runs. */
export const { isDue: arePicturesDue, noteDone: notePicturesDone } = allPictures;

const databaseStep = createBuildStep(
  'Building the world',
  'DB/flight_log.db',
  ['tools/data', ...collectImports('tools/data/build.ts')],
  'tools/data/build.ts',
);

/**
 * The steps of the set-up, in the order in which they begin. To add a builder of data or pictures, add a line here.
 * @type {Step[]}
 */
const steps = [
  {
    ...createBuildStep(
      'Drawing the first pictures',
      'dist/pictures/opening',
      ['tools/pictures'],
      'tools/pictures/build.ts',
      '--first',
    ),
    isAlone: true,
    purpose: 'play',
  },
  {
    ...createBuildStep(
      'Sketching the pictures',
      'dist/pictures/drafted',
      ['tools/pictures'],
      'tools/pictures/build.ts',
      '--drafts',
    ),
    isAlone: true,
    purpose: 'test',
  },
  { ...allPictures, isAlone: true, purpose: 'pack' },
  createBuildStep('Drawing the icon', 'resources/icon.ico', ['resources/icon.svg', 'tools/drawIcon.ts'], 'tools/drawIcon.ts'),
  databaseStep,
  createBuildStep(
    'Building the main process',
    'dist/main/main.js',
    ['main', 'desktop', 'bridge', 'reference', 'rules', 'tools/buildMain.mjs'],
    'tools/buildMain.mjs',
  ),
  createBuildStep(
    'Building the page',
    'dist/renderer/index.html',
    ['renderer', 'rules', 'resources/icon.svg', 'vite.config.ts'],
    'node_modules/vite/bin/vite.js',
    'build',
  ),
  {
    doing: 'Installing a browser for the window',
    // By default, the browser brings more than 100 packages that the game doesn't need, such as a printing service. The font is
    // for Korean and Japanese texts outside the game's window, such as the page that ends a sign-in.
    command:
      'apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install --yes --no-install-recommends chromium fonts-wqy-microhei',
    // Like Ctrl+C, this lets the package manager finish what it has begun.
    ending: 'SIGINT',
    isDue: async () => maySetUpDebian && !(await hasBrowser()),
    // Most tests need no browser, and the game itself tells the player which ones it can use.
    mayFail: true,
  },
];

// Without the right to install packages, the set-up skips the browser. The game itself then tells the player what to install.
const maySetUpDebian = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');

const hasBrowser = async () => {
  const { findBrowser } = await import(pathToFileURL(path.join(projectFolder, 'dist/main/findBrowser.js')).href);
  try {
    return findBrowser() !== '';
  } catch (error) {
    // If the player has chosen a browser that isn't there, the game itself says so.
    return Object(error).message !== 'BROWSER_MISSING';
  }
};

/** @param {Step} step */
const carryOut = async (step) => {
  const outcome = await runCommand(step);
  if (outcome.isDone) step.noteDone?.();
  return outcome;
};

/** @param {Purpose} purpose */
const carryOutAll = async (purpose) => {
  /** @type {[Step, ReturnType<typeof runCommand>][]} */
  const running = [];
  for (const step of steps) {
    if ((step.purpose ?? purpose) !== purpose || !(await step.isDue())) continue;
    const outcome = carryOut(step);
    if (step.isAlone) running.push([step, outcome]);
    else if (!(await printStepOutcome(step, outcome)) && !step.mayFail) return false;
  }
  for (const [step, outcome] of running) if (!(await printStepOutcome(step, outcome))) return false;
  return true;
};

/** Builds the databases that quick tests read. Returns false when the build fails. */
export const buildDatabases = async () => !databaseStep.isDue() || printStepOutcome(databaseStep, carryOut(databaseStep));

/**
 * Carries out all steps that are due. If one fails, tells the player why, and returns false.
 * @param {Purpose} purpose
 */
export const runBuildSteps = async (purpose = 'play') => {
  const isReady = await carryOutAll(purpose);
  if (!isReady) stopRunningSteps();
  return isReady;
};

/**
 * Returns a hash that changes whenever a file in these folders changes.
 * @param {string[]} names
 */
const stateOf = (names) => {
  const hash = createHash('sha256');
  const read = (/** @type {string} */ name) => {
    const file = path.join(projectFolder, name);
    // Some editors put a broken link beside a file that is being edited. It must not stop the build.
    const info = statSync(file, { throwIfNoEntry: false });
    if (info?.isDirectory()) for (const inner of readdirSync(file).sort()) read(path.join(name, inner));
    else hash.update(`${name}|${info?.size}|${info?.mtimeMs}\n`);
  };
  for (const name of names) read(name);
  return hash.digest('hex');
};
