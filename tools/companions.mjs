/** What runs beside a game started from the project folder: the game server and the world around it. */
import { spawn } from 'node:child_process';
import { homedir } from 'node:os';
import path from 'node:path';

const worldPort = '47800';

/**
 * The arguments of one Node.js process each.
 * @type {string[][]}
 */
const companions = [['--import', 'tsx', 'sandbox/main.ts', path.join(homedir(), '.wingloom', 'server'), worldPort]];

/** They live until the game has ended. */
export const startCompanions = () => {
  process.env.WL_DEV_WORLD_URL ??= `http://127.0.0.1:${worldPort}`;
  for (const companion of companions) {
    // Apart from the terminal's Ctrl+C: the game still needs them while it shuts down.
    const running = spawn(process.execPath, companion, { stdio: 'inherit', detached: true });
    process.on('exit', () => running.kill());
  }
};
