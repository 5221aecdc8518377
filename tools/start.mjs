/** `npm start`: sets everything up on a fresh clone, then runs the game in this very process. */
import { startCompanions } from './companions.mjs';
import { setUp } from './steps.mjs';

// A signal to npm reaches only the shell that npm puts in between, which dies of it. Windows has no such signals.
const parent = process.ppid;
if (process.env.npm_lifecycle_event && process.platform !== 'win32') {
  const watch = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(watch);
    process.kill(process.pid, 'SIGTERM');
  }, 200).unref();
}

if (await setUp()) {
  await startCompanions();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
