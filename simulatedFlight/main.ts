/**
 * Runs the simulated flight as a program of its own. The game starts this program, which then sends its port and key to the game.
 */
import { randomBytes } from 'node:crypto';
import { startBackend } from './backend.ts';
import { getBackendFolder, readBackendAddressFile, writeBackendAddressFile } from './backendAddressFile.ts';

const usualAddress = 'http://127.0.0.1:8790/';

// If the same game starts the backend again, the new backend keeps the address of the last one, so that an open page still
// reaches it.
const game = process.ppid;
const last = readBackendAddressFile();
const { port, hash } = new URL(last?.game === game ? last.address : usualAddress);
const key = hash.slice(1) || randomBytes(24).toString('base64url');
const backend = await startBackend({ port: Number(port), key, folder: getBackendFolder() });
try {
  writeBackendAddressFile({ game, address: backend.address });
} catch (error) {
  console.warn("[backend] npm run fly won't find this flight:", error);
}
console.log(`[backend] choose a flight at ${backend.address}`);

const end = () => void backend.close().then(() => process.exit(0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, end);
if (process.send) {
  // A game that was killed can't end its backend, so the backend ends itself.
  process.once('disconnect', end);
  if (process.connected) process.send({ port: Number(new URL(backend.address).port), key });
  else end();
}
