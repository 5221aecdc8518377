/** The simulated flight as a program of its own, which the game starts: `node --import tsx backend/main.ts`. */
import { startBackend } from './backend.ts';

// Here the game looks when it finds no port file.
const backend = await startBackend({ port: 8790 });
console.log(`[backend] what to fly: ${backend.address}`);

const end = () => void backend.close().then(() => process.exit(0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, end);

// A game that was killed can't end its backend.
const parent = process.ppid;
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
