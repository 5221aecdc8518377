/** Writes a picture in the format that its name ends with. */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Pixels } from '../drawing.ts';
import { encodeJpeg } from './jpeg.ts';
import { encodePng } from './png.ts';

export const savePicture = (file: string, pixels: Pixels, isDraft = false): void => {
  mkdirSync(path.dirname(file), { recursive: true });
  const content = file.endsWith('.jpg') ? encodeJpeg(pixels, 90) : encodePng(pixels);
  // A draft never replaces anything, not even what was drawn a moment ago.
  if (isDraft && existsSync(file)) return;
  writeFileSync(file, content);
};
