/** Computes the colour of a surface at one spot, from its picture or its pattern. */
import type { Pixels } from '../drawing.ts';
import { rasterize } from '../files/rasterize.ts';
import { lightFromHex } from './colour.ts';
import { layeredNoise, smoothNoise, smoothNoise3d } from './noise.ts';
import type { Material, SurfacePattern } from './sceneModel.ts';

/** Writes red, green and blue of the surface at this spot to the beginning of `into`. */
type Painter = (into: Float32Array, x: number, y: number, z: number, across: number, down: number) => void;

const toLight = Float32Array.from({ length: 256 }, (_, value) => lightFromHex(`#0000${value.toString(16).padStart(2, '0')}`)[2]);

export const createSurfacePainter = ({ colour, picture, pattern }: Material): Painter => {
  const [r, g, b] = lightFromHex(colour);
  if (picture) return paintPicture(rasterize(picture));
  const shade = pattern && shades[pattern.kind];
  if (!shade)
    return (into) => {
      into[0] = r;
      into[1] = g;
      into[2] = b;
    };
  const { size = 1, strength = 0.5 } = pattern;
  return (into, x, y, z) => {
    const factor = Math.max(0.05, 1 + (shade(x / size, y / size, z / size) - 1) * strength);
    into[0] = r * factor;
    // Darker places also get a warmer colour, as nearly everywhere in nature.
    into[1] = g * factor ** 1.08;
    into[2] = b * factor ** 1.18;
  };
};

const paintPicture = ({ width, height, rgba }: Pixels): Painter => {
  return (into, _x, _y, _z, across, down) => {
    const x = Math.min(width - 1.001, Math.max(0, across * width - 0.5));
    const y = Math.min(height - 1.001, Math.max(0, down * height - 0.5));
    const left = Math.floor(x);
    const top = Math.floor(y);
    const right = Math.min(width - 1, left + 1);
    const bottom = Math.min(height - 1, top + 1);
    const a = x - left;
    const b = y - top;
    for (let channel = 0; channel < 3; channel++) {
      const value = (column: number, line: number) => toLight[rgba[(line * width + column) * 4 + channel] as number] as number;
      into[channel] =
        (value(left, top) * (1 - a) + value(right, top) * a) * (1 - b) +
        (value(left, bottom) * (1 - a) + value(right, bottom) * a) * b;
    }
  };
};

const fraction = (value: number): number => value - Math.floor(value);
/** Returns a brightness that is lower near whole numbers, where planks, bricks or tiles meet. */
const joint = (value: number, width: number, depth: number): number => {
  const near = fraction(value);
  return near < width || near > 1 - width ? 1 - depth : 1;
};

/**
 * For each pattern, a function that returns the pattern's brightness at a point, usually about 1. One unit of x, y and z is the
 * length of a plank, tile or patch.
 */
const shades: Readonly<Record<SurfacePattern['kind'], (x: number, y: number, z: number) => number>> = {
  planks: (x, _y, z) => {
    // The planks lead away from the viewer. Each has a tone of its own.
    const board = Math.floor(x * 7);
    const piece = Math.floor(z + smoothNoise(board * 3.7, 0.5) * 9);
    const tone = 0.78 + 0.4 * smoothNoise(board * 5.31 + 0.5, piece * 7.77 + 0.5);
    const fibres = 0.86 + 0.28 * smoothNoise(x * 160, z * 5 + board * 13);
    return tone * fibres * joint(x * 7, 0.02, 0.45) * joint(z + smoothNoise(board * 3.7, 0.5) * 9, 0.003, 0.45);
  },
  grain: (x, y, z) => {
    const rings = smoothNoise3d(x * 2 + 7, y * 22, z * 22);
    return 0.72 + 0.34 * rings + 0.22 * smoothNoise3d(x * 9, y * 130, z * 130);
  },
  mottled: (x, y, z) => 0.8 + 0.4 * layeredNoise(x + y * 0.7, z + y * 0.9, 5),
  carpet: (x, _y, z) => 0.7 + 0.35 * smoothNoise(x * 90, z * 90) + 0.25 * layeredNoise(x * 3, z * 3, 3),
  grass: (x, _y, z) =>
    0.45 + 0.55 * layeredNoise(x, z, 4) + 0.55 * (smoothNoise(x * 31, z * 31) - 0.3) * smoothNoise(x * 3, z * 3),
  bricks: (x, y, z) => {
    const along = x + z;
    const row = Math.floor(y * 13);
    const shifted = along * 4 + (row & 1) * 0.5;
    const tone = 0.75 + 0.45 * smoothNoise(Math.floor(shifted) * 3.1 + 0.5, row * 5.7 + 0.5);
    return joint(y * 13, 0.07, 0.3) === 1 && joint(shifted, 0.025, 0.3) === 1 ? tone : 1.15;
  },
  tiles: (x, _y, z) => {
    const tone = 0.92 + 0.14 * smoothNoise(Math.floor(x) * 3.7 + 0.5, Math.floor(z) * 9.1 + 0.5);
    return tone * joint(x, 0.008, 0.4) * joint(z, 0.008, 0.4) * (0.94 + 0.12 * layeredNoise(x * 2, z * 2, 3));
  },
  asphalt: (x, _y, z) => 0.72 + 0.3 * layeredNoise(x, z, 4) + 0.3 * smoothNoise(x * 60, z * 60),
  // Upright boards on a wall.
  boards: (x, y, z) => {
    const board = Math.floor((x + z) * 8);
    const tone = 0.84 + 0.26 * smoothNoise(board * 5.31 + 0.5, 3.5);
    return tone * (0.88 + 0.24 * smoothNoise((x + z) * 170, y * 4 + board * 13)) * joint((x + z) * 8, 0.035, 0.45);
  },
  // Corrugated sheet metal, whose waves are upright.
  ribs: (x, _y, z) => 0.85 + 0.3 * Math.abs(Math.sin((x + z) * Math.PI)) - 0.25 * (fraction(x + z) < 0.12 ? 1 : 0),
  leaves: (x, y, z) => 0.5 + smoothNoise3d(x * 9, y * 9, z * 9) * 0.6 + 0.4 * smoothNoise3d(x * 2, y * 2, z * 2),
};
