/** `npm start`: runs the game in this process, and the local game server beside it. */

import { runBuildSteps } from './buildSteps.mjs';
import { startCompanionProcesses } from './companionProcesses.mjs';

if (await runBuildSteps()) {
  await startCompanionProcesses();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
