/** `npm run dev`: the game with a page that changes while its files are edited. */
import { createServer } from 'vite';
import { startCompanions } from './companions.mjs';
import { setUp } from './steps.mjs';

if (await setUp()) {
  const server = await createServer({ server: { host: '127.0.0.1' } });
  await server.listen();
  // It would end the process at once, and with it the game that is still closing its save.
  process.removeAllListeners('SIGTERM');
  // The page still comes from the game's own server, and keeps its address and storage.
  process.env.WL_DEV_PAGE_URL = server.resolvedUrls?.local[0];
  await startCompanions();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
