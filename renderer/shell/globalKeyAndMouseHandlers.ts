/** Handles the keys and mouse buttons that mean the same on every screen. */
import { type GoBackKeyOrButton, handleGoBackInput } from '../widgets/layers.ts';
import { ignoreAccidentalClicks } from './ignoreAccidentalClicks.ts';

const MOUSE_BACK = 3;

const takesText = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.matches('input:not([type="checkbox"], [type="range"]), textarea'));

const findBackInput = ({ key, target }: KeyboardEvent): GoBackKeyOrButton | null => {
  if (key === 'Escape') return key;
  return key === 'Backspace' && !takesText(target) ? key : null;
};

const onKeyDown = (event: KeyboardEvent): void => {
  // While a character is being composed, as in Korean or Japanese, the key belongs to the input method.
  if (event.isComposing) return;
  const input = findBackInput(event);
  if (!input) return;
  // Without this, the browser would close a dialog by itself, even one that must stay open.
  event.preventDefault();
  if (!event.repeat) handleGoBackInput(input);
};

const onMouseUp = (event: MouseEvent): void => {
  if (event.button !== MOUSE_BACK) return;
  event.preventDefault();
  handleGoBackInput('mouse');
};

/** Ignores an Enter key that is held down. Otherwise it would also press the button that gets the focus next. */
const dropHeldEnter = (event: KeyboardEvent): void => {
  const { key, repeat, isComposing, target } = event;
  if (key !== 'Enter' || !repeat || isComposing || target instanceof HTMLTextAreaElement) return;
  event.preventDefault();
  event.stopPropagation();
};

/** Starts handling keys and mouse buttons. Returns the function that stops this. */
export const initKeysAndMouse = (): (() => void) => {
  const listening = new AbortController();
  const { signal } = listening;
  window.addEventListener('keydown', dropHeldEnter, { signal, capture: true });
  window.addEventListener('keydown', onKeyDown, { signal });
  window.addEventListener('mouseup', onMouseUp, { signal });
  ignoreAccidentalClicks(signal);
  return () => listening.abort();
};
