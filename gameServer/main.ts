/**
 * Runs the game server as a program of its own: `node gameServer/main.ts FOLDER USUAL_FOLDER`. `FOLDER` holds the server's files
 * for this save, `USUAL_FOLDER` those for the save that the game opens by default. The game starts this program, and passes every
 * connection on to it. When the game ends, this program ends, too.
 */
import { createServer } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { type GameServer, startGameServer } from './startGameServer.ts';
import { takeOverGamesFromHomeFolder } from './takeOverGamesFromHomeFolder.ts';

const [folder = '', usualFolder = ''] = process.argv.slice(2);
const { WL_DEV_WORLD_URL: address = '', WL_DEV_SAVE_SECRET, WL_SANDBOX_SWITCHES, WL_SANDBOX_SIGN_IN } = process.env;
const { WL_SANDBOX_PLAYERS = '30' } = process.env;

let end = (): void => process.exit(0);
for (const event of ['SIGINT', 'SIGTERM', 'disconnect']) process.once(event, () => end());
if (!process.connected) end();

// If the game has just ended, sending fails. The empty callback ignores the error.
const tell = (word: string) => process.send?.(word, undefined, undefined, () => undefined);

const server = createServer();

const start = async (triesLeft: number): Promise<GameServer> => {
  try {
    takeOverGamesFromHomeFolder(folder, usualFolder);
    return await startGameServer({
      folder,
      listener: { server, address },
      saveSecret: WL_DEV_SAVE_SECRET,
      isAlone: true,
      autoSignIn: WL_SANDBOX_SIGN_IN === 'auto',
      openSwitches: WL_SANDBOX_SWITCHES === 'on',
      players: Number(WL_SANDBOX_PLAYERS),
    });
  } catch (error) {
    // `SQLITE_BUSY` means that an earlier server is still closing the file, so this server tries again.
    if (triesLeft === 0 || !String(Object(error).code).startsWith('SQLITE_BUSY')) throw error;
    await wait(100);
    return start(triesLeft - 1);
  }
};

const gameServer = await start(5).catch((error: unknown) => {
  console.error("[sandbox] The local game server can't start:", Object(error).code ? String(error) : error);
  return process.exit(1);
});
end = () => {
  end = () => undefined;
  void gameServer.close().then(() => process.exit(0));
};
// From the event `listening` on, Node.js closes connections whose request takes too long. This server never listens itself, so
// the event has to be emitted here.
server.emit('listening');
process.on('message', (word, caller) => {
  if (word === 'next') tell('taken');
  // `caller` is missing when the connection was closed on its way here.
  else if (caller) server.emit('connection', caller);
});
tell('ready');
console.log(`[sandbox] game server at ${address}`);
