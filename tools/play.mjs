/** `npm start`: runs the game in this process, and the local game server beside it. */
import { startCompanions } from './companions.mjs';
import { setUp } from './steps.mjs';

if (await setUp()) {
  await startCompanions();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
