import { expect, test } from 'vitest';
import { scheduleChunkedFrameWork } from './workSpreadOverAnimationFrames.ts';

const createFrames = () => {
  let next: (() => void) | null = null;
  return {
    frames: {
      request: (callback: () => void) => {
        next = callback;
        return 1;
      },
      cancel: () => {
        next = null;
      },
    },
    pass: (): boolean => {
      const callback = next;
      next = null;
      callback?.();
      return callback !== null;
    },
  };
};

test('drawing a hundred aircraft is spread over three frames', () => {
  const { frames, pass } = createFrames();
  const done: number[] = [];
  const items = Array.from({ length: 100 }, (_, index) => index);
  scheduleChunkedFrameWork(items, (item) => done.push(item), 40, frames);
  const counts = [done.length];
  while (pass()) counts.push(done.length);
  expect(counts).toEqual([0, 40, 80, 100]);
  expect(done).toEqual(items);
});

test('work that is spread over several frames stops as soon as it is cancelled', () => {
  const { frames, pass } = createFrames();
  const done: number[] = [];
  const work = scheduleChunkedFrameWork([1, 2, 3, 4], (item) => done.push(item) === 2 && work.cancel(), 2, frames);
  while (pass());
  expect(done).toEqual([1, 2]);
});
