/** Reads the land, the borders and the country names of the whole world from the atlas. */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { MultiLineString, Position } from 'geojson';
import { feature, mesh } from 'topojson-client';
import type { GeometryCollection, Topology } from 'topojson-specification';
import { nearestWorldLongitude } from '../../rules/flight/longitudesOnRepeatingWorldMap.ts';
import { type Label, labelOf } from './countryLabels.ts';

type AtlasFile = Topology<{
  readonly land: GeometryCollection;
  readonly countries: GeometryCollection<{ readonly name: string }>;
}>;

export interface WorldAtlas {
  /** The land as polygons. The first ring of each polygon is its outline. */
  readonly land: readonly Position[][][];
  readonly coasts: MultiLineString;
  readonly borders: MultiLineString;
  readonly countries: readonly Label[];
}

/** Whether the point is on the edge of the map, which cuts through land but is no coast. */
const isCut = ([lon = 0, lat = 0]: Position): boolean => Math.abs(lon) > 179.99 || lat < -85;

const withoutCuts = (line: Position[]): Position[][] => {
  const parts: Position[][] = [[]];
  line.forEach((point, i) => {
    const before = line[i - 1];
    if (before && isCut(before) && isCut(point)) parts.push([point]);
    else parts.at(-1)?.push(point);
  });
  return parts.filter(({ length }) => length > 1);
};

/** Lets the longitudes of a line go on beyond 180°. In the atlas, they jump from 180° to -180°. */
const unwrap = (line: readonly Position[]): Position[] => {
  let before = line[0]?.[0] ?? 0;
  return line.map(([lon = 0, lat = 0]) => {
    before = nearestWorldLongitude(lon, before);
    return [before, lat];
  });
};

/**
 * Lets the longitudes of a ring go on beyond 180°. The ring of Antarctica goes all round the globe, so it is closed along the
 * south pole.
 */
const unwrapRing = (ring: readonly Position[]): Position[] => {
  const points = unwrap(ring);
  const [first = 0, last = 0] = [points[0]?.[0], points.at(-1)?.[0]];
  return Math.abs(last - first) < 180 ? points : [...points, [last, -90], [first, -90], ...points.slice(0, 1)];
};

type Geometry = { readonly type: string; readonly coordinates?: unknown };

const polygonsOf = ({ type, coordinates }: Geometry): Position[][][] => {
  const polygons = type === 'Polygon' ? [coordinates] : type === 'MultiPolygon' ? coordinates : [];
  return (polygons as Position[][][]).map((rings) => rings.map(unwrapRing));
};

export const readWorldAtlas = (): WorldAtlas => {
  const file = createRequire(import.meta.url).resolve('world-atlas/countries-10m.json');
  const atlas: AtlasFile = JSON.parse(readFileSync(file, 'utf8'));
  const { land, countries } = atlas.objects;
  const coasts = mesh(atlas, countries, (a, b) => a === b);
  return {
    land: feature(atlas, land).features.flatMap(({ geometry }) => polygonsOf(geometry)),
    coasts: { ...coasts, coordinates: coasts.coordinates.flatMap(withoutCuts).map(unwrap) },
    borders: mesh(atlas, countries, (a, b) => a !== b),
    countries: feature(atlas, countries).features.flatMap(
      ({ geometry, properties }) => labelOf(properties.name, polygonsOf(geometry)) ?? [],
    ),
  };
};
