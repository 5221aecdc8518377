/** One step of the set-up: a command, and what the player reads of it. Runs in Node.js 18, before anything is installed. */
import { spawn } from 'node:child_process';
import { utimesSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

/**
 * @typedef {object} Step
 * @property {string} doing  What the player reads meanwhile.
 * @property {string} command
 * @property {string} [result]  Its newest part, when the step builds files.
 * @property {boolean} [isOnline]  Fails without a network.
 * @property {boolean} [outlivesCtrlC]  Has to be killed, or it would get in the way of the next start.
 * @property {NodeJS.ProcessEnv} [env]
 */

export const project = path.dirname(path.dirname(fileURLToPath(import.meta.url)));

const endings = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']);

/** @param {Step} step */
export const run = async ({ command, result, outlivesCtrlC, env }) => {
  const started = Date.now();
  const hasGroup = outlivesCtrlC === true && process.platform !== 'win32';
  const child = spawn(command, { cwd: project, shell: true, detached: hasGroup, stdio: ['ignore', 'pipe', 'pipe'], env });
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
export const report = async ({ doing, isOnline }, outcome) => {
  process.stdout.write(`${doing} ...`);
  const { isDone, output, seconds } = await outcome;
  console.log(isDone ? ` ${seconds.toFixed(1)} s` : ` failed:\n${output}`);
  if (!isDone && isOnline) console.log('This step needs an internet connection. The next start goes on from here.');
  return isDone;
};
