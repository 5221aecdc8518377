/** A tile as the map's drawing library reads it. */
import { fromGeojsonVt } from '@maplibre/vt-pbf';
import type { Tile } from './relief.ts';
import type { WorldIndex } from './worldIndex.ts';

/** Layers without anything in this tile are left out. */
export const vectorTile = ({ layers }: WorldIndex, { z, x, y }: Tile): Buffer => {
  const cut = Object.entries(layers).flatMap(([name, index]) => {
    const tile = index.getTile(z, x, y);
    return tile ? [[name, tile] as const] : [];
  });
  return Buffer.from(fromGeojsonVt(Object.fromEntries(cut), { version: 2, extent: 4096 }));
};
