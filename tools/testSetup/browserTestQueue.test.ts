import { once } from 'node:events';
import { connect } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { startBrowserTestQueue } from './browserTestQueue.ts';

test('a test file that opens a browser waits until no other such file is running, or enough processor cores are free', async () => {
  let freeCores = 0;
  const { port, end } = await startBrowserTestQueue(() => freeCores, 1);
  onTestFinished(end);
  const begun: string[] = [];
  const ask = async (name: string) => {
    const line = connect(port, '127.0.0.1');
    onTestFinished(() => void line.destroy());
    line.once('data', () => begun.push(name));
    await once(line, 'connect');
    return line;
  };
  const first = await ask('first');
  await expect.poll(() => begun).toEqual(['first']);
  await ask('second');
  await ask('third');
  first.destroy();
  await expect.poll(() => begun).toEqual(['first', 'second']);
  freeCores = 2;
  await expect.poll(() => begun).toEqual(['first', 'second', 'third']);
});
