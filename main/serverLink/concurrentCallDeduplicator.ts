/** Does the same work only once at a time: callers that ask for it meanwhile get the same result. */
import type { RequestContext } from '../accountAndSaveOfRequest.ts';

export interface ConcurrentCallDeduplicator {
  run<Result>(key: string, work: () => Promise<Result>): Promise<Result>;
  isRunning(key: string): boolean;
}

export const createConcurrentCallDeduplicator = (): ConcurrentCallDeduplicator => {
  const underWay = new Map<string, Promise<unknown>>();
  return {
    isRunning: (key) => underWay.has(key),
    run: <Result>(key: string, work: () => Promise<Result>) => {
      const running = underWay.get(key);
      // The same key always means the same work, so the result has the right type.
      if (running) return running as Promise<Result>;
      // The work is registered before it begins, since it may itself call `run` or `isRunning` with its key.
      const started = Promise.resolve()
        .then(work)
        .finally(() => underWay.delete(key));
      underWay.set(key, started);
      return started;
    },
  };
};

/** Runs work that belongs to an account and its save. After a change of either, nobody joins the earlier work. */
export const createContextSingleFlight = () => {
  const underWay = createConcurrentCallDeduplicator();
  return <Result>(context: RequestContext, work: () => Promise<Result>): Promise<Result> =>
    underWay.run(JSON.stringify(context), work);
};
