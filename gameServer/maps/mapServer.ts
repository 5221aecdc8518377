/** Serves the maps: three vector styles with their tiles, and the terrain layer. */
import {
  createJsonResponse,
  type IncomingRequest,
  type OutgoingResponse,
  readHeader,
} from '../transport/httpRequestAndResponse.ts';
import type { Tile } from './relief.ts';
import { createStyle, isStyleName } from './styles.ts';
import { createTileThread, type WantedTile } from './tileThread.ts';

/** Pages from any address can load the maps, and cache them for a week. */
const shared = { 'access-control-allow-origin': '*', 'cache-control': 'max-age=604800' };

/**
 * Returns the address under which the client reaches this service. The map styles tell the client to load the tiles from there,
 * too.
 */
const addressOf = (incoming: IncomingRequest): string => {
  const forwarded = readHeader(incoming, 'x-forwarded-host');
  return forwarded ? `https://${forwarded}` : `http://${readHeader(incoming, 'host')}`;
};

const layers: readonly { readonly layer: WantedTile['layer']; readonly path: RegExp; readonly type: string }[] = [
  { layer: 'vector', path: /^\/planet\/(\d+)\/(\d+)\/(\d+)\.pbf$/, type: 'application/x-protobuf' },
  { layer: 'terrain', path: /^\/(\d+)\/(\d+)\/(\d+)\.png$/, type: 'image/png' },
];

const MAX_ZOOM = 18;
const isOnMap = ({ z, x, y }: Tile): boolean => z <= MAX_ZOOM && x < 2 ** z && y < 2 ** z;

export const createMapServer = (referenceFolder: string) => {
  const { prepare, draw, close } = createTileThread(referenceFolder);
  return {
    close,
    /** Returns null when the request isn't for a map. */
    answer: (incoming: IncomingRequest): OutgoingResponse | Promise<OutgoingResponse> | null => {
      const { path } = incoming;
      const styleName = /^\/styles\/(\w+)$/.exec(path)?.[1];
      if (styleName && isStyleName(styleName)) {
        prepare();
        return createJsonResponse(createStyle(styleName, addressOf(incoming)), 200, shared);
      }
      for (const { layer, path: pattern, type } of layers) {
        const [, z, x, y] = pattern.exec(path)?.map(Number) ?? [];
        if (z === undefined || x === undefined || y === undefined) continue;
        if (!isOnMap({ z, x, y })) return { status: 404, body: '' };
        return draw(layer, { z, x, y }).then((body) => ({ status: 200, headers: { ...shared, 'content-type': type }, body }));
      }
      return null;
    },
  };
};

export type MapServer = ReturnType<typeof createMapServer>;
