/** Computes the clouds in every direction: a high, thin layer, and heaps over the horizon. */
import { bulgyNoise, layeredNoise, smoothNoise } from './noise.ts';

/**
 * How many numbers `computeCloudsInDirection` writes: three for each of the two layers of clouds. They tell how dense the layer
 * is, how brightly the sun lights it by day or the moon at night, and how brightly the evening sun lights it.
 */
export const cloudValueCount = 6;

/** The direction of the sun as two angles in radians: around the viewer, and up from the horizon. */
interface SunAngles {
  readonly around: number;
  readonly up: number;
}

export const sunDirectionToAngles = ([x, y, z]: readonly [number, number, number]): SunAngles => ({
  around: Math.atan2(x, -z),
  up: Math.asin(y),
});

export const computeCloudsInDirection = (
  into: Float32Array,
  at: number,
  dx: number,
  dy: number,
  dz: number,
  high: readonly [number, number, number],
  highSunAngles: SunAngles,
  lowSunAngles: SunAngles,
): void => {
  if (dy <= 0) {
    addFloor(into, at, dx, Math.max(1e-3, -dy), dz, high, lowSunAngles);
    return;
  }
  // The thin clouds are at the same height everywhere, so they seem closer together near the horizon.
  const reach = 1 / (dy + 0.1);
  const x = dx * reach * 1.1 + 3.1;
  const z = dz * reach * 1.8 + 8.2;
  const thin = veil(x, z);
  into[at] = thin;
  into[at + 1] = thin - veil(x + high[0] * 0.1, z + high[2] * 0.16);
  const toLow = Math.sin(lowSunAngles.around);
  const ahead = -Math.cos(lowSunAngles.around);
  into[at + 2] = thin - veil(x + toLow * 0.12, z + ahead * 0.2);

  const around = Math.atan2(dx, -dz);
  const up = Math.asin(dy);
  const dense = heap(around, up);
  into[at + 3] = dense;
  if (dense < -0.4) return;
  into[at + 4] = dense - heapToward(around, up, highSunAngles);
  into[at + 5] = dense - heapToward(around, up, lowSunAngles);
};

/** Writes the clouds that the viewer sees from above. */
const addFloor = (
  into: Float32Array,
  at: number,
  dx: number,
  depth: number,
  dz: number,
  high: readonly [number, number, number],
  low: SunAngles,
): void => {
  const x = dx / depth;
  const z = dz / depth;
  const height = floorAt(x, z);
  const step = 0.05 + 0.02 / depth;
  into[at + 3] = height;
  into[at + 4] = height - floorAt(x + high[0] * step, z + high[2] * step);
  into[at + 5] = height - floorAt(x + Math.sin(low.around) * step, z - Math.cos(low.around) * step);
};

const floorAt = (x: number, z: number): number =>
  layeredNoise(x * 0.21 + 3, z * 0.21 + 9, 3) * 1.3 +
  bulgyNoise(x * 0.8, z * 0.8) * 0.34 +
  bulgyNoise(x * 2.1 + 5, z * 2.1) * 0.17 +
  bulgyNoise(x * 5.3, z * 5.3 + 8) * 0.08;

const veil = (x: number, z: number): number => {
  const bend = layeredNoise(x * 0.7 + 4, z * 0.7, 2) * 0.9;
  return layeredNoise(x + bend, z + bend * 0.6, 6);
};

const heapToward = (around: number, up: number, sun: SunAngles): number => {
  const across = sun.around - around;
  const rise = sun.up - up;
  const step = 0.03 / (Math.hypot(across, rise) + 0.02);
  return heap(around + across * step, up + rise * step);
};

/**
 * Returns how dense the heaped clouds are in a direction, or a number below 0 where there are none. Each heap has a flat base and
 * a swelling top.
 */
const heap = (around: number, up: number): number => {
  const wide = smoothNoise(around * 2.3 + 40, 3.5) * 0.6 + smoothNoise(around * 6.3 + 11, 7.5) * 0.4;
  const top = 0.05 + Math.max(0, wide - 0.35) * 0.6;
  const base = 0.03 + 0.02 * smoothNoise(around * 3 + 7, 1.5);
  const body = Math.min((top - up) / (0.03 + top * 0.5), (up - base) / 0.05);
  if (body < -0.8) return -1;
  const bent = around + (smoothNoise(around * 14, up * 14) - 0.5) * 0.05;
  return (
    body +
    bulgyNoise(bent * 11, up * 14) * 0.75 +
    bulgyNoise(bent * 29 + 7, up * 36) * 0.32 +
    bulgyNoise(bent * 71, up * 88 + 3) * 0.09 -
    0.72
  );
};
