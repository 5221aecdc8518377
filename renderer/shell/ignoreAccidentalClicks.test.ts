import { expect, test } from 'vitest';
import { findFirstOfRapidClicks, isIntendedPress } from './ignoreAccidentalClicks.ts';

interface Button {
  readonly button: object;
  readonly words: string;
}
const never = Number.NEGATIVE_INFINITY;

/**
 * Simulates clicks in one place. `gaps` are the milliseconds between the clicks, `look` returns the button that is there, and
 * `press` is called for each click that counts.
 */
const click = (gaps: readonly number[], look: (at: number) => Button, press: (at: number) => void, openedAt = never): void => {
  let first: Parameters<typeof findFirstOfRapidClicks>[0] = null;
  let at = 0;
  for (const gap of [0, ...gaps]) {
    at += gap;
    const one = { at, x: Math.random() * 6, y: Math.random() * 6, ...look(at) };
    first = findFirstOfRapidClicks(first, one, openedAt <= at ? openedAt : never);
    if (first === one || isIntendedPress(first, one)) press(at);
  }
};

/** Clicks on a button that first asks for confirmation, and then buys. Returns the time of the purchase, if there was one. */
const buy = (gaps: readonly number[]): number | undefined => {
  const button = {};
  const pressed: number[] = [];
  click(
    gaps,
    () => ({ button, words: pressed.length === 1 ? 'Confirm?' : 'Buy' }),
    (at) => void pressed.push(at),
  );
  return pressed[1];
};

test("a double click on a button opens its confirmation question, but doesn't answer the question", () => {
  for (let gap = 20; gap < 2000; gap += 7) {
    expect(buy([gap]), `${gap} ms`).toBe(gap < 500 ? undefined : gap);
    expect(buy(Array(40).fill(gap)), `${gap} ms`).toBeLessThan(500 + gap);
  }
});

test("impatient clicks don't answer a question that has only just opened below the pointer", () => {
  const [order, answer] = [{}, {}];
  const answered: number[] = [];
  const look = (at: number) => ({ button: at < 600 ? order : answer, words: '' });
  click([350, 350, 350, 350], look, (at) => void (at >= 600 && answered.push(at)), 600);
  expect(answered).toEqual([1400]);
});

test.each([
  ['close to the first click', 9, false],
  ['at another place', 30, true],
])('a second click shortly after the first counts only if it is at another position (%s)', (_, x, isNew) => {
  const press = { at: 0, x: 0, y: 0, button: {}, words: '' };
  const next = { ...press, at: 200, button: {}, x };
  expect(findFirstOfRapidClicks(press, next, never) === next).toBe(isNew);
});

test.each([
  ['Name ▲', 'Name ▼', true],
  ['Pay $1,000', 'Pay $2,000', true],
  ['Buy', 'Confirm?', false],
])('a button that said “%s” and now says “%s” counts as the same button: %s', (before, after, isSame) => {
  const button = {};
  expect(isIntendedPress({ at: 0, x: 0, y: 0, button, words: before }, { button, words: after })).toBe(isSame);
});
