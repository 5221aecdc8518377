import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createInterfaceFileServer } from './interfaceFileServer.ts';

test("pictures and sounds that aren't part of the built page are served from their own folders", async () => {
  const application = mkdtempSync(path.join(tmpdir(), 'interface-'));
  onTestFinished(() => rmSync(application, { recursive: true }));
  const files = ['dist/renderer/index.html', 'dist/pictures/images/logo.svg', 'renderer/sounds/click.mp3'];
  for (const file of [...files, 'renderer/index.html']) {
    mkdirSync(path.join(application, path.dirname(file)), { recursive: true });
    writeFileSync(path.join(application, file), file);
  }
  const serve = createInterfaceFileServer({ packaged: true, folders: { application, resources: '', userData: '' } }, {});
  const ask = async (name: string) => {
    const answer = await serve(new Request(`app://index.html/${name}`));
    return answer.ok ? answer.text() : answer.status;
  };
  const names = ['index.html', 'images/logo.svg', 'sounds/click.mp3', 'images/gone.svg'];
  expect(await Promise.all(names.map(ask))).toEqual([...files, 404]);
});
