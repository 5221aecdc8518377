/** Videos are expensive: this one is loaded only while it can be seen. */
import { followAttention, isSeen, isWatched } from '../attention.ts';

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
  const play = () => {
    const current = ++generation;
    video.play().catch(() => {
      // To release or pause a video refuses its pending start, too.
      if (generation === current) fail();
    });
  };
  const attach = () => {
    isAttached = true;
    video.muted = true;
    video.src = source;
    if (isWatched()) play();
  };
  /** Behind the simulator it stands still, even on a second screen: a flight needs the frames more. */
  const rest = () => {
    generation++;
    video.pause();
  };
  const sync = () => {
    if (!isPageShown || !isSeen() || !isOnScreen) release();
    else if (!isAttached) attach();
    else if (!isWatched()) rest();
    else play();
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
    unfollow();
    observer.disconnect();
    release();
  };

  video.addEventListener('error', () => isAttached && fail(), { signal });
  window.addEventListener('pagehide', setPageShown(false), { signal });
  window.addEventListener('pageshow', setPageShown(true), { signal });
  const unfollow = followAttention(sync);
  observer.observe(video);
  return end;
};
