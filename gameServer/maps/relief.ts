/**
 * Paints the land of a map tile in colours for its height, with light from the north-west. Only the heights of airports are
 * known, so the hills between them are invented.
 */
import { crc32, deflateSync } from 'node:zlib';
import type { Terrain } from './elevation.ts';

export interface Tile {
  readonly z: number;
  readonly x: number;
  readonly y: number;
}

/**
 * The relief of a tile has this many points to a side, each two pixels wide. The outermost points lie outside the tile, so that
 * neighbouring tiles fit together.
 */
export const RELIEF_POINTS_PER_SIDE = 132;
export const TILE_MARGIN_IN_POINTS = 2;
const POINTS_IN_TILE = RELIEF_POINTS_PER_SIDE - 2 * TILE_MARGIN_IN_POINTS;

type Colour = readonly [red: number, green: number, blue: number];

/** The colour of the land at certain heights, in feet. Between two of these heights, their colours are mixed. */
const tints: readonly (readonly [height: number, colour: Colour])[] = [
  [0, [176, 203, 163]],
  [700, [205, 218, 170]],
  [2000, [233, 224, 180]],
  [4500, [222, 196, 151]],
  [8000, [196, 164, 130]],
  [13_000, [205, 195, 188]],
  [18_000, [245, 245, 246]],
];
const snow: Colour = [240, 244, 248];

const mix = (a: Colour, b: Colour, share: number): Colour => [
  a[0] + share * (b[0] - a[0]),
  a[1] + share * (b[1] - a[1]),
  a[2] + share * (b[2] - a[2]),
];

/** How much of the place is ice, from 0 to 1. Only the ice sheets of Greenland and Antarctica count. */
const iceAt = (lat: number, lon: number): number => {
  const greenland = 4 * (1 - Math.hypot((lat - 72.5) / 12.5, (lon + 41) / 19));
  const antarctica = (-lat - 62) / 4;
  return Math.min(1, Math.max(0, greenland, antarctica));
};

const tintOf = (height: number, lat: number, ice: number): Colour => {
  const next = tints.findIndex(([from]) => from > height);
  const [low, high] = [tints[next - 1] ?? tints[0], tints[next] ?? tints.at(-1)];
  if (!low || !high) return snow;
  const share = high[0] > low[0] ? Math.min(1, Math.max(0, (height - low[0]) / (high[0] - low[0]))) : 0;
  // The height in feet above which there is snow. It is lower near the poles.
  const snowLine = 17_000 * Math.cos((Math.min(90, Math.abs(lat) * 1.22) * Math.PI) / 180);
  return mix(mix(low[1], high[1], share), snow, Math.min(1, Math.max(0, (height - snowLine) / 2500, ice)));
};

/** Gradient noise: returns how much the random slope at a grid corner raises a point that is `dx` and `dy` away from it. */
const rise = (x: number, y: number, dx: number, dy: number): number => {
  let hash = Math.imul(x, 374_761_393) ^ Math.imul(y, 668_265_263);
  hash = Math.imul(hash ^ (hash >>> 13), 1_274_126_177);
  const corner = (hash ^ (hash >>> 16)) & 7;
  const [along, aside] = corner & 4 ? [dx, dy] : [dy, dx];
  return (corner & 1 ? along : -along) + (corner & 2 ? aside : -aside) * 0.5;
};

const fade = (part: number): number => part * part * part * (part * (part * 6 - 15) + 10);

/** Returns the height of the invented hills at this point, from about -1 to 1. */
const hill = (x: number, y: number): number => {
  const [west, north] = [Math.floor(x), Math.floor(y)];
  const [dx, dy] = [x - west, y - north];
  const [east, south] = [fade(dx), fade(dy)];
  const top = rise(west, north, dx, dy) * (1 - east) + rise(west + 1, north, dx - 1, dy) * east;
  const bottom = rise(west, north + 1, dx, dy - 1) * (1 - east) + rise(west + 1, north + 1, dx - 1, dy - 1) * east;
  return 1.5 * (top * (1 - south) + bottom * south);
};

/** The widest hills are a 400th of the globe wide. Each further layer has hills that are half as wide. */
const WIDEST = 400;

/** Adds up several layers of invented hills with sharp ridges. Leaves out hills that are too small to be seen at this zoom. */
const hills = (x: number, y: number, zoom: number): number => {
  let sum = 0;
  for (let layer = 0; WIDEST * 2 ** layer < (POINTS_IN_TILE * 2 ** zoom) / 3 && layer < 9; layer += 1) {
    const scale = WIDEST * 2 ** layer;
    // Each layer is turned by another angle. Otherwise the grid behind the hills could be seen.
    const [along, aside] = [Math.cos(layer), Math.sin(layer)];
    sum += (0.4 - Math.abs(hill((x * along + y * aside) * scale, (y * along - x * aside) * scale))) * 0.55 ** layer;
  }
  return sum;
};

const METRES_AROUND = 40_075_017;
const METRES_PER_FOOT = 0.3048;

const latitudeOf = (y: number): number => (Math.atan(Math.sinh(Math.PI * (1 - 2 * y))) * 180) / Math.PI;

/** Returns the relief as a PNG. */
export const paintRelief = ({ z, x, y }: Tile, terrainAt: (lat: number, lon: number) => Terrain): Buffer => {
  const size = RELIEF_POINTS_PER_SIDE + 1;
  const heights = new Float32Array(size * size);
  const lats = new Float32Array(size);
  const step = 1 / POINTS_IN_TILE / 2 ** z;
  const [west, north] = [x / 2 ** z - TILE_MARGIN_IN_POINTS * step, y / 2 ** z - TILE_MARGIN_IN_POINTS * step];
  for (let row = 0; row < size; row += 1) {
    const mapY = north + row * step;
    const lat = latitudeOf(mapY);
    lats[row] = lat;
    for (let column = 0; column < size; column += 1) {
      const mapX = west + column * step;
      const { height, roughness } = terrainAt(lat, mapX * 360 - 180);
      heights[row * size + column] = height + roughness * 1.6 * hills(mapX, mapY, z);
    }
  }

  const rows = Buffer.alloc(RELIEF_POINTS_PER_SIDE * (1 + 3 * RELIEF_POINTS_PER_SIDE));
  for (let row = 0; row < RELIEF_POINTS_PER_SIDE; row += 1) {
    const lat = lats[row] ?? 0;
    const metres = step * METRES_AROUND * Math.cos((lat * Math.PI) / 180);
    // Slopes are drawn steeper on maps of large areas, where they would otherwise be too flat to see.
    const steepness = (METRES_PER_FOOT / metres) * 2 ** (0.55 * Math.max(0, 9 - z)) * 2.2;
    for (let column = 0; column < RELIEF_POINTS_PER_SIDE; column += 1) {
      const at = row * size + column;
      const here = heights[at] ?? 0;
      const ice = iceAt(lat, (west + column * step) * 360 - 180);
      const slope = (1 - ice) * (2 * here - (heights[at + 1] ?? 0) - (heights[at + size] ?? 0)) * steepness;
      const light = 1 - Math.max(-0.22, Math.min(0.3, slope * 0.35));
      const pixel = row * (1 + 3 * RELIEF_POINTS_PER_SIDE) + 1 + 3 * column;
      tintOf(here, lat, ice).forEach((part, i) => {
        rows[pixel + i] = Math.min(255, part * light);
      });
    }
  }
  return encodePng(rows, RELIEF_POINTS_PER_SIDE);
};

const chunk = (type: string, data: Buffer): Buffer => {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const [length, checksum] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  checksum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, checksum]);
};

/** Encodes a square picture. `rows` holds the red, green and blue of each pixel, and a byte of 0 before each row. */
const encodePng = (rows: Buffer, side: number): Buffer => {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(side, 0);
  header.writeUInt32BE(side, 4);
  header.set([8, 2], 8);
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  return Buffer.concat([
    signature,
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows, { level: 1 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
};
