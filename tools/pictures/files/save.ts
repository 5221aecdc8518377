/** Writes a picture in the format that its name ends with. */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Pixels, Svg } from '../drawing.ts';
import { encodeJpeg } from './jpeg.ts';
import { encodePng } from './png.ts';

export const savePicture = (file: string, picture: Pixels | Svg, isDraft = false): void => {
  mkdirSync(path.dirname(file), { recursive: true });
  const content = encode(file, picture);
  // A draft never replaces anything, not even what was drawn a moment ago.
  if (isDraft && existsSync(file)) return;
  writeFileSync(file, content);
};

const encode = (file: string, picture: Pixels | Svg): Buffer | Svg => {
  if (typeof picture === 'string') return picture;
  return file.endsWith('.jpg') ? encodeJpeg(picture, 90) : encodePng(picture);
};
