/** Keeps a list of the dialogs and menus that lie over the screen. When the player goes back, only the uppermost is closed. */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';

export type GoBackKeyOrButton = 'Escape' | 'Backspace' | 'mouse';

interface Layer {
  readonly element: Pick<HTMLElement, 'checkVisibility'>;
  readonly leave: () => void;
}

/** The open dialogs and menus, in the order in which they were opened. */
const layers: Layer[] = [];

type LeaveScreen = (input: GoBackKeyOrButton) => void;

let leaveScreen: LeaveScreen | null = null;

let lastOpening = Number.NEGATIVE_INFINITY;
/**
 * Returns the time at which a dialog or menu was last opened, in milliseconds like the `timeStamp` of events. Clicks right after
 * that time can be ignored.
 */
export const readLastLayerOpeningTime = (): number => lastOpening;

/** Adds a dialog or menu above all others. Returns the function that removes it from the list. */
export const addLayer = (layer: Layer): (() => void) => {
  layers.push(layer);
  lastOpening = performance.now();
  return () => void layers.splice(layers.indexOf(layer), 1);
};

export const handleGoBackInput = (input: GoBackKeyOrButton): void => {
  // Only visible layers count. Others might be open on a screen that is hidden behind this one.
  const uppermost = layers.findLast(({ element }) => element.checkVisibility());
  if (uppermost) uppermost.leave();
  else leaveScreen?.(input);
};

/**
 * Registers a dialog or menu that lies over a screen while `isOpen` is true. `leave` is called when the player goes back, and is
 * allowed to do nothing.
 */
export const useLayer = (place: RefObject<HTMLElement | null>, leave: () => void, isOpen = true): void => {
  const onLeave = useEffectEvent(leave);
  useLayoutEffect(() => {
    const element = place.current;
    return isOpen && element ? addLayer({ element, leave: () => onLeave() }) : undefined;
  }, [place, isOpen]);
};

/** Registers what happens when the player goes back while no dialog or menu lies over the screen. */
export const useBackHandler = (leave: LeaveScreen): void => {
  const onLeave = useEffectEvent(leave);
  useEffect(() => {
    const own: LeaveScreen = (input) => onLeave(input);
    leaveScreen = own;
    return () => {
      if (leaveScreen === own) leaveScreen = null;
    };
  }, []);
};
