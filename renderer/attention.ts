/** Whether anybody looks at the game. Whatever moves asks here: the simulator beside it needs every core. */

/** False: minimised, or other windows cover all of it. */
export const isSeen = (): boolean => !document.hidden;

/** False behind the simulator too. On a second screen the player still reads there, but nothing moves for its own sake. */
export const isWatched = (): boolean => isSeen() && document.hasFocus();

/** At each change of either. Gives the function that ends it. */
export const followAttention = (react: () => void): (() => void) => {
  const listening = new AbortController();
  const { signal } = listening;
  document.addEventListener('visibilitychange', react, { signal });
  for (const change of ['blur', 'focus']) window.addEventListener(change, react, { signal });
  return () => listening.abort();
};

/** Draws again at this interval, and at once when somebody comes back, while he sees it. Gives the function that ends it. */
export const redrawWhileSeen = (intervalMs: number, draw: () => void): (() => void) => {
  let timer = isSeen() ? setInterval(draw, intervalMs) : undefined;
  const rest = () => {
    clearInterval(timer);
    timer = undefined;
  };
  const follow = () => {
    if (!isSeen()) rest();
    else if (timer === undefined) {
      timer = setInterval(draw, intervalMs);
      draw();
    }
  };
  const unfollow = followAttention(follow);
  return () => {
    unfollow();
    rest();
  };
};

/** The same from the first drawing on. */
export const drawWhileSeen = (intervalMs: number, draw: () => void): (() => void) => {
  if (isSeen()) draw();
  return redrawWhileSeen(intervalMs, draw);
};

/** Draws at once and after changes, while somebody sees it, but no more often than this. Gives the function that ends it. */
export const drawChanges = (
  shortestMs: number,
  draw: () => void,
  changes: readonly ((react: () => void) => () => void)[],
): (() => void) => {
  let pause: ReturnType<typeof setTimeout> | undefined;
  let isBehind = true;
  const follow = () => {
    if (!isBehind || pause !== undefined || !isSeen()) return;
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
    // Not within the change: whoever makes it hasn't finished yet, and no map may fail him.
    if (isSeen()) pause ??= setTimeout(goOn);
  };
  const ends = [followAttention(follow), ...changes.map((listen) => listen(react))];
  follow();
  return () => {
    for (const end of ends) end();
    clearTimeout(pause);
  };
};

/** Once the page as it stands is painted. Where nobody sees it, nothing ever is. */
export const afterPaint = (run: () => void): void => {
  const go = () => {
    cancelAnimationFrame(frame);
    unfollow();
    setTimeout(run);
  };
  const frame = requestAnimationFrame(go);
  const unfollow = followAttention(() => isSeen() || go());
  if (!isSeen()) go();
};
