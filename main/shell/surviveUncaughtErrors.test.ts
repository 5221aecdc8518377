import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { expect, onTestFinished, test } from 'vitest';

const program = `
  import { surviveUncaughtErrors } from './main/shell/surviveUncaughtErrors.ts';
  surviveUncaughtErrors();
  let errors = 0;
  process.on('uncaughtException', () => {
    errors += 1;
    if (errors > 5) process.exit(10 + errors);
  });
  const isRead = (output) => new Promise((resolve) => output.write('still here', (error) => resolve(!error)));
  while (await isRead(process.stdout) || await isRead(process.stderr));
  process.once('uncaughtException', async () => {
    // What was logged before has failed by then.
    await isRead(process.stderr);
    setImmediate(() => process.exit(10 + errors));
  });
  setTimeout(() => { throw new Error('forgotten'); });
`;

test('the program keeps running when its console output can no longer be written', async () => {
  const running = spawn(process.execPath, ['--input-type=module', '-e', program]);
  onTestFinished(() => void running.kill('SIGKILL'));
  const ended = once(running, 'exit');
  await once(running.stdout, 'data');
  running.stdout.destroy();
  running.stderr.destroy();
  expect(await ended).toEqual([11, null]);
});

test('the diagnostic log gets every uncaught error, even those from before it was opened', () => {
  const start = `
    import { setImmediate as next } from 'node:timers/promises';
    import { surviveUncaughtErrors } from './main/shell/surviveUncaughtErrors.ts';
    const recordErrors = surviveUncaughtErrors();
    const fail = (message) => { void Promise.reject(new Error(message)); return next(); };
    await fail('at the start');
    recordErrors(({ message }) => console.log(message));
    await fail('later');
  `;
  const { stdout } = spawnSync(process.execPath, ['--input-type=module', '-e', start], { encoding: 'utf8' });
  expect(stdout).toBe('at the start\nlater\n');
});
