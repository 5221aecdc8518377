/** Pauses endless animations while the player looks at the simulator. Otherwise they would lower the simulator's frame rate. */
import { isWindowFocused, onWindowVisibilityOrFocusChange } from '../attention.ts';

/** Whether the animation is the spinner that means "please wait". If the spinner stood still, the program would seem to hang. */
const tellsOfWork = (animation: Animation): boolean => animation instanceof CSSAnimation && animation.animationName === 'turn';

/** The id of the animation that moves an aircraft over a map for half a minute. */
export const MAP_AIRCRAFT_ANIMATION_ID = 'glide';

const isIdleMotion = (animation: Animation): boolean =>
  animation.id === MAP_AIRCRAFT_ANIMATION_ID ||
  (animation.effect?.getTiming().iterations === Number.POSITIVE_INFINITY && !tellsOfWork(animation));

/**
 * Animates an element without end. Returns the function that stops this. An animation in a style sheet would cost more, because
 * React would receive an event after each round of the animation.
 */
export const moveForever = (element: Element, frames: Keyframe[], timing: KeyframeAnimationOptions): (() => void) => {
  const motion = element.animate(frames, { ...timing, iterations: Number.POSITIVE_INFINITY });
  if (!isWindowFocused()) motion.pause();
  return () => motion.cancel();
};

/** Pauses animations whenever the player looks at another window. Returns the function that stops this. */
export const initAnimationPause = (): (() => void) => {
  const rest = (animations: readonly Animation[]): void => {
    if (isWindowFocused()) return;
    for (const animation of animations) {
      if (isIdleMotion(animation)) animation.pause();
    }
  };
  const wake = (): void => {
    for (const animation of document.getAnimations()) {
      if (animation.playState === 'paused' && isIdleMotion(animation)) animation.play();
    }
  };

  const unfollow = onWindowVisibilityOrFocusChange(() => (isWindowFocused() ? wake() : rest(document.getAnimations())));
  // Pauses the animations that begin while the player looks at another window.
  const restNew = ({ target }: Event) => rest((target as Element).getAnimations({ subtree: true }));
  document.addEventListener('animationstart', restNew);
  return () => {
    unfollow();
    document.removeEventListener('animationstart', restNew);
    wake();
  };
};
