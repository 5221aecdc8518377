/**
 * Draws small versions of several pictures side by side into one file, so that they can be compared.
 *
 * `npm run node -- tools/pictures/contactSheet.ts PART_OF_PATH [--file dist/sheet.png] [--width 640] [--columns 3]`
 */
import { writeFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { allDrawings } from './allDrawings.ts';
import type { Pixels } from './drawing.ts';
import { encodePng } from './files/png.ts';
import { rasterize } from './files/rasterize.ts';

const { values, positionals } = parseArgs({
  options: {
    file: { type: 'string', default: 'dist/sheet.png' },
    width: { type: 'string', default: '640' },
    columns: { type: 'string', default: '3' },
    ground: { type: 'string', default: '#39424f' },
  },
  allowPositionals: true,
});
const wanted = positionals[0] ?? '';
const width = Number(values.width);
const columns = Number(values.columns);
const gap = 8;

const asImage = (pixels: Pixels, x: number, y: number, height: number): string => {
  const data = encodePng(pixels).toString('base64');
  return `<image x="${x}" y="${y}" width="${width}" height="${height}" href="data:image/png;base64,${data}"/>`;
};

const pictures = allDrawings.flatMap((drawing) => {
  if (!drawing.paths.some((name) => name.includes(wanted))) return [];
  // Drawing the pictures small is much faster than drawing them at full size and shrinking them.
  const all = [...drawing.draw(Math.min(1, width / 1000))];
  return all.flatMap((picture, index) => {
    if (!drawing.paths[index]?.includes(wanted) || Buffer.isBuffer(picture)) return [];
    return typeof picture === 'string' ? rasterize(picture, width) : picture;
  });
});
const height = Math.max(...pictures.map((picture) => (picture.height / picture.width) * width));
const lines = Math.ceil(pictures.length / columns);
const images = pictures.map((picture, index) =>
  asImage(picture, (index % columns) * (width + gap), Math.floor(index / columns) * (height + gap), height),
);
const size = [columns * (width + gap), lines * (height + gap)];
const sheet = `<svg xmlns="http://www.w3.org/2000/svg" width="${size[0]}" height="${size[1]}">
  <rect width="100%" height="100%" fill="${values.ground}"/>${images.join('')}</svg>`;

writeFileSync(values.file, encodePng(rasterize(sheet)));
console.log(`${pictures.length} pictures in ${values.file}`);
