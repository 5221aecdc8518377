/** Draws what `build.ts` asks for, by its place in the album, unless it was drawn from the same source before. */
import path from 'node:path';
import { album } from './album.ts';
import { digest, digestOfFolder } from './files/digest.ts';
import { savePicture } from './files/save.ts';

const folder = process.argv[2] ?? '';
const formats = digestOfFolder(path.join(import.meta.dirname, 'files'));

process.on('message', ({ place, source: known }: { place: number; source?: string }) => {
  const drawing = album[place];
  if (!drawing) throw new Error(`No drawing ${place}`);
  const source = digest(formats, drawing.source());
  if (source !== known) {
    let index = 0;
    for (const pixels of drawing.draw()) savePicture(path.join(folder, drawing.paths[index++] ?? ''), pixels);
  }
  process.send?.(source);
});
