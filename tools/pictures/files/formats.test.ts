import { expect, test } from 'vitest';
import type { Pixels } from '../drawing.ts';
import { encodeJpeg } from './jpeg.ts';
import { encodePng } from './png.ts';
import { rasterize } from './rasterize.ts';

/** Returns a picture with soft gradients and a sharp edge. Its sides aren't multiples of 8, the size of the blocks in a JPEG. */
const photo = (opacity: number): Pixels => {
  const [width, height] = [45, 35];
  const rgba = new Uint8Array(width * height * 4);
  for (let pixel = 0; pixel < width * height; pixel++) {
    const [x, y] = [pixel % width, Math.floor(pixel / width)];
    rgba.set([x * 5, y * 7, x > 20 ? 200 : 40, opacity === 255 ? 255 : x * 5], pixel * 4);
  }
  return { width, height, rgba };
};

const readBack = (type: string, file: Buffer, { width, height }: Pixels): Pixels =>
  rasterize(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><image width="${width}" height="${height}" image-rendering="optimizeSpeed" href="data:image/${type};base64,${file.toString('base64')}"/></svg>`,
  );

test.each([
  ['a PNG keeps every colour', 'png', photo(255), encodePng, 0],
  ['a PNG keeps the opacity of every pixel', 'png', photo(0), encodePng, 3],
  ['a JPEG looks like the original', 'jpeg', photo(255), (pixels: Pixels) => encodeJpeg(pixels, 95), 14],
] as const)('a saved picture looks like the original (case: %s)', (_, type, pixels, encode, tolerance) => {
  const { rgba } = readBack(type, encode(pixels), pixels);
  const differences = pixels.rgba.map((value, at) => {
    // The colours of nearly transparent pixels aren't compared, because rounding changes them.
    const opacity = pixels.rgba[at | 3] ?? 0;
    return opacity < 100 && at % 4 < 3 ? 0 : Math.abs(value - (rgba[at] ?? 0));
  });
  expect(Math.max(...differences)).toBeLessThanOrEqual(tolerance);
});
