import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, onTestFinished, test } from 'vitest';

const program = `
  import { outliveErrors } from './main/shell/outliveErrors.ts';
  outliveErrors();
  let errors = 0;
  process.on('uncaughtException', () => { errors += 1; });
  process.once('SIGTERM', () => process.exit(Math.min(errors, 9)));
  setInterval(() => console.log('still here'), 10);
  setTimeout(() => { throw new Error('forgotten'); }, 20);
`;

test('a program whose log nobody reads any more goes on, and has no errors but its own', async () => {
  const running = spawn(process.execPath, ['--import', 'tsx', '--input-type=module', '-e', program]);
  onTestFinished(() => void running.kill('SIGKILL'));
  await once(running.stdout, 'data');
  running.stdout.destroy();
  running.stderr.destroy();
  // Long enough for both to be noticed.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(running.exitCode).toBeNull();
  running.kill('SIGTERM');
  expect(await once(running, 'exit')).toEqual([1, null]);
});
