/** Draws the program's icon in all sizes that a desktop shows, and puts them into one `.ico` file for Windows. */
import { readFileSync, writeFileSync } from 'node:fs';
import { Resvg } from '@resvg/resvg-js';

const sizes = [16, 24, 32, 48, 64, 128, 256];
const drawing = readFileSync('resources/icon.svg', 'utf8');
const pictures = sizes.map((size) => new Resvg(drawing, { fitTo: { mode: 'width', value: size } }).render().asPng());

const headerBytes = 6;
const entryBytes = 16;
const directory = Buffer.alloc(headerBytes + entryBytes * sizes.length);
directory.writeUInt16LE(1, 2); // The file's type: 1 is an icon, 2 is a cursor.
directory.writeUInt16LE(sizes.length, 4);

let position = directory.length;
for (const [index, picture] of pictures.entries()) {
  const entry = headerBytes + entryBytes * index;
  const size = (sizes[index] ?? 0) % 256; // The format stores 256 as 0.
  directory.writeUInt8(size, entry);
  directory.writeUInt8(size, entry + 1);
  directory.writeUInt16LE(1, entry + 4);
  directory.writeUInt16LE(32, entry + 6);
  directory.writeUInt32LE(picture.length, entry + 8);
  directory.writeUInt32LE(position, entry + 12);
  position += picture.length;
}
writeFileSync('resources/icon.ico', Buffer.concat([directory, ...pictures]));
