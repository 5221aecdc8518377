import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { expect, onTestFinished, test } from 'vitest';
import { removeFolder } from '../../desktop/system/removeFolder.ts';
import { takeDrawingLock } from './exclusiveDrawingLock.ts';

test('a picture build ends when the game that started it is killed, even while the build waits for another build', async () => {
  const project = mkdtempSync(path.join(tmpdir(), 'turn-'));
  onTestFinished(() => removeFolder(project));
  for (const name of ['node_modules', 'resources']) symlinkSync(path.resolve(name), path.join(project, name), 'junction');
  const lock = await takeDrawingLock(path.join(project, 'dist/pictures'));
  onTestFinished(() => void lock.close());
  const painter = fork(path.resolve('tools/pictures/build.ts'), ['--beside'], { cwd: project, execArgv: [], silent: true });
  onTestFinished(() => void painter.kill('SIGKILL'));
  painter.disconnect();
  const [[code], complaint] = await Promise.all([once(painter, 'exit'), painter.stderr && text(painter.stderr)]);
  expect({ code, complaint }).toEqual({ code: 1, complaint: '' });
});
