/** Estimates how high and how rough the land is, from the elevations of its airports. */
import type { Database } from 'better-sqlite3';

export interface Terrain {
  /** Feet. */
  readonly height: number;
  /** By how many feet the airports around differ in height. */
  readonly roughness: number;
}

/**
 * The land is divided into cells, at several levels. The finest level has cells of half a degree, and each coarser level has half
 * as many cells in both directions.
 */
const WIDTH = 720;
const HEIGHT = 360;
const LEVELS = 6;

interface Level {
  readonly width: number;
  readonly height: number;
  readonly weight: Float32Array;
  readonly value: Float32Array;
}

const emptyLevel = (level: number): Level => {
  const [width, height] = [Math.ceil(WIDTH / 2 ** level), Math.ceil(HEIGHT / 2 ** level)];
  return { width, height, weight: new Float32Array(width * height), value: new Float32Array(width * height) };
};

type Measured = readonly [lat: number, lon: number, value: number];

/** Spreads the measured values over the whole map. A cell without an airport takes its value from the coarser level. */
const interpolate = (places: readonly Measured[]): Level => {
  const levels = Array.from({ length: LEVELS }, (_, level) => emptyLevel(level));
  for (const [lat, lon, value] of places) {
    levels.forEach(({ width, height, weight, value: sums }) => {
      const x = Math.min(width - 1, Math.floor(((lon + 180) / 360) * width));
      const y = Math.min(height - 1, Math.floor(((90 - lat) / 180) * height));
      const cell = y * width + x;
      weight[cell] = (weight[cell] ?? 0) + 1;
      sums[cell] = (sums[cell] ?? 0) + value;
    });
  }
  return levels.reduceRight((coarser, level) => {
    const { width, height, weight, value } = level;
    for (let y = 0; y < height; y += 1) {
      for (let x = 0; x < width; x += 1) {
        const cell = y * width + x;
        const around = sample(coarser, (x + 0.5) / width, (y + 0.5) / height);
        // The surroundings weigh as much as three airports, so that a single airport doesn't make a hill.
        value[cell] = ((value[cell] ?? 0) + 3 * around) / ((weight[cell] ?? 0) + 3);
      }
    }
    return level;
  }, emptyLevel(LEVELS));
};

/**
 * Returns the value at a point, interpolated between the centres of the cells. `x` and `y` go from 0 to 1 across the whole map.
 */
const sample = ({ width, height, value }: Level, x: number, y: number): number => {
  const [column, row] = [x * width - 0.5, Math.min(height - 1.001, Math.max(0, y * height - 0.5))];
  const [west, north] = [Math.floor(column), Math.floor(row)];
  const [east, south] = [column - west, row - north];
  const at = (dx: number, dy: number): number => value[(north + dy) * width + ((west + dx + width) % width)] ?? 0;
  return (at(0, 0) * (1 - east) + at(1, 0) * east) * (1 - south) + (at(0, 1) * (1 - east) + at(1, 1) * east) * south;
};

export const createTerrainEstimator = (airports: Database): ((lat: number, lon: number) => Terrain) => {
  const measured = airports
    .prepare<[], Measured>('SELECT lat, lon, elevation_ft FROM airports WHERE runway_rank = 1 AND elevation_ft IS NOT NULL')
    .raw()
    .all();
  const heights = interpolate(measured);
  const placeOf = (lat: number, lon: number) => [(((lon + 540) % 360) / 360) % 1, (90 - lat) / 180] as const;
  const differences = measured.map(
    ([lat, lon, value]): Measured => [lat, lon, Math.abs(value - sample(heights, ...placeOf(lat, lon)))],
  );
  const roughness = interpolate(differences);
  return (lat, lon) => {
    const place = placeOf(lat, lon);
    return { height: sample(heights, ...place), roughness: sample(roughness, ...place) };
  };
};
