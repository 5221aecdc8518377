/**
 * Places the names on the terrain layer, whose tiles are pictures. A name that crosses the edge of a tile is drawn on both tiles.
 */
import type { Label } from './countryLabels.ts';
import type { Tile } from './relief.ts';

export interface PlacedLabel {
  readonly name: string;
  readonly isCountry: boolean;
  /** The position in pixels on the map of the whole world at this zoom: the middle of a country's name, or the dot of a city. */
  readonly x: number;
  readonly y: number;
  readonly size: number;
  readonly width: number;
}

export const TILE_PIXELS = 256;

/** For each zoom level, from 0 on: names from rank 1 up to this rank are shown. Rank 1 is the most important. */
const cityRanks = [0, 0, 0, 1, 2, 2, 3, 4, 5, 6];
const countryRanks = [0, 1, 2, 3, 4, 5, 6, 6, 0];

const project = ({ lat, lon }: Label, zoom: number) => {
  const sine = Math.sin((lat * Math.PI) / 180);
  const pixels = TILE_PIXELS * 2 ** zoom;
  return { x: ((lon + 180) / 360) * pixels, y: (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * pixels };
};

/** The average width of a letter, as a share of the font size. */
const LETTER = 0.64;
const WIDE_LETTER = 0.88;

const cityLabel = (city: Label, zoom: number): PlacedLabel => {
  const size = Math.min(15, 14 - city.rank + Math.max(0, zoom - 7) * 0.5);
  return { name: city.name, isCountry: false, ...project(city, zoom), size, width: city.name.length * size * LETTER + 8 };
};

const countryLabel = (country: Label, zoom: number): PlacedLabel => {
  const size = Math.min(15, 10 - country.rank + zoom);
  const name = country.name.toUpperCase();
  return { name, isCountry: true, ...project(country, zoom), size, width: name.length * size * WIDE_LETTER };
};

interface Box {
  readonly west: number;
  readonly east: number;
  readonly north: number;
  readonly south: number;
}

const boxOf = ({ x, y, size, width, isCountry }: PlacedLabel): Box => {
  const west = isCountry ? x - width / 2 : x - 4;
  return { west, east: west + width, north: y - size * 0.8, south: y + size * 0.8 };
};

const touches = (a: Box, b: Box): boolean => a.west < b.east && b.west < a.east && a.north < b.south && b.north < a.south;

/** Places the most important names first, and leaves out those that find no room. */
const placeAll = (countries: readonly Label[], towns: readonly Label[], zoom: number): Map<string, PlacedLabel[]> => {
  const [countryRank = 0, cityRank = 6] = [countryRanks[zoom], cityRanks[zoom]];
  // Towns near the poles are left out, because the map ends at 85 degrees of latitude.
  const onMap = ({ lat }: Label): boolean => Math.abs(lat) < 85;
  const wishes = [
    ...countries.filter(({ rank }) => rank <= countryRank).map((country) => countryLabel(country, zoom)),
    ...towns.filter((town) => town.rank <= cityRank && onMap(town)).map((town) => cityLabel(town, zoom)),
  ];
  const byTile = new Map<string, PlacedLabel[]>();
  for (const label of wishes) {
    const box = boxOf(label);
    const tiles = tilesUnder(box);
    const isTaken = tiles.some((tile) => byTile.get(tile)?.some((other) => touches(boxOf(other), box)));
    if (isTaken) continue;
    for (const tile of tiles) byTile.set(tile, [...(byTile.get(tile) ?? []), label]);
  }
  return byTile;
};

const tilesUnder = ({ west, east, north, south }: Box): string[] => {
  const tiles: string[] = [];
  for (let x = Math.floor(west / TILE_PIXELS); x <= Math.floor(east / TILE_PIXELS); x += 1) {
    for (let y = Math.floor(north / TILE_PIXELS); y <= Math.floor(south / TILE_PIXELS); y += 1) tiles.push(`${x} ${y}`);
  }
  return tiles;
};

/** Returns a function that finds the names on a tile. `countries` and `towns` must begin with the most important names. */
export const createRasterLabels = (countries: readonly Label[], towns: readonly Label[]) => {
  const byZoom = new Map<number, Map<string, PlacedLabel[]>>();
  return ({ z, x, y }: Tile): readonly PlacedLabel[] => {
    const placed = byZoom.get(z) ?? placeAll(countries, towns, z);
    byZoom.set(z, placed);
    return placed.get(`${x} ${y}`) ?? [];
  };
};
