/**
 * Ignores the surplus clicks of an impatient player, and also surplus presses of Enter and Space. They would hit what an earlier
 * one has just opened, such as the answer to a question.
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
  const follow = (event: PointerEvent | KeyboardEvent, x: number, y: number): void => {
    const press = { at: event.timeStamp, x, y, ...findButton(event) };
    const before = first;
    first = findFirstOfRapidClicks(before, press, readLastLayerOpeningTime());
    isFurther = first === before;
  };
  const drop = (event: Event): void => {
    event.preventDefault();
    event.stopPropagation();
  };
  const dropSurplusClick = (event: MouseEvent): void => {
    const pressed = findButton(event);
    // Clicks made with the keyboard have no `detail`: `dropSurplusKey` decides about them. A surplus click beside a dialog is
    // ignored, too, because it would close the dialog.
    const isStray = pressed.button ? event.type === 'click' && event.detail > 0 : event.target instanceof HTMLDialogElement;
    if (!isFurther || !isStray || !first || (pressed.button && isIntendedPress(first, pressed))) return;
    drop(event);
  };
  const dropSurplusKey = (event: KeyboardEvent): void => {
    if (event.key === 'Enter' || event.key === ' ') {
      // These keys press whatever has the focus, so all their presses count as one place.
      follow(event, 0, 0);
      if (isFurther && first && !isIntendedPress(first, findButton(event))) drop(event);
    } else {
      // Whoever uses another key in between, such as Tab, has chosen what to press next.
      first = null;
    }
  };
  // This listens to `pointerdown`, because a disabled button gets no `click`.
  window.addEventListener('pointerdown', (event) => follow(event, event.x, event.y), { signal, capture: true });
  window.addEventListener('mousedown', dropSurplusClick, { signal, capture: true });
  window.addEventListener('click', dropSurplusClick, { signal, capture: true });
  window.addEventListener('keydown', dropSurplusKey, { signal, capture: true });
};
