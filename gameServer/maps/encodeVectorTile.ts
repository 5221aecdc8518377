/** Encodes a tile of the vector maps for the map library of the page. */
import { fromGeojsonVt } from '@maplibre/vt-pbf';
import type { MapShapesAndLabels } from './mapShapesAndLabels.ts';
import type { Tile } from './relief.ts';

/** Returns the encoded tile. Map layers that have nothing in this tile are left out. */
export const encodeVectorTile = ({ layers }: MapShapesAndLabels, { z, x, y }: Tile): Buffer => {
  const cut = Object.entries(layers).flatMap(([name, index]) => {
    const tile = index.getTile(z, x, y);
    return tile ? [[name, tile] as const] : [];
  });
  return Buffer.from(fromGeojsonVt(Object.fromEntries(cut), { version: 2, extent: 4096 }));
};
