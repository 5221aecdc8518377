/** Keys and buttons that mean the same wherever the player is. */
import { type BackInput, goBackBy } from '../widgets/layers.ts';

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

/** Clicks that follow each other as fast, in one place, are one wish. The browser itself counts no more than three of them. */
const QUICK_MS = 500;
const ONE_PLACE_PX = 4;

const findButton = ({ target }: Event) => {
  const button = target instanceof Element ? target.closest('button') : null;
  return { button, words: button?.textContent };
};

/** One click too many would press what an earlier one has put in its place, such as the answer to a question. */
const dropStrayClicks = (signal: AbortSignal): void => {
  let last = { timeStamp: Number.NEGATIVE_INFINITY, x: 0, y: 0 };
  let isFurther = false;
  let meant: ReturnType<typeof findButton> = { button: null, words: undefined };
  // A locked button hears of no click, but of this.
  const follow = (event: PointerEvent): void => {
    const { timeStamp, x, y } = event;
    isFurther = timeStamp - last.timeStamp < QUICK_MS && Math.hypot(x - last.x, y - last.y) <= ONE_PLACE_PX;
    if (!isFurther) meant = findButton(event);
    last = { timeStamp, x, y };
  };
  const drop = (event: MouseEvent): void => {
    const { button, words } = findButton(event);
    const isMeant = button === null || (button === meant.button && words === meant.words);
    // The keyboard's clicks have no detail.
    if (!isFurther || event.detail === 0 || isMeant) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('pointerdown', follow, { signal, capture: true });
  window.addEventListener('click', drop, { signal, capture: true });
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
