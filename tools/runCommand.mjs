/**
 * Runs commands, such as the steps of the set-up, and tells the player how they went. This file runs in Node.js 18, before
 * anything is installed.
 */
import { spawn } from 'node:child_process';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

/**
 * @typedef {object} Step
 * @property {string} doing  What the player reads while the step runs.
 * @property {string | readonly string[]} command  A list is a script for this Node.js, with its arguments. A string is a
 *   command for the system's shell. No string contains the project's path, which can have characters with a special meaning.
 * @property {NodeJS.Signals} [ending]  The signal that ends the step when the player ends the program. The default is SIGKILL.
 * @property {NodeJS.ProcessEnv} [env]
 * @property {boolean} [isShown]  Whether the player sees the command's output while it runs.
 */

export const projectFolder = path.dirname(path.dirname(fileURLToPath(import.meta.url)));

export const endSignals = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']);

/** One function for each running step: it ends the step, and all processes that the step has started. @type {Set<() => void>} */
const running = new Set();

/** Ends all steps that still run. On Windows this does nothing, because the console ends them. */
export const stopRunningSteps = () => {
  for (const end of running) end();
};
const giveUp = () => {
  stopRunningSteps();
  process.exit(1);
};

/** @param {Omit<Step, 'doing'>} step */
export const runCommand = async ({ command, ending = 'SIGKILL', env, isShown }) => {
  const started = Date.now();
  const hasGroup = process.platform !== 'win32';
  const output = isShown ? 'inherit' : 'pipe';
  /** @type {import('node:child_process').SpawnOptions} */
  const options = { cwd: projectFolder, detached: hasGroup, stdio: ['ignore', output, output], env };
  const child =
    typeof command === 'string' ? spawn(command, { ...options, shell: true }) : spawn(process.execPath, command, options);
  const end = () => {
    try {
      if (hasGroup && child.pid) process.kill(-child.pid, ending);
    } catch {
      // If the process has just ended by itself, there is nothing left to end.
    }
  };
  if (running.size === 0) for (const signal of endSignals) process.on(signal, giveUp);
  running.add(end);
  let told = '';
  for (const stream of [child.stdout, child.stderr])
    stream?.setEncoding('utf8').on('data', (piece) => {
      told += piece;
    });
  const isDone = await new Promise((resolve) => child.on('close', (code) => resolve(code === 0)));
  running.delete(end);
  // When no step runs any more, the program that starts next handles these signals itself.
  if (running.size === 0) for (const signal of endSignals) process.off(signal, giveUp);
  return { isDone, output: told, seconds: (Date.now() - started) / 1000 };
};

/** @type {(step: Step, outcome: ReturnType<typeof runCommand>) => Promise<boolean>} */
export const printStepOutcome = async ({ doing }, outcome) => {
  process.stdout.write(`${doing} ...`);
  const { isDone, output, seconds } = await outcome;
  // Prints each line only once, because npm repeats the same line for each file that it can't write. Leaves out npm's lines about
  // its requests, which only `explainFailure` needs.
  const told = () =>
    [...new Set(output.split('\n')), explainFailure(output)].filter((line) => !line.startsWith('npm http')).join('\n');
  console.log(isDone ? ` ${seconds.toFixed(1)} s` : ` failed:\n${told()}`);
  return isDone;
};

const reasons = /** @type {const} */ ([
  [/ENOSPC|No space left/, 'The disk is full.'],
  [/tar (TAR_ENTRY_ERROR )?ENOENT/, 'Another start was installing the same packages.'],
  [
    // Newer versions of Node.js report a read-only disk as ENOENT.
    /EBUSY|EPERM|ENOTEMPTY|EACCES|EROFS|ENOENT: .* mkdir/,
    "Files in this folder can't be changed: another program is using them, such as Wingloom itself, a virus scanner or OneDrive, or they belong to somebody else.",
  ],
  [
    /SELF_SIGNED_CERT|UNABLE_TO_(GET_ISSUER|VERIFY)/,
    "A virus scanner or company network is inspecting this connection, with a certificate that this Node.js doesn't trust: please install the latest Node.js, which trusts whatever the system trusts.",
  ],
  [
    /ENOTFOUND|EAI_AGAIN|ETIMEDOUT|ECONN|UNREACH|SOCKET_TIMEOUT|Temporary failure resolving|Could not connect|Exit handler never called/,
    'This needs an internet connection.',
  ],
]);

/** @param {string} output */
export const explainFailure = (output) => {
  // Looks for a full disk first, because npm can report it under another error code. Then looks at npm's error code. The other
  // lines come last, because npm complains about files after any failure.
  const [, code = ''] = /npm (?:error|ERR!) code (\w+)/.exec(output) ?? [];
  // npm repeats a failed request twice. Only the third failure can be the cause.
  const final = output.replace(/^npm http .* attempt [12] failed .*$/gm, '');
  const fitting = (/** @type {string} */ text) => reasons.find(([pattern]) => pattern.test(text));
  const [, reason] = (output.includes('ENOSPC') ? reasons[0] : (fitting(code) ?? fitting(final))) ?? [];
  return reason ? `${reason} The next start will continue from here.` : '';
};
