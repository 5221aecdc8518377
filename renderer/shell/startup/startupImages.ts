/** Waits until every picture of the first screen can be painted, so that the screen appears whole. */

interface Tracked {
  /** The image's `src`, `srcset` and `sizes`. */
  readonly source: string;
  readonly listeners: AbortController;
  isReady: boolean;
}

const attributes = ['src', 'srcset', 'sizes'];
const readSource = (image: HTMLImageElement): string => attributes.map((name) => image.getAttribute(name) ?? '').join('\n');

export const waitForStartupImages = (
  root: HTMLElement,
  signal: AbortSignal,
  onProgress?: (ready: number, total: number) => void,
): Promise<void> =>
  new Promise((resolve, reject) => {
    const tracked = new Map<HTMLImageElement, Tracked>();
    let reported = '';

    const end = (settle: () => void): void => {
      watcher.disconnect();
      signal.removeEventListener('abort', abort);
      for (const { listeners } of tracked.values()) listeners.abort();
      tracked.clear();
      settle();
    };
    const abort = () => end(() => reject(new DOMException('Startup disposed', 'AbortError')));
    const fail = () => end(() => reject(new Error('STARTUP_IMAGE_FAILED')));

    const examine = async (image: HTMLImageElement, entry: Tracked): Promise<void> => {
      const isCurrent = () => tracked.get(image) === entry;
      if (!isCurrent()) return;
      if (image.naturalWidth === 0) return fail();
      try {
        await image.decode();
      } catch {
        // `decode` also fails if the image's source has changed meanwhile. That is no error: the new source is examined, too.
        if (isCurrent() && readSource(image) === entry.source) fail();
        return;
      }
      if (!isCurrent()) return;
      entry.isReady = true;
      scan();
    };

    const track = (image: HTMLImageElement): void => {
      const source = readSource(image);
      const known = tracked.get(image);
      if (known?.source === source) return;
      known?.listeners.abort();
      const entry: Tracked = { source, listeners: new AbortController(), isReady: false };
      tracked.set(image, entry);
      if (image.complete) {
        queueMicrotask(() => examine(image, entry));
        return;
      }
      const { signal: listening } = entry.listeners;
      image.addEventListener('load', () => examine(image, entry), { signal: listening });
      image.addEventListener('error', fail, { signal: listening });
    };

    const scan = (): void => {
      const images = new Set(root.querySelectorAll('img'));
      for (const [image, { listeners }] of tracked) {
        if (images.has(image)) continue;
        listeners.abort();
        tracked.delete(image);
      }
      images.forEach(track);
      const ready = [...tracked.values()].filter(({ isReady }) => isReady).length;
      if (reported !== `${ready}/${tracked.size}`) {
        reported = `${ready}/${tracked.size}`;
        onProgress?.(ready, tracked.size);
      }
      if (ready === tracked.size) end(resolve);
    };

    const watcher = new MutationObserver(scan);
    if (signal.aborted) return abort();
    signal.addEventListener('abort', abort);
    watcher.observe(root, { subtree: true, childList: true, attributes: true, attributeFilter: attributes });
    scan();
  });
