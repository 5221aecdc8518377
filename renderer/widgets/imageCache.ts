/** Makes the browser release pictures that are no longer shown. Otherwise it would keep them all. */
let queued = false;

/** Releases the pictures only once, even if this function is called several times in the same moment. */
export const releaseUnusedImageCache = (): void => {
  if (queued) return;
  queued = true;
  queueMicrotask(() => {
    queued = false;
    window.appAPI.clearUnusedImageCache();
  });
};
