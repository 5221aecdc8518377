/** Draws what `build.ts` asks for, by its place in the album, unless it was drawn from the same source before. */
import { setPriority } from 'node:os';
import path from 'node:path';
import { onceFree } from '../../desktop/system/onceFree.ts';
import { album } from './album.ts';
import type { Finished, Pixels, Svg } from './drawing.ts';
import { digest, digestOfFolder } from './files/digest.ts';
import { savePicture } from './files/save.ts';
import { soften } from './soften.ts';

const folder = process.argv[2] ?? '';
const formats = digestOfFolder(path.join(import.meta.dirname, 'files'));

export interface Task {
  readonly place: number;
  /** What the pictures there were drawn from. */
  readonly source?: string | undefined;
  /** For a draft, how large it is to be. */
  readonly share?: number;
  /** Somebody may look at the draft. */
  readonly isSeen?: boolean;
}

const isPixels = (picture: Pixels | Svg | Finished): picture is Pixels => typeof picture === 'object' && 'rgba' in picture;

// Whoever uses the computer meanwhile comes first.
setPriority(Number(process.argv[3]));

process.on('message', ({ place, source: known, share, isSeen = false }: Task) => {
  const drawing = album[place];
  if (!drawing) throw new Error(`No drawing ${place}`);
  const source = share === undefined ? digest(formats, drawing.source()) : 'draft';
  if (source !== known) {
    let index = 0;
    for (const picture of drawing.draw(share)) {
      const file = path.join(folder, drawing.paths[index++] ?? '');
      // The game may just be reading the draft that this one replaces.
      onceFree(() => savePicture(file, isSeen && isPixels(picture) ? soften(picture) : picture, share !== undefined));
    }
  }
  process.send?.(source);
});
