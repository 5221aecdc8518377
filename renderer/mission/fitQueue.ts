/** A hidden map has no size to fit anything into: the newest wish waits until it shows. */
export const createDeferredFitBoundsQueue = () => {
  let waiting: (() => void) | null = null;
  return {
    runOrDefer: (isVisible: boolean, fit: () => void): void => {
      if (isVisible) fit();
      else waiting = fit;
    },
    flush: (): void => {
      const fit = waiting;
      waiting = null;
      fit?.();
    },
    hasPending: (): boolean => waiting !== null,
  };
};
