/** Computes the colour of each pixel from the light map, for several exposures at once. */
import { cloudValueCount, computeCloudsInDirection, sunDirectionToAngles } from './clouds.ts';
import type { Rgb } from './colour.ts';
import { type LightMap, lightChannelCount } from './computeLightMap.ts';
import { writeLandColour } from './landscape.ts';
import { lightSourceNames, type SceneLook } from './lightByHourAndWeather.ts';
import { layeredNoise } from './noise.ts';
import type { Exposure } from './renderExposures.ts';
import type { PreparedScene } from './sceneAndCamera.ts';

const snow = [0.82, 0.85, 0.9];
/**
 * How many numbers describe the light at a point: what arrives, what is mirrored, and what dust catches, each in three colours.
 */
const numbersPerPoint = 9;

/** Returns the light at each point of the light map, as `numbersPerPoint` numbers for each look. */
const mixLights = (map: LightMap, looks: readonly SceneLook[]): Float32Array => {
  const colours = looks.map((look) => Float32Array.from(lightSourceNames.flatMap((name) => look.lights[name])));
  const mixed = new Float32Array(map.width * map.height * looks.length * numbersPerPoint);
  const { arriving, mirrored, beams, air } = map;
  const [highSun, lowSun] = [lightSourceNames.indexOf('highSun') * 3, lightSourceNames.indexOf('lowSun') * 3];
  let into = 0;
  for (let pixel = 0; pixel < map.width * map.height; pixel++)
    for (let look = 0; look < looks.length; look++, into += numbersPerPoint) {
      const colour = colours[look] as Float32Array;
      for (let channel = 0; channel < 3; channel++) {
        const high = colour[highSun + channel] as number;
        const low = colour[lowSun + channel] as number;
        let sum = (beams[pixel * 2] as number) * high + (beams[pixel * 2 + 1] as number) * low;
        let mirror = 0;
        for (let at = channel; at < lightChannelCount; at += 3) {
          sum += (arriving[pixel * lightChannelCount + at] as number) * (colour[at] as number);
          mirror += (mirrored[pixel * lightChannelCount + at] as number) * (colour[at] as number);
        }
        mixed[into + channel] = sum;
        mixed[into + 3 + channel] = mirror;
        mixed[into + 6 + channel] = (air[pixel * 2] as number) * high + (air[pixel * 2 + 1] as number) * low;
      }
    }
  return mixed;
};

export class PixelShader {
  /**
   * The surface that is being shaded: its position in the picture (2 numbers) and in the scene (3), distance, normal (3), how
   * much it faces the viewer, and its colour (3).
   */
  readonly seen = new Float64Array(13);
  /** The first nine numbers of `seen` when light was last looked up, to find out whether that light can be used again. */
  private readonly before = new Float64Array(9);
  material = 0;
  /** How many of the pixel's sample spots are on the surface in `seen`. */
  count = 0;
  /** The sum of the pixel's sample spots so far: red, green and blue for each look. */
  readonly sums: Float64Array;
  readonly clouds = new Float32Array(cloudValueCount);
  private readonly prepared: PreparedScene;
  private readonly map: LightMap;
  private readonly looks: readonly SceneLook[];
  private readonly outsides: readonly Rgb[];
  private readonly lights: Float32Array;
  private readonly near = new Int32Array(36);
  private readonly shares = new Float64Array(36);
  private taps = 4;
  private readonly found: Float64Array;

  constructor(prepared: PreparedScene, map: LightMap, exposures: readonly Exposure[]) {
    this.prepared = prepared;
    this.map = map;
    this.looks = exposures.map(({ look }) => look);
    this.outsides = exposures.map(({ outside }) => outside);
    this.sums = new Float64Array(exposures.length * 3);
    this.found = new Float64Array(exposures.length * numbersPerPoint);
    this.lights = mixLights(map, this.looks);
  }

  /** Adds a colour of the sky to the pixel. */
  addSky(index: number, colour: Float32Array): void {
    const { sums } = this;
    const outside = this.outsides[index] as Rgb;
    for (let channel = 0; channel < 3; channel++)
      sums[index * 3 + channel] =
        (sums[index * 3 + channel] as number) + (colour[channel] as number) * (outside[channel] as number);
  }

  /** Adds the surface in `seen` to the pixel, in the light that falls on it. */
  shade(): void {
    if (this.count === 0) return;
    if (!this.isLitAsBefore()) this.findLight();
    const ground = this.prepared.isOutdoors[this.material] as number;
    if (ground === 0) this.shadeIndoors();
    else this.shadeOutdoors(ground === 2);
    this.count = 0;
  }

  /**
   * Whether the light that was looked up last can be used again. Neighbouring pixels often share light, because the light map has
   * fewer points than the picture has pixels.
   */
  private isLitAsBefore(): boolean {
    const { seen, before } = this;
    const isSame =
      seen[1] === before[1] &&
      Math.abs((seen[0] as number) - (before[0] as number)) * this.map.width < 0.5 &&
      (seen[6] as number) * (before[6] as number) +
        (seen[7] as number) * (before[7] as number) +
        (seen[8] as number) * (before[8] as number) >
        0.999 &&
      Math.abs((seen[5] as number) - (before[5] as number)) < (seen[5] as number) * 0.004;
    if (!isSame) for (let at = 0; at < 9; at++) before[at] = seen[at] as number;
    return isSame;
  }

  private shadeIndoors(): void {
    const { count, seen, material, prepared, found, sums, looks } = this;
    const gloss = prepared.gloss[material] as number;
    const shine = gloss > 0 ? gloss + (1 - gloss) * this.grazing() * 0.7 : 0;
    const glowName = lightSourceNames[prepared.glowLight[material] as number];
    const strength = prepared.glowStrength[material] as number;
    for (let index = 0, from = 0; index < looks.length; index++, from += numbersPerPoint)
      for (let channel = 0; channel < 3; channel++) {
        const own = seen[10 + channel] as number;
        let sum =
          own * (found[from + channel] as number) * (1 - shine) +
          ((found[from + 3 + channel] as number) * shine + (found[from + 6 + channel] as number)) * count;
        if (glowName) sum += own * strength * ((looks[index] as SceneLook).lights[glowName][channel] as number);
        sums[index * 3 + channel] = (sums[index * 3 + channel] as number) + sum;
      }
  }

  /** Adds a surface outdoors. Rain makes it dark and shining, snow makes it white, and far things fade into the haze. */
  private shadeOutdoors(isPaved: boolean): void {
    const { count, seen, material, prepared, found, sums, looks } = this;
    const gloss = prepared.gloss[material] as number;
    const up = seen[7] as number;
    const grazing = this.grazing();
    const glowName = lightSourceNames[prepared.glowLight[material] as number];
    const strength = prepared.glowStrength[material] as number;
    const drift = layeredNoise((seen[2] as number) * 0.45, (seen[4] as number) * 0.45 + (seen[3] as number), 4);
    // Where the ground is rough, grass and clods stick out of the snow.
    const rough = layeredNoise((seen[2] as number) * 2.3, (seen[4] as number) * 2.3 + (seen[3] as number), 3);
    const cover = Math.min(
      1,
      Math.max(0, (isPaved ? -0.1 : (up - 0.45) * 3 - Math.max(0, rough - 0.64) * 7) + (drift - 0.5) * (isPaved ? 6 : 2)),
    );
    const shade = 0.62 + drift * 0.45 + rough * 0.25;
    // Puddles have clear edges. The rest of the ground is only damp, and mirrors only when it is seen at a flat angle.
    const depth = isPaved ? Math.min(1, Math.max(0, (drift - 0.56) * 16)) : 0;
    const damp = isPaved ? 0.6 : 0.015;
    for (let index = 0, from = 0; index < looks.length; index++, from += numbersPerPoint) {
      const look = looks[index] as SceneLook;
      const outside = this.outsides[index] as Rgb;
      const isWet = look.ground === 'wet';
      const white = look.ground === 'snowy' ? cover : 0;
      const shine = isWet
        ? (isPaved ? 0.04 : 0.01) + 0.06 * depth + (damp + (0.95 - damp) * depth) * grazing
        : gloss > 0
          ? gloss + (1 - gloss) * grazing * 0.7
          : 0;
      const dark = isWet ? 0.6 - 0.25 * depth : 1;
      const clear = Math.exp(-(seen[5] as number) / look.sight);
      for (let channel = 0; channel < 3; channel++) {
        const own = ((seen[10 + channel] as number) / count) * dark * (1 - white) + (snow[channel] as number) * shade * white;
        let sum =
          own * (found[from + channel] as number) * (1 - shine) + (found[from + 3 + channel] as number) * shine * (1 - white);
        if (glowName) sum += own * strength * (look.lights[glowName][channel] as number);
        sum = sum * clear + (look.haze[channel] as number) * (1 - clear) + (found[from + 6 + channel] as number);
        sums[index * 3 + channel] = (sums[index * 3 + channel] as number) + sum * count * (outside[channel] as number);
      }
    }
  }

  /** Returns 0 if the surface is seen from the front, and up to 1 if it is seen at a flat angle. */
  private grazing(): number {
    const side = 1 - (this.seen[9] as number);
    return side * side * side * side * side;
  }

  /**
   * Finds the clouds in a direction. They are interpolated between the nearest points of the light map that show the sky, or
   * computed if there are none.
   */
  findClouds(u: number, v: number, dx: number, dy: number, dz: number): void {
    const { clouds, map, prepared } = this;
    const x = Math.max(0, Math.min(map.width - 1.001, u * map.width - 0.5));
    const y = Math.max(0, Math.min(map.height - 1.001, v * map.height - 0.5));
    const left = Math.floor(x);
    const top = Math.floor(y);
    clouds.fill(0);
    let total = 0;
    for (let tap = 0; tap < 4; tap++) {
      const place = Math.min(map.height - 1, top + (tap >> 1)) * map.width + Math.min(map.width - 1, left + (tap & 1));
      if ((map.distances[place] as number) < 1e6) continue;
      const share = (tap & 1 ? x - left : 1 - x + left) * (tap >> 1 ? y - top : 1 - y + top) + 1e-4;
      total += share;
      for (let at = 0; at < cloudValueCount; at++)
        clouds[at] = (clouds[at] as number) + (map.clouds[place * cloudValueCount + at] as number) * share;
    }
    if (total > 0) for (let at = 0; at < cloudValueCount; at++) clouds[at] = (clouds[at] as number) / total;
    else if (dy < 0 && prepared.scene.below === 'land') writeLandColour(clouds, 0, dx / -dy, dz / -dy);
    else
      computeCloudsInDirection(
        clouds,
        0,
        dx,
        dy,
        dz,
        prepared.highSun,
        sunDirectionToAngles(prepared.highSun),
        sunDirectionToAngles(prepared.lowSun),
      );
  }

  /**
   * Finds the light on the surface in `seen`, from the four nearest points of the light map. Points on the same surface count
   * more.
   */
  private findLight(): void {
    const { seen, near, shares } = this;
    const { width, height } = this.map;
    const x = Math.max(0, Math.min(width - 1.001, (seen[0] as number) * width - 0.5));
    const y = Math.max(0, Math.min(height - 1.001, (seen[1] as number) * height - 0.5));
    const left = Math.floor(x);
    const top = Math.floor(y);
    let total = 0;
    for (let tap = 0; tap < 4; tap++) {
      const toRight = tap & 1;
      const down = tap >> 1;
      const place = Math.min(height - 1, top + down) * width + Math.min(width - 1, left + toRight);
      const close = (toRight ? x - left : 1 - x + left) * (down ? y - top : 1 - y + top) + 0.02;
      const share = close * (1e-4 + this.likeness(place));
      near[tap] = place;
      shares[tap] = share;
      total += share;
    }
    this.taps = 4;
    if (total < 0.3) total = this.findFarther(left, top);
    this.gather(total);
  }

  private gather(total: number): void {
    const { found, lights, near, shares } = this;
    const size = found.length;
    found.fill(0);
    for (let tap = 0; tap < this.taps; tap++) {
      const share = (shares[tap] as number) / total;
      const from = (near[tap] as number) * size;
      for (let at = 0; at < size; at++) found[at] = (found[at] as number) + (lights[from + at] as number) * share;
    }
  }

  /** The four nearest points often miss thin things. For these, all similar points in a wider square are used. */
  private findFarther(left: number, top: number): number {
    const { near, shares, map } = this;
    let total = 0;
    this.taps = 0;
    for (let line = Math.max(0, top - 2); line <= Math.min(map.height - 1, top + 3); line++)
      for (let column = Math.max(0, left - 2); column <= Math.min(map.width - 1, left + 3); column++) {
        const place = line * map.width + column;
        const likeness = this.likeness(place) + 1e-6;
        near[this.taps] = place;
        shares[this.taps++] = likeness;
        total += likeness;
      }
    return total;
  }

  /** Returns how likely it is that a point of the light map is on the surface in `seen`, from 0 to 1. */
  private likeness(place: number): number {
    const { seen } = this;
    const { positions, normals } = this.map;
    const at = place * 3;
    const nx = seen[6] as number;
    const ny = seen[7] as number;
    const nz = seen[8] as number;
    const alike = nx * (normals[at] as number) + ny * (normals[at + 1] as number) + nz * (normals[at + 2] as number);
    if (alike <= 0) return 0;
    const apart =
      nx * ((positions[at] as number) - (seen[2] as number)) +
      ny * ((positions[at + 1] as number) - (seen[3] as number)) +
      nz * ((positions[at + 2] as number) - (seen[4] as number));
    const share = apart / ((seen[5] as number) * 0.004);
    return (alike * alike * alike * alike) / (1 + share * share * share * share);
  }
}
