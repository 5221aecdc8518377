/** Where the game server is. */

/** Of the released game. The reserved ending leads nowhere: whoever runs a server writes its address here. */
const PRODUCTION_SERVER = 'https://server.wingloom.invalid';

/** Without a slash at its end. Only a game started from its project folder may be pointed somewhere else. */
export const workerBase = (packaged: boolean, env: Readonly<Record<string, string | undefined>>): string =>
  (packaged ? '' : env.WL_DEV_WORKER_URL?.trim().replace(/\/+$/, '')) || PRODUCTION_SERVER;
