/** What a canvas lacks: pictures that fill an area, and texts that fit one. */

type Context = Pick<CanvasRenderingContext2D, 'font' | 'measureText' | 'drawImage'>;

interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Fills the area without distortion. What overflows is cut off, with `isFromTop` only at the sides and below. */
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

/** The largest size at which the text fits, else the smallest one. The context keeps its font. */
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

/** May break between any two characters. A blank at a break is dropped. */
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
