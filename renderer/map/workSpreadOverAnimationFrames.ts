/** Spreads a large amount of work over several frames, so that the map keeps moving. */

interface Frames {
  readonly request: (callback: () => void) => number;
  readonly cancel: (handle: number) => void;
}

const windowFrames: Frames = {
  request: (callback) => requestAnimationFrame(callback),
  cancel: (handle) => cancelAnimationFrame(handle),
};

export const scheduleChunkedFrameWork = <Item>(
  items: readonly Item[],
  apply: (item: Item) => void,
  chunkSize: number,
  frames: Frames = windowFrames,
): { readonly cancel: () => void } => {
  let done = 0;
  let handle = 0;
  const work = (): void => {
    const chunk = items.slice(done, done + Math.max(1, chunkSize));
    done += chunk.length;
    if (done < items.length) handle = frames.request(work);
    for (const item of chunk) apply(item);
  };
  if (items.length > 0) handle = frames.request(work);
  return {
    cancel: () => {
      done = items.length;
      frames.cancel(handle);
    },
  };
};
