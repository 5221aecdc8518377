/** Enlarges a small draft smoothly. If the page had to stretch it, its pixels would show. */
import type { Pixels } from './drawing.ts';

const times = 3;

export const enlargePictureSmoothly = ({ width, height, rgba }: Pixels): Pixels => {
  // Colours are multiplied by their opacity. Otherwise invisible pixels would colour the edges.
  const weighed = new Float32Array(rgba);
  scaleColours(weighed, (opacity) => opacity / 255);
  const lines = stretch(weighed, 4, width, height, width * 4);
  const all = stretch(lines, width * times * 4, height, 1, 0);
  scaleColours(all, (opacity) => (opacity > 0 ? 255 / opacity : 0));
  return { width: width * times, height: height * times, rgba: new Uint8Array(new Uint8ClampedArray(all).buffer) };
};

const scaleColours = (rgba: Float32Array, scaleOf: (opacity: number) => number): void => {
  for (let at = 0; at < rgba.length; at += 4) {
    const scale = scaleOf(rgba[at + 3] as number);
    for (let colour = at; colour < at + 3; colour++) rgba[colour] = (rgba[colour] as number) * scale;
  }
};

/**
 * Makes rows of items longer by interpolating between the items. An item is a pixel when the picture gets wider, and a whole line
 * of pixels when it gets higher. `from` holds `series` rows of `length` items, and each item has `size` numbers. Each row begins
 * `distance` numbers after the one before.
 */
const stretch = (from: Float32Array, size: number, length: number, series: number, distance: number): Float32Array => {
  const to = new Float32Array(from.length * times);
  for (let part = 0; part < length * times; part++) {
    const place = (part + 0.5) / times - 0.5;
    const before = Math.floor(place);
    const weights = splineWeights(place - before);
    const parts = weights.map((_, tap) => Math.min(length - 1, Math.max(0, before - 1 + tap)) * size);
    for (let one = 0; one < series; one++) {
      const start = one * distance;
      const target = start * times + part * size;
      for (let at = 0; at < size; at++) {
        let sum = 0;
        for (let tap = 0; tap < 4; tap++) sum += (from[start + (parts[tap] as number) + at] as number) * (weights[tap] as number);
        to[target + at] = sum;
      }
    }
  }
  return to;
};

/** Returns the weights of the four nearest values, by a cubic B-spline. */
const splineWeights = (share: number): readonly number[] => {
  const rest = 1 - share;
  return [rest ** 3 / 6, (3 * share ** 3 - 6 * share ** 2 + 4) / 6, (3 * rest ** 3 - 6 * rest ** 2 + 4) / 6, share ** 3 / 6];
};
