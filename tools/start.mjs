/** `npm start`: sets everything up on a fresh clone, then runs the game in this very process. */
import { spawn } from 'node:child_process';
import { homedir } from 'node:os';
import path from 'node:path';
import { setUp } from './steps.mjs';

const worldPort = '47800';
process.env.WL_DEV_WORLD_URL ??= `http://127.0.0.1:${worldPort}`;

/**
 * What runs beside the game, from before its start to after its end: the arguments of one Node.js process each.
 * @type {string[][]}
 */
const companions = [['--import', 'tsx', 'sandbox/main.ts', path.join(homedir(), '.wingloom', 'server'), worldPort]];

// A signal to npm reaches only the shell that npm puts in between, which dies of it.
const parent = process.ppid;
if (process.env.npm_lifecycle_event) {
  const watch = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(watch);
    process.kill(process.pid, 'SIGTERM');
  }, 200).unref();
}

if (await setUp()) {
  for (const companion of companions) {
    // Apart from the terminal's Ctrl+C: the game still needs them while it shuts down.
    const running = spawn(process.execPath, companion, { stdio: 'inherit', detached: true });
    process.on('exit', () => running.kill());
  }
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
