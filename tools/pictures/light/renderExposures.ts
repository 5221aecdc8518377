/**
 * Computes what the camera of a lit scene sees, for several exposures at once: one for each hour and weather, or the same view in
 * front of different backgrounds.
 */
import type { Backdrop } from './backdrop.ts';
import type { Rgb } from './colour.ts';
import type { LightMap } from './computeLightMap.ts';
import type { SceneLook } from './lightByHourAndWeather.ts';
import { PixelShader } from './pixelShader.ts';
import { computeCameraDirections, type PreparedScene } from './sceneAndCamera.ts';
import { createSurfacePainter } from './surfaceColour.ts';

/**
 * The light of each pixel, before it becomes a picture. Amounts of light are stored as square roots, so that two bytes are
 * enough.
 */
export type LightPerPixel = Uint16Array;
/** The greatest amount of light that can be stored. */
const brightestLight = 16;
const lightToPixelValue = (value: number): number =>
  value <= 0 ? 0 : Math.min(65535, Math.sqrt(value / brightestLight) * 65535);
export const pixelValueToLight = (value: number): number => (value / 65535) * (value / 65535) * brightestLight;

export interface Exposure {
  readonly look: SceneLook;
  readonly backdrop: Pick<Backdrop, 'paint'>;
  readonly plate: LightPerPixel;
  /** Factors for red, green and blue that darken the outdoors, which would otherwise be plain white when seen from a room. */
  readonly outside: Rgb;
}

/** The sample spots of a pixel. The last two are used only if the first two show different surfaces. */
const shiftsAcross = [0.375, 0.625, 0.875, 0.125];
const shiftsDown = [0.125, 0.875, 0.375, 0.625];

export const renderExposures = (
  prepared: PreparedScene,
  map: LightMap,
  exposures: readonly Exposure[],
  width: number,
  height: number,
): void => {
  const { rays, normals, surfaces, spots } = prepared;
  const painters = prepared.scene.model.materials.map(createSurfacePainter);
  const plates = exposures.map(({ plate }) => plate);
  const shader = new PixelShader(prepared, map, exposures);
  const { seen, sums } = shader;
  const colour = new Float32Array(3);
  const view = computeCameraDirections(prepared.scene.camera);
  const [ox, oy, oz] = view.from;
  const paint = new Float32Array(3);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      sums.fill(0);
      let skies = 0;
      let shift = 0;
      let triangle = -1;
      for (; shift < 4; shift++) {
        if (shift === 2 && (skies === 2 || shader.count === 2)) break;
        const u = (x + (shiftsAcross[shift] as number)) / width;
        const v = (y + (shiftsDown[shift] as number)) / height;
        const across = (u - 0.5) * 2 * view.spread;
        const rise = view.rise - (v - 0.5) * 2 * view.spread * (height / width);
        const length = Math.sqrt(1 + across * across + rise * rise);
        const dx = (view.ahead[0] + view.right[0] * across + view.up[0] * rise) / length;
        const dy = (view.ahead[1] + view.up[1] * rise) / length;
        const dz = (view.ahead[2] + view.right[2] * across + view.up[2] * rise) / length;
        const skipped = view.near * length;
        const sx = ox + dx * skipped;
        const sy = oy + dy * skipped;
        const sz = oz + dz * skipped;
        // The second spot is nearly always on the same triangle as the first one. Checking that triangle first saves time.
        if (shift !== 1 || triangle < 0 || !rays.meetsAgain(sx, sy, sz, dx, dy, dz))
          triangle = rays.trace(sx, sy, sz, dx, dy, dz, 1e6, false);
        if (triangle < 0) {
          // The colours of the sky change so slowly that the first spot's colour also serves for the second.
          if (++skies === 2 && shift === 1) {
            for (let at = 0; at < sums.length; at++) sums[at] = (sums[at] as number) * 2;
            continue;
          }
          shader.findClouds(u, v, dx, dy, dz);
          for (let index = 0; index < exposures.length; index++) {
            (exposures[index] as Exposure).backdrop.paint(colour, dx, dy, dz, shader.clouds, 0);
            shader.addSky(index, colour);
          }
          continue;
        }
        const distance = (rays.hit[0] as number) + skipped;
        const second = rays.hit[1] as number;
        const third = rays.hit[2] as number;
        const first = 1 - second - third;
        const at = triangle * 9;
        const nx = (normals[at] as number) * first + (normals[at + 3] as number) * second + (normals[at + 6] as number) * third;
        const ny =
          (normals[at + 1] as number) * first + (normals[at + 4] as number) * second + (normals[at + 7] as number) * third;
        const nz =
          (normals[at + 2] as number) * first + (normals[at + 5] as number) * second + (normals[at + 8] as number) * third;
        const scale = (rays.hit[3] as number) / (Math.sqrt(nx * nx + ny * ny + nz * nz) || 1);
        const spot = triangle * 6;
        const toRight =
          (spots[spot] as number) * first + (spots[spot + 2] as number) * second + (spots[spot + 4] as number) * third;
        const down =
          (spots[spot + 1] as number) * first + (spots[spot + 3] as number) * second + (spots[spot + 5] as number) * third;
        const px = ox + dx * distance;
        const py = oy + dy * distance;
        const pz = oz + dz * distance;
        const material = surfaces[triangle] as number;
        (painters[material] as (typeof painters)[number])(paint, px, py, pz, toRight, down);

        // The pixel's sample spots on the same surface are lit together, which is faster.
        const isSame =
          shader.count > 0 &&
          shader.material === material &&
          (seen[6] as number) * nx * scale + (seen[7] as number) * ny * scale + (seen[8] as number) * nz * scale > 0.97 &&
          Math.abs((seen[5] as number) - distance) < distance * 0.02;
        if (!isSame) {
          shader.shade();
          shader.material = material;
          seen[0] = u;
          seen[1] = v;
          seen[2] = px;
          seen[3] = py;
          seen[4] = pz;
          seen[5] = distance;
          seen[6] = nx * scale;
          seen[7] = ny * scale;
          seen[8] = nz * scale;
          seen[9] = Math.abs(nx * dx + ny * dy + nz * dz) * Math.abs(scale);
        }
        shader.count++;
        for (let channel = 0; channel < 3; channel++)
          seen[10 + channel] = (isSame ? (seen[10 + channel] as number) : 0) + (paint[channel] as number);
      }
      shader.shade();
      const pixel = (y * width + x) * 3;
      for (let index = 0, at = 0; index < plates.length; index++) {
        const plate = plates[index] as LightPerPixel;
        plate[pixel] = lightToPixelValue((sums[at++] as number) / shift);
        plate[pixel + 1] = lightToPixelValue((sums[at++] as number) / shift);
        plate[pixel + 2] = lightToPixelValue((sums[at++] as number) / shift);
      }
    }
};
