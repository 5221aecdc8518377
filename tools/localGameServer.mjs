/** Runs the local game server for a game started from the project folder. The server's files are beside the save. */
import { randomBytes } from 'node:crypto';
import { createServer } from 'node:net';
import path from 'node:path';
import { listenLocally } from '../desktop/system/listenLocally.ts';
import { findFoldersOfThisProgram } from '../desktop/system/programFoldersAndVersion.ts';
import { applyUserDataOverride } from '../main/shell/userDataFolderOverride.ts';

/** @typedef {import('node:child_process').ChildProcess} ChildProcess */
/** @typedef {import('node:net').Socket} Socket */

const longestPauseSec = 60;
/**
 * How many connections can wait for the server at the same time. The game needs far fewer. Without this limit, another program on
 * this computer could open thousands, and the player's request would wait behind them.
 */
const mostWaiting = 500;

/**
 * Starts the server, but keeps its port in the game's own process, which hands each connection on to the server. So no other
 * program can ever listen at this port, and a server that has crashed comes back at the same port. Connections wait until the
 * server has started. Returns the address.
 * @param {(address: string) => ChildProcess} startServer
 */
const keepServerPort = async (startServer) => {
  /** The server's process, or null until the server answers. @type {ChildProcess | null} */
  let server = null;
  /** How often in a row the server has stopped. The count begins again when the server has run for more than a minute. */
  let deaths = 0;
  /** True while the server's next start is so far off that requests fail at once instead of waiting for it. */
  let isFarOff = false;
  /** The connections that wait for the server. @type {Socket[]} */
  let waiting = [];
  /**
   * The connection that is on its way to the server. This process closes it if the server crashes before receiving it, so that
   * the caller doesn't wait without end. Connections are sent one at a time, because Node.js gets slow if many are on their way.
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
      // The server answers the message `next` even if the connection was lost on the way, for example because the server can't
      // open any more files. Only after this answer does the server get another connection.
      server.send('next', () => undefined);
    } else if (isFarOff) {
      // Closes all waiting connections, so that the game tells the player at once that the server doesn't answer.
      for (const caller of waiting) caller.destroy();
      waiting = [];
    }
  };
  const listener = createServer({ pauseOnConnect: true }, (caller) => {
    // A caller can hang up before the server gets the connection. Without this handler, the error would end the game.
    caller.on('error', () => caller.destroy());
    waiting.push(caller);
    if (waiting.length > mostWaiting) waiting.shift()?.destroy();
    receive();
  });
  const address = `http://127.0.0.1:${await listenLocally(listener)}`;
  listener.unref();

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

/**
 * Returns two folders for the server's files. The first is inside the folder of the save in use, the second inside the folder of
 * the player's usual save.
 */
const nameFolders = () => {
  const folders = findFoldersOfThisProgram();
  // `useUserDataFolder` and `log` do nothing here, because only the path is needed. The game itself switches to the folder that
  // the command line names, and logs the switch.
  const shell = { folders, useUserDataFolder: () => undefined };
  const own = applyUserDataOverride(shell, process.argv, { log: () => undefined });
  return [own.applied ? own.path : folders.userData, folders.userData].map((folder) => path.join(folder, 'server'));
};

/**
 * Starts the local game server. Afterwards `WL_DEV_WORLD_URL` tells the game the server's address.
 * @param {(...args: string[]) => ChildProcess} startProgram  Starts a Node.js process with these arguments.
 */
export const startLocalGameServer = async (startProgram) => {
  // If this variable is set, the player has chosen another server.
  if (process.env.WL_DEV_WORLD_URL !== undefined) return;
  // The game signs in to the local server with this secret. Each start creates a new one, so that nobody can use an old one.
  process.env.WL_DEV_SAVE_SECRET ||= randomBytes(32).toString('base64url');
  const folders = nameFolders();
  await keepServerPort((address) => {
    process.env.WL_DEV_WORLD_URL = address;
    return startProgram('gameServer/main.ts', ...folders);
  });
};
