/** Does the same work only once at a time: callers that ask for it meanwhile get the same result. */
import type { RequestContext } from '../accountAndSaveOfRequest.ts';

export interface ConcurrentCallDeduplicator {
  run<Result>(key: string, work: () => Promise<Result>): Promise<Result>;
  isRunning(key: string): boolean;
}

export const createConcurrentCallDeduplicator = (): ConcurrentCallDeduplicator => {
  const flights = new Map<string, Promise<unknown>>();
  return {
    isRunning: (key) => flights.has(key),
    run: <Result>(key: string, work: () => Promise<Result>) => {
      const running = flights.get(key);
      // The same key always means the same work, so the result has the right type.
      if (running) return running as Promise<Result>;
      // The work is registered before it begins, since it may itself call `run` or `isRunning` with its key.
      const flight = Promise.resolve()
        .then(work)
        .finally(() => flights.delete(key));
      flights.set(key, flight);
      return flight;
    },
  };
};

/** Runs work that belongs to an account and its save. After a change of either, nobody joins the earlier work. */
export const createContextSingleFlight = () => {
  const flights = createConcurrentCallDeduplicator();
  return <Result>(context: RequestContext, work: () => Promise<Result>): Promise<Result> =>
    flights.run(JSON.stringify(context), work);
};
