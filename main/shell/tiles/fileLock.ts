import { createKeyedQueue } from '../../serverLink/keyedQueue.ts';

/** Runs the action once every earlier holder of the same file has finished. */
export const withTileCacheFileLock = createKeyedQueue();
