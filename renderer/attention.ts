/**
 * Tells whether the player is looking at the game, so that animations can pause. The simulator beside the game needs every
 * processor core.
 */
import { combineCleanups } from './combineCleanups.ts';

/** False when the window is minimised, or covered completely by others. */
export const isWindowVisible = (): boolean => !document.hidden;

/**
 * Whether the window can be seen and has the focus. Without the focus, the player can still read the game on a second screen, but
 * decorative animations pause.
 */
export const isWindowFocused = (): boolean => isWindowVisible() && document.hasFocus();

/** Calls `react` whenever `isWindowVisible` or `isWindowFocused` might have changed. Returns the function that stops this. */
export const onWindowVisibilityOrFocusChange = (react: () => void): (() => void) => {
  const listening = new AbortController();
  const { signal } = listening;
  document.addEventListener('visibilitychange', react, { signal });
  for (const change of ['blur', 'focus']) window.addEventListener(change, react, { signal });
  return () => listening.abort();
};

/**
 * Calls `draw` at this interval while the window can be seen, and at once when it can be seen again. Returns the function that
 * stops this.
 */
export const redrawPeriodicallyWhileSeen = (intervalMs: number, draw: () => void): (() => void) => {
  let timer = isWindowVisible() ? setInterval(draw, intervalMs) : undefined;
  const rest = () => {
    clearInterval(timer);
    timer = undefined;
  };
  const follow = () => {
    if (!isWindowVisible()) rest();
    else if (timer === undefined) {
      timer = setInterval(draw, intervalMs);
      draw();
    }
  };
  const unfollow = onWindowVisibilityOrFocusChange(follow);
  return () => {
    unfollow();
    rest();
  };
};

/** Like `redrawPeriodicallyWhileSeen`, but also draws now. */
export const drawWhileSeen = (intervalMs: number, draw: () => void): (() => void) => {
  if (isWindowVisible()) draw();
  return redrawPeriodicallyWhileSeen(intervalMs, draw);
};

/**
 * Draws now and after each change while the window can be seen, but no more often than every `shortestMs`. Returns the function
 * that stops this.
 */
export const redrawOnChanges = (
  shortestMs: number,
  draw: () => void,
  changes: readonly ((react: () => void) => () => void)[],
): (() => void) => {
  let pause: ReturnType<typeof setTimeout> | undefined;
  let isBehind = true;
  const follow = () => {
    if (!isBehind || pause !== undefined || !isWindowVisible()) return;
    isBehind = false;
    pause = setTimeout(goOn, shortestMs);
    draw();
  };
  const goOn = () => {
    pause = undefined;
    follow();
  };
  const react = () => {
    isBehind = true;
    // The drawing waits until the code that makes the change has finished. Otherwise an error in the drawing would interrupt that
    // code.
    if (isWindowVisible()) pause ??= setTimeout(goOn);
  };
  const ends = [onWindowVisibilityOrFocusChange(follow), ...changes.map((listen) => listen(react))];
  follow();
  return combineCleanups([...ends, () => clearTimeout(pause)]);
};

/** Calls `run` after the next paint. While the window can't be seen, the page isn't painted, so `run` doesn't wait for that. */
export const afterPaint = (run: () => void): void => {
  const go = () => {
    cancelAnimationFrame(frame);
    unfollow();
    setTimeout(run);
  };
  const frame = requestAnimationFrame(go);
  const unfollow = onWindowVisibilityOrFocusChange(() => isWindowVisible() || go());
  if (!isWindowVisible()) go();
};
