/** Work under one key runs one after another, in the order given; different keys don't wait for each other. */
export const createKeyedQueue = () => {
  const last = new Map<string, Promise<unknown>>();
  return <Result>(key: string, work: () => Promise<Result>): Promise<Result> => {
    const result = (last.get(key) ?? Promise.resolve()).then(work);
    const ended = result
      // The caller hears of the failure, the next in line doesn't.
      .catch(() => undefined)
      .then(() => {
        if (last.get(key) === ended) last.delete(key);
      });
    last.set(key, ended);
    return result;
  };
};
