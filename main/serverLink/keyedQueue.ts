/** Runs work with the same key one after another, in the order of the calls. Work with different keys runs at the same time. */
export const createKeyedQueue = () => {
  const last = new Map<string, Promise<unknown>>();
  return <Result>(key: string, work: () => Promise<Result>): Promise<Result> => {
    const result = (last.get(key) ?? Promise.resolve()).then(work);
    const ended = result
      // If the work fails, the caller learns it from `result`. The next work with this key runs all the same.
      .catch(() => undefined)
      .then(() => {
        if (last.get(key) === ended) last.delete(key);
      });
    last.set(key, ended);
    return result;
  };
};
