/** Writes a picture in the format that its name ends with. */
import { existsSync, mkdirSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Finished, Pixels, Svg } from '../drawing.ts';
import { encodeJpeg } from './jpeg.ts';
import { encodePng } from './png.ts';

export const savePicture = (file: string, picture: Pixels | Svg | Finished, isDraft = false): void => {
  mkdirSync(path.dirname(file), { recursive: true });
  const content = encode(file, picture);
  // A draft never replaces anything, not even what was drawn a moment ago.
  if (isDraft && existsSync(file)) return;
  // The game may show the picture at any moment, and must never find half of it.
  const unfinished = `${file}.${process.pid}`;
  writeFileSync(unfinished, content);
  renameSync(unfinished, file);
};

const encode = (file: string, picture: Pixels | Svg | Finished): Buffer | Svg => {
  if (typeof picture === 'string' || Buffer.isBuffer(picture)) return picture;
  return file.endsWith('.jpg') ? encodeJpeg(picture, 90) : encodePng(picture);
};
