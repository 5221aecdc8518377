/** From a scene to its pictures. */
import type { Pixels } from '../drawing.ts';
import { Backdrop } from './backdrop.ts';
import { develop } from './develop.ts';
import { type Exposure, expose, fromPlate } from './expose.ts';
import { channels, illuminate, type LightMap } from './illuminate.ts';
import type { Look } from './looks.ts';
import { buildStage, type Scene, type Stage } from './scene.ts';
import { smooth } from './smooth.ts';

/**
 * Builds the stage and one light map, at half the picture's width and height, and exposes all
 * looks from it together. If the model has openings, small trial exposures first set how strongly
 * the outside counts in each look. The plates must be exposed before `develop` reads them, and
 * pictures come out one at a time, in the order of `looks`.
 */
export const photograph = function* (
  scene: Scene,
  looks: readonly Look[],
  width = 1920,
  height = 1080,
  samples = 2,
): Generator<Pixels> {
  const stage = buildStage(scene);
  const map = withoutGrain(illuminate(stage, Math.ceil(width / 2), Math.ceil(height / 2), samples));
  // Each call makes new plates, so trials leave nothing in the final ones. An empty `outside` list
  // gives every look 1.
  const exposuresOf = (pixels: number, outside: readonly number[]): Exposure[] =>
    looks.map((look, index) => ({
      look,
      backdrop: new Backdrop(look, stage.lowSun, scene.hills ?? 0, scene.isAloft ?? false),
      plate: new Uint16Array(pixels * 3),
      outside: outside[index] ?? 1,
    }));
  const exposures = exposuresOf(width * height, scene.model.openings.length > 0 ? balance(stage, map, exposuresOf) : []);
  expose(stage, map, exposures, width, height);
  for (const exposure of exposures) yield develop(exposure, width, height, scene.model.openings.length > 0 ? 0.35 : 0.15);
};

/** From a small trial: how much to darken the outside, so that both it and the room can be seen. */
const balance = (
  stage: Stage,
  map: LightMap,
  exposuresOf: (pixels: number, outside: readonly number[]) => Exposure[],
): number[] => {
  const [width, height] = [160, 90];
  const trial = (outside: number): Exposure[] => {
    const exposures = exposuresOf(width * height, new Array(9).fill(outside));
    expose(stage, map, exposures, width, height);
    return exposures;
  };
  const sumOf = ({ plate }: Exposure): number => plate.reduce((sum, value) => sum + fromPlate(value), 0);
  const whole = trial(1);
  // With the outside at 0, only the room's light remains. Subtracting it from the full exposure
  // leaves the outside's share.
  return trial(0).map((exposure, index) => {
    const room = sumOf(exposure);
    const outside = sumOf(whole[index] ?? exposure) - room;
    // Counts plate values, three per pixel, that are black without the outside. Starting at 1
    // keeps the count above zero.
    const covered = exposure.plate.reduce((count, value) => count + (value === 0 ? 1 : 0), 1);
    const wanted = brighterOutside[exposure.look.time] * (room / (exposure.plate.length - covered));
    // By day, a room mean of 0.1 makes `wanted` 0.22. With 10000 covered values and an outside sum
    // of 4400, the result is 2200 / 4400 = 0.5. The cap of 1 means the outside is never
    // brightened.
    return Math.min(1, (wanted * covered) / Math.max(outside, 1e-6));
  });
};
const brighterOutside = { day: 2.2, evening: 1.5, night: 0.4 } as const;

/**
 * `nowhere` gives all points the same position and normal, so these can't tell surfaces apart;
 * three components of 0.58 have a length of about 1.
 */
const withoutGrain = (map: LightMap): LightMap => {
  // Light in the air belongs to no surface.
  const nowhere = {
    ...map,
    positions: new Float32Array(map.positions.length),
    normals: new Float32Array(map.normals.length).fill(0.58),
  };
  return {
    ...map,
    arriving: smooth(map.arriving, channels, map, 5, 0.4),
    mirrored: smooth(map.mirrored, channels, map, 3, 1),
    beams: smooth(map.beams, 2, map, 1, 3),
    air: smooth(map.air, 2, nowhere, 5, 1),
  };
};
