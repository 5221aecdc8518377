/** Writes a picture in the format that its name ends with. */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import sharp, { type Sharp } from 'sharp';
import { moveFile } from '../../../desktop/system/retryWhileInUse.ts';
import type { CopiedFile, Pixels, Svg } from '../drawing.ts';

// Several processes draw at once. Therefore, each uses only one thread to encode a picture, and keeps none in memory.
sharp.concurrency(1);
sharp.cache(false);

/** Saves a picture, or a draft of it. `isSeen` is true for a draft that the player might see: it is enlarged smoothly. */
export const savePicture = async (
  file: string,
  picture: Pixels | Svg | CopiedFile,
  isDraft = false,
  isSeen = false,
): Promise<void> => {
  mkdirSync(path.dirname(file), { recursive: true });
  const content = typeof picture === 'string' || Buffer.isBuffer(picture) ? picture : await encode(file, picture, isSeen);
  // A draft never replaces a picture, because another build might have saved the finished picture meanwhile.
  if (isDraft && existsSync(file)) return;
  // The game can load the picture at any moment, and must never get only half of the file.
  const unfinished = `${file}.${process.pid}`;
  writeFileSync(unfinished, content);
  moveFile(unfinished, file);
};

const encode = (file: string, pixels: Pixels, isEnlarged: boolean): Promise<Buffer> => {
  const image = openPixels(pixels);
  // If the page had to stretch the draft, its pixels would show.
  if (isEnlarged) image.resize(pixels.width * 3).blur(2);
  if (file.endsWith('.jpg')) image.jpeg({ quality: 90, chromaSubsampling: '4:4:4' });
  else image.png({ adaptiveFiltering: true });
  return image.toBuffer();
};

export const openPixels = ({ width, height, rgba }: Pixels): Sharp => sharp(rgba, { raw: { width, height, channels: 4 } });
