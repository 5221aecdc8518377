/** Starts the packed game on Windows, and ends at once, so that the console window of a double click closes. */
import { spawn } from 'node:child_process';
import { closeSync, openSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';

const place = (/** @type {string} */ name) => path.join(import.meta.dirname, name);
/**
 * Whether the file can be opened. It isn't enough that it exists, because a virus scanner might be using it. The error names the
 * file, and stays on the screen with the message of `Wingloom.cmd`.
 */
const canOpen = (/** @type {string} */ name) => {
  try {
    closeSync(openSync(place(name), 'r'));
    return true;
  } catch (error) {
    console.error(`${error}`);
    return false;
  }
};

if (canOpen('needed.txt') && readFileSync(place('needed.txt'), 'utf8').split('\n').every(canOpen)) {
  // The game runs in the player's home folder, because an update must replace the program's folder, and Windows can't replace a
  // folder in which a program runs.
  const apart = /** @type {const} */ ({ cwd: homedir(), detached: true, stdio: 'ignore' });
  // Node.js must trust the system's certificates, because virus scanners inspect connections with certificates of their own.
  spawn(process.execPath, ['--use-system-ca', place('dist/main/main.js'), ...process.argv.slice(2)], apart).unref();
} else process.exitCode = 1;
