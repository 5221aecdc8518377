import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import sharp from 'sharp';
import { expect, onTestFinished, test } from 'vitest';
import { savePicture } from './save.ts';

const red = [200, 40, 10, 255];
const invisibleGreen = [0, 255, 0, 0];
const picture = { width: 2, height: 2, rgba: Uint8Array.from([red, invisibleGreen, red, invisibleGreen].flat()) };

const createPath = (): string => {
  const folder = mkdtempSync(path.join(tmpdir(), 'pictures-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return path.join(folder, 'title.png');
};

test('an enlarged draft keeps its colours, even at the edge of transparent parts', async () => {
  const file = createPath();
  await savePicture(file, picture, true, true);
  const { data, info } = await sharp(file).raw().toBuffer({ resolveWithObject: true });
  expect(info).toMatchObject({ width: 6, height: 6, channels: 4 });
  const differences = data.map((value, at) => (at % 4 < 3 ? Math.abs(value - (red[at % 4] ?? 0)) : 0));
  expect(Math.max(...differences)).toBeLessThan(12);
});

test('a draft never replaces a finished picture', async () => {
  const file = createPath();
  await savePicture(file, picture);
  const finished = readFileSync(file);
  await savePicture(file, picture, true, true);
  expect(readFileSync(file)).toEqual(finished);
});
