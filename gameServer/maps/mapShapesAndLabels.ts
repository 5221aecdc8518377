/** Everything that maps show, ready to be cut into tiles. */
import { GeoJSONVT } from '@maplibre/geojson-vt';
import type { Feature } from 'geojson';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { cities } from './cities.ts';
import type { WorldAtlas } from './coastsBordersAndCountries.ts';
import type { Label } from './countryLabels.ts';
import { lakes } from './lakes.ts';

/** The closest zoom with tiles of its own. Closer views enlarge the tiles of this zoom. */
export const TILE_MAX_ZOOM = 8;

const townRanks = { large_airport: 4, medium_airport: 5, small_airport: 6 } as const;
/** A town that is closer to a named city than this counts as its suburb. */
const CITY_DEGREES = 0.3;

/** Towns that have an airport, the larger airports first. */
const findTowns = ({ airports }: ReferenceQueries): Label[] => {
  const places = airports.queryBounds({ minLat: -90, maxLat: 90, minLon: -180, maxLon: 180, zoom: 8 });
  const known = new Set(cities.map(({ name }) => name));
  const isSuburb = (at: { readonly lat: number; readonly lon: number }): boolean =>
    cities.some(({ lat, lon }) => Math.abs(lat - at.lat) < CITY_DEGREES && Math.abs(lon - at.lon) < CITY_DEGREES);
  return places
    .sort((a, b) => townRanks[a.type] - townRanks[b.type])
    .flatMap(({ municipality, iso_country, type, lat, lon }) => {
      // Keeps only "Bedford" of "Bedford, Bedfordshire", and "Nîmes" of "Nîmes/Garons".
      const name = municipality.split(/[,/(]/)[0]?.trim() ?? '';
      const key = `${name} ${iso_country}`;
      if (!name || known.has(name) || known.has(key) || isSuburb({ lat, lon })) return [];
      known.add(key);
      return [{ name, lat, lon, rank: townRanks[type] }];
    });
};

const shape = (geometry: Feature['geometry']): Feature => ({ type: 'Feature', properties: {}, geometry });

const toPoint = ({ name, lat, lon, rank }: Label): Feature => ({
  type: 'Feature',
  properties: { name, rank },
  geometry: { type: 'Point', coordinates: [lon, lat] },
});

export const createMapShapesAndLabels = (atlas: WorldAtlas, reference: ReferenceQueries) => {
  const towns = [...cities, ...findTowns(reference)];
  const cut = (features: Feature[]) =>
    new GeoJSONVT({ type: 'FeatureCollection', features }, { maxZoom: TILE_MAX_ZOOM, indexMaxZoom: 4 });
  return {
    countries: atlas.countries.toSorted((a, b) => a.rank - b.rank),
    towns,
    layers: {
      land: cut(atlas.land.map((coordinates) => shape({ type: 'Polygon', coordinates }))),
      lakes: cut(lakes.map((ring) => shape({ type: 'Polygon', coordinates: [ring] }))),
      coasts: cut([shape(atlas.coasts)]),
      borders: cut([shape(atlas.borders)]),
      countries: cut(atlas.countries.map(toPoint)),
      cities: cut(towns.map(toPoint)),
    },
  };
};

export type MapShapesAndLabels = ReturnType<typeof createMapShapesAndLabels>;
