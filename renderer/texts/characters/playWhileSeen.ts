/** Videos are expensive: this one is loaded only while it can be seen. */

/** Answers how to end it for good. `onFailure` comes at most once. */
export const playWhileSeen = (video: HTMLVideoElement, source: string, onFailure: () => void): (() => void) => {
  const listening = new AbortController();
  const { signal } = listening;
  let isAttached = false;
  let generation = 0;
  let isPageShown = true;

  const release = () => {
    if (!isAttached) return;
    isAttached = false;
    generation++;
    video.pause();
    video.removeAttribute('src');
    // Frees the decoder, and shows the poster again.
    video.load();
  };
  const fail = () => {
    end();
    onFailure();
  };
  const attach = () => {
    isAttached = true;
    const current = ++generation;
    video.muted = true;
    video.src = source;
    video.play().catch(() => {
      // To release a video refuses its pending start, too.
      if (generation === current) fail();
    });
  };
  const sync = () => {
    if (!isPageShown || document.hidden || !isOnScreen) release();
    else if (!isAttached) attach();
  };
  const setPageShown = (isShown: boolean) => () => {
    isPageShown = isShown;
    sync();
  };

  let isOnScreen = false;
  const observer = new IntersectionObserver((reports) => {
    isOnScreen = reports.at(-1)?.isIntersecting ?? isOnScreen;
    sync();
  });
  const end = () => {
    listening.abort();
    observer.disconnect();
    release();
  };

  video.addEventListener('error', () => isAttached && fail(), { signal });
  document.addEventListener('visibilitychange', sync, { signal });
  window.addEventListener('pagehide', setPageShown(false), { signal });
  window.addEventListener('pageshow', setPageShown(true), { signal });
  observer.observe(video);
  return end;
};
