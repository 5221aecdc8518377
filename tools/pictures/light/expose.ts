/** Looks at a lit scene through its camera, once for all looks. */
import type { Backdrop } from './backdrop.ts';
import { cloudFigures, cloudsAt, sunPlace } from './clouds.ts';
import type { Rgb } from './colour.ts';
import { channels, type LightMap } from './illuminate.ts';
import { landAt } from './land.ts';
import { type Look, lightNames } from './looks.ts';
import { roughness } from './noise.ts';
import { type Stage, viewOf } from './scene.ts';
import { painterOf } from './surface.ts';

/** A picture before it is developed. Amounts of light are kept as roots, so that two bytes are enough. */
export type Plate = Uint16Array;
const plateRange = 16;
/**
 * Light above 16 is cut off. The root gives dark values finer steps: light 4 becomes sqrt(4 / 16)
 * * 65535 = 32767.5, stored as 32767, and `fromPlate` squares it back to almost 4.
 */
export const toPlate = (value: number): number => (value <= 0 ? 0 : Math.min(65535, Math.sqrt(value / plateRange) * 65535));
export const fromPlate = (value: number): number => (value / 65535) * (value / 65535) * plateRange;

export interface Exposure {
  readonly look: Look;
  readonly backdrop: Backdrop;
  readonly plate: Plate;
  /** How much darker everything outdoors is shown, in red, green and blue. Seen from a room it would be only white. */
  readonly outside: Rgb;
}

/** Each pixel is seen at two spots, and where these differ at two more. */
const shiftsAcross = [0.375, 0.625, 0.875, 0.125];
/**
 * Taken together with `shiftsAcross`, no two spots share a row or a column of the pixel, so
 * upright and level edges are smoothed in four steps.
 */
const shiftsDown = [0.125, 0.875, 0.375, 0.625];

/** For each point of the light map, under one look: what arrives, what is mirrored and what shines in the air. */
const mixLights = (map: LightMap, look: Look): Float32Array => {
  const { highSun, lowSun } = look.lights;
  const colours = Float32Array.from(lightNames.flatMap((name) => look.lights[name]));
  // Nine numbers for each point: 0 to 2 for what arrives, 3 to 5 for what is mirrored, 6 to 8 for
  // the air. `Lens.shade` relies on this order.
  const mixed = new Float32Array(map.width * map.height * 9);
  for (let pixel = 0; pixel < map.width * map.height; pixel++)
    for (let channel = 0; channel < 3; channel++) {
      const high = highSun[channel] as number;
      const low = lowSun[channel] as number;
      let arriving = (map.beams[pixel * 2] as number) * high + (map.beams[pixel * 2 + 1] as number) * low;
      let mirrored = 0;
      for (let at = channel; at < channels; at += 3) {
        const colour = colours[at] as number;
        arriving += (map.arriving[pixel * channels + at] as number) * colour;
        mirrored += (map.mirrored[pixel * channels + at] as number) * colour;
      }
      mixed[pixel * 9 + channel] = arriving;
      mixed[pixel * 9 + 3 + channel] = mirrored;
      mixed[pixel * 9 + 6 + channel] = (map.air[pixel * 2] as number) * high + (map.air[pixel * 2 + 1] as number) * low;
    }
  return mixed;
};

/**
 * Takes two or four spots for each pixel. Successive spots on one surface are gathered in
 * `lens.seen` and lit together by `shade`, while spots of sky go straight into `sums`. The rays
 * are traced once, and only the colouring is repeated for each exposure.
 */
export const expose = (stage: Stage, map: LightMap, exposures: readonly Exposure[], width: number, height: number): void => {
  const { rays, normals, surfaces, spots } = stage;
  const painters = stage.scene.model.materials.map(painterOf);
  const lens = new Lens(stage, map, exposures);
  const { seen, sums, colour } = lens;
  const view = viewOf(stage.scene.camera);
  const [ox, oy, oz] = view.from;
  const paint = new Float32Array(3);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      sums.fill(0);
      let skies = 0;
      let shift = 0;
      for (; shift < 4; shift++) {
        // Two spots are enough if both show the sky or both lie on one surface. `shift` is then 2
        // after the loop, otherwise 4, and the sums are divided by it.
        if (shift === 2 && (skies === 2 || lens.count === 2)) break;
        const u = (x + (shiftsAcross[shift] as number)) / width;
        const v = (y + (shiftsDown[shift] as number)) / height;
        const across = (u - 0.5) * 2 * view.spread;
        const rise = view.rise - (v - 0.5) * 2 * view.spread * (height / width);
        const length = Math.sqrt(1 + across * across + rise * rise);
        const dx = (view.ahead[0] + view.right[0] * across) / length;
        const dy = rise / length;
        const dz = (view.ahead[2] + view.right[2] * across) / length;
        const skipped = view.near * length;
        const triangle = rays.trace(ox + dx * skipped, oy + dy * skipped, oz + dz * skipped, dx, dy, dz, 1e6, false);
        if (triangle < 0) {
          // Its colours change so slowly that one spot is enough.
          if (++skies === 2 && shift === 1) {
            // At this point the sums hold only the sky of the first spot. Doubling them stands in
            // for the second, because they are divided by 2 afterwards.
            for (let at = 0; at < sums.length; at++) sums[at] = (sums[at] as number) * 2;
            continue;
          }
          lens.findClouds(u, v, dx, dy, dz);
          for (let index = 0; index < exposures.length; index++) {
            (exposures[index] as Exposure).backdrop.paint(colour, dx, dy, dz, lens.clouds, 0);
            lens.add(index, colour[0] as number, colour[1] as number, colour[2] as number, true);
          }
          continue;
        }
        // The ray starts `skipped` ahead of the viewer, so this part is missing from the distance
        // that the hit reports.
        const distance = (rays.hit[0] as number) + skipped;
        const second = rays.hit[1] as number;
        const third = rays.hit[2] as number;
        // The weights of the triangle's three corners add up to 1. They blend the corner values of
        // `normals` and `spots`.
        const first = 1 - second - third;
        const at = triangle * 9;
        const nx = (normals[at] as number) * first + (normals[at + 3] as number) * second + (normals[at + 6] as number) * third;
        const ny =
          (normals[at + 1] as number) * first + (normals[at + 4] as number) * second + (normals[at + 7] as number) * third;
        const nz =
          (normals[at + 2] as number) * first + (normals[at + 5] as number) * second + (normals[at + 8] as number) * third;
        // Blending can shorten a normal, so it is scaled back to length 1, and `|| 1` avoids a
        // division by 0. The sign of `rays.hit[3]` carries over into the stored direction.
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

        // Spots on the same surface are lit together.
        const isSame =
          lens.count > 0 &&
          lens.material === material &&
          (seen[6] as number) * nx * scale + (seen[7] as number) * ny * scale + (seen[8] as number) * nz * scale > 0.97 &&
          Math.abs((seen[5] as number) - distance) < distance * 0.02;
        if (!isSame) {
          // The earlier surface must be shaded before `seen` is overwritten; this also sets
          // `count` back to 0. A spot on the same surface changes only the colour sum, so place
          // and direction stay those of the first spot.
          lens.shade();
          lens.material = material;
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
        lens.count++;
        for (let channel = 0; channel < 3; channel++)
          seen[10 + channel] = (isSame ? (seen[10 + channel] as number) : 0) + (paint[channel] as number);
      }
      // The last surface is still waiting in `seen`. Without this call its light would be missing,
      // and `count` would run on into the next pixel.
      lens.shade();
      const pixel = (y * width + x) * 3;
      for (let at = 0; at < sums.length; at++)
        (exposures[Math.floor(at / 3)] as Exposure).plate[pixel + (at % 3)] = toPlate((sums[at] as number) / shift);
    }
};

const snow = [0.82, 0.85, 0.9];

class Lens {
  /** Place in the picture, in the scene, distance, direction of the surface, how much it faces the viewer, and its colours. */
  readonly seen = new Float64Array(13);
  material = 0;
  /** How many spots of the pixel lie on the surface now seen. */
  count = 0;
  readonly sums: Float64Array;
  readonly colour = new Float32Array(3);
  readonly clouds = new Float32Array(cloudFigures);
  private readonly stage: Stage;
  private readonly map: LightMap;
  private readonly exposures: readonly Exposure[];
  private readonly lights: readonly Float32Array[];
  /**
   * Has room for the 6 by 6 points that `findFarther` collects at most. `taps` tells how many
   * entries are in use; those after it may be left over from an earlier search.
   */
  private readonly near = new Int32Array(36);
  private readonly shares = new Float64Array(36);
  private taps = 4;
  private readonly found = new Float64Array(9);

  constructor(stage: Stage, map: LightMap, exposures: readonly Exposure[]) {
    this.stage = stage;
    this.map = map;
    this.exposures = exposures;
    this.sums = new Float64Array(exposures.length * 3);
    this.lights = exposures.map(({ look }) => mixLights(map, look));
  }

  /**
   * The light must already be weighted by the number of spots: `shade` multiplies by `count`, and
   * a spot of sky counts as one.
   */
  add(index: number, r: number, g: number, b: number, isOutdoors: boolean): void {
    const { sums, exposures } = this;
    const { outside } = exposures[index] as Exposure;
    sums[index * 3] = (sums[index * 3] as number) + r * (isOutdoors ? outside[0] : 1);
    sums[index * 3 + 1] = (sums[index * 3 + 1] as number) + g * (isOutdoors ? outside[1] : 1);
    sums[index * 3 + 2] = (sums[index * 3 + 2] as number) + b * (isOutdoors ? outside[2] : 1);
  }

  /** Adds what the pixel sees of the current surface, under every look. */
  shade(): void {
    const { count, seen, material, stage, near, shares, found, colour } = this;
    if (count === 0) return;
    this.count = 0;
    // The shares depend on the geometry alone, so one search serves all looks.
    this.findLight();
    const ground = stage.isOutdoors[material] as number;
    const isOutdoors = ground > 0;
    const isPaved = ground === 2;
    const gloss = stage.gloss[material] as number;
    const up = seen[7] as number;
    // Surfaces mirror more at a flat angle: this is 0 when seen straight on, 0.5 ** 5 = 0.03 when
    // half turned away, and 1 edge-on.
    const grazing = (1 - (seen[9] as number)) ** 5;
    const glow = stage.glowLight[material] as number;
    // A `glowLight` below 0 finds no name, and then no glow is added.
    const glowName = lightNames[glow];
    const drift = isOutdoors ? roughness((seen[2] as number) * 0.45, (seen[4] as number) * 0.45 + (seen[3] as number), 4) : 0;
    for (let index = 0; index < this.exposures.length; index++) {
      const { look } = this.exposures[index] as Exposure;
      const light = this.lights[index] as Float32Array;
      found.fill(0);
      for (let tap = 0; tap < this.taps; tap++) {
        const share = shares[tap] as number;
        const from = (near[tap] as number) * 9;
        for (let at = 0; at < 9; at++) found[at] = (found[at] as number) + (light[from + at] as number) * share;
      }
      const isWet = isOutdoors && look.ground === 'wet';
      // Unpaved surfaces hold snow if they face up: a level one starts at 1.65 and is fully
      // covered from a `drift` of 0.175, while an upright one starts at -1.35. On paving the snow
      // lies in patches, which begin at a `drift` of about 0.52 and are full at 0.68.
      const white =
        isOutdoors && look.ground === 'snowy'
          ? Math.min(1, Math.max(0, (isPaved ? -0.1 : (up - 0.45) * 3) + (drift - 0.5) * (isPaved ? 6 : 2)))
          : 0;
      // Puddles have clear edges; the rest is only damp, and mirrors at a flat angle.
      const puddle = isWet && isPaved ? Math.min(1, Math.max(0, (drift - 0.56) * 16)) : 0;
      const damp = isPaved ? 0.6 : 0.2;
      // Wet paving without a puddle goes from 0.04 when seen straight on to 0.64 edge-on; other
      // wet ground only reaches 0.24.
      const shine = isWet
        ? 0.04 + 0.06 * puddle + (damp + (0.95 - damp) * puddle) * grazing
        : gloss > 0
          ? gloss + (1 - gloss) * grazing * 0.7
          : 0;
      const dark = isWet ? 0.6 - 0.25 * puddle : 1;
      // The share of light that gets through the haze. At a distance of `look.sight` it is 1 / e,
      // about 0.37.
      const clear = isOutdoors ? Math.exp(-(seen[5] as number) / look.sight) : 1;
      for (let channel = 0; channel < 3; channel++) {
        const own =
          ((seen[10 + channel] as number) / count) * dark * (1 - white) +
          (snow[channel] as number) * (0.84 + drift * 0.3) * white;
        let sum = own * (found[channel] as number) * (1 - shine) + (found[channel + 3] as number) * shine * (1 - white);
        if (glowName) sum += own * (stage.glowStrength[material] as number) * (look.lights[glowName][channel] as number);
        // The light in the air is added after the haze, so distance doesn't fade it. Multiplying
        // by `count` makes up for lighting several spots at once.
        colour[channel] = (sum * clear + (look.haze[channel] as number) * (1 - clear) + (found[channel + 6] as number)) * count;
      }
      this.add(index, colour[0] as number, colour[1] as number, colour[2] as number, isOutdoors);
    }
  }

  /** From the nearest points that see the sky too. */
  findClouds(u: number, v: number, dx: number, dy: number, dz: number): void {
    const { clouds, map, stage } = this;
    const x = Math.max(0, Math.min(map.width - 1.001, u * map.width - 0.5));
    const y = Math.max(0, Math.min(map.height - 1.001, v * map.height - 0.5));
    const left = Math.floor(x);
    const top = Math.floor(y);
    clouds.fill(0);
    let total = 0;
    for (let tap = 0; tap < 4; tap++) {
      const place = Math.min(map.height - 1, top + (tap >> 1)) * map.width + Math.min(map.width - 1, left + (tap & 1));
      // Anything nearer than 1e6 is a surface, and its numbers must not be mixed into the sky.
      if ((map.distances[place] as number) < 1e6) continue;
      // The small extra keeps `total` above 0 even if the only point of sky has no weight by its
      // place.
      const share = (tap & 1 ? x - left : 1 - x + left) * (tap >> 1 ? y - top : 1 - y + top) + 1e-4;
      total += share;
      for (let at = 0; at < cloudFigures; at++)
        clouds[at] = (clouds[at] as number) + (map.clouds[place * cloudFigures + at] as number) * share;
    }
    // If no neighbour shows the sky, the numbers are computed for this very direction. `dx / -dy`
    // is how far the ray moves sideways while it sinks by 1: 0.25 / 0.5 = 0.5.
    if (total > 0) for (let at = 0; at < cloudFigures; at++) clouds[at] = (clouds[at] as number) / total;
    else if (dy < 0 && stage.scene.below === 'land') landAt(clouds, 0, dx / -dy, dz / -dy);
    else cloudsAt(clouds, 0, dx, dy, dz, stage.highSun, sunPlace(stage.highSun), sunPlace(stage.lowSun));
  }

  /** The four nearest points of the light map, weighted by how much they belong to the same surface. */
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
      // The small amounts keep each share above 0, so `total` can be divided by even if no point
      // is alike.
      const share = close * (1e-4 + this.likeness(place));
      near[tap] = place;
      shares[tap] = share;
      total += share;
    }
    this.taps = 4;
    // Four points that match fully add up to about 1.08. Below 0.3, too little of the surface is
    // among them.
    if (total < 0.3) total = this.findFarther(left, top);
    for (let tap = 0; tap < this.taps; tap++) shares[tap] = (shares[tap] as number) / total;
  }

  /** Thin things fall between the points: all that are alike in a wider circle have to do. */
  private findFarther(left: number, top: number): number {
    const { near, shares, map } = this;
    let total = 0;
    this.taps = 0;
    for (let line = Math.max(0, top - 2); line <= Math.min(map.height - 1, top + 3); line++)
      for (let column = Math.max(0, left - 2); column <= Math.min(map.width - 1, left + 3); column++) {
        const place = line * map.width + column;
        // Only likeness counts here, not closeness. If nothing matches, the equal 1e-6 shares turn
        // the result into a plain average.
        const likeness = this.likeness(place) + 1e-6;
        near[this.taps] = place;
        shares[this.taps++] = likeness;
        total += likeness;
      }
    return total;
  }

  /** How much a point of the light map belongs to the surface now seen, from 0 to 1. */
  private likeness(place: number): number {
    const { seen } = this;
    const { positions, normals } = this.map;
    const at = place * 3;
    const nx = seen[6] as number;
    const ny = seen[7] as number;
    const nz = seen[8] as number;
    const alike = nx * (normals[at] as number) + ny * (normals[at + 1] as number) + nz * (normals[at + 2] as number);
    if (alike <= 0) return 0;
    // This is the distance from the surface's plane only, so points farther along the same flat
    // wall still count in full.
    const apart =
      nx * ((positions[at] as number) - (seen[2] as number)) +
      ny * ((positions[at + 1] as number) - (seen[3] as number)) +
      nz * ((positions[at + 2] as number) - (seen[4] as number));
    // The tolerance grows with the distance from the viewer. At a distance of 5 it is 0.02: a
    // point that far off the plane counts half, and one at 0.04 only 1 / 17. Normals 60 degrees
    // apart leave 0.5 ** 4 = 0.06.
    const share = apart / ((seen[5] as number) * 0.004);
    return (alike * alike * alike * alike) / (1 + share * share * share * share);
  }
}
