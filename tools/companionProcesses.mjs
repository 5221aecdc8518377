/**
 * Starts what runs beside a game started from the project folder: the local game server, and a process that draws missing
 * pictures.
 */
import { spawn } from 'node:child_process';
import { subscribe } from 'node:diagnostics_channel';
import { arePicturesDue, notePicturesDone } from './buildSteps.mjs';
import { startLocalGameServer } from './localGameServer.mjs';

/**
 * Options for processes that must not end when the player presses Ctrl+C in the terminal, because the game needs them until it
 * has shut down. On Windows they get a hidden console of their own, which Node.js creates only if their outputs are pipes.
 * Without any console, each program that they start would open a black window.
 * @type {import('node:child_process').SpawnOptions}
 */
const apart =
  process.platform === 'win32'
    ? { stdio: ['ignore', 'pipe', 'pipe', 'ipc'], windowsHide: true }
    : { stdio: ['inherit', 'inherit', 'inherit', 'ipc'], detached: true };

/**
 * Starts a Node.js process that ends by itself once the game has ended.
 * @param {string[]} args
 */
const start = (args, options = apart) => {
  const running = spawn(process.execPath, args, options);
  running.stdout?.pipe(process.stdout);
  running.stderr?.pipe(process.stderr);
  return running;
};

/**
 * Starts the local game server. It is detached, because Windows would otherwise end it together with the game, before it has
 * closed its files. It needs no console, because it starts no programs.
 * @param {string[]} args
 */
const startServer = (...args) => start(args, { ...apart, detached: true });

const landedAfterMs = 30_000;

/** Draws the missing pictures. While the simulator sends data of a flight, the drawing uses only one core. */
const drawMissingPictures = () => {
  const running = start(['tools/pictures/build.ts', '--beside']);
  // If the process has just ended, the message can't be sent. The empty function ignores this error.
  const tell = (/** @type {boolean} */ isFlying) => running.connected && running.send(isFlying, () => undefined);
  /** @type {NodeJS.Timeout | undefined} */
  let landing;
  subscribe('wingloom:flight-data', () => {
    if (landing) {
      landing.refresh();
      return;
    }
    tell(true);
    landing = setTimeout(() => {
      landing = undefined;
      tell(false);
    }, landedAfterMs).unref();
  });
  running.on('exit', (code) => code === 0 && notePicturesDone());
};

/**
 * Starts the local game server, and a process that draws missing pictures. Afterwards `WL_DEV_WORLD_URL` tells the game the
 * server's address.
 */
export const startCompanionProcesses = async () => {
  if (arePicturesDue()) drawMissingPictures();
  await startLocalGameServer(startServer);
};
