/** Writes a picture in the format that its name ends with. */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Pixels } from '../drawing.ts';
import { encodeJpeg } from './jpeg.ts';
import { encodePng } from './png.ts';

export const savePicture = (file: string, pixels: Pixels): void => {
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, file.endsWith('.jpg') ? encodeJpeg(pixels, 90) : encodePng(pixels));
};
