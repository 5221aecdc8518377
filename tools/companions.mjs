/** What runs beside a game started from the project folder: the world around it, and whoever still draws its pictures. */
import { spawn } from 'node:child_process';
import { subscribe } from 'node:diagnostics_channel';
import { homedir } from 'node:os';
import path from 'node:path';
import { arePicturesDue, notePicturesDone } from './steps.mjs';

// The arguments of one Node.js process each.
const world = ['gameServer/main.mjs', path.join(homedir(), '.wingloom', 'server')];
const painter = ['tools/pictures/build.ts', '--beside'];

/**
 * Apart from the terminal's Ctrl+C: the game still needs them while it shuts down. On Windows a hidden console of their
 * own does that, which Node.js gives only to programs whose outputs are their own too. Without any console, each program
 * that they start in turn would open a black window.
 * @type {import('node:child_process').SpawnOptions}
 */
const apart =
  process.platform === 'win32'
    ? { stdio: ['ignore', 'pipe', 'pipe', 'ipc'], windowsHide: true }
    : { stdio: ['inherit', 'inherit', 'inherit', 'ipc'], detached: true };

/**
 * It lives until the game has ended.
 * @param {string[]} companion
 */
const start = (companion) => {
  const running = spawn(process.execPath, companion, apart);
  running.stdout?.pipe(process.stdout);
  running.stderr?.pipe(process.stderr);
  process.on('exit', () => running.kill());
  return running;
};

const landedAfterMs = 30_000;

/** One core is enough for it as long as the simulator sends anything of a flight. */
const paint = () => {
  const running = start(painter);
  // It may have ended just now, which is no error.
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

/** Once it is over, the environment says where the game finds its world. */
export const startCompanions = async () => {
  if (arePicturesDue()) paint();
  const running = start(world);
  const settings = await new Promise((resolve, reject) => {
    running.once('message', resolve);
    running.once('exit', () => reject(new Error('The local game server does not start.')));
  });
  // Whoever names a world himself plays there.
  process.env.WL_DEV_WORLD_URL ??= settings.WL_DEV_WORLD_URL;
  if (process.env.WL_DEV_WORLD_URL === settings.WL_DEV_WORLD_URL) Object.assign(process.env, settings);
};
