/** Determines the address of the game server. */

/** The server of the released game. This address leads nowhere: to publish the game, write your server's address here. */
const PRODUCTION_SERVER = 'https://server.wingloom.invalid';

/** Returns the address without a slash at its end. Only a game started from its project folder can use another server. */
export const workerBase = (packaged: boolean, env: Readonly<Record<string, string | undefined>>): string =>
  (packaged ? '' : env.WL_DEV_WORKER_URL?.trim().replace(/\/+$/, '')) || PRODUCTION_SERVER;
