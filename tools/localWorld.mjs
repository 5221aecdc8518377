/** The world of a game started from the project folder: a server for this game alone, whose files lie beside the save. */
import { randomBytes } from 'node:crypto';
import { createServer } from 'node:net';
import path from 'node:path';
import { readFolders } from '../desktop/system/folders.ts';
import { listenLocally } from '../desktop/system/listenLocally.ts';
import { applyUserDataOverride } from '../main/shell/userDataOverride.ts';

/** @typedef {import('node:child_process').ChildProcess} ChildProcess */
/** @typedef {import('node:net').Socket} Socket */

const longestPauseSec = 60;
/** More than the game ever has. Anybody on this computer can call, and the player's click would wait behind thousands. */
const mostWaiting = 500;

/**
 * The game's own process keeps the port, and hands the server whoever calls there: nobody else can ever listen in its place,
 * and one that has died comes back at its port. Gives the address; who calls there waits until the server has started.
 * @param {(address: string) => ChildProcess} startServer
 */
const openDoor = async (startServer) => {
  /** One that answers. @type {ChildProcess | null} */
  let server = null;
  /** One soon after the other. */
  let deaths = 0;
  /** The next one: nobody is left waiting for it. */
  let isFarOff = false;
  /** For a server. @type {Socket[]} */
  let waiting = [];
  /**
   * On his way to one. He stays open here until it has him: one that dies before would leave him waiting for ever. The next
   * one goes only then: with each that arrives, Node.js would look through all that are on their way.
   * @type {Socket | undefined}
   */
  let handedOver;

  const forget = () => {
    handedOver?.destroy();
    handedOver = undefined;
  };
  const receive = () => {
    if (server && !handedOver) {
      handedOver = waiting.shift();
      if (!handedOver) return;
      server.send('caller', handedOver, { keepOpen: true }, () => undefined);
      // The caller gets lost when the server can't open any more files. The server answers this message all the same.
      server.send('next', () => undefined);
    } else if (isFarOff) {
      // The game hears at once that nobody answers, and tells the player.
      for (const caller of waiting) caller.destroy();
      waiting = [];
    }
  };
  const door = createServer({ pauseOnConnect: true }, (caller) => {
    // He may hang up before he is heard.
    caller.on('error', () => caller.destroy());
    waiting.push(caller);
    if (waiting.length > mostWaiting) waiting.shift()?.destroy();
    receive();
  });
  const address = `http://127.0.0.1:${await listenLocally(door)}`;
  door.unref();

  const start = () => {
    isFarOff = false;
    const started = startServer(address);
    const startedAt = performance.now();
    const hear = (/** @type {unknown} */ word) => {
      if (word === 'taken') forget();
      else server = started;
      receive();
    };
    const startAgain = (/** @type {unknown} */ cause, /** @type {unknown} */ signal) => {
      started.off('message', hear);
      server = null;
      forget();
      deaths = performance.now() - startedAt > longestPauseSec * 1000 ? 1 : deaths + 1;
      isFarOff = deaths > 1;
      receive();
      const pauseSec = Math.min(2 ** (deaths - 1), longestPauseSec);
      console.warn(`[sandbox] The local game server has stopped (${signal ?? cause}). It will restart in ${pauseSec} s.`);
      setTimeout(start, pauseSec * 1000).unref();
    };
    started.on('message', hear).once('exit', startAgain).once('error', startAgain);
  };
  start();
  return address;
};

/** One folder holds the whole career. */
const nameFolders = () => {
  const folders = readFolders();
  // The game itself follows the switch, and says so.
  const shell = { folders, useUserDataFolder: () => undefined };
  const own = applyUserDataOverride(shell, process.argv, { log: () => undefined });
  return [own.applied ? own.path : folders.userData, folders.userData].map((folder) => path.join(folder, 'server'));
};

/**
 * Once it is over, the environment says where the game finds its world.
 * @param {(...args: string[]) => ChildProcess} startProgram  By the arguments of a Node.js process.
 */
export const openWorld = async (startProgram) => {
  // Whoever names a world himself plays there.
  if (process.env.WL_DEV_WORLD_URL !== undefined) return;
  // A new one at each start: what somebody has heard of an earlier game is worth nothing.
  process.env.WL_DEV_SAVE_SECRET ||= randomBytes(32).toString('base64url');
  const folders = nameFolders();
  await openDoor((address) => {
    process.env.WL_DEV_WORLD_URL = address;
    return startProgram('gameServer/main.ts', ...folders);
  });
};
