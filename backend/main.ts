/** The simulated flight as a program of its own. The game starts it with its own process id as the argument. */
import { startBackend } from './backend.ts';
import { readPort } from './portFile.ts';

// Here the game looks when it finds no port file.
const usualPort = 8790;
// A file that another user left can't be replaced, but the port that it names can be taken.
const named = readPort() ?? usualPort;
const backend = await startBackend({ port: named < 1024 ? usualPort : named });
console.log(`[backend] what to fly: ${backend.address}`);

const end = () => void backend.close().then(() => process.exit(0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, end);

// A game that was killed can't end its backend. It may be gone before this line is reached, so it says who it is.
const parent = Number(process.argv[2] ?? process.ppid);
const isOrphan = (): boolean => {
  try {
    process.kill(parent, 0);
    return process.ppid !== parent;
  } catch {
    return true;
  }
};
setInterval(() => {
  if (isOrphan()) end();
}, 1000);
