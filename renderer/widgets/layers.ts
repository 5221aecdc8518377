/** What lies over the screen: dialogs, and what opens beside a button or on a map. The way back leaves the uppermost alone. */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';

export type BackInput = 'Escape' | 'Backspace' | 'mouse';

interface Layer {
  readonly element: Pick<HTMLElement, 'checkVisibility'>;
  readonly leave: () => void;
}

/** In the order in which they were opened. */
const layers: Layer[] = [];

type LeaveScreen = (input: BackInput) => void;

let leaveScreen: LeaveScreen | null = null;

let lastOpening = Number.NEGATIVE_INFINITY;
/** In milliseconds, as events count them. */
export const readLastOpening = (): number => lastOpening;

/** Gives the function that takes it away again. */
export const addLayer = (layer: Layer): (() => void) => {
  layers.push(layer);
  lastOpening = performance.now();
  return () => void layers.splice(layers.indexOf(layer), 1);
};

export const goBackBy = (input: BackInput): void => {
  // A screen that stands hidden behind the others may have left something open.
  const uppermost = layers.findLast(({ element }) => element.checkVisibility());
  if (uppermost) uppermost.leave();
  else leaveScreen?.(input);
};

/** For what lies over a screen, while it `isOpen`. One that can't be left now does nothing in `leave`. */
export const useLayer = (place: RefObject<HTMLElement | null>, leave: () => void, isOpen = true): void => {
  const onLeave = useEffectEvent(leave);
  useLayoutEffect(() => {
    const element = place.current;
    return isOpen && element ? addLayer({ element, leave: () => onLeave() }) : undefined;
  }, [place, isOpen]);
};

/** For what fills the window: the way back where nothing lies over it. */
export const useWayBack = (leave: LeaveScreen): void => {
  const onLeave = useEffectEvent(leave);
  useEffect(() => {
    const own: LeaveScreen = (input) => onLeave(input);
    leaveScreen = own;
    return () => {
      if (leaveScreen === own) leaveScreen = null;
    };
  }, []);
};
