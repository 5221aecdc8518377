/** Turns a scene into pictures, one for each hour and weather. */
import type { Pixels } from '../drawing.ts';
import { Backdrop } from './backdrop.ts';
import type { Rgb } from './colour.ts';
import { computeLightMap, type LightMap, lightChannelCount } from './computeLightMap.ts';
import { createPictureFromLight } from './createPictureFromLight.ts';
import type { SceneLook } from './lightByHourAndWeather.ts';
import { type Exposure, pixelValueToLight, renderExposures } from './renderExposures.ts';
import { type PreparedScene, prepareScene, type Scene } from './sceneAndCamera.ts';
import { smoothLight } from './smoothLight.ts';

/**
 * The width of the light map as a share of the picture's width. Fewer points are enough, because light varies less from place to
 * place than the things that it falls on.
 */
const lightScale = 0.35;

export const photographScene = function* (
  scene: Scene,
  looks: readonly SceneLook[],
  width = 1920,
  height = 1080,
  samples = 2,
): Generator<Pixels> {
  const prepared = prepareScene(scene);
  const map = removeGrain(computeLightMap(prepared, Math.ceil(width * lightScale), Math.ceil(height * lightScale), samples));
  const isRoom = scene.model.openings.length > 0;
  const adaption = isRoom ? 0.35 : 0.15;
  const exposuresOf = (pixels: number, outside: readonly Rgb[]): Exposure[] =>
    looks.map((look, index) => ({
      look,
      backdrop: new Backdrop(look, prepared.lowSun, scene.hills ?? 0, scene.below),
      plate: new Uint16Array(pixels * 3),
      outside: outside[index] ?? [1, 1, 1],
    }));
  const exposures = exposuresOf(width * height, isRoom ? balance(prepared, map, exposuresOf, adaption) : []);
  renderExposures(prepared, map, exposures, width, height);
  for (const exposure of exposures) yield createPictureFromLight(exposure, width, height, adaption);
};

/**
 * Finds out with small trial pictures how much to darken the outdoors, so that both the outdoors and the room can be seen. The
 * outdoors is also tinted, to make up for the colour correction that `createPictureFromLight` makes for the room.
 */
const balance = (
  prepared: PreparedScene,
  map: LightMap,
  exposuresOf: (pixels: number, outside: readonly Rgb[]) => Exposure[],
  adaption: number,
): Rgb[] => {
  const [width, height] = [160, 90];
  const trial = (outside: number): Exposure[] => {
    const exposures = exposuresOf(width * height, new Array(9).fill([outside, outside, outside]));
    renderExposures(prepared, map, exposures, width, height);
    return exposures;
  };
  const sumsOf = ({ plate }: Exposure): Rgb =>
    [0, 1, 2].map((channel) =>
      plate.reduce((sum, value, at) => (at % 3 === channel ? sum + pixelValueToLight(value) : sum), 1e-6),
    ) as unknown as Rgb;
  const whole = trial(1);
  return trial(0).map((exposure, index) => {
    const room = sumsOf(exposure);
    const all = sumsOf(whole[index] ?? exposure);
    const covered = exposure.plate.reduce((count, value) => count + (value === 0 ? 1 : 0), 1);
    const mean = (room[0] + room[1] + room[2]) / 3;
    const outside = (all[0] + all[1] + all[2]) / 3 - mean;
    const wanted = brighterOutside[exposure.look.time] * (mean / (exposure.plate.length - covered));
    const share = Math.min(3, (wanted * covered) / Math.max(outside, 1e-6));
    return room.map((value) => share * (value / mean) ** adaption) as unknown as Rgb;
  });
};
const brighterOutside = { day: 1.7, evening: 1.3, night: 0.9 } as const;

export const removeGrain = (map: LightMap): LightMap => {
  // `smoothLight` mixes only points on the same surface. For the light that dust catches in the air, `nowhere` puts all points on
  // one surface. For mirrored light, `shiny` leaves out the surfaces that can't mirror.
  const nowhere = {
    ...map,
    positions: new Float32Array(map.positions.length),
    normals: new Float32Array(map.normals.length).fill(0.58),
  };
  const shiny = { ...map, normals: map.normals.map((value, at) => value * (map.isShiny[Math.floor(at / 3)] ?? 0)) };
  const arriving = smoothLight(map.arriving, lightChannelCount, map, 5, 0.4);
  // Smoothing removes the small shadows where things touch. Without them everything would seem to float, so `crowding` adds them
  // back.
  const crowding = smoothLight(map.crowding, 1, map, 2, 3);
  return {
    ...map,
    arriving: arriving.map(
      (value, at) => value * Math.max(0.35, 1 - 1.15 * (crowding[Math.floor(at / lightChannelCount)] as number)),
    ),
    mirrored: smoothLight(map.mirrored, lightChannelCount, shiny, 3, 1),
    beams: smoothLight(map.beams, 2, map, 2, 3),
    air: smoothLight(map.air, 2, nowhere, 5, 1),
  };
};
