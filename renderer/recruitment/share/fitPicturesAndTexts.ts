/** Draws pictures that fill an area of a canvas, and fits texts into a width. */

type Context = Pick<CanvasRenderingContext2D, 'font' | 'measureText' | 'drawImage'>;

interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Fills the area with the picture, undistorted. What overflows is cut off, but never at the top when `isFromTop` is set. */
export const cover = (
  context: Pick<Context, 'drawImage'>,
  image: HTMLImageElement,
  { x, y, width, height }: Area,
  isFromTop = false,
): void => {
  const { naturalWidth, naturalHeight } = image;
  const scale = Math.max(width / naturalWidth, height / naturalHeight);
  const [cutWidth, cutHeight] = [width / scale, height / scale];
  const top = isFromTop ? 0 : (naturalHeight - cutHeight) / 2;
  context.drawImage(image, (naturalWidth - cutWidth) / 2, top, cutWidth, cutHeight, x, y, width, height);
};

/** Sets the largest font in which the text fits, or else the smallest allowed one. Returns the font's size. */
export const fittedText = (
  context: Pick<Context, 'font' | 'measureText'>,
  text: string,
  fontOf: (size: number) => string,
  [largest, smallest]: readonly [number, number],
  width: number,
): number => {
  let size = largest;
  context.font = fontOf(size);
  while (size > smallest && context.measureText(text).width > width) context.font = fontOf(--size);
  return size;
};

/** Breaks the text into lines, between any two characters. Spaces at a break are dropped. */
export const shareTextLines = (context: Pick<Context, 'measureText'>, text: string, width: number): readonly string[] => {
  const lines: string[] = [];
  let line = '';
  for (const character of text) {
    if (line === '' || context.measureText(line + character).width <= width) line += character;
    else {
      lines.push(line.trimEnd());
      line = character.trim();
    }
  }
  return line ? [...lines, line.trimEnd()] : lines;
};
