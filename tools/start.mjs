/**
 * Begins `npm start`, `npm test` and the like: `node tools/start.mjs play` runs `play.mjs` beside it. The player's own
 * Node.js, which can be as old as version 18, only installs the packages. One of them is the Node.js that runs all the rest.
 */
import { spawn } from 'node:child_process';
import path from 'node:path';
import { findNode, installPackages } from './packages.mjs';

const endings = /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']);

// A signal to npm reaches only the shell that npm puts in between, which dies of it. Windows has no such signals.
const parent = process.ppid;
if (process.env.npm_lifecycle_event && process.platform !== 'win32') {
  const watch = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(watch);
    process.kill(process.pid, 'SIGTERM');
  }, 200).unref();
}

/** @param {string} node */
const handOver = (node) => {
  const successor = spawn(node, process.argv.slice(1), { stdio: 'inherit' });
  // The terminal's Ctrl+C reaches both: the successor decides what becomes of it.
  for (const signal of endings) process.on(signal, () => signal === 'SIGINT' || successor.kill(signal));
  successor.on('close', (code) => process.exit(code ?? 1));
};

const node = (await installPackages()) ? findNode() : null;
if (node === null) process.exitCode = 1;
else {
  // For the commands of the steps and checks, also when npm didn't start this.
  process.env.PATH = [path.dirname(node), process.env.PATH].join(path.delimiter);
  if (node === process.execPath) await import(`./${process.argv[2]}.mjs`);
  else handOver(node);
}
