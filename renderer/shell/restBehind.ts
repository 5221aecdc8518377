/** While the player looks at the simulator, nothing here moves for its own sake: that would cost the flight frames. */

/** A wheel that stands still would look like a program that does. */
const tellsOfWork = (animation: Animation): boolean => animation instanceof CSSAnimation && animation.animationName === 'turn';

const isIdleMotion = (animation: Animation): boolean =>
  animation.effect?.getTiming().iterations === Number.POSITIVE_INFINITY && !tellsOfWork(animation);

/** Gives the function that ends it. */
export const initRestBehind = (): (() => void) => {
  const resting = new Set<Animation>();
  const rest = (animations: readonly Animation[]): void => {
    if (document.hasFocus()) return;
    for (const animation of animations) {
      if (animation.playState !== 'running' || !isIdleMotion(animation)) continue;
      animation.pause();
      resting.add(animation);
    }
  };
  const wake = (): void => {
    // One whose element has gone meanwhile is idle, and would run for nobody.
    for (const animation of resting) if (animation.playState === 'paused') animation.play();
    resting.clear();
  };

  const listening = new AbortController();
  const { signal } = listening;
  window.addEventListener('blur', () => rest(document.getAnimations()), { signal });
  window.addEventListener('focus', wake, { signal });
  // A screen may change behind the simulator, too.
  document.addEventListener('animationstart', ({ target }) => rest((target as Element).getAnimations({ subtree: true })), {
    signal,
  });
  return () => {
    listening.abort();
    wake();
  };
};
