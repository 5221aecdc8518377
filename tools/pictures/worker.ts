/** Draws what `build.ts` asks for, by its place in the album. */
import path from 'node:path';
import { album } from './album.ts';
import { savePicture } from './files/save.ts';

const folder = process.argv[2] ?? '';

process.on('message', (place: number) => {
  const drawing = album[place];
  if (!drawing) throw new Error(`No drawing ${place}`);
  let index = 0;
  for (const pixels of drawing.draw()) savePicture(path.join(folder, drawing.paths[index++] ?? ''), pixels);
  process.send?.('done');
});
