/** `npm start`: sets everything up on a fresh clone, then runs the game in this very process. */
import { setUp } from './steps.mjs';

if (await setUp()) await import(new URL('../dist/main/main.js', import.meta.url).href);
else process.exitCode = 1;
