/** Computes the light that reaches a point directly from the sun, a lamp or the sky, separately for each of these lights. */
import { lightFromHex } from './colour.ts';
import { lightSourceNames } from './lightByHourAndWeather.ts';
import type { RayWalker } from './rayWalker.ts';
import type { PreparedScene } from './sceneAndCamera.ts';

const [zenith, horizon, afterglow] = [0, 3, 6];
const tau = Math.PI * 2;
const lampSize = 9;
const openingSize = 13;

/** Adds light to the three numbers at `at`, which are its red, green and blue. */
export const addToRgbSum = (into: Float32Array, at: number, amount: number, r: number, g: number, b: number): void => {
  into[at] = (into[at] as number) + amount * r;
  into[at + 1] = (into[at + 1] as number) + amount * g;
  into[at + 2] = (into[at + 2] as number) + amount * b;
};

export class LightSources {
  readonly hasLamps: boolean;
  /** Whether the scene is a room, which the sky lights only through its openings. */
  readonly isRoom: boolean;
  private readonly prepared: PreparedScene;
  private readonly walker: RayWalker;
  private readonly lamps: Float32Array;
  private readonly colours: Float32Array;
  private readonly openings: Float32Array;
  private readonly chances: Float32Array;

  constructor(prepared: PreparedScene, walker: RayWalker) {
    this.prepared = prepared;
    this.walker = walker;
    const { lamps, openings } = prepared.scene.model;
    this.hasLamps = lamps.length > 0;
    this.isRoom = openings.length > 0;
    this.lamps = Float32Array.from(
      lamps.flatMap(({ at, radius, strength, toward, of }) => [
        ...at,
        radius,
        strength,
        ...(toward ?? [0, 0, 0]),
        lightSourceNames.indexOf(of) * 3,
      ]),
    );
    this.colours = Float32Array.from(lamps.flatMap(({ colour }) => lightFromHex(colour)));
    this.chances = new Float32Array(lamps.length);
    this.openings = Float32Array.from(
      openings.flatMap(({ corner, across, up }) => {
        const normal = [
          across[1] * up[2] - across[2] * up[1],
          across[2] * up[0] - across[0] * up[2],
          across[0] * up[1] - across[1] * up[0],
        ];
        const area = Math.hypot(...normal);
        return [...corner, ...across, ...up, ...normal.map((value) => value / area), area];
      }),
    );
  }

  addSky(into: Float32Array, at: number, dx: number, dy: number, dz: number, r: number, g: number, b: number): void {
    // Below the horizon is the ground, which reflects the light of the sky.
    const below = dy < 0 ? 0.35 : 1;
    const high = Math.min(1, Math.max(0, dy) * 1.6);
    const toZenith = high * (2 - high) * below;
    const { lowSun } = this.prepared;
    const near = Math.max(0, dx * lowSun[0] + dz * lowSun[2]) / (Math.sqrt(dx * dx + dz * dz) + 1e-6);
    addToRgbSum(into, at + zenith, toZenith, r, g, b);
    addToRgbSum(into, at + horizon, below - toZenith, r, g, b);
    addToRgbSum(into, at + afterglow, below * near * near * near * Math.exp(-Math.abs(dy) * 5), r, g, b);
  }

  /** Returns how much light arrives from the sun in this direction. `across` and `up` choose a point on the sun, from 0 to 1. */
  sunlight(x: number, y: number, z: number, across: number, up: number): number {
    const { walker } = this;
    const { spot } = walker;
    const facing = (spot[3] as number) * x + (spot[4] as number) * y + (spot[5] as number) * z;
    if (facing <= 0 || !this.mayShineIn(x, y, z)) return 0;
    // The sun is a little larger here than in the real sky, for softer edges of shadows.
    const turn = (across - 0.5) * 0.04;
    return walker.isBlocked(x + z * turn, y + (up - 0.5) * 0.03, z - x * turn, 1e6) ? 0 : facing;
  }

  /**
   * Whether sunlight can arrive from this direction. Indoors, this only checks whether there is an opening in the direction,
   * which is quick.
   */
  mayShineIn(x: number, y: number, z: number): boolean {
    if (!this.isRoom || this.prepared.isOutdoors[this.walker.material] !== 0) return true;
    return this.wayOut(x, y, z) < Infinity;
  }

  /** Returns the distance to an opening in this direction, or Infinity when there is none. */
  wayOut(x: number, y: number, z: number): number {
    const { openings } = this;
    const { spot } = this.walker;
    for (let from = 0; from < openings.length; from += openingSize) {
      const nx = openings[from + 9] as number;
      const ny = openings[from + 10] as number;
      const nz = openings[from + 11] as number;
      const cx = (openings[from] as number) - (spot[0] as number);
      const cy = (openings[from + 1] as number) - (spot[1] as number);
      const cz = (openings[from + 2] as number) - (spot[2] as number);
      const way = (cx * nx + cy * ny + cz * nz) / (x * nx + y * ny + z * nz);
      if (!(way > 0)) continue;
      const px = x * way - cx;
      const py = y * way - cy;
      const pz = z * way - cz;
      if (isWithin(px, py, pz, openings, from + 3) && isWithin(px, py, pz, openings, from + 6)) return way;
    }
    return Infinity;
  }

  /** Adds the light of one lamp, which is chosen at random and stands for all lamps. Bright lamps are chosen more often. */
  addLamp(into: Float32Array, at: number, r: number, g: number, b: number, most: number): void {
    const { lamps, chances, colours, walker } = this;
    const { spot } = walker;
    const px = spot[0] as number;
    const py = spot[1] as number;
    const pz = spot[2] as number;
    const nx = spot[3] as number;
    const ny = spot[4] as number;
    const nz = spot[5] as number;
    let total = 0;
    for (let lamp = 0; lamp < chances.length; lamp++) {
      const from = lamp * lampSize;
      const x = (lamps[from] as number) - px;
      const y = (lamps[from + 1] as number) - py;
      const z = (lamps[from + 2] as number) - pz;
      const facing = nx * x + ny * y + nz * z;
      if (facing > 0) {
        const square = x * x + y * y + z * z;
        const tx = lamps[from + 5] as number;
        const ty = lamps[from + 6] as number;
        const tz = lamps[from + 7] as number;
        const aimed = tx === 0 && ty === 0 && tz === 0 ? 1 : Math.max(0, -(tx * x + ty * y + tz * z) / Math.sqrt(square));
        total += ((lamps[from + 4] as number) * facing * aimed) / (Math.sqrt(square) * (square + 0.02));
      }
      chances[lamp] = total;
    }
    if (total <= 0) return;
    const choice = walker.random() * total;
    let lamp = 0;
    while (lamp < chances.length - 1 && (chances[lamp] as number) < choice) lamp++;
    const from = lamp * lampSize;
    const radius = lamps[from + 3] as number;
    // The light comes from a random spot on the lamp, which makes its shadows soft.
    const height = walker.random() * 2 - 1;
    const angle = walker.random() * tau;
    const ring = Math.sqrt(1 - height * height) * radius;
    const x = (lamps[from] as number) + ring * Math.cos(angle) - px;
    const y = (lamps[from + 1] as number) + height * radius - py;
    const z = (lamps[from + 2] as number) + ring * Math.sin(angle) - pz;
    const way = Math.sqrt(x * x + y * y + z * z);
    if (walker.isBlocked(x / way, y / way, z / way, way - radius * 1.2)) return;
    const colour = lamp * 3;
    const red = r * (colours[colour] as number);
    const green = g * (colours[colour + 1] as number);
    const blue = b * (colours[colour + 2] as number);
    addToRgbSum(into, at + (lamps[from + 8] as number), Math.min(most, total), red, green, blue);
  }

  /** Adds the light that comes through a random spot of a random opening, which stands for all openings. */
  addOpening(into: Float32Array, at: number, r: number, g: number, b: number): void {
    const { openings, walker } = this;
    const { spot } = walker;
    const count = openings.length / openingSize;
    const from = Math.floor(walker.random() * count) * openingSize;
    const across = walker.random();
    const up = walker.random();
    const x =
      (openings[from] as number) +
      (openings[from + 3] as number) * across +
      (openings[from + 6] as number) * up -
      (spot[0] as number);
    const y =
      (openings[from + 1] as number) +
      (openings[from + 4] as number) * across +
      (openings[from + 7] as number) * up -
      (spot[1] as number);
    const z =
      (openings[from + 2] as number) +
      (openings[from + 5] as number) * across +
      (openings[from + 8] as number) * up -
      (spot[2] as number);
    const square = x * x + y * y + z * z;
    const way = Math.sqrt(square);
    const facing = (spot[3] as number) * x + (spot[4] as number) * y + (spot[5] as number) * z;
    if (facing <= 0) return;
    const slant = Math.abs(
      (openings[from + 9] as number) * x + (openings[from + 10] as number) * y + (openings[from + 11] as number) * z,
    );
    const seen = (facing * slant * (openings[from + 12] as number)) / (square * (square + 0.01) * Math.PI);
    if (walker.isBlocked(x / way, y / way, z / way, way * 0.999)) return;
    const share = Math.min(2, seen * count);
    this.addSky(into, at, x / way, y / way, z / way, r * share, g * share, b * share);
  }
}

/** Whether a point is within an opening, measured along one of the opening's sides. A margin allows for the size of the sun. */
const isWithin = (x: number, y: number, z: number, sides: Float32Array, from: number): boolean => {
  const sx = sides[from] as number;
  const sy = sides[from + 1] as number;
  const sz = sides[from + 2] as number;
  const share = (x * sx + y * sy + z * sz) / (sx * sx + sy * sy + sz * sz);
  return share > -0.1 && share < 1.1;
};
