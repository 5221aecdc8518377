/** What runs beside a game started from the project folder: the world around it, and whoever still draws its pictures. */
import { spawn } from 'node:child_process';
import { homedir } from 'node:os';
import path from 'node:path';
import { arePicturesDue } from './steps.mjs';

const worldPort = '47800';

/**
 * The arguments of one Node.js process each.
 * @type {string[][]}
 */
const companions = [['--import', 'tsx', 'sandbox/main.ts', path.join(homedir(), '.wingloom', 'server'), worldPort]];
const painter = ['--import', 'tsx', 'tools/pictures/build.ts', '--beside'];

/**
 * Apart from the terminal's Ctrl+C: the game still needs them while it shuts down. On Windows a hidden console of their
 * own does that, which Node.js gives only to programs whose outputs are their own too. Without any console, each program
 * that they start in turn would open a black window.
 * @type {import('node:child_process').SpawnOptions}
 */
const apart =
  process.platform === 'win32' ? { stdio: ['ignore', 'pipe', 'pipe'], windowsHide: true } : { stdio: 'inherit', detached: true };

/** They live until the game has ended. */
export const startCompanions = () => {
  process.env.WL_DEV_WORLD_URL ??= `http://127.0.0.1:${worldPort}`;
  for (const companion of arePicturesDue() ? [...companions, painter] : companions) {
    const running = spawn(process.execPath, companion, apart);
    running.stdout?.pipe(process.stdout);
    running.stderr?.pipe(process.stderr);
    process.on('exit', () => running.kill());
  }
};
