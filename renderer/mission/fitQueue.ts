/** A hidden map has no size to fit anything into: the newest wish waits until it shows. */
export const createDeferredFitBoundsQueue = () => {
  let waiting: (() => void) | null = null;
  return {
    runOrDefer: (isVisible: boolean, run: () => void): void => {
      if (isVisible) run();
      else waiting = run;
    },
    flush: (): void => {
      const run = waiting;
      waiting = null;
      run?.();
    },
    hasPending: (): boolean => waiting !== null,
  };
};
