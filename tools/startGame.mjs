/** `npm start`: runs the game in this process, and the local game server beside it. */
import { startCompanionProcesses } from './companionProcesses.mjs';
import { runBuildSteps } from './steps.mjs';

if (await runBuildSteps()) {
  await startCompanionProcesses();
  await import(new URL('../dist/main/main.js', import.meta.url).href);
} else process.exitCode = 1;
