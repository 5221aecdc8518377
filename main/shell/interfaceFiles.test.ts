import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createInterfaceFiles } from './interfaceFiles.ts';

test('pictures and sounds come from where they were made, but for a packed game', async () => {
  const application = mkdtempSync(path.join(tmpdir(), 'interface-'));
  onTestFinished(() => rmSync(application, { recursive: true }));
  for (const file of [
    'dist/renderer/index.html',
    'dist/pictures/images/logo.svg',
    'renderer/index.html',
    'renderer/sounds/click.mp3',
  ]) {
    mkdirSync(path.join(application, path.dirname(file)), { recursive: true });
    writeFileSync(path.join(application, file), file);
  }
  const folders = { application, resources: '', userData: '' };
  const ask = async (packaged: boolean) => {
    const serve = createInterfaceFiles({ packaged, folders }, {});
    const names = ['index.html', 'images/logo.svg', 'sounds/click.mp3', 'images/gone.svg'];
    const answers = await Promise.all(names.map((name) => serve(new Request(`app://index.html/${name}`))));
    return Promise.all(answers.map(async (answer) => (answer.ok ? answer.text() : answer.status)));
  };
  expect(await ask(false)).toEqual([
    'dist/renderer/index.html',
    'dist/pictures/images/logo.svg',
    'renderer/sounds/click.mp3',
    404,
  ]);
  expect(await ask(true)).toEqual(['dist/renderer/index.html', 404, 404, 404]);
});
