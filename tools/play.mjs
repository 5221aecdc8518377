/** `npm start`: the game in this very process, with the world around it. */
import { startCompanions } from './companions.mjs';
import { setUp } from './steps.mjs';

if (await setUp()) {
  await startCompanions();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
