/** Starts the packed game on Windows, and ends at once, so that the console window of a double click closes. */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

const place = (/** @type {string} */ name) => path.join(import.meta.dirname, name);
const isThere = (/** @type {string} */ name) => existsSync(place(name));

if (isThere('needed.txt') && readFileSync(place('needed.txt'), 'utf8').split('\n').every(isThere)) {
  // The game runs in the player's home folder, because an update must replace the program's folder, and Windows can't replace a
  // folder in which a program runs.
  const apart = /** @type {const} */ ({ cwd: homedir(), detached: true, stdio: 'ignore' });
  // Node.js must trust the system's certificates, because virus scanners inspect connections with certificates of their own.
  spawn(process.execPath, ['--use-system-ca', place('dist/main/main.js'), ...process.argv.slice(2)], apart).unref();
} else process.exitCode = 1;
