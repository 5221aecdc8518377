/** Random values that change slowly from place to place and from hour to hour, and are the same for everybody. */

/** Returns a number from 0 to below 1 for this corner of a grid. It looks random, but is always the same for the same corner. */
const cornerValue = (x: number, y: number, z: number, t: number): number => {
  let hash = Math.imul(x, 374_761_393) ^ Math.imul(y, 668_265_263) ^ Math.imul(z, 1_274_126_177) ^ Math.imul(t, 461_845_907);
  hash = Math.imul(hash ^ (hash >>> 15), 2_246_822_519);
  hash = Math.imul(hash ^ (hash >>> 13), 3_266_489_917);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
};

const smooth = (part: number): number => part * part * (3 - 2 * part);

/**
 * Returns a value from 0 to 1, mostly near the middle. Two points have similar values if they are less than 1 apart in each
 * coordinate.
 */
export const gradualRandomValue = (...point: readonly [x: number, y: number, z: number, t: number]): number => {
  const [x, y, z, t] = point.map(Math.floor) as [number, number, number, number];
  const [px, py, pz, pt] = point.map((value) => smooth(value - Math.floor(value))) as [number, number, number, number];
  let sum = 0;
  for (let corner = 0; corner < 16; corner += 1) {
    const [dx, dy, dz, dt] = [corner & 1, (corner >> 1) & 1, (corner >> 2) & 1, corner >> 3];
    const weight = (dx ? px : 1 - px) * (dy ? py : 1 - py) * (dz ? pz : 1 - pz) * (dt ? pt : 1 - pt);
    sum += weight * cornerValue(x + dx, y + dy, z + dz, t + dt);
  }
  return sum;
};
