import { expect, test } from 'vitest';
import { findFirstPress, isMeant } from './strayClicks.ts';

interface Button {
  readonly button: object;
  readonly words: string;
}
const never = Number.NEGATIVE_INFINITY;

/** Clicks in one place, each so long after the one before. `look` says what lies there then, `press` what a click does. */
const click = (gaps: readonly number[], look: (at: number) => Button, press: (at: number) => void, openedAt = never): void => {
  let first: Parameters<typeof findFirstPress>[0] = null;
  let at = 0;
  for (const gap of [0, ...gaps]) {
    at += gap;
    const one = { at, x: Math.random() * 6, y: Math.random() * 6, ...look(at) };
    first = findFirstPress(first, one, openedAt <= at ? openedAt : never);
    if (first === one || isMeant(first, one)) press(at);
  }
};

/** When he has bought something, at a button that asks at the first click and acts at the second. */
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

test('a double click asks, and doesn’t answer; whoever clicks on at an even pace gets there, however fast he is', () => {
  for (let gap = 20; gap < 2000; gap += 7) {
    expect(buy([gap]), `${gap} ms`).toBe(gap < 500 ? undefined : gap);
    expect(buy(Array(40).fill(gap)), `${gap} ms`).toBeLessThan(500 + gap);
  }
});

test('whoever clicks impatiently doesn’t answer a question that has only just opened below his pointer', () => {
  const [order, answer] = [{}, {}];
  const answered: number[] = [];
  const look = (at: number) => ({ button: at < 600 ? order : answer, words: '' });
  click([350, 350, 350, 350], look, (at) => void (at >= 600 && answered.push(at)), 600);
  expect(answered).toEqual([1400]);
});

test.each([
  ['beside it, as of a trembling finger', 9, false],
  ['at another place', 30, true],
])('a quick press %s', (_, x, isNew) => {
  const press = { at: 0, x: 0, y: 0, button: {}, words: '' };
  const next = { ...press, at: 200, button: {}, x };
  expect(findFirstPress(press, next, never) === next).toBe(isNew);
});

test.each([
  ['Name ▲', 'Name ▼', true],
  ['Pay $1,000', 'Pay $2,000', true],
  ['Buy', 'Confirm?', false],
])('a button that said “%s” and now says “%s” still means the same: %s', (before, after, isSame) => {
  const button = {};
  expect(isMeant({ at: 0, x: 0, y: 0, button, words: before }, { button, words: after })).toBe(isSame);
});
