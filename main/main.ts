/** The entry of the main process. */
import { setFlagsFromString } from 'node:v8';
import { createSystemDesktop } from '../desktop/systemDesktop.ts';
import { outliveErrors } from './shell/outliveErrors.ts';
import { startProgram } from './shell/program.ts';
import { describeStartFailure } from './shell/startFailure.ts';

// Else up to 48 MB of short-lived objects wait for their removal, and the simulator needs the memory.
setFlagsFromString('--semi-space-growth-factor=1');
const recordErrors = outliveErrors();

try {
  // A copy: what the page engine takes for a language is none to the programs that are started from here.
  const program = await startProgram(createSystemDesktop(), { args: process.argv, env: { ...process.env } });
  if (program) recordErrors(program.recordError);
} catch (error) {
  console.error(`[app] ${describeStartFailure(error)}`);
  process.exit(1);
}
