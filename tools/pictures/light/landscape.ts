/** Computes the land as seen from the air: fields with hedges, woods, rivers, and towns that glow at night. */
import { lightFromHex, mixRgb, type Rgb, scaleRgb } from './colour.ts';
import { bulgyNoise, layeredNoise, smoothNoise } from './noise.ts';

const fields = ['#8d9a5c', '#a3a566', '#77894f', '#b5a468', '#9b8a5e', '#87985f', '#c0b27a'].map((colour) =>
  lightFromHex(colour),
);
const wood = lightFromHex('#4d6145');
const water = lightFromHex('#6f8ea6');
const houses = lightFromHex('#9a8f88');

/**
 * Writes the colour of the land, and how many lamps shine there. `x` and `z` are multiples of the viewer's height above the land.
 */
export const writeLandColour = (into: Float32Array, at: number, x: number, z: number): void => {
  const far = Math.min(1, 9 / (Math.abs(x) + Math.abs(z)));
  const bend = (layeredNoise(x * 0.6, z * 0.6, 2) - 0.5) * 0.9;
  const [u, v] = [x * 2.6 + z * 0.7 + bend, z * 2.3 - x * 0.6 + bend];
  const [column, row] = [Math.floor(u), Math.floor(v * 0.6 + smoothNoise(Math.floor(u) * 3.1 + 0.5, 4.5))];
  const field = fields[Math.floor(smoothNoise(column * 7.3 + 0.5, row * 5.1 + 0.5) * fields.length * 0.999)] ?? wood;
  const inField = [u - column, v * 0.6 + smoothNoise(Math.floor(u) * 3.1 + 0.5, 4.5) - row] as const;
  const hedge = Math.min(inField[0], 1 - inField[0], (inField[1] / 0.6) * 1, ((1 - inField[1]) / 0.6) * 1) < 0.035 ? 0.7 : 1;
  const furrows = 0.93 + 0.14 * smoothNoise(u * 24, v * 2) * far;
  let colour: Rgb = scaleRgb(field, hedge * furrows);
  const trees = layeredNoise(x * 0.9 + 20, z * 0.9 + 7, 4);
  if (trees > 0.56) colour = scaleRgb(wood, 0.7 + 0.5 * bulgyNoise(x * 26, z * 26) * far);
  const town = Math.max(0, layeredNoise(x * 0.5 + 60, z * 0.5 + 3, 3) - 0.6) * 8;
  const house = smoothNoise(u * 17, v * 17) > 0.56 ? Math.min(1, town * 2) : 0;
  colour = mixRgb(colour, houses, house * 0.8);
  if (Math.abs(smoothNoise(x * 0.33 + 9, z * 0.33 + 31) - 0.5) < 0.014) colour = water;
  into[at] = colour[0];
  into[at + 1] = colour[1];
  into[at + 2] = colour[2];
  into[at + 3] = smoothNoise(u * 47, v * 47) > 0.78 ? Math.min(1, town) * 0.8 + (smoothNoise(u * 9, v * 9) > 0.93 ? 0.4 : 0) : 0;
};
