import { expect, test, vi } from 'vitest';
import { cover, fittedText, shareTextLines } from './fitPicturesAndTexts.ts';

/** Stands in for a canvas. Each character is half as wide as the font is high. */
const context = {
  font: '10px x',
  measureText: (text: string) => ({ width: (text.length * Number.parseInt(context.font, 10)) / 2 }) as TextMetrics,
};

test.each([
  ['abcdef', ['abcd', 'ef']],
  ['abcd ef', ['abcd', 'ef']],
  ['abc  ef', ['abc', 'ef']],
  ['', []],
])('a text is broken into lines that fit the width ("%s")', (text, lines) => {
  context.font = '10px x';
  expect(shareTextLines(context, text, 20)).toEqual(lines);
});

test.each([
  ['Mina', 76],
  ['Elizabeth of the Mountains', 37],
  ['Somebody whose name fits no card at all', 34],
])('a name gets the largest font that fits on the card, but no font below 34 pixels ("%s")', (text, size) => {
  expect(fittedText(context, text, (px) => `${px}px x`, [76, 34], 492)).toBe(size);
  expect(context.font).toBe(`${size}px x`);
});

test('a picture fills its area, cropped and not stretched', () => {
  const drawImage = vi.fn();
  const image = { naturalWidth: 1000, naturalHeight: 500 } as HTMLImageElement;
  cover({ drawImage }, image, { x: 0, y: 0, width: 600, height: 600 });
  expect(drawImage).toHaveBeenCalledWith(image, 250, 0, 500, 500, 0, 0, 600, 600);
  const tall = { naturalWidth: 500, naturalHeight: 1000 } as HTMLImageElement;
  cover({ drawImage }, tall, { x: 0, y: 0, width: 600, height: 600 }, true);
  expect(drawImage).toHaveBeenLastCalledWith(tall, 0, 0, 500, 500, 0, 0, 600, 600);
});
