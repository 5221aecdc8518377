import { expect, test } from 'vitest';
import { enlargePictureSmoothly } from './enlargePictureSmoothly.ts';

test('an enlarged picture keeps its colours, even at the edge of transparent parts', () => {
  const red = [200, 40, 10, 255];
  const nothing = [0, 255, 0, 0];
  const { width, height, rgba } = enlargePictureSmoothly({
    width: 2,
    height: 2,
    rgba: Uint8Array.from([red, nothing, red, nothing].flat()),
  });
  expect([width, height, rgba.length]).toEqual([6, 6, 144]);
  const line = [...rgba.subarray(0, 24)];
  const opacities = line.filter((_, at) => at % 4 === 3);
  expect(opacities).toEqual([...opacities].sort((one, other) => other - one));
  for (let at = 0; at < 24; at += 4)
    for (const colour of [0, 1, 2]) expect(Math.abs((line[at + colour] ?? 0) - (red[colour] ?? 0))).toBeLessThan(2);
});
