/** Serves the maps: three vector styles with their tiles, and the terrain layer. Nothing is read before the first tile. */
import type { Reference } from '../../reference/reference.ts';
import { type Incoming, json, type Outgoing, readHeader } from '../transport/message.ts';
import { readAtlas } from './atlas.ts';
import { createElevation } from './elevation.ts';
import { createRasterLabels } from './rasterLabels.ts';
import type { Tile } from './relief.ts';
import { createStyle, isStyleName } from './styles.ts';
import { type TerrainServices, terrainTile } from './terrainTile.ts';
import { vectorTile } from './vectorTile.ts';
import { createWorldIndex } from './worldIndex.ts';

/**
 * Null means that the path belongs to no map, or that the tile lies outside the map.
 */
export type Maps = (incoming: Incoming) => Outgoing | Promise<Outgoing> | null;

/** Pages from any address may draw them. */
const shared = { 'access-control-allow-origin': '*', 'cache-control': 'max-age=604800' };

/**
 * Creates the value at the first call and returns the same one from then on. The wrapping object
 * lets a null or undefined value count as made, too. If create throws, nothing is kept and the
 * next call tries again.
 */
const once = <Value>(create: () => Value): (() => Value) => {
  let made: { readonly value: Value } | undefined;
  return () => {
    made ??= { value: create() };
    return made.value;
  };
};

/** By which the client knows this service: tiles are asked for there too. */
const addressOf = (incoming: Incoming): string => {
  // Behind a proxy, the host that the client used is in the forwarded header, and https is
  // assumed; otherwise the Host header is used with http.
  const forwarded = readHeader(incoming, 'x-forwarded-host');
  return forwarded ? `https://${forwarded}` : `http://${readHeader(incoming, 'host')}`;
};

const MAX_ZOOM = 18;

/** Null for one that the map doesn't have. */
const readTile = (path: string, pattern: RegExp): Tile | null => {
  // A path that doesn't match becomes zoom 19, which the next line rejects. At zoom 2, x and y may
  // each be 0 to 3.
  const [z = 0, x = 0, y = 0] = pattern.exec(path)?.slice(1).map(Number) ?? [MAX_ZOOM + 1];
  return z <= MAX_ZOOM && x < 2 ** z && y < 2 ** z ? { z, x, y } : null;
};

export const createMaps = (reference: Reference): Maps => {
  const world = once(() => createWorldIndex(readAtlas(), reference));
  // Takes its world from the same once as the vector tiles, so whichever kind of tile comes first,
  // the index is built a single time.
  const terrain = once((): TerrainServices => {
    const { countries, towns } = world();
    return {
      world: world(),
      terrainAt: createElevation(reference.getAirportsDb()),
      labelsOf: createRasterLabels(countries, towns),
    };
  });

  return (incoming) => {
    const { path } = incoming;
    // An unknown style name isn't refused here: it falls through both tile patterns and ends as
    // null.
    const styleName = /^\/styles\/(\w+)$/.exec(path)?.[1];
    if (styleName && isStyleName(styleName)) return json(createStyle(styleName, addressOf(incoming)), 200, shared);

    const vector = readTile(path, /^\/planet\/(\d+)\/(\d+)\/(\d+)\.pbf$/);
    if (vector) {
      const headers = { ...shared, 'content-type': 'application/x-protobuf' };
      return { status: 200, headers, body: vectorTile(world(), vector) };
    }
    const picture = readTile(path, /^\/(\d+)\/(\d+)\/(\d+)\.png$/);
    if (!picture) return null;
    const headers = { ...shared, 'content-type': 'image/png' };
    return terrainTile(terrain(), picture).then((body) => ({ status: 200, headers, body }));
  };
};
