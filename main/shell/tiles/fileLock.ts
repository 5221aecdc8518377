import { createKeyedQueue } from '../../serverLink/keyedQueue.ts';

/** Runs an action on a tile's file after all earlier ones on the same file have finished. */
export const withTileCacheFileLock = createKeyedQueue();
