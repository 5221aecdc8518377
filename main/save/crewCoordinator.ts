/** One queue for everything that decides who flies which aircraft. */
import { AsyncResource } from 'node:async_hooks';

export interface MissionCrewCoordinator {
  /** Begins once all earlier work has ended, well or not. Gives the work's own result or failure. */
  run<Result>(work: () => Result | Promise<Result>): Promise<Result>;
}

/** Work that has nothing before it is begun at once: the page may read the save with its very next message. */
export const createMissionCrewCoordinator = (): MissionCrewCoordinator => {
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
        // The end of other work may start it, which can be that of an earlier account.
        waiting.push(AsyncResource.bind(begin));
        goOn();
      }),
  };
};
