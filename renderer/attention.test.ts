import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { afterPaint, drawWhileSeen, redrawOnChanges } from './attention.ts';
import { stubVisiblePage } from './testSimulatedPageVisibility.ts';

const frames: (() => void)[] = [];
let hide: (hidden: boolean) => void;

beforeEach(() => {
  vi.useFakeTimers();
  frames.length = 0;
  hide = stubVisiblePage();
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run));
  vi.stubGlobal('cancelAnimationFrame', () => frames.splice(0));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("`drawWhileSeen` stops drawing while the window can't be seen, and draws at once when the window is shown again", () => {
  const draw = vi.fn();
  const end = drawWhileSeen(250, draw);
  const steps = [() => undefined, () => hide(true), () => hide(false), () => window.dispatchEvent(new Event('blur')), end];
  const drawn = steps.map((happen) => {
    draw.mockClear();
    happen();
    const atOnce = draw.mock.calls.length;
    vi.advanceTimersByTime(1000);
    return [atOnce, draw.mock.calls.length - atOnce];
  });
  expect(drawn).toEqual([
    [0, 4],
    [0, 0],
    [1, 4],
    [0, 4],
    [0, 0],
  ]);
});

test('changes in quick succession are drawn at most once per interval, and the last change is always drawn', () => {
  const draw = vi.fn();
  let change: () => void = () => undefined;
  const end = redrawOnChanges(250, draw, [
    (react) => {
      change = react;
      return () => undefined;
    },
  ]);
  const drawnIn = (changes: number) => {
    draw.mockClear();
    for (let count = 0; count < changes; count += 1) {
      change();
      vi.advanceTimersByTime(20);
    }
    vi.advanceTimersByTime(1000);
    return draw.mock.calls.length;
  };
  expect([drawnIn(0), drawnIn(1), drawnIn(50)]).toEqual([0, 1, 5]);
  expect(vi.getTimerCount()).toBe(0);
  hide(true);
  expect(drawnIn(50)).toBe(0);
  hide(false);
  expect(draw).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(1000);
  draw.mockClear();
  change();
  // The drawing waits until the code that makes the change has finished.
  expect(draw).not.toHaveBeenCalled();
  end();
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  ['visible', () => frames[0]?.()],
  ['minimised meanwhile', () => hide(true)],
])(
  '`afterPaint` calls the given function once, even if the window is minimised before the next paint (window: %s)',
  (_case, happen) => {
    const run = vi.fn();
    afterPaint(run);
    vi.runAllTimers();
    expect(run).not.toHaveBeenCalled();
    happen();
    hide(true);
    vi.runAllTimers();
    expect(run).toHaveBeenCalledOnce();
  },
);
