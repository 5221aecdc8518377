/** One click too many would press what an earlier one has put in its place, such as the answer to a question. */
import { readLastOpening } from '../widgets/layers.ts';

/** So long after a first click those in its place are one wish with it. Nor does anybody answer sooner what has just opened. */
const QUICK_MS = 500;
/** Of two taps on a touch pad the second is rarely at the very point of the first. */
const ONE_PLACE_PX = 12;

interface Press {
  /** Milliseconds, as events count them. */
  readonly at: number;
  readonly x: number;
  readonly y: number;
  /** What is pressed, if it is a button, and what it says. */
  readonly button: object | null;
  readonly words: string;
}

/** Gives the first press of the wish to which this one belongs: itself, when it is a new one. */
export const findFirstPress = (first: Press | null, press: Press, openedAt: number): Press => {
  const isSamePlace = first !== null && Math.hypot(press.x - first.x, press.y - first.y) <= ONE_PLACE_PX;
  const isSoon = first !== null && press.at - Math.max(first.at, openedAt) < QUICK_MS;
  return isSamePlace && isSoon ? first : press;
};

/** The button that was meant may be pressed as often as one likes. An arrow or a number in it may change meanwhile. */
export const isMeant = (first: Press, { button, words }: Pick<Press, 'button' | 'words'>): boolean => {
  const letters = (text: string) => text.replace(/\P{L}/gu, '');
  return button === first.button && letters(words) === letters(first.words);
};

const findButton = ({ target }: Event): Pick<Press, 'button' | 'words'> => {
  const button = target instanceof Element ? target.closest('button') : null;
  return { button, words: button?.textContent ?? '' };
};

export const dropStrayClicks = (signal: AbortSignal): void => {
  let first: Press | null = null;
  let isFurther = false;
  // A locked button hears of no click, but of this.
  const follow = (event: PointerEvent): void => {
    const press = { at: event.timeStamp, x: event.x, y: event.y, ...findButton(event) };
    const before = first;
    first = findFirstPress(before, press, readLastOpening());
    isFurther = first === before;
  };
  const drop = (event: MouseEvent): void => {
    const pressed = findButton(event);
    // The keyboard's clicks have no detail. Beside a dialog a press closes it.
    const isStray = pressed.button ? event.type === 'click' && event.detail > 0 : event.target instanceof HTMLDialogElement;
    if (!isFurther || !isStray || !first || (pressed.button && isMeant(first, pressed))) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('pointerdown', follow, { signal, capture: true });
  window.addEventListener('mousedown', drop, { signal, capture: true });
  window.addEventListener('click', drop, { signal, capture: true });
};
