/** Where a character's picture or video frame is opaque: enough to find the head. */

export interface CharacterMask {
  readonly width: number;
  readonly height: number;
  /** From the top, 32 bits each. Bit x stands for column x from the left. */
  readonly rows: Uint32Array;
}

const width = 32;
const height = 64;

/** Each pass grows what is opaque by one pixel in all eight directions. */
const dilate = (rows: Uint32Array<ArrayBuffer>) =>
  rows.map((row, y) => {
    const tall = row | (rows[y - 1] ?? 0) | (rows[y + 1] ?? 0);
    return tall | (tall << 1) | (tall >>> 1);
  });

/** Of RGBA pixels, at most 32 in a row. Null when nothing can be seen. */
export const alphaMask = (pixels: ArrayLike<number>, width: number, height: number, dilations = 1): CharacterMask | null => {
  const isOpaque = (x: number, y: number): boolean => (pixels[(y * width + x) * 4 + 3] ?? 0) > 4;
  const readRow = (_: unknown, y: number): number => {
    let row = 0;
    for (let x = 0; x < width; x++) if (isOpaque(x, y)) row |= 1 << x;
    return row;
  };
  let rows = Uint32Array.from({ length: height }, readRow);
  if (rows.every((row) => row === 0)) return null;
  for (let pass = 0; pass < dilations; pass++) rows = dilate(rows);
  return { width, height, rows };
};

export type CharacterMedia = HTMLImageElement | HTMLVideoElement;

const isLoading = (media: CharacterMedia): boolean =>
  media instanceof HTMLVideoElement ? media.readyState < HTMLMediaElement.HAVE_CURRENT_DATA : !media.complete;

/** While `loading`, it is worth asking again. */
export const captureCharacterMask = (
  media: CharacterMedia,
): { readonly mask: CharacterMask | null; readonly loading: boolean } => {
  if (isLoading(media)) return { mask: null, loading: true };
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  try {
    const context = canvas.getContext('2d', { willReadFrequently: true });
    context?.drawImage(media, 0, 0, width, height);
    const pixels = context?.getImageData(0, 0, width, height).data;
    // A video moves: a wider edge keeps its head inside.
    const mask = pixels ? alphaMask(pixels, width, height, media instanceof HTMLVideoElement ? 2 : 1) : null;
    return { mask, loading: false };
  } catch {
    // A broken picture, or one from elsewhere, can't be read: the bubble then guesses where the head is.
    return { mask: null, loading: false };
  } finally {
    canvas.width = 0;
    canvas.height = 0;
  }
};
