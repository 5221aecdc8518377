/** What lies beyond the scene: the sky, its clouds and stars, and rows of hills that fade into the distance. */

import type { SceneLook } from './lightByHourAndWeather.ts';
import { layeredNoise, smoothNoise } from './noise.ts';
import type { Point } from './sceneModel.ts';

/**
 * Holds what stays the same for a whole picture, so that `paint` can be called for one direction
 * after another. The directions must have length 1, as `paint` takes the arcsine of `dy`.
 */
export class Backdrop {
  private readonly look: SceneLook;
  private readonly sun: Point;
  private readonly hills: number;
  /**
   * How strongly the lamps of towns shine on the land: not at all by day, fully at night.
   */
  private readonly townLight: number;
  /**
   * What a viewer high up sees beneath the horizon. It must match the contents of the `clouds`
   * array, which are read differently for each case.
   */
  private readonly below: 'clouds' | 'land' | undefined;
  private readonly hillColour: readonly number[];

  /** `hills` is how high the hills reach, as a share of their distance. */
  constructor(look: SceneLook, sun: Point, hills: number, below?: 'clouds' | 'land') {
    this.below = below;
    const { zenith, horizon } = look.lights;
    const ground = look.ground === 'snowy' ? [0.75, 0.8, 0.9] : [0.1, 0.15, 0.11];
    this.townLight = { day: 0, evening: 0.25, night: 1 }[look.time];
    this.look = look;
    this.sun = sun;
    this.hills = hills;
    this.hillColour = ground.map((share, channel) => share * ((zenith[channel] ?? 0) * 0.6 + (horizon[channel] ?? 0) * 0.6));
  }

  /**
   * Writes the colour in the direction dx, dy, dz to the start of `into`. `clouds` contains, from the index `from` on, what
   * `computeCloudsInDirection` or `writeLandColour` has written for this direction.
   */
  paint(into: Float32Array, dx: number, dy: number, dz: number, clouds: Float32Array, from: number): void {
    const { look, sun } = this;
    const { zenith, horizon, afterglow } = look.lights;
    // The small addition prevents a division by zero when looking straight up or down.
    const flat = Math.sqrt(dx * dx + dz * dz) + 1e-6;
    // The colour of the zenith is reached at a `dy` of 0.625, quickly at first and then more
    // slowly: a `dy` of 0.25 gives 0.4 here and a share of 0.4 * 1.6 = 0.64.
    const high = Math.min(1, Math.max(0, dy) * 1.6);
    const toZenith = high * (2 - high);
    // Is 0 on the side away from the sun. The third power then narrows the glow, and the exponent
    // keeps it close to the horizon.
    const near = Math.max(0, (dx * sun[0] + dz * sun[2]) / flat);
    const glow = near * near * near * Math.exp(-Math.abs(dy) * 5);
    for (let channel = 0; channel < 3; channel++)
      into[channel] =
        (zenith[channel] as number) * toZenith +
        (horizon[channel] as number) * (1 - toZenith) +
        (afterglow[channel] as number) * glow;
    if (this.below && dy < 0) {
      if (this.below === 'land') this.addLand(into, -dy, clouds, from);
      else this.addFloor(into, -dy, glow, clouds, from);
      // The ground replaces the sky here, so neither clouds nor hills may be added.
      return;
    }
    if (dy > -0.02) {
      const around = Math.atan2(dx, -dz);
      const up = Math.asin(dy);
      // The order matters: clouds cover the stars, and hills cover both.
      if (look.time === 'night' && !look.isClosed) this.addStar(into, around, up);
      this.addClouds(into, dy, glow, clouds, from);
      if (this.hills > 0 && up < this.hills * 1.4) this.addHills(into, around, up);
    }
  }

  /** Paints the clouds far below the viewer, which fade into haze toward the horizon. */
  private addFloor(into: Float32Array, depth: number, glow: number, clouds: Float32Array, from: number): void {
    const { look } = this;
    // Chooses between the two light values of a layer: the second is for the low evening sun, the
    // first for the high sun or the moon.
    const side = look.time === 'evening' ? 2 : 1;
    const height = clouds[from + 3] as number;
    const lit = clamp(0.35 + (height - 0.9) * 0.9 + (clouds[from + 3 + side] as number) * 2.2);
    // At a depth of 0.01 about 20 percent of the clouds shows, at 0.1 about 89 percent. The rest
    // is the sky colour already in `into`, so there is no edge at the horizon.
    const clear = 1 - Math.exp(-depth * 22);
    for (let channel = 0; channel < 3; channel++) {
      const dark = look.cloudShadow[channel] as number;
      const bright = (look.cloudLight[channel] as number) + glow * (look.lights.afterglow[channel] as number) * 0.4;
      into[channel] = (into[channel] as number) * (1 - clear) + (dark + (bright - dark) * lit) * clear;
    }
  }

  /**
   * The array holds a colour in its first three places here, and the amount of town light in the
   * fourth.
   */
  private addLand(into: Float32Array, depth: number, land: Float32Array, from: number): void {
    const { lights, haze } = this.look;
    const clear = 1 - Math.exp(-depth * 16);
    // `clear` is applied again with the whole colour, so lamps fade faster than the land: at a
    // depth of 0.05 to 0.30 instead of 0.55.
    const town = (land[from + 3] as number) * clear;
    for (let channel = 0; channel < 3; channel++) {
      const light =
        (lights.zenith[channel] as number) * 0.6 +
        (lights.horizon[channel] as number) * 0.5 +
        ((lights.highSun[channel] as number) + (lights.lowSun[channel] as number) * 0.5) * 0.3;
      const colour = (land[from + channel] as number) * light + (lights.lamps[channel] as number) * town * this.townLight;
      into[channel] = colour * clear + (haze[channel] as number) * (1 - clear);
    }
  }

  /**
   * Divides the sky into cells of 1/90 radian with at most one star each. The noise depends on the
   * cell alone, so a star stays in place from pixel to pixel.
   */
  private addStar(into: Float32Array, around: number, up: number): void {
    const x = around * 90;
    const y = up * 90;
    const column = Math.floor(x);
    const line = Math.floor(y);
    const chance = smoothNoise(column * 7.31 + 0.5, line * 3.77 + 0.5);
    if (chance < 0.8) return;
    // The margin of 0.2 keeps the star away from the edge of its cell, as neighbouring cells are
    // not looked at and would cut it off.
    const across = x - column - 0.2 - 0.6 * smoothNoise(column * 1.7, line * 9.1);
    const down = y - line - 0.2 - 0.6 * smoothNoise(column * 5.3, line * 2.9);
    const strength = ((chance - 0.8) * 5) ** 3 * Math.min(1, up * 4) * Math.exp(-(across * across + down * down) * 500);
    for (let channel = 0; channel < 3; channel++) into[channel] = (into[channel] as number) + strength * 1.4;
  }

  private addClouds(into: Float32Array, dy: number, glow: number, clouds: Float32Array, from: number): void {
    const { look } = this;
    const { cloudLight, cloudShadow, lights } = look;
    const side = look.time === 'evening' ? 2 : 1;
    const { isClosed } = look;
    const thin = clouds[from] as number;
    // The factor with `dy` is 0 at the horizon and below it, where the array may hold values of
    // another kind.
    const veil = clamp((thin - (isClosed ? 0.3 : 0.57)) * 3.5) * clamp(dy * 14) * (isClosed ? 0.9 : 0.75);
    const veilLit = clamp((isClosed ? 1.1 - thin * 1.3 : 0.6) + (clouds[from + side] as number) * 4);
    const dense = clouds[from + 3] as number;
    // Negative density gives 0 here. That matters because `computeCloudsInDirection` leaves the
    // light values unwritten where the density is below -0.4.
    const heap = clamp(dense * 4) * clamp(dy * 60) * (isClosed ? 0.45 : 1);
    const heapLit = clamp(0.64 + (clouds[from + 3 + side] as number) * 1.15 - dense * 0.16);
    for (let channel = 0; channel < 3; channel++) {
      const dark = cloudShadow[channel] as number;
      const bright = cloudLight[channel] as number;
      // Clouds near the low sun let its light through.
      const through = glow * (lights.afterglow[channel] as number) * 0.5;
      let value = into[channel] as number;
      value += (dark + (bright - dark) * veilLit + through - value) * veil;
      // The heaps come after the veil, since they are nearer and must cover it.
      value += (dark + (bright - dark) * heapLit + through - value) * heap;
      into[channel] = value;
    }
  }

  /** Paints three rows of hills, the farthest first. */
  private addHills(into: Float32Array, around: number, up: number): void {
    const { look, hillColour, hills } = this;
    for (let row = 0; row < 3; row++) {
      // Each row is lower than the one behind it, with factors of 1, 0.7 and 0.4. A nearer row
      // overwrites the colour completely.
      const top =
        hills * (1 - row * 0.3) * (0.25 + 0.95 * layeredNoise(around * (2.2 + row * 1.9) + row * 17, row * 5.5, 6 - row));
      if (up > top) continue;
      // There is more haze in the valleys than on the hilltops.
      const haze = clamp(0.78 - row * 0.2 + (1 - up / top) * 0.14 + (look.isClosed ? 0.14 : 0));
      const shade = 0.85 + 0.3 * layeredNoise(around * 60, up * 90 + row * 9, 3);
      for (let channel = 0; channel < 3; channel++)
        into[channel] = (hillColour[channel] as number) * shade * (1 - haze) + (look.haze[channel] as number) * haze * 0.9;
    }
  }
}

/**
 * Limits a value to the range from 0 to 1, so that it can serve as a share when mixing colours.
 */
const clamp = (value: number): number => Math.max(0, Math.min(1, value));
