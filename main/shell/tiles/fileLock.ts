/** The end of the queue for each file that somebody holds. */
const queueEnds = new Map<string, Promise<unknown>>();

/** Runs the action once every earlier holder of the same file has finished. */
export const withTileCacheFileLock = async <T>(filePath: string, action: () => Promise<T>): Promise<T> => {
  const result = (queueEnds.get(filePath) ?? Promise.resolve()).then(action);
  // The next holder's turn comes whether or not this action failed.
  const end = result.catch(() => undefined);
  queueEnds.set(filePath, end);
  try {
    return await result;
  } finally {
    if (queueEnds.get(filePath) === end) queueEnds.delete(filePath);
  }
};
