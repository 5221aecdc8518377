/** Draws the tiles of the vector maps and of the terrain layer. */
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import { readWorldAtlas } from './coastsBordersAndCountries.ts';
import { createTerrainEstimator } from './elevation.ts';
import { encodeVectorTile } from './encodeVectorTile.ts';
import { createMapShapesAndLabels } from './mapShapesAndLabels.ts';
import { createRasterLabels } from './rasterLabels.ts';
import type { Tile } from './relief.ts';
import { type TerrainServices, terrainTile } from './terrainTile.ts';

/** Creates the functions that draw tiles. This takes seconds, because the whole atlas is read first. */
export const createMapDrawer = (reference: ReferenceQueries) => {
  const world = createMapShapesAndLabels(readWorldAtlas(), reference);
  let terrain: TerrainServices | undefined;
  return {
    vector: (tile: Tile): Uint8Array => encodeVectorTile(world, tile),
    terrain: (tile: Tile): Promise<Uint8Array> => {
      terrain ??= {
        world,
        terrainAt: createTerrainEstimator(reference.getAirportsDb()),
        labelsOf: createRasterLabels(world.countries, world.towns),
      };
      return terrainTile(terrain, tile);
    },
  };
};

export type MapDrawer = ReturnType<typeof createMapDrawer>;
