/**
 * The server as a program of its own, for all games of one player: `node gameServer/main.mjs FOLDER`. It tells whoever has
 * started it the settings of a game that plays here, and ends with him. Plain JavaScript runs at once, and the game waits
 * for that word.
 */
import { openDoor } from './door.mjs';

const [folder] = process.argv.slice(2);
if (!folder) {
  console.error('Name the folder in which the server keeps its games.');
  process.exit(1);
}

/** @type {() => void} */
let end = () => process.exit(0);
for (const event of ['SIGINT', 'SIGTERM', 'disconnect']) process.once(event, () => end());
if (process.send && !process.connected) end();

const { server, secret, isTurn, open, giveWay } = await openDoor(folder, ({ port, secret: WL_DEV_SAVE_SECRET }) => {
  process.send?.({ WL_DEV_WORLD_URL: `http://127.0.0.1:${port}`, WL_DEV_SAVE_SECRET });
});

const startServer = async () => {
  const { startSandbox } = await import('./sandbox.ts');
  const { WL_SANDBOX_SWITCHES, WL_SANDBOX_SIGN_IN, WL_SANDBOX_PLAYERS = '30' } = process.env;
  for (;;) {
    await isTurn();
    try {
      return await startSandbox({
        folder,
        server,
        saveSecret: secret,
        isAlone: true,
        autoSignIn: WL_SANDBOX_SIGN_IN === 'auto',
        openSwitches: WL_SANDBOX_SWITCHES === 'on',
        players: Number(WL_SANDBOX_PLAYERS),
      });
    } catch (error) {
      if (!String(Object(error).code).startsWith('SQLITE_BUSY')) throw error;
      giveWay();
    }
  }
};

const sandbox = await startServer();
end = () => {
  end = () => undefined;
  void sandbox.close().then(() => process.exit(0));
};
open();
console.log(`[sandbox] game server at ${sandbox.address}`);
