/** Randomness that is the same each time: for clouds, grain of wood, hills and leaves. */

/** Returns a function that gives random numbers from 0 to 1. For the same seed, they are always the same. */
export const createSeededRandom = (seed: number): (() => number) => {
  let state = (Math.imul(seed, 0x9e3779b1) ^ 0x85ebca6b) >>> 0 || 1;
  return () => {
    state ^= state << 13;
    state >>>= 0;
    state ^= state >>> 17;
    state ^= state << 5;
    state >>>= 0;
    return state / 0x100000000;
  };
};

const size = 256;
const values = new Float32Array(size * size);
const random = createSeededRandom(7);
for (let at = 0; at < values.length; at++) values[at] = random();

/** Returns the height of random, soft hills, from 0 to 1. Each hill is about one unit wide. */
export const smoothNoise = (x: number, y: number): number => {
  const left = Math.floor(x);
  const top = Math.floor(y);
  const toRight = x - left;
  const toBottom = y - top;
  const across = toRight * toRight * (3 - 2 * toRight);
  const down = toBottom * toBottom * (3 - 2 * toBottom);
  const column = left & 255;
  const nextColumn = (left + 1) & 255;
  const line = (top & 255) << 8;
  const nextLine = ((top + 1) & 255) << 8;
  const a = values[line | column] as number;
  const b = values[line | nextColumn] as number;
  const c = values[nextLine | column] as number;
  const d = values[nextLine | nextColumn] as number;
  const upper = a + (b - a) * across;
  return upper + (c + (d - c) * across - upper) * down;
};

/** Does the same as `smoothNoise` in three dimensions, by blending one slice into the next. */
export const smoothNoise3d = (x: number, y: number, z: number): number => {
  const slice = Math.floor(z);
  const between = z - slice;
  const blend = between * between * (3 - 2 * between);
  const near = smoothNoise(x + slice * 37.17, y + slice * 17.73);
  return near + (smoothNoise(x + (slice + 1) * 37.17, y + (slice + 1) * 17.73) - near) * blend;
};

/**
 * Adds up layers of `smoothNoise`. In each layer, the hills are half as wide and half as high as before. The result is from 0 to
 * 1.
 */
export const layeredNoise = (x: number, y: number, layers: number): number => {
  let sum = 0;
  let height = 0.5;
  let total = 0;
  let px = x;
  let py = y;
  for (let layer = 0; layer < layers; layer++) {
    sum += smoothNoise(px, py) * height;
    total += height;
    height *= 0.5;
    // Each layer is turned a little. Otherwise the grids of the layers would show.
    const turned = px * 1.62 - py * 1.18 + 5.3;
    py = px * 1.18 + py * 1.62 + 1.7;
    px = turned;
  }
  return sum / total;
};

/** Returns a pattern like balls that touch: 1 in the middle of each ball, less toward the creases between them. */
export const bulgyNoise = (x: number, y: number): number => {
  const left = Math.floor(x);
  const top = Math.floor(y);
  let nearest = 2;
  for (let line = top - 1; line <= top + 1; line++)
    for (let column = left - 1; column <= left + 1; column++) {
      const across = column + spotAcross(column, line) - x;
      const down = line + spotAcross(line + 57, column + 31) - y;
      const square = across * across + down * down;
      if (square < nearest) nearest = square;
    }
  return 1 - nearest;
};

const spotAcross = (column: number, line: number): number => {
  const mixed = Math.imul(column * 374761393 + line * 668265263, 1274126177);
  return ((mixed ^ (mixed >>> 15)) & 1023) / 1023;
};
