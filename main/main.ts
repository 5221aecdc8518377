/** The entry of the main process. */
import { createSystemDesktop } from '../desktop/systemDesktop.ts';
import { outliveErrors } from './shell/outliveErrors.ts';
import { startProgram } from './shell/program.ts';
import { describeStartFailure } from './shell/startFailure.ts';

outliveErrors();

try {
  // A copy: what the page engine takes for a language is none to the programs that are started from here.
  await startProgram(createSystemDesktop(), { args: process.argv, env: { ...process.env } });
} catch (error) {
  console.error(`[app] ${describeStartFailure(error)}`);
  process.exit(1);
}
