/**
 * The server as a program of its own, for one game: `node gameServer/main.ts FOLDER USUAL_FOLDER`, where the second is that of
 * the player's usual save. Whoever has started it hands it all callers, and ends it with himself.
 */
import { createServer } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { takeEarlierGames } from './earlierGames.ts';
import { type Sandbox, startSandbox } from './sandbox.ts';

const [folder = '', usualFolder = ''] = process.argv.slice(2);
const { WL_DEV_WORLD_URL: address = '', WL_DEV_SAVE_SECRET, WL_SANDBOX_SWITCHES, WL_SANDBOX_SIGN_IN } = process.env;
const { WL_SANDBOX_PLAYERS = '30' } = process.env;

let end = (): void => process.exit(0);
for (const event of ['SIGINT', 'SIGTERM', 'disconnect']) process.once(event, () => end());
if (!process.connected) end();

// The game may have ended just now, which is no error.
const tell = (word: string) => process.send?.(word, undefined, undefined, () => undefined);

const server = createServer();

const start = async (triesLeft: number): Promise<Sandbox> => {
  try {
    takeEarlierGames(folder, usualFolder);
    return await startSandbox({
      folder,
      door: { server, address },
      saveSecret: WL_DEV_SAVE_SECRET,
      isAlone: true,
      autoSignIn: WL_SANDBOX_SIGN_IN === 'auto',
      openSwitches: WL_SANDBOX_SWITCHES === 'on',
      players: Number(WL_SANDBOX_PLAYERS),
    });
  } catch (error) {
    // The server before is still ending.
    if (triesLeft === 0 || !String(Object(error).code).startsWith('SQLITE_BUSY')) throw error;
    await wait(100);
    return start(triesLeft - 1);
  }
};

const sandbox = await start(5).catch((error: unknown) => {
  console.error("[sandbox] The local game server can't start:", Object(error).code ? String(error) : error);
  return process.exit(1);
});
end = () => {
  end = () => undefined;
  void sandbox.close().then(() => process.exit(0));
};
// It begins with this to watch how long a caller takes for his request.
server.emit('listening');
process.on('message', (word, caller) => {
  if (word === 'next') tell('taken');
  // One who has hung up on his way here is none.
  else if (caller) server.emit('connection', caller);
});
tell('ready');
console.log(`[sandbox] game server at ${address}`);
