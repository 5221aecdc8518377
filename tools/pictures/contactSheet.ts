/**
 * Draws small versions of several pictures side by side into one file, so that they can be compared.
 *
 * `npm run node -- tools/pictures/contactSheet.ts PART_OF_PATH [--file dist/sheet.png] [--width 640] [--columns 3]`
 */
import { parseArgs } from 'node:util';
import sharp from 'sharp';
import { allDrawings } from './allDrawings.ts';
import { rasterize } from './files/rasterize.ts';
import { openPixels } from './files/save.ts';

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

const pictures = allDrawings.flatMap((drawing) => {
  if (!drawing.paths.some((name) => name.includes(wanted))) return [];
  // Drawing the pictures small is much faster than drawing them at full size and shrinking them.
  const all = [...drawing.draw(Math.min(1, width / 1000))];
  return all.flatMap((picture, index) => {
    if (!drawing.paths[index]?.includes(wanted) || Buffer.isBuffer(picture)) return [];
    return typeof picture === 'string' ? rasterize(picture, width) : picture;
  });
});
const height = Math.max(...pictures.map((picture) => Math.round((picture.height / picture.width) * width)));
const lines = Math.ceil(pictures.length / columns);
const layers = pictures.map(async (picture, index) => ({
  input: await openPixels(picture).resize(width).png().toBuffer(),
  left: (index % columns) * (width + gap),
  top: Math.floor(index / columns) * (height + gap),
}));
const size = { width: columns * (width + gap), height: lines * (height + gap) };
await sharp({ create: { ...size, channels: 4, background: values.ground } })
  .composite(await Promise.all(layers))
  .toFile(values.file);
console.log(`${pictures.length} pictures in ${values.file}`);
