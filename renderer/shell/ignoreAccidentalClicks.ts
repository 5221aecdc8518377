/**
 * Ignores the surplus clicks of an impatient player. They would hit what an earlier click has just opened under the pointer, such
 * as the answer to a question.
 */
import { readLastLayerOpeningTime } from '../widgets/layers.ts';

/**
 * Clicks in one place belong to one series until this time has passed since the first click. When a dialog opens, the time starts
 * again, because the player first has to read the dialog.
 */
const QUICK_MS = 500;
/** Clicks within this distance count as one place, since two taps on a touchpad rarely hit the same point. */
const ONE_PLACE_PX = 12;

interface Press {
  /** When the button was pressed, in milliseconds like the `timeStamp` of events. */
  readonly at: number;
  readonly x: number;
  readonly y: number;
  /** The button that is pressed, or null. `words` is its text. */
  readonly button: object | null;
  readonly words: string;
}

/** Returns the first press of the series that this press belongs to. If it begins a new series, returns the press itself. */
export const findFirstOfRapidClicks = (first: Press | null, press: Press, openedAt: number): Press => {
  const isSamePlace = first !== null && Math.hypot(press.x - first.x, press.y - first.y) <= ONE_PLACE_PX;
  const isSoon = first !== null && press.at - Math.max(first.at, openedAt) < QUICK_MS;
  return isSamePlace && isSoon ? first : press;
};

/**
 * Whether the player presses the same button as at the beginning of the series. The arrows and numbers in its text can have
 * changed since, but not its words.
 */
export const isIntendedPress = (first: Press, { button, words }: Pick<Press, 'button' | 'words'>): boolean => {
  const letters = (text: string) => text.replace(/\P{L}/gu, '');
  return button === first.button && letters(words) === letters(first.words);
};

const findButton = ({ target }: Event): Pick<Press, 'button' | 'words'> => {
  const button = target instanceof Element ? target.closest('button') : null;
  return { button, words: button?.textContent ?? '' };
};

export const ignoreAccidentalClicks = (signal: AbortSignal): void => {
  let first: Press | null = null;
  let isFurther = false;
  // This listens to `pointerdown`, because a disabled button gets no `click`.
  const follow = (event: PointerEvent): void => {
    const press = { at: event.timeStamp, x: event.x, y: event.y, ...findButton(event) };
    const before = first;
    first = findFirstOfRapidClicks(before, press, readLastLayerOpeningTime());
    isFurther = first === before;
  };
  const drop = (event: MouseEvent): void => {
    const pressed = findButton(event);
    // Clicks made with the keyboard have no `detail`, and are never ignored. A surplus click beside a dialog is ignored, too,
    // because it would close the dialog.
    const isStray = pressed.button ? event.type === 'click' && event.detail > 0 : event.target instanceof HTMLDialogElement;
    if (!isFurther || !isStray || !first || (pressed.button && isIntendedPress(first, pressed))) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('pointerdown', follow, { signal, capture: true });
  window.addEventListener('mousedown', drop, { signal, capture: true });
  window.addEventListener('click', drop, { signal, capture: true });
};
