/** Finds out where a character's picture or video is opaque. This is enough to find the head. */

export interface CharacterMask {
  readonly width: number;
  readonly height: number;
  /** One 32-bit number for each row, from the top. Bit x is set if column x, counted from the left, is opaque. */
  readonly rows: Uint32Array;
}

const width = 32;
const height = 64;

/** Widens the opaque part by one pixel in all eight directions. */
const dilate = (rows: Uint32Array<ArrayBuffer>) =>
  rows.map((row, y) => {
    const tall = row | (rows[y - 1] ?? 0) | (rows[y + 1] ?? 0);
    return tall | (tall << 1) | (tall >>> 1);
  });

/** Makes a mask from an RGBA image of at most 32 columns. Returns null when the whole image is transparent. */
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

export type CharacterPictureOrVideo = HTMLImageElement | HTMLVideoElement;

const isLoading = (media: CharacterPictureOrVideo): boolean =>
  media instanceof HTMLVideoElement ? media.readyState < HTMLMediaElement.HAVE_CURRENT_DATA : !media.complete;

/**
 * Reads the mask of a picture or video. While the file is still loading, the mask is null, and the function has to be called
 * again later.
 */
export const captureCharacterMask = (
  media: CharacterPictureOrVideo,
): { readonly mask: CharacterMask | null; readonly loading: boolean } => {
  if (isLoading(media)) return { mask: null, loading: true };
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  try {
    const context = canvas.getContext('2d', { willReadFrequently: true });
    context?.drawImage(media, 0, 0, width, height);
    const pixels = context?.getImageData(0, 0, width, height).data;
    // A character moves in a video. So the mask of a video is widened twice, and the head stays inside the mask.
    const mask = pixels ? alphaMask(pixels, width, height, media instanceof HTMLVideoElement ? 2 : 1) : null;
    return { mask, loading: false };
  } catch {
    // A picture that is broken or comes from another origin can't be read. The position of the head is then estimated.
    return { mask: null, loading: false };
  } finally {
    canvas.width = 0;
    canvas.height = 0;
  }
};
