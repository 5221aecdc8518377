/** The entry of the main process. */
import { setFlagsFromString } from 'node:v8';
import { createRealDesktopServices } from '../desktop/realDesktopServices.ts';
import { describeStartFailure } from './shell/startFailure.ts';
import { startProgram } from './shell/startProgram.ts';
import { surviveUncaughtErrors } from './shell/surviveUncaughtErrors.ts';

// Without this flag, up to 48 MB of short-lived objects would take memory that the simulator needs.
setFlagsFromString('--semi-space-growth-factor=1');
const recordErrors = surviveUncaughtErrors();

try {
  // `env` is a copy, because its language settings are changed in a way that only the browser understands.
  const program = await startProgram(createRealDesktopServices(), { args: process.argv, env: { ...process.env } });
  if (program) recordErrors(program.recordError);
} catch (error) {
  console.error(`[app] ${describeStartFailure(error)}`);
  process.exit(1);
}
