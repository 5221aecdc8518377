/**
 * Draws map tiles on a separate thread. Otherwise the game server would answer nobody for seconds while the atlas is read, and
 * for a moment with each tile of the terrain layer.
 */
import { Worker } from 'node:worker_threads';
import type { MapDrawer } from './mapDrawer.ts';
import type { Tile } from './relief.ts';

export interface WantedTile {
  readonly id: number;
  readonly layer: keyof MapDrawer;
  readonly tile: Tile;
}

export interface DrawnTile {
  readonly id: number;
  readonly bytes: Uint8Array;
}

interface Waiting {
  readonly resolve: (bytes: Uint8Array) => void;
  readonly reject: (error: unknown) => void;
}

export const createTileThread = (referenceFolder: string) => {
  const waiting = new Map<number, Waiting>();
  let worker: Worker | null = null;
  let lastId = 0;

  const start = (): Worker => {
    const started = new Worker(new URL('./runOnTileThread.ts', import.meta.url), { workerData: referenceFolder });
    started.on('message', ({ id, bytes }: DrawnTile) => {
      waiting.get(id)?.resolve(bytes);
      waiting.delete(id);
    });
    started.on('error', (error) => {
      worker = null;
      for (const { reject } of waiting.values()) reject(error);
      waiting.clear();
    });
    return started;
  };

  return {
    /** Starts the thread, which reads the atlas first. To be called when somebody will soon want tiles. */
    prepare: (): void => {
      worker ??= start();
    },
    draw: (layer: WantedTile['layer'], tile: Tile): Promise<Uint8Array> => {
      worker ??= start();
      lastId += 1;
      worker.postMessage({ id: lastId, layer, tile } satisfies WantedTile);
      return new Promise((resolve, reject) => waiting.set(lastId, { resolve, reject }));
    },
    close: async (): Promise<void> => void (await worker?.terminate()),
  };
};
