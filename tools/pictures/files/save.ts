/** Writes a picture in the format that its name ends with. */
import { existsSync, mkdirSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { CopiedFile, Pixels, Svg } from '../drawing.ts';
import { encodeJpeg } from './jpeg.ts';
import { encodePng } from './png.ts';

export const savePicture = (file: string, picture: Pixels | Svg | CopiedFile, isDraft = false): void => {
  mkdirSync(path.dirname(file), { recursive: true });
  const content = encode(file, picture);
  // A draft never replaces a picture, because another build might have saved the finished picture meanwhile.
  if (isDraft && existsSync(file)) return;
  // The game can load the picture at any moment, and must never get only half of the file.
  const unfinished = `${file}.${process.pid}`;
  writeFileSync(unfinished, content);
  renameSync(unfinished, file);
};

const encode = (file: string, picture: Pixels | Svg | CopiedFile): Buffer | Svg => {
  if (typeof picture === 'string' || Buffer.isBuffer(picture)) return picture;
  return file.endsWith('.jpg') ? encodeJpeg(picture, 90) : encodePng(picture);
};
