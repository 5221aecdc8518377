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
    /** For a screen that has to wait until the map shows the right part. */
    hasPending: (): boolean => waiting !== null,
  };
};
