/** Turns the light that a scene's camera has recorded into a picture, as a photographer would: exposure, glow, tone and grain. */
import type { Pixels } from '../drawing.ts';
import { type Exposure, type LightPerPixel, pixelValueToLight } from './renderExposures.ts';

/** `adaption` is how much of the light's tint is removed, from 0 to 1, just as eyes get used to coloured light. */
export const createPictureFromLight = ({ plate, look }: Exposure, width: number, height: number, adaption: number): Pixels => {
  const brightness = gainsOf(plate, look.brightness, adaption);
  const glow = new Glow(plate, width, height, brightness);
  const rgba = new Uint8Array(width * height * 4);
  let grain = 1;
  // Stops just short of the last column, so that the column to the right of `left` still exists. A
  // width of 1920 gives 240 columns and a limit of 238.999, so the reads end at column 239.
  const lastColumn = Math.ceil(width / glowScale) - 1.001;
  const [redGain = 1, greenGain = 1, blueGain = 1] = brightness;
  for (let y = 0; y < height; y++) {
    const line = glow.lineAt(y);
    const down = y / height - 0.5;
    for (let x = 0; x < width; x++) {
      const pixel = y * width + x;
      const across = x / width - 0.5;
      // Corners are a little darker.
      const edge = 1 - 0.7 * (across * across + down * down);
      // Steps a pseudo-random sequence that starts at 1 for each picture, so the same plate gets
      // the same grain. `Math.imul` and `>>> 0` keep it in 32 unsigned bits, and `speck` lies
      // between -1.5 and 1.5.
      grain = (Math.imul(grain, 1664525) + 1013904223) >>> 0;
      const speck = (grain / 0x100000000 - 0.5) * 3;
      const column = Math.max(0, Math.min(lastColumn, (x + 0.5) / glowScale - 0.5));
      const left = Math.floor(column);
      const share = column - left;
      const at = left * 3;
      const red =
        pixelValueToLight(plate[pixel * 3] as number) * redGain +
        (line[at] as number) * (1 - share) +
        (line[at + 3] as number) * share;
      const green =
        pixelValueToLight(plate[pixel * 3 + 1] as number) * greenGain +
        (line[at + 1] as number) * (1 - share) +
        (line[at + 4] as number) * share;
      const blue =
        pixelValueToLight(plate[pixel * 3 + 2] as number) * blueGain +
        (line[at + 2] as number) * (1 - share) +
        (line[at + 5] as number) * share;
      const grey = (red * 0.25 + green * 0.6 + blue * 0.15) * greyShare;
      // The corners are darkened before the tone curve, and the grain is added after it. The clamp
      // has to stay, because a `Uint8Array` wraps numbers outside 0 to 255 around.
      rgba[pixel * 4] = Math.max(0, Math.min(255, toScreenBrightness((red * (1 - greyShare) + grey) * edge) * 255 + speck));
      rgba[pixel * 4 + 1] = Math.max(0, Math.min(255, toScreenBrightness((green * (1 - greyShare) + grey) * edge) * 255 + speck));
      rgba[pixel * 4 + 2] = Math.max(0, Math.min(255, toScreenBrightness((blue * (1 - greyShare) + grey) * edge) * 255 + speck));
      rgba[pixel * 4 + 3] = 255;
    }
  }
  return { width, height, rgba };
};

/** How much grey is mixed into all colours. */
const greyShare = 0.16;

const toneSteps = 4096;
const toneRange = 8;
/** The brightness on the screen for each amount of light. This curve keeps colour in bright places, and detail in dark ones. */
const tones = Float32Array.from({ length: toneSteps + 1 }, (_, step) => {
  // The steps are finer for dark places.
  const value = (step / toneSteps) ** 2 * toneRange;
  // The fraction climbs towards about 1.03, so it has to be capped at 1 before the power, which
  // encodes it for a screen.
  const curved = (value * (2.51 * value + 0.03)) / (value * (2.43 * value + 0.59) + 0.14);
  return Math.min(1, curved) ** (1 / 2.2);
});
/**
 * The root undoes the squared spacing of `tones`: light 2 gives sqrt(2 / 8) * 4096 = 2048, the
 * entry built from 0.5 ** 2 * 8 = 2. A negative value becomes NaN and then index 0, which is
 * black.
 */
export const toScreenBrightness = (value: number): number =>
  tones[Math.min(toneSteps, Math.sqrt(value / toneRange) * toneSteps) | 0] as number;

/**
 * With `adaption` 0, all three gains are `wanted / mean` and the tint stays. With 1, each
 * channel's own mean is brought to `wanted`, which makes the average neutral.
 */
const gainsOf = (plate: LightPerPixel, wanted: number, adaption: number): number[] => {
  const sums = [0, 0, 0];
  // 31 leaves a remainder of 1 when divided by 3, so the samples take red, green and blue in turn,
  // each once in 93 numbers. Averaging logarithms keeps a few very bright pixels from ruling the
  // exposure, and 1e-4 avoids the logarithm of 0.
  for (let at = 0; at < plate.length; at += 31)
    sums[at % 3] = (sums[at % 3] ?? 0) + Math.log(pixelValueToLight(plate[at] as number) + 1e-4);
  const means = sums.map((sum) => Math.exp(sum / (plate.length / 93)));
  const [red = 1, green = 1, blue = 1] = means;
  const mean = red * 0.25 + green * 0.6 + blue * 0.15;
  return means.map((value) => (wanted / mean) * (mean / value) ** adaption);
};

const glowScale = 8;

/** Lets everything that is brighter than white glow into its surroundings. */
class Glow {
  private readonly columns: number;
  private readonly lines: number;
  private readonly small: Float32Array;
  private readonly line: Float32Array;

  constructor(plate: LightPerPixel, width: number, height: number, brightness: readonly number[]) {
    this.columns = Math.ceil(width / glowScale);
    this.lines = Math.ceil(height / glowScale);
    let small: Float32Array = new Float32Array(this.columns * this.lines * 3);
    for (let y = 0; y < height; y++)
      for (let x = 0; x < width; x++)
        for (let channel = 0; channel < 3; channel++) {
          const value = pixelValueToLight(plate[(y * width + x) * 3 + channel] as number) * (brightness[channel] as number) - 0.9;
          if (value <= 0) continue;
          const at = (Math.floor(y / glowScale) * this.columns + Math.floor(x / glowScale)) * 3 + channel;
          // The light is shared over the 64 pixels of a cell: if all of them are 1 above the
          // threshold, the cell gets 0.22.
          small[at] = (small[at] as number) + (Math.min(4, value) * 0.22) / glowScale ** 2;
        }
    // Counted in cells and tied to the width, so that the glow keeps its proportions: 1920 gives
    // radii of 2, 4 and 7 cells, 960 gives 1, 2 and 4.
    const reach = width / glowScale / 240;
    for (const times of [2, 4, 7]) small = this.spread(small, Math.ceil(reach * times));
    this.small = small;
    this.line = new Float32Array(this.columns * 3);
  }

  /** Returns red, green and blue of the glow for one line of the picture, in columns that are `glowScale` pixels wide. */
  lineAt(y: number): Float32Array {
    // The returned array is reused, so a caller must be done with one line before asking for the
    // next.
    const { small, columns, lines, line } = this;
    const down = Math.max(0, Math.min(lines - 1.001, (y + 0.5) / glowScale - 0.5));
    const top = Math.floor(down);
    const share = down - top;
    const above = top * columns * 3;
    const below = above + columns * 3;
    for (let at = 0; at < columns * 3; at++)
      line[at] = (small[above + at] as number) * (1 - share) + (small[below + at] as number) * share;
    return line;
  }

  private spread(values: Float32Array, reach: number): Float32Array {
    const across = averageAlong(values, this.columns, 3, this.lines, this.columns * 3, reach);
    return averageAlong(across, this.lines, this.columns * 3, this.columns, 3, reach);
  }
}

/**
 * `step` leads to the next place in a row and `rowStep` to the next row, so `spread` turns the
 * direction by swapping them. Past the ends the border value is repeated, which keeps the edges
 * from darkening.
 */
const averageAlong = (from: Float32Array, length: number, step: number, rows: number, rowStep: number, reach: number) => {
  const to = new Float32Array(from.length);
  for (let row = 0; row < rows; row++)
    for (let place = 0; place < length; place++)
      for (let channel = 0; channel < 3; channel++) {
        const start = row * rowStep + channel;
        let sum = 0;
        for (let shift = -reach; shift <= reach; shift++)
          sum += from[start + Math.max(0, Math.min(length - 1, place + shift)) * step] as number;
        to[start + place * step] = sum / (reach * 2 + 1);
      }
  return to;
};
