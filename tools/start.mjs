/**
 * Begins every command of the project: `node tools/start.mjs FILE` runs that file. The player's own Node.js, which can be as
 * old as version 18, only installs the packages. One of them is the Node.js that runs all the rest.
 */
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { findNode, installPackages, isRunning } from './packages.mjs';
import { endings, project } from './runStep.mjs';

/**
 * A signal to npm reaches only the shell that npm puts in between, which dies of it, or outlives a killed npm. Linux tells
 * whose child that shell is. Windows has no such signals.
 */
const readParents = () => {
  try {
    const [, shellsParent] = /.*\) \S (\d+)/s.exec(readFileSync(`/proc/${process.ppid}/stat`, 'latin1')) ?? [];
    return `${process.ppid} ${shellsParent}`;
  } catch {
    // Another system.
    return `${process.ppid}`;
  }
};
if (process.env.npm_lifecycle_event && process.platform !== 'win32') {
  const parents = readParents();
  const watch = setInterval(() => {
    if (readParents() === parents) return;
    clearInterval(watch);
    process.kill(process.pid, 'SIGTERM');
  }, 500).unref();
}

/** @param {string} node */
const handOver = (node) => {
  const successor = spawn(node, process.argv.slice(1), { stdio: 'inherit' });
  // The terminal's Ctrl+C reaches both, on Windows also its closing: the successor decides what becomes of it. There a signal
  // from here would end it at once.
  const isHeardByBoth = (/** @type {string} */ signal) => signal === 'SIGINT' || process.platform === 'win32';
  for (const signal of endings) process.on(signal, () => isHeardByBoth(signal) || successor.kill(signal));
  successor.on('close', (code) => process.exit(code ?? 1));
};

// The bundler can't read such a path. Without this, the build would fail after minutes of installing.
const isBuildable = !/[#?]/.test(project);
if (!isBuildable) console.log('The game can\'t be built in a folder whose path has a "#" or "?": please move it elsewhere.');
const installed = isBuildable && (await installPackages());
const node = installed && findNode();
if (!node) process.exitCode = 1;
else {
  // Otherwise tools keep compiled code in the shared temporary folder, where others could lay theirs.
  process.env.NODE_COMPILE_CACHE = path.join(project, 'dist', 'compiled');
  // This process may be the Node.js that has just been replaced.
  if (installed === 'now' || !isRunning(node)) handOver(node);
  else {
    // The rest is for the program that comes now.
    const [file = ''] = process.argv.splice(2, 1);
    await import(pathToFileURL(path.resolve(project, file)).href);
  }
}
