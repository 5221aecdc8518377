/** Keys and buttons that mean the same wherever the player is. */
import { type BackInput, goBackBy } from '../widgets/layers.ts';
import { dropStrayClicks } from './strayClicks.ts';

const MOUSE_BACK = 3;

const takesText = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.matches('input:not([type="checkbox"], [type="range"]), textarea'));

const findBackInput = ({ key, target }: KeyboardEvent): BackInput | null => {
  if (key === 'Escape') return key;
  return key === 'Backspace' && !takesText(target) ? key : null;
};

const onKeyDown = (event: KeyboardEvent): void => {
  // Then the key belongs to the word that is being composed.
  if (event.isComposing) return;
  const input = findBackInput(event);
  if (!input) return;
  // The browser would close a dialog by itself, asked or not.
  event.preventDefault();
  if (!event.repeat) goBackBy(input);
};

const onMouseUp = (event: MouseEvent): void => {
  if (event.button !== MOUSE_BACK) return;
  event.preventDefault();
  goBackBy('mouse');
};

/** What Enter has opened or brought back has the focus, and would be pressed by the same stroke. */
const dropHeldEnter = (event: KeyboardEvent): void => {
  const { key, repeat, isComposing, target } = event;
  if (key !== 'Enter' || !repeat || isComposing || target instanceof HTMLTextAreaElement) return;
  event.preventDefault();
  event.stopPropagation();
};

/** Gives the function that ends it. */
export const initPageInputs = (): (() => void) => {
  const listening = new AbortController();
  const { signal } = listening;
  window.addEventListener('keydown', dropHeldEnter, { signal, capture: true });
  window.addEventListener('keydown', onKeyDown, { signal });
  window.addEventListener('mouseup', onMouseUp, { signal });
  dropStrayClicks(signal);
  return () => listening.abort();
};
