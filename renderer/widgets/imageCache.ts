/** The browser keeps each picture that it has shown, until it is told that they are done with. */
let queued = false;

/** Once for all layers that go in the same moment. */
export const releaseUnusedImageCache = (): void => {
  if (queued) return;
  queued = true;
  queueMicrotask(() => {
    queued = false;
    window.appAPI.clearUnusedImageCache();
  });
};
