/** Puts all work that decides who flies which aircraft into one queue, so that no two changes overlap. */
import { AsyncResource } from 'node:async_hooks';

export interface CrewChangeQueue {
  /**
   * Begins the work once all earlier work has ended, successfully or not. Returns the result of `work`, or fails with its error.
   */
  run<Result>(work: () => Result | Promise<Result>): Promise<Result>;
}

/**
 * Work that is added to an empty queue begins at once, so that the page's very next message already finds the result in the save.
 */
export const createMissionCrewCoordinator = (): CrewChangeQueue => {
  const waiting: (() => void)[] = [];
  let isBusy = false;

  const goOn = (): void => {
    while (!isBusy) {
      const next = waiting.shift();
      if (!next) return;
      next();
    }
  };
  const free = (): void => {
    isBusy = false;
    goOn();
  };

  return {
    run: (work) =>
      new Promise((resolve, reject) => {
        const begin = (): void => {
          isBusy = true;
          try {
            const result = work();
            if (result instanceof Promise) {
              result.then(resolve, reject).finally(free);
              return;
            }
            resolve(result);
          } catch (error) {
            reject(error);
          }
          isBusy = false;
        };
        // This work might have to wait for another account's work. Thanks to `bind`, it still runs for the account that added it.
        waiting.push(AsyncResource.bind(begin));
        goOn();
      }),
  };
};
