/**
 * Begins every command of the project: `node tools/start.mjs FILE` runs that file. The player's own Node.js, which can be as
 * old as version 18, only installs the packages. One of them is the Node.js that runs all the rest.
 */
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { findNodeJs, installNpmPackages, isNodeJsOfThisProcess } from './installNpmPackages.mjs';
import { endSignals, projectFolder } from './runCommand.mjs';

/**
 * Returns the id of the shell in which npm runs this process and, on Linux, the id of the shell's parent. When these ids change,
 * npm has been ended. This process must notice that itself, because npm passes a signal only to the shell, if at all. Windows has
 * no such signals.
 */
const readParents = () => {
  try {
    const [, shellsParent] = /.*\) \S (\d+)/s.exec(readFileSync(`/proc/${process.ppid}/stat`, 'latin1')) ?? [];
    return `${process.ppid} ${shellsParent}`;
  } catch {
    // Only Linux has this file.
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
  // Ctrl+C in the terminal reaches both this process and `successor`. On Windows, so does the closing of the terminal. Such a
  // signal isn't passed on: `successor` has got it already, and on Windows a signal from here would end it at once.
  const isHeardByBoth = (/** @type {string} */ signal) => signal === 'SIGINT' || process.platform === 'win32';
  for (const signal of endSignals) process.on(signal, () => isHeardByBoth(signal) || successor.kill(signal));
  successor.on('close', (code) => process.exit(code ?? 1));
};

// The bundler can't read a path with these characters. Without this check, the build would fail after minutes of installing.
const isBuildable = !/[#?]/.test(projectFolder);
if (!isBuildable) console.log('The game can\'t be built in a folder whose path has a "#" or "?": please move it elsewhere.');
const installed = isBuildable && (await installNpmPackages());
const node = installed && findNodeJs();
if (!node) process.exitCode = 1;
else {
  // By default, tools keep compiled code in the shared temporary folder, where other users could replace it.
  process.env.NODE_COMPILE_CACHE = path.join(projectFolder, 'dist', 'compiled');
  // After an installation, this process might still run in an old Node.js. If so, a new process takes over.
  if (installed === 'now' || !isNodeJsOfThisProcess(node)) handOver(node);
  else {
    // Removes the started file's name from the arguments, so that the file gets only those after it.
    const [file = ''] = process.argv.splice(2, 1);
    await import(pathToFileURL(path.resolve(projectFolder, file)).href);
  }
}
