/** Lies in the packed program for Windows: starts the game and ends, and with it the console that a double click opens. */
import { spawn } from 'node:child_process';
import { homedir } from 'node:os';
import path from 'node:path';

const main = path.join(import.meta.dirname, 'dist', 'main', 'main.js');
// Whoever stands in the program's folder holds it, and no new version could take its place.
const apart = /** @type {const} */ ({ cwd: homedir(), detached: true, stdio: 'ignore' });
spawn(process.execPath, [main, ...process.argv.slice(2)], apart).unref();
