/** The entry of the main process. */
import { createSystemDesktop } from '../desktop/systemDesktop.ts';
import { startProgram } from './shell/program.ts';
import { describeStartFailure } from './shell/startFailure.ts';

// A forgotten error must not end a flight of several hours, nor leave the save unsealed.
process.on('uncaughtException', (error) => console.error('[app]', error));

try {
  // A copy: what the page engine takes for a language is none to the programs that are started from here.
  await startProgram(createSystemDesktop(), { args: process.argv, env: { ...process.env } });
} catch (error) {
  console.error(`[app] ${describeStartFailure(error)}`);
  process.exit(1);
}
