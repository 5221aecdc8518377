/** One step of the set-up: a command, and what the player reads of it. Runs in Node.js 18, before anything is installed. */
import { spawn } from 'node:child_process';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

/**
 * @typedef {object} Step
 * @property {string} doing  What the player reads meanwhile.
 * @property {string | readonly string[]} command  A list is a script of this Node.js, with its arguments. A text is for the
 *   system's shell, and names no file by its whole path: the project's own may hold signs that the shell takes for its own.
 * @property {NodeJS.Signals} [ending]  Ends it when the player won't wait: a kill, unless it must not be broken off.
 * @property {NodeJS.ProcessEnv} [env]
 * @property {boolean} [isShown]  What it says goes to the player as it comes.
 */

export const project = path.dirname(path.dirname(fileURLToPath(import.meta.url)));

export const endings = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']);

/** Each ends a step with all that it has started. @type {Set<() => void>} */
const running = new Set();

/** On Windows the console does this. */
export const endSteps = () => {
  for (const end of running) end();
};
const giveUp = () => {
  endSteps();
  process.exit(1);
};

/** @param {Omit<Step, 'doing'>} step */
export const run = async ({ command, ending = 'SIGKILL', env, isShown }) => {
  const started = Date.now();
  const hasGroup = process.platform !== 'win32';
  const output = isShown ? 'inherit' : 'pipe';
  /** @type {import('node:child_process').SpawnOptions} */
  const options = { cwd: project, detached: hasGroup, stdio: ['ignore', output, output], env };
  const child =
    typeof command === 'string' ? spawn(command, { ...options, shell: true }) : spawn(process.execPath, command, options);
  const end = () => {
    try {
      if (hasGroup && child.pid) process.kill(-child.pid, ending);
    } catch {
      // It has ended just now.
    }
  };
  if (running.size === 0) for (const signal of endings) process.on(signal, giveUp);
  running.add(end);
  let told = '';
  for (const stream of [child.stdout, child.stderr])
    stream?.setEncoding('utf8').on('data', (piece) => {
      told += piece;
    });
  const isDone = await new Promise((resolve) => child.on('close', (code) => resolve(code === 0)));
  running.delete(end);
  // What runs afterwards decides for itself.
  if (running.size === 0) for (const signal of endings) process.off(signal, giveUp);
  return { isDone, output: told, seconds: (Date.now() - started) / 1000 };
};

/** @type {(step: Step, outcome: ReturnType<typeof run>) => Promise<boolean>} */
export const report = async ({ doing }, outcome) => {
  process.stdout.write(`${doing} ...`);
  const { isDone, output, seconds } = await outcome;
  // npm says the same of each file that it can't write. The lines about its requests only help `explain`.
  const told = () => [...new Set(output.split('\n')), explain(output)].filter((line) => !line.startsWith('npm http')).join('\n');
  console.log(isDone ? ` ${seconds.toFixed(1)} s` : ` failed:\n${told()}`);
  return isDone;
};

const reasons = /** @type {const} */ ([
  [/ENOSPC|No space left/, 'The disk is full.'],
  [/tar (TAR_ENTRY_ERROR )?ENOENT/, 'Another start was installing the same packages.'],
  [
    // Newer versions of Node.js call a disk that nobody can write to ENOENT.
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
export const explain = (output) => {
  // Whatever broke npm off, it then complains of files too. Only a full disk may hide behind another code.
  const [, code = ''] = /npm (?:error|ERR!) code (\w+)/.exec(output) ?? [];
  const fitting = (/** @type {string} */ text) => reasons.find(([pattern]) => pattern.test(text));
  const [, reason] = (output.includes('ENOSPC') ? reasons[0] : (fitting(code) ?? fitting(output))) ?? [];
  return reason ? `${reason} The next start will continue from here.` : '';
};
