/** While the player looks at the simulator, nothing here moves for its own sake: that would cost the flight frames. */
import { followAttention, isWatched } from '../attention.ts';

/** A wheel that stands still would look like a program that does. */
const tellsOfWork = (animation: Animation): boolean => animation instanceof CSSAnimation && animation.animationName === 'turn';

/** An aircraft on its way over a map: half a minute each time. */
export const GLIDE = 'glide';

const isIdleMotion = (animation: Animation): boolean =>
  animation.id === GLIDE || (animation.effect?.getTiming().iterations === Number.POSITIVE_INFINITY && !tellsOfWork(animation));

/**
 * For many things that move: a style sheet's animation would wake the page after each round, since React listens for that.
 * Gives the function that ends it.
 */
export const moveForever = (element: Element, frames: Keyframe[], timing: KeyframeAnimationOptions): (() => void) => {
  const motion = element.animate(frames, { ...timing, iterations: Number.POSITIVE_INFINITY });
  if (!isWatched()) motion.pause();
  return () => motion.cancel();
};

/** Gives the function that ends it. */
export const initRestBehind = (): (() => void) => {
  const rest = (animations: readonly Animation[]): void => {
    if (isWatched()) return;
    for (const animation of animations) {
      if (isIdleMotion(animation)) animation.pause();
    }
  };
  const wake = (): void => {
    for (const animation of document.getAnimations()) {
      if (animation.playState === 'paused' && isIdleMotion(animation)) animation.play();
    }
  };

  const unfollow = followAttention(() => (isWatched() ? wake() : rest(document.getAnimations())));
  // A screen may change behind the simulator, too.
  const restNew = ({ target }: Event) => rest((target as Element).getAnimations({ subtree: true }));
  document.addEventListener('animationstart', restNew);
  return () => {
    unfollow();
    document.removeEventListener('animationstart', restNew);
    wake();
  };
};
