/**
 * Traces the light of the lamps, the sun and the sky through a scene. The results are kept apart for each light, so that one
 * tracing serves all hours and weathers. The colour of the surface that the light falls on is added later.
 */
import { cloudValueCount, computeCloudsInDirection, sunDirectionToAngles } from './clouds.ts';
import { writeLandColour } from './landscape.ts';
import { lightSourceNames } from './lightByHourAndWeather.ts';
import { addToRgbSum, LightSources } from './lightSources.ts';
import { RayWalker } from './rayWalker.ts';
import { computeCameraDirections, type PreparedScene } from './sceneAndCamera.ts';

/** How many numbers describe the light at a point: red, green and blue for each light in `lightSourceNames`. */
export const lightChannelCount = lightSourceNames.length * 3;
const highSun = lightSourceNames.indexOf('highSun') * 3;
const lowSun = lightSourceNames.indexOf('lowSun') * 3;

/** The light at each point of a grid over the picture. */
export interface LightMap {
  readonly width: number;
  readonly height: number;
  readonly arriving: Float32Array;
  /** The light that shiny surfaces mirror. */
  readonly mirrored: Float32Array;
  /** 1 where the surface can mirror light, otherwise 0. */
  readonly isShiny: Uint8Array;
  /** The sunlight that arrives at each point: one number for the sun by day, one for the evening sun. */
  readonly beams: Float32Array;
  /** The sunlight that dust catches between the point and the viewer: one number for the sun by day, one for the evening sun. */
  readonly air: Float32Array;
  /** How much of each point's surroundings is blocked by near surfaces, from 0 to 1. */
  readonly crowding: Float32Array;
  readonly positions: Float32Array;
  readonly normals: Float32Array;
  /** The distance from the viewer. Where there is only sky, it is 1e6. */
  readonly distances: Float32Array;
  /** For points that show the sky or distant land: the numbers that `computeCloudsInDirection` or `writeLandColour` writes. */
  readonly clouds: Float32Array;
}

export const computeLightMap = (prepared: PreparedScene, width: number, height: number, samples: number): LightMap => {
  const walker = new RayWalker(prepared);
  const tracer = new Tracer(prepared, walker);
  const view = computeCameraDirections(prepared.scene.camera);
  const pixels = width * height;
  const map: LightMap = {
    width,
    height,
    arriving: new Float32Array(pixels * lightChannelCount),
    mirrored: new Float32Array(pixels * lightChannelCount),
    isShiny: new Uint8Array(pixels),
    beams: new Float32Array(pixels * 2),
    air: new Float32Array(pixels * 2),
    crowding: new Float32Array(pixels),
    positions: new Float32Array(pixels * 3),
    normals: new Float32Array(pixels * 3),
    distances: new Float32Array(pixels).fill(1e6),
    clouds: new Float32Array(pixels * cloudValueCount),
  };
  const [ox, oy, oz] = view.from;
  const { spot } = walker;
  const highSunAngles = sunDirectionToAngles(prepared.highSun);
  const lowSunAngles = sunDirectionToAngles(prepared.lowSun);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const pixel = y * width + x;
      const across = ((x + 0.5) / width - 0.5) * 2 * view.spread;
      const rise = view.rise - ((y + 0.5) / height - 0.5) * 2 * view.spread * (height / width);
      const length = Math.sqrt(1 + across * across + rise * rise);
      const dx = (view.ahead[0] + view.right[0] * across + view.up[0] * rise) / length;
      const dy = (view.ahead[1] + view.up[1] * rise) / length;
      const dz = (view.ahead[2] + view.right[2] * across + view.up[2] * rise) / length;
      const skipped = view.near * length;
      if (walker.follow(ox + dx * skipped, oy + dy * skipped, oz + dz * skipped, dx, dy, dz)) {
        map.distances[pixel] = (prepared.lightRays.hit[0] as number) + skipped;
        for (let axis = 0; axis < 3; axis++) {
          map.positions[pixel * 3 + axis] = spot[axis] as number;
          map.normals[pixel * 3 + axis] = spot[axis + 3] as number;
        }
        map.crowding[pixel] = tracer.feelAround(map.distances[pixel] as number);
        tracer.light(map, pixel, x, y, samples);
        tracer.mirror(map, pixel, dx, dy, dz, samples);
      } else if (dy < 0 && prepared.scene.below === 'land')
        writeLandColour(map.clouds, pixel * cloudValueCount, dx / -dy, dz / -dy);
      else
        computeCloudsInDirection(map.clouds, pixel * cloudValueCount, dx, dy, dz, prepared.highSun, highSunAngles, lowSunAngles);
      if (prepared.scene.dust) tracer.searchAir(map, pixel, dx, dy, dz, samples, prepared.scene.dust);
    }
  fillRoom(map.arriving, tracer.inside);
  return map;
};

/** Adds the light that is reflected more than three times, which isn't traced. It is spread evenly over the whole room. */
const fillRoom = (arriving: Float32Array, inside: readonly number[]): void => {
  const means = new Float64Array(lightChannelCount);
  for (const pixel of inside)
    for (let at = 0; at < lightChannelCount; at++)
      means[at] = (means[at] as number) + (arriving[pixel * lightChannelCount + at] as number) / inside.length;
  for (const pixel of inside)
    for (let at = 0; at < lightChannelCount; at++)
      arriving[pixel * lightChannelCount + at] =
        (arriving[pixel * lightChannelCount + at] as number) + (means[at] as number) * beyond;
};
const beyond = 0.14;
const feelers = 8;

/** Copies six numbers. For so few, a loop is faster than `set`. */
const copy = (from: Float64Array, to: Float64Array): void => {
  for (let at = 0; at < 6; at++) to[at] = from[at] as number;
};

class Tracer {
  /** The points of the light map that are in a room. */
  readonly inside: number[] = [];
  private readonly prepared: PreparedScene;
  private readonly walker: RayWalker;
  private readonly sources: LightSources;
  private readonly start = new Float64Array(6);

  constructor(prepared: PreparedScene, walker: RayWalker) {
    this.prepared = prepared;
    this.walker = walker;
    this.sources = new LightSources(prepared, walker);
  }

  /**
   * Returns the share of random directions in which something is near, for the soft shadows where things touch. The radius of the
   * search grows with the distance from the viewer.
   */
  feelAround(distance: number): number {
    const { walker } = this;
    const { spot } = walker;
    let blocked = 0;
    for (let feeler = 0; feeler < feelers; feeler++) {
      // Directions that bring more light must be chosen more often (cosine-weighted). For this, each direction leads to a random
      // point on a ball that touches the surface here.
      const height = ((feeler + walker.random()) / feelers) * 2 - 1;
      const angle = walker.random() * Math.PI * 2;
      const ring = Math.sqrt(1 - height * height);
      const x = (spot[3] as number) + ring * Math.cos(angle);
      const y = (spot[4] as number) + height;
      const z = (spot[5] as number) + ring * Math.sin(angle);
      const length = Math.sqrt(x * x + y * y + z * z) + 1e-6;
      if (walker.isBlocked(x / length, y / length, z / length, distance * 0.06)) blocked++;
    }
    return blocked / feelers;
  }

  /** Adds all light that arrives at `walker.spot`, where the traced ray has met a surface. */
  light(map: LightMap, pixel: number, x: number, y: number, samples: number): void {
    const { walker, sources, start, prepared } = this;
    const { highSun: high, lowSun: low } = prepared;
    const { arriving, beams } = map;
    const at = pixel * lightChannelCount;
    const surface = walker.material;
    const isIndoors = sources.isRoom && prepared.isOutdoors[surface] === 0;
    if (isIndoors) this.inside.push(pixel);
    const share = 1 / samples;
    // Neighbouring points trace light in very different directions, so that smoothing can remove the grain.
    const first = (x * 0.7548776662466927 + y * 0.5698402909980532) % 1;
    const second = (x * 0.5698402909980532 + y * 0.7548776662466927 + 0.5) % 1;
    copy(walker.spot, start);
    for (let sample = 0; sample < samples; sample++) {
      const across = (first + sample / samples) % 1;
      const up = (second + sample * 0.6180339887) % 1;
      beams[pixel * 2] = (beams[pixel * 2] as number) + sources.sunlight(high[0], high[1], high[2], across, up) * share;
      beams[pixel * 2 + 1] = (beams[pixel * 2 + 1] as number) + sources.sunlight(low[0], low[1], low[2], across, up) * share;
      if (sources.hasLamps) sources.addLamp(arriving, at, share, share, share, 50);
      if (isIndoors) sources.addOpening(arriving, at, share, share, share);
      // Scattered light is so even that half as many samples are enough.
      if (sample % 2 === 0)
        this.addScattered(
          arriving,
          at,
          (first + (sample + 0.5) / samples) % 1,
          (second + sample * 0.6180339887) % 1,
          1 / Math.ceil(samples / 2),
        );
      copy(start, walker.spot);
      walker.material = surface;
    }
  }

  /** If the surface that the traced ray has met is shiny or can get wet, adds the light that this surface mirrors. */
  mirror(map: LightMap, pixel: number, dx: number, dy: number, dz: number, samples: number): void {
    const { walker, prepared, start } = this;
    const surface = walker.material;
    const isOutdoors = prepared.isOutdoors[surface] !== 0;
    if (!isOutdoors && prepared.gloss[surface] === 0) return;
    map.isShiny[pixel] = 1;
    const blur = isOutdoors ? 0.05 : (prepared.blur[surface] as number);
    copy(walker.spot, start);
    const nx = start[3] as number;
    const ny = start[4] as number;
    const nz = start[5] as number;
    const twice = -2 * (dx * nx + dy * ny + dz * nz);
    for (let sample = 0; sample < samples; sample++) {
      const x = dx + twice * nx + (walker.random() + walker.random() - 1) * blur;
      const y = dy + twice * ny + (walker.random() + walker.random() - 1) * blur;
      const z = dz + twice * nz + (walker.random() + walker.random() - 1) * blur;
      const length = Math.sqrt(x * x + y * y + z * z);
      this.addMirrored(map.mirrored, pixel * lightChannelCount, x / length, y / length, z / length, 1 / samples);
      copy(start, walker.spot);
    }
  }

  /** Adds the sunlight that dust catches between the viewer and the surface. */
  searchAir(map: LightMap, pixel: number, dx: number, dy: number, dz: number, samples: number, dust: number): void {
    const { walker, prepared, sources } = this;
    const { highSun: high, lowSun: low } = prepared;
    const [ox, oy, oz] = prepared.scene.camera.from;
    walker.spot[0] = ox;
    walker.spot[1] = oy;
    walker.spot[2] = oz;
    // In a room, samples are taken only as far as the window, because only the dust in the room is seen.
    const reach = sources.isRoom ? sources.wayOut(dx, dy, dz) : 60;
    const step = Math.min(map.distances[pixel] as number, reach) / samples;
    const caught = (dust * step) / 10;
    for (let sample = 0; sample < samples; sample++) {
      const distance = (sample + walker.random()) * step;
      walker.spot[0] = ox + dx * distance;
      walker.spot[1] = oy + dy * distance;
      walker.spot[2] = oz + dz * distance;
      if (sources.mayShineIn(high[0], high[1], high[2]) && !walker.isBlocked(high[0], high[1], high[2], 1e6))
        map.air[pixel * 2] = (map.air[pixel * 2] as number) + caught;
      if (sources.mayShineIn(low[0], low[1], low[2]) && !walker.isBlocked(low[0], low[1], low[2], 1e6))
        map.air[pixel * 2 + 1] = (map.air[pixel * 2 + 1] as number) + caught;
    }
  }

  /** Adds light that other surfaces reflect. Its way is traced back over up to three surfaces. */
  private addScattered(into: Float32Array, at: number, first: number, second: number, share: number): void {
    const { walker, prepared, sources } = this;
    const { spot } = walker;
    const { colours } = prepared;
    let r = share;
    let g = share;
    let b = share;
    let wide = first;
    let around = second * Math.PI * 2;
    for (let surface = 0; surface < 3; surface++) {
      const isIndoors = sources.isRoom && prepared.isOutdoors[walker.material] === 0;
      const nx = spot[3] as number;
      const ny = spot[4] as number;
      const nz = spot[5] as number;
      const radius = Math.sqrt(wide);
      const x = radius * Math.cos(around);
      const y = radius * Math.sin(around);
      const up = Math.sqrt(1 - wide);
      // Two directions along the surface, at right angles.
      const sign = nz >= 0 ? 1 : -1;
      const a = -1 / (sign + nz);
      const c = nx * ny * a;
      const dx = x * (1 + sign * nx * nx * a) + y * c + up * nx;
      const dy = x * sign * c + y * (sign + ny * ny * a) + up * ny;
      const dz = -x * sign * nx - y * ny + up * nz;
      if (!walker.follow(spot[0] as number, spot[1] as number, spot[2] as number, dx, dy, dz)) {
        if (!isIndoors) sources.addSky(into, at, dx, dy, dz, r, g, b);
        return;
      }
      // Light from outdoors isn't added here, because `addOpening` counts it already.
      if (isIndoors && prepared.isOutdoors[walker.material] !== 0) return;
      const colour = walker.material * 3;
      r *= colours[colour] as number;
      g *= colours[colour + 1] as number;
      b *= colours[colour + 2] as number;
      this.addOneSource(into, at, r, g, b);
      if (surface > 0 && walker.random() < 0.5) return;
      wide = walker.random();
      around = walker.random() * Math.PI * 2;
    }
  }

  /**
   * Adds the light of one kind of source, which is chosen at random. The light is multiplied by the number of kinds, because it
   * stands for all of them.
   */
  private addOneSource(into: Float32Array, at: number, r: number, g: number, b: number): void {
    const { walker, sources, prepared } = this;
    const kinds = 2 + (sources.hasLamps ? 1 : 0) + (sources.isRoom ? 1 : 0);
    const kind = Math.floor(walker.random() * kinds);
    if (kind < 2) {
      const [x, y, z] = kind === 0 ? prepared.highSun : prepared.lowSun;
      addToRgbSum(
        into,
        at + (kind === 0 ? highSun : lowSun),
        sources.sunlight(x, y, z, walker.random(), walker.random()) * kinds,
        r,
        g,
        b,
      );
    } else if (kind === 2 && sources.hasLamps) sources.addLamp(into, at, r * kinds, g * kinds, b * kinds, 1.5);
    else sources.addOpening(into, at, r * kinds, g * kinds, b * kinds);
  }

  private addMirrored(into: Float32Array, at: number, dx: number, dy: number, dz: number, share: number): void {
    const { walker, sources, prepared } = this;
    const { spot } = walker;
    if (!walker.follow(spot[0] as number, spot[1] as number, spot[2] as number, dx, dy, dz)) {
      sources.addSky(into, at, dx, dy, dz, share, share, share);
      return;
    }
    const { material } = walker;
    const r = (prepared.colours[material * 3] as number) * share;
    const g = (prepared.colours[material * 3 + 1] as number) * share;
    const b = (prepared.colours[material * 3 + 2] as number) * share;
    const glow = prepared.glowLight[material] as number;
    if (glow >= 0) addToRgbSum(into, at + glow * 3, Math.min(3, prepared.glowStrength[material] as number), r, g, b);
    this.addOneSource(into, at, r, g, b);
    if (sources.isRoom && prepared.isOutdoors[material] === 0) sources.addOpening(into, at, r, g, b);
    // Outdoors, the light from the whole sky is estimated from the part that the surface faces.
    else sources.addSky(into, at, spot[3] as number, spot[4] as number, spot[5] as number, r * 0.8, g * 0.8, b * 0.8);
  }
}
