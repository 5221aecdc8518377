/** What has to stand before the game can start or be tested, once the packages are there. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { endSteps, project, report, run } from './runStep.mjs';

/**
 * @typedef {import('./runStep.mjs').Step & {
 *   isDue: () => boolean | Promise<boolean>,
 *   noteDone?: () => void,
 *   isAlone?: boolean,
 *   purpose?: Purpose,
 * }} Step  Nothing after one that `isAlone` needs its result, so that the others needn't wait. With a purpose it is only for that.
 * @typedef {'play' | 'test' | 'pack'} Purpose
 */

/**
 * The result alone doesn't tell that it is whole, nor its time from which sources it comes: who unpacks a new version over
 * an old one brings files that are older than what he has built.
 * @param {string} doing
 * @param {string} result
 * @param {string[]} sources
 * @param {string[]} command
 */
export const build = (doing, result, sources, ...command) => {
  const record = path.join(project, 'dist/built', path.basename(result));
  let state = '';
  return {
    doing,
    command,
    isDue: () => {
      state = stateOf([...sources, 'package-lock.json']);
      return !existsSync(path.join(project, result)) || !existsSync(record) || readFileSync(record, 'utf8') !== state;
    },
    /** What was edited during the build is still due. */
    noteDone: () => {
      mkdirSync(path.dirname(record), { recursive: true });
      writeFileSync(record, state);
    },
  };
};

/**
 * The file, and all that it imports of the project, directly or not. Types build nothing.
 * @param {string} file
 * @param {Set<string>} known
 */
export const withImports = (file, known = new Set()) => {
  known.add(file);
  const whole = path.join(project, file);
  // What isn't there the build itself will name.
  const source = existsSync(whole) ? readFileSync(whole, 'utf8') : '';
  for (const [, target = ''] of source.matchAll(/^(?:import|export)\s(?!type\s)(?:[^'"]*\sfrom\s)?'(\.[^']+)'/gm)) {
    const imported = path.posix.join(path.posix.dirname(file), target);
    if (!known.has(imported)) withImports(imported, known);
  }
  return known;
};

const allPictures = build(
  'Drawing all pictures',
  'dist/pictures/whole',
  ['tools/pictures', 'renderer/videos/idle'],
  'tools/pictures/build.ts',
);

/** Those that no first screen needs are drawn beside the running game. */
export const { isDue: arePicturesDue, noteDone: notePicturesDone } = allPictures;

const world = build(
  'Building the world',
  'DB/flight_log.db',
  ['tools/data', ...withImports('tools/data/build.ts')],
  'tools/data/build.ts',
);

/**
 * In this order. A new builder of data or pictures is one more line.
 * @type {Step[]}
 */
const steps = [
  {
    ...build('Drawing the first pictures', 'dist/pictures/opening', ['tools/pictures'], 'tools/pictures/build.ts', '--first'),
    isAlone: true,
    purpose: 'play',
  },
  {
    ...build('Sketching the pictures', 'dist/pictures/drafted', ['tools/pictures'], 'tools/pictures/build.ts', '--drafts'),
    isAlone: true,
    purpose: 'test',
  },
  { ...allPictures, isAlone: true, purpose: 'pack' },
  build('Drawing the icon', 'resources/icon.ico', ['resources/icon.svg', 'tools/drawIcon.ts'], 'tools/drawIcon.ts'),
  world,
  build(
    'Building the main process',
    'dist/main/main.js',
    ['main', 'desktop', 'bridge', 'reference', 'rules', 'tools/buildMain.mjs'],
    'tools/buildMain.mjs',
  ),
  build(
    'Building the page',
    'dist/renderer/index.html',
    ['renderer', 'rules', 'resources/icon.svg', 'vite.config.ts'],
    'node_modules/vite/bin/vite.js',
    'build',
  ),
  {
    doing: 'Installing a browser for the window',
    command: 'apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install --yes chromium',
    // As Ctrl+C does, it lets the system's packages be finished.
    ending: 'SIGINT',
    isDue: async () => maySetUpDebian && !(await hasBrowser()),
  },
];

// Whoever may not install packages reads what to install from the game itself.
const maySetUpDebian = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');

const hasBrowser = async () => {
  const { findBrowser } = await import(pathToFileURL(path.join(project, 'dist/main/findBrowser.js')).href);
  try {
    return findBrowser() !== '';
  } catch (error) {
    // One that the player has chosen and that isn't there is named by the game itself.
    return Object(error).message !== 'BROWSER_MISSING';
  }
};

/** @param {Step} step */
const carryOut = async (step) => {
  const outcome = await run(step);
  if (outcome.isDone) step.noteDone?.();
  return outcome;
};

/** @param {Purpose} purpose */
const carryOutAll = async (purpose) => {
  /** @type {[Step, ReturnType<typeof run>][]} */
  const running = [];
  for (const step of steps) {
    if ((step.purpose ?? purpose) !== purpose || !(await step.isDue())) continue;
    const outcome = carryOut(step);
    if (step.isAlone) running.push([step, outcome]);
    else if (!(await report(step, outcome))) return false;
  }
  for (const [step, outcome] of running) if (!(await report(step, outcome))) return false;
  return true;
};

/** All that quick tests read. False when it failed. */
export const buildWorld = async () => !world.isDue() || report(world, carryOut(world));

/**
 * False when a step failed; the player has read why.
 * @param {Purpose} purpose
 */
export const setUp = async (purpose = 'play') => {
  const isReady = await carryOutAll(purpose);
  if (!isReady) endSteps();
  return isReady;
};

/**
 * Changes with every file in these folders.
 * @param {string[]} names
 */
const stateOf = (names) => {
  const hash = createHash('sha256');
  const read = (/** @type {string} */ name) => {
    const file = path.join(project, name);
    // An editor may keep a link there that leads nowhere.
    const info = statSync(file, { throwIfNoEntry: false });
    if (info?.isDirectory()) for (const inner of readdirSync(file).sort()) read(path.join(name, inner));
    else hash.update(`${name}|${info?.size}|${info?.mtimeMs}\n`);
  };
  for (const name of names) read(name);
  return hash.digest('hex');
};
