/** A hidden map has no size, so a route can't be fitted into it. This queue keeps the latest attempt until the map is shown. */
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
    /** Whether an attempt is still waiting for the map to be shown. */
    hasPending: (): boolean => waiting !== null,
  };
};
