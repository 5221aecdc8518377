import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { afterPaint, drawWhileSeen } from './attention.ts';

const page = Object.assign(new EventTarget(), { hidden: false, hasFocus: () => true });
const frames: (() => void)[] = [];

const hide = (hidden: boolean) => {
  page.hidden = hidden;
  page.dispatchEvent(new Event('visibilitychange'));
};

beforeEach(() => {
  vi.useFakeTimers();
  page.hidden = false;
  frames.length = 0;
  vi.stubGlobal('document', page);
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run));
  vi.stubGlobal('cancelAnimationFrame', () => frames.splice(0));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('drawing rests while nobody sees it, and is up to date when somebody comes back', () => {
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

test.each([
  ['seen', () => frames[0]?.()],
  ['minimised meanwhile', () => hide(true)],
])('what waits for a paint runs once on a page that is %s', (_case, happen) => {
  const run = vi.fn();
  afterPaint(run);
  vi.runAllTimers();
  expect(run).not.toHaveBeenCalled();
  happen();
  hide(true);
  vi.runAllTimers();
  expect(run).toHaveBeenCalledOnce();
});
