/** Lies in the packed program for Windows: starts the game and ends, and with it the console that a double click opens. */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

const place = (/** @type {string} */ name) => path.join(import.meta.dirname, name);
const isThere = (/** @type {string} */ name) => existsSync(place(name));

if (isThere('needed.txt') && readFileSync(place('needed.txt'), 'utf8').split('\n').every(isThere)) {
  // Whoever stands in the program's folder holds it, and no new version could take its place.
  const apart = /** @type {const} */ ({ cwd: homedir(), detached: true, stdio: 'ignore' });
  // Virus scanners that look into encrypted connections answer with a certificate that only Windows trusts.
  spawn(process.execPath, ['--use-system-ca', place('dist/main/main.js'), ...process.argv.slice(2)], apart).unref();
} else process.exitCode = 1;
