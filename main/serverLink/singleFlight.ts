/** Whoever asks for what is being done already gets the same answer. */
import type { RequestContext } from '../requestContext.ts';

export interface SingleFlight {
  run<Result>(key: string, work: () => Promise<Result>): Promise<Result>;
  isRunning(key: string): boolean;
}

export const createSingleFlight = (): SingleFlight => {
  const flights = new Map<string, Promise<unknown>>();
  return {
    isRunning: (key) => flights.has(key),
    run: <Result>(key: string, work: () => Promise<Result>) => {
      const running = flights.get(key);
      // One key stands for one piece of work, and so for one kind of result.
      if (running) return running as Promise<Result>;
      // Registered before the work begins: it may ask for itself.
      const flight = Promise.resolve()
        .then(work)
        .finally(() => flights.delete(key));
      flights.set(key, flight);
      return flight;
    },
  };
};

/** For work that belongs to an account and its save: after a change of either, it starts anew. */
export const createContextSingleFlight = () => {
  const flights = createSingleFlight();
  return <Result>(context: RequestContext, work: () => Promise<Result>): Promise<Result> =>
    flights.run(JSON.stringify(context), work);
};
