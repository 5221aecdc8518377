/** Loads a video only while it can be seen, since videos cost much computing power. */
import { isWindowFocused, isWindowVisible, onWindowVisibilityOrFocusChange } from '../attention.ts';

/**
 * Plays the video while it can be seen and the game's window has the focus. Returns the function that unloads the video for good.
 * `onFailure` is called at most once.
 */
export const playVideoWhileSeen = (video: HTMLVideoElement, source: string, onFailure: () => void): (() => void) => {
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
      // If the video has been paused or unloaded meanwhile, its start fails, too. That isn't reported.
      if (generation === current) fail();
    });
  };
  const attach = () => {
    isAttached = true;
    video.muted = true;
    video.src = source;
    if (isWindowFocused()) play();
  };
  /** Pauses the video while another window has the focus, so that the simulator gets more computing power. */
  const rest = () => {
    generation++;
    video.pause();
  };
  const sync = () => {
    if (!isPageShown || !isWindowVisible() || !isOnScreen) release();
    else if (!isAttached) attach();
    else if (!isWindowFocused()) rest();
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
  const unfollow = onWindowVisibilityOrFocusChange(sync);
  observer.observe(video);
  return end;
};
