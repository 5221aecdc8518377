/** What has to stand before the game can start or be tested, once the packages are there. */
import { existsSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { project, report, run } from './runStep.mjs';

/**
 * @typedef {import('./runStep.mjs').Step & {
 *   isDue: () => boolean | Promise<boolean>,
 *   isAlone?: boolean,
 *   purpose?: Purpose,
 * }} Step  Nothing after one that `isAlone` needs its result, so that the others needn't wait. With a purpose it is only for that.
 * @typedef {'play' | 'test' | 'pack'} Purpose
 */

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
  'node tools/pictures/build.ts',
);

/** Those that no first screen needs are drawn beside the running game. */
export const { isDue: arePicturesDue } = allPictures;

/**
 * In this order. A new builder of data or pictures is one more line.
 * @type {Step[]}
 */
const steps = [
  {
    ...build('Drawing the first pictures', 'dist/pictures/opening', ['tools/pictures'], 'node tools/pictures/build.ts --first'),
    isAlone: true,
    purpose: 'play',
  },
  {
    ...build('Sketching the pictures', 'dist/pictures/drafted', ['tools/pictures'], 'node tools/pictures/build.ts --drafts'),
    isAlone: true,
    purpose: 'test',
  },
  { ...allPictures, isAlone: true, purpose: 'pack' },
  build('Drawing the icon', 'resources/icon.ico', ['resources/icon.svg', 'tools/drawIcon.ts'], 'node tools/drawIcon.ts'),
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
    'node tools/data/build.ts',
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
 * False when a step failed; the player has read why.
 * @param {Purpose} purpose
 */
export const setUp = async (purpose = 'play') => {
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
