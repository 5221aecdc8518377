/** Draws map tiles on a thread of its own. */
import { parentPort, workerData } from 'node:worker_threads';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { createMapDrawer } from './mapDrawer.ts';
import type { DrawnTile, WantedTile } from './tileThread.ts';

const draw = createMapDrawer(createReferenceQueries(workerData));

parentPort?.on('message', async ({ id, layer, tile }: WantedTile) => {
  const bytes = await draw[layer](tile);
  parentPort?.postMessage({ id, bytes } satisfies DrawnTile);
});
