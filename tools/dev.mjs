/** `npm run dev`: the game with a page that changes as its files are edited. */
import { createServer } from 'vite';
import { setUp } from './steps.mjs';

if (await setUp()) {
  // The page comes through the game's own server, the news of edited files straight from this one.
  const server = await createServer({ server: { host: '127.0.0.1', ws: undefined } });
  await server.listen();
  process.env.WL_DEV_PAGE_URL = server.resolvedUrls?.local[0];
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
