/** Trees, bushes and grass. */

import { createSeededRandom, smoothNoise3d } from '../light/noise.ts';
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { curvedSurface, tube } from '../light/sceneShapes.ts';
import { bark } from './materials.ts';

/**
 * `tree` and `bush` pick a shade here with the seed modulo the length, so adding a colour changes
 * the shade of plants that already have a seed.
 */
const leaves = ['#5a7346', '#66804a', '#4c6844', '#768a4c'].map(
  (colour): Material => ({ colour, pattern: { kind: 'leaves', size: 1.6, strength: 0.9 }, outdoors: true }),
);
const needles = ['#3f5a48', '#476349'].map(
  (colour): Material => ({ colour, pattern: { kind: 'leaves', size: 1.1, strength: 0.9 }, outdoors: true }),
);
const blades = ['#7c8c55', '#86955a', '#6b7c4c', '#a09a66'].map((colour): Material => ({ colour, outdoors: true, isFine: true }));

/** A clump of leaves with an uneven surface. `detail` is how many rings of points the surface has. */
const clump = (model: Model, material: Material, [x, y, z]: Point, [rx, ry, rz]: Point, detail: number, seed: number): void => {
  // This gives `detail + 1` rings of `detail * 2` points, so a detail of 9 makes 10 rings of 18
  // points.
  const lines = Array.from({ length: detail + 1 }, (_, ring) => {
    // The angle runs from straight down to straight up. At both ends the cosine is practically 0,
    // so the first and last rings shrink to a point and close the clump.
    const height = (ring / detail - 0.5) * Math.PI;
    return Array.from({ length: detail * 2 }, (_, side): Point => {
      // Odd rings are turned by half a step, so that their points lie between those of the
      // neighbouring rings.
      const angle = ((side + (ring & 1) * 0.5) / detail) * Math.PI;
      const [dx, dy, dz] = [Math.cos(height) * Math.sin(angle), Math.sin(height), Math.cos(height) * Math.cos(angle)];
      // The noise is sampled by direction and not by angle, so there is no seam where a ring
      // closes. A noise value of 0.5 leaves the radius as it is.
      const uneven = 0.72 + 0.56 * smoothNoise3d(dx * 2.6 + seed, dy * 2.6 + seed * 0.7, dz * 2.6 + 40);
      return [x + dx * rx * uneven, y + dy * ry * uneven, z + dz * rz * uneven];
    });
  });
  curvedSurface(model, material, lines, true);
};

/** A broad tree. `height` is in metres. */
export const tree = (model: Model, at: Point, height: number, seed: number, detail = 9): void => {
  // The order of the `random()` calls is part of the shape: one for the width, then three for each
  // clump. An extra call in between changes all trees.
  const random = createSeededRandom(seed);
  // The seed is also an index here, so it has to be a whole number that is not negative.
  const material = leaves[seed % leaves.length] as Material;
  const wide = height * (0.3 + random() * 0.08);
  tube(model, bark, [at, [at[0] + 0.1, at[1] + height * 0.3, at[2]], [at[0], at[1] + height * 0.62, at[2]]], height * 0.028, 7);
  // `airfieldOutside` passes a detail of 5 for its distant trees, which therefore get 6 coarse
  // clumps.
  const clumps = detail > 6 ? 11 : 6;
  for (let index = 0; index < clumps; index++) {
    const angle = index * 2.4 + random();
    const level = index / clumps;
    // Higher clumps sit closer to the trunk and are smaller, which rounds off the crown.
    const out = wide * (0.75 - level * 0.6) * (0.6 + random() * 0.5);
    const size = wide * (0.62 - level * 0.2) * (0.85 + random() * 0.3);
    const spot: Point = [at[0] + Math.sin(angle) * out, at[1] + height * (0.42 + level * 0.42), at[2] + Math.cos(angle) * out];
    clump(model, material, spot, [size, size * 0.8, size], detail, seed * 3.1 + index * 7);
  }
};

/** A fir, which consists of several tiers of branches. */
export const fir = (model: Model, at: Point, height: number, seed: number): void => {
  const random = createSeededRandom(seed);
  const material = needles[seed % needles.length] as Material;
  tube(model, bark, [at, [at[0], at[1] + height * 0.4, at[2]]], height * 0.02, 6);
  const tiers = 7;
  for (let tier = 0; tier < tiers; tier++) {
    const share = tier / tiers;
    const low = at[1] + height * (0.12 + share * 0.76);
    // The added 0.1 keeps the top tier from getting too thin. A fir of 11 metres goes from a
    // radius of 2.3 to about 0.48.
    const radius = height * 0.2 * (1 - share) ** 0.9 + 0.1;
    const ring = (wide: number, up: number, jagged: number): Point[] =>
      Array.from({ length: 18 }, (_, side) => {
        const angle = (side / 18) * Math.PI * 2 + tier;
        // With `jagged` at 1, even points reach 75 to 100 percent of the width and odd ones 35 to
        // 60 percent, which makes a star of branches.
        const reach = wide * (1 - jagged * (side & 1) * 0.4 - random() * jagged * 0.25);
        return [at[0] + Math.sin(angle) * reach, low + up - reach * 0.2 * jagged, at[2] + Math.cos(angle) * reach];
      });
    // The rings go from the inner underside over the jagged edge up to a tip. A tier is 0.24 of
    // the height tall but the next starts only about 0.11 higher, so they overlap and hide the
    // trunk.
    curvedSurface(
      model,
      material,
      [ring(radius * 0.4, 0.04, 0), ring(radius, 0, 1), ring(radius * 0.5, height * 0.1, 0.5), ring(0.01, height * 0.24, 0)],
      true,
    );
  }
};

/**
 * Three overlapping clumps in a slanting row. Their middles are lower than their upright radius,
 * so they sink into the ground and leave no gap under the bush.
 */
export const bush = (model: Model, at: Point, size: number, seed: number): void => {
  const material = leaves[(seed + 1) % leaves.length] as Material;
  for (const [index, shift] of [-0.5, 0.1, 0.55].entries())
    clump(
      model,
      material,
      [at[0] + shift * size, at[1] + size * 0.32, at[2] + (index - 1) * 0.2 * size],
      [size * 0.6, size * 0.5, size * 0.55],
      8,
      seed + index * 5,
    );
};

const up: Point = [0, 1, 0];

/** Adds single blades of grass to the ground near the viewer. `grows` returns whether there can be grass at a point. */
export const meadow = (
  model: Model,
  count: number,
  [left, right, near, far]: readonly [number, number, number, number],
  grows: (x: number, z: number) => boolean = () => true,
): void => {
  // The seed is fixed, so equal arguments give the same meadow. `count` is the number of attempts,
  // because points that `grows` refuses are not replaced.
  const random = createSeededRandom(99);
  for (let index = 0; index < count; index++) {
    // There are more blades near the viewer.
    const depth = random() ** 2.2;
    // Half of the random numbers are below 0.5, and 0.5 ** 2.2 is about 0.22, so half of the
    // attempts fall in the nearest 22 percent of the range.
    const z = near + (far - near) * depth;
    const x = left + (right - left) * random();
    if (!grows(x, z)) continue;
    const height = 0.07 + 0.15 * random() * random();
    const lean = (random() - 0.5) * height;
    const material = blades[Math.floor(random() * blades.length)] as Material;
    // Blades get wider with distance, from 0.006 to 0.026 on each side of the middle, which makes
    // up for their smaller number there.
    const wide = 0.006 + depth * 0.02;
    const corners: Point[] = [
      [x - wide, 0, z],
      [x + wide, 0, z],
      [x + lean, height, z - 0.2 * height],
    ];
    // The blades are lit like the ground. Otherwise they would stand out from it.
    model.triangle(material, corners, [up, up, up]);
  }
};
