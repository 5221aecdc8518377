/** `npm run dev`: the game with a page that changes while its files are edited. */
import { createServer } from 'vite';
import { runBuildSteps } from './buildSteps.mjs';
import { startCompanionProcesses } from './companionProcesses.mjs';

if (await runBuildSteps()) {
  const server = await createServer({ server: { host: '127.0.0.1' } });
  await server.listen();
  // On SIGTERM, Vite would end this process at once. But the game runs in the same process, and must close its save first.
  process.removeAllListeners('SIGTERM');
  // The main process fetches the page from Vite at this address, but serves it at the page's usual one. So the page keeps its
  // stored data, which the browser ties to the address.
  process.env.WL_DEV_PAGE_URL = server.resolvedUrls?.local[0];
  await startCompanionProcesses();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
