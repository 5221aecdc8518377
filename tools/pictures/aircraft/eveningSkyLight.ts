/** Computes the light of an evening sky on an aircraft. Many lamps stand in for the sky and the sun, and cast shadows. */
import { crossProduct, type Mesh, toUnitLength, type Vector } from './mesh.ts';
import { rasterizeTriangles } from './rasterizeTriangles.ts';

/** Brightness of red, green and blue. */
type Light = Vector;

const blend = (from: Light, to: Light, part: number): Light => [
  from[0] + (to[0] - from[0]) * part,
  from[1] + (to[1] - from[1]) * part,
  from[2] + (to[2] - from[2]) * part,
];
const clamp = (value: number): number => Math.min(1, Math.max(0, value));

const zenith: Light = [0.3, 0.42, 0.78];
const paleSky: Light = [0.92, 0.86, 0.92];
const afterglow: Light = [1.9, 1.2, 0.72];
const ground: Light = [0.13, 0.11, 0.16];
const farGround: Light = [0.3, 0.23, 0.27];
/** The direction of the sun: high over the viewer's right shoulder. */
export const sunDirection = toUnitLength([0.35, 0.95, 0.6]);

/** Returns the light that arrives from a direction: the colour of the sky or the ground there. */
const sky = (x: number, y: number, z: number): Light => {
  if (y < 0) return blend(farGround, ground, clamp(-y * 2.2));
  const glow = clamp(0.45 + 0.5 * x + 0.25 * z) ** 2;
  const horizon = blend(paleSky, afterglow, glow);
  return blend(horizon, zenith, clamp(y * 1.7) ** 0.7);
};

const steps = 96;
/**
 * A table with the results of `sky`, by x and y of the direction. The first half is for directions toward the viewer, the second
 * half for directions away from the viewer.
 */
const skyTable = Float32Array.from({ length: steps * steps * 2 * 3 }, (_, index) => {
  const at = Math.floor(index / 3);
  const x = ((at % steps) + 0.5) / (steps / 2) - 1;
  const y = ((Math.floor(at / steps) % steps) + 0.5) / (steps / 2) - 1;
  const z = Math.sqrt(Math.max(0, 1 - x * x - y * y)) * (at < steps * steps ? 1 : -1);
  return sky(x, y, z)[index % 3] as number;
});

/** Writes the light that arrives from a direction into `out`, interpolated from `skyTable`. */
export const computeLightFromDirection = (x: number, y: number, z: number, out: Float32Array): void => {
  const half = z >= 0 ? 0 : steps * steps;
  const across = Math.min(steps - 1.001, Math.max(0, (x + 1) * (steps / 2) - 0.5));
  const up = Math.min(steps - 1.001, Math.max(0, (y + 1) * (steps / 2) - 0.5));
  const column = Math.floor(across);
  const row = Math.floor(up);
  const [right, above] = [across - column, up - row];
  const at = (half + row * steps + column) * 3;
  for (let channel = 0; channel < 3; channel++) {
    const low = (skyTable[at + channel] as number) * (1 - right) + (skyTable[at + 3 + channel] as number) * right;
    const next = at + steps * 3 + channel;
    const high = (skyTable[next] as number) * (1 - right) + (skyTable[next + 3] as number) * right;
    out[channel] = low * (1 - above) + high * above;
  }
};

interface Lamp {
  readonly toward: Vector;
  readonly colour: Light;
}
const skyLamps = 34;
const sunLamps = 8;

const lamps: readonly Lamp[] = [
  ...Array.from({ length: skyLamps }, (_, index): Lamp => {
    const y = 1 - (2 * index + 1) / skyLamps;
    const turn = index * 2.399963;
    const flat = Math.sqrt(1 - y * y);
    const toward: Vector = [Math.cos(turn) * flat, y, Math.sin(turn) * flat];
    const [red, green, blue] = sky(...toward);
    const share = 2.5 / skyLamps;
    return { toward, colour: [red * share, green * share, blue * share] };
  }),
  ...Array.from({ length: sunLamps }, (_, index): Lamp => {
    const turn = (index / sunLamps) * Math.PI * 2;
    const spread = 0.05 + 0.03 * (index % 2);
    const toward = toUnitLength([
      sunDirection[0] + Math.cos(turn) * spread,
      sunDirection[1] + Math.sin(turn) * spread,
      sunDirection[2],
    ]);
    return { toward, colour: [1.25 / sunLamps, 1 / sunLamps, 0.74 / sunLamps] };
  }),
];

/** Writes into `out` how much light falls on the point x, y, z when the surface there faces the direction nx, ny, nz. */
type LightMeter = (x: number, y: number, z: number, nx: number, ny: number, nz: number, out: Float32Array) => void;

/** Small, varying offsets for reading a shadow map. They make the edges of shadows soft instead of jagged. */
const aside = Float32Array.from({ length: 256 }, (_, index) => (((index * 0.7548776) % 1) + ((index * 0.5698403) % 1) - 1) * 1.5);

/** Returns a function that measures the light on the mesh. Each lamp gets a square shadow map with sides of `mapSize` pixels. */
export const createSurfaceLightMeter = ({ corners }: Mesh, mapSize: number): LightMeter => {
  const low = [Infinity, Infinity, Infinity];
  const high = [-Infinity, -Infinity, -Infinity];
  for (let at = 0; at < corners.length; at += 6)
    for (const axis of [0, 1, 2]) {
      const value = corners[at + axis] as number;
      low[axis] = Math.min(low[axis] as number, value);
      high[axis] = Math.max(high[axis] as number, value);
    }
  const middle = low.map((value, axis) => (value + (high[axis] as number)) / 2) as unknown as Vector;
  const radius = Math.hypot(...high.map((value, axis) => value - (middle[axis] as number)));
  const scale = mapSize / 2 / radius;
  // The light is measured this far above a surface. Otherwise surfaces would throw shadows on themselves.
  const slack = radius * 0.014;

  const maps = new Float32Array(lamps.length * mapSize * mapSize);
  /** For each lamp: its direction, the two axes of its shadow map, and its colour. */
  const figures = new Float32Array(lamps.length * 12);
  for (const [index, { toward, colour }] of lamps.entries()) {
    const right = toUnitLength(crossProduct(Math.abs(toward[1]) > 0.95 ? [1, 0, 0] : [0, 1, 0], toward));
    const up = crossProduct(toward, right);
    const points = new Float32Array(corners.length / 2);
    for (let at = 0, to = 0; at < corners.length; at += 6) {
      const x = (corners[at] as number) - middle[0];
      const y = (corners[at + 1] as number) - middle[1];
      const z = (corners[at + 2] as number) - middle[2];
      points[to++] = (x * right[0] + y * right[1] + z * right[2] + radius) * scale;
      points[to++] = (x * up[0] + y * up[1] + z * up[2] + radius) * scale;
      points[to++] = x * toward[0] + y * toward[1] + z * toward[2] + radius * 2;
    }
    maps.set(rasterizeTriangles(points, mapSize, mapSize).nearness, index * mapSize * mapSize);
    figures.set([...toward, ...right, ...up, ...colour], index * 12);
  }

  let looks = 0;
  return (px, py, pz, nx, ny, nz, out) => {
    const x = px - middle[0] + nx * slack;
    const y = py - middle[1] + ny * slack;
    const z = pz - middle[2] + nz * slack;
    let red = 0;
    let green = 0;
    let blue = 0;
    for (let at = 0, map = 0; at < figures.length; at += 12, map += mapSize * mapSize) {
      const tx = figures[at] as number;
      const ty = figures[at + 1] as number;
      const tz = figures[at + 2] as number;
      const facing = nx * tx + ny * ty + nz * tz;
      if (facing <= 0) continue;
      const column =
        (x * (figures[at + 3] as number) + y * (figures[at + 4] as number) + z * (figures[at + 5] as number) + radius) * scale;
      const row =
        (x * (figures[at + 6] as number) + y * (figures[at + 7] as number) + z * (figures[at + 8] as number) + radius) * scale;
      const near = x * tx + y * ty + z * tz + radius * 2;
      looks = (looks + 37) & 255;
      const place = ((row + (aside[looks] as number)) | 0) * mapSize + ((column + (aside[(looks + 101) & 255] as number)) | 0);
      const over = (maps[map + place] as number) - near - slack;
      const light = facing * (over <= 0 ? 1 : Math.max(0, 1 - over / (slack * 2)));
      red += (figures[at + 9] as number) * light;
      green += (figures[at + 10] as number) * light;
      blue += (figures[at + 11] as number) * light;
    }
    out[0] = red;
    out[1] = green;
    out[2] = blue;
  };
};
