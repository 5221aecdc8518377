/** Runs on the thread that `createTileThread` starts, and draws the tiles that it is asked for. */
import { parentPort, workerData } from 'node:worker_threads';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { createMapDrawer } from './mapDrawer.ts';
import type { DrawnTile, WantedTile } from './tileThread.ts';

const draw = createMapDrawer(createReferenceQueries(workerData));

parentPort?.on('message', async ({ id, layer, tile }: WantedTile) => {
  const bytes = await draw[layer](tile);
  parentPort?.postMessage({ id, bytes } satisfies DrawnTile);
});
