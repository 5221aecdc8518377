/** The server as a program of its own: `node --import tsx sandbox/main.ts FOLDER [PORT]`. Runs until it is told to end. */
import { startSandbox } from './sandbox.ts';

const [folder, port = '47800'] = process.argv.slice(2);
if (!folder) {
  console.error('Name the folder in which the server keeps its games.');
  process.exit(1);
}

const { WL_DEV_SAVE_SECRET, WL_SANDBOX_SWITCHES, WL_SANDBOX_SIGN_IN, WL_SANDBOX_PLAYERS = '30' } = process.env;
const start = () =>
  startSandbox({
    folder,
    port: Number(port),
    saveSecret: WL_DEV_SAVE_SECRET,
    autoSignIn: WL_SANDBOX_SIGN_IN === 'auto',
    openSwitches: WL_SANDBOX_SWITCHES === 'on',
    players: Number(WL_SANDBOX_PLAYERS),
  });
const sandbox = await start().catch((error: unknown) => {
  if (Object(error).code !== 'EADDRINUSE') throw error;
  console.log(`[sandbox] somebody else serves port ${port} already`);
  process.exit(0);
});
console.log(`[sandbox] game server at ${sandbox.address}`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void sandbox.close().then(() => process.exit(0)));
}
