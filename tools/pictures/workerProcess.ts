/** Draws the pictures that `build.ts` asks for, unless they have been drawn from the same source before. */
import { setPriority } from 'node:os';
import path from 'node:path';
import { allDrawings } from './allDrawings.ts';
import { digest, digestOfFolder } from './files/digest.ts';
import { savePicture } from './files/save.ts';

const folder = process.argv[2] ?? '';
const formats = digestOfFolder(path.join(import.meta.dirname, 'files'));

export interface Task {
  readonly place: number;
  /** The digest of the source from which the existing pictures were drawn. */
  readonly source?: string | undefined;
  /** Only for a draft, a small first version of the picture: its size, as a share of the full width and height. */
  readonly share?: number;
  /** Whether the player might see the draft, because the game is already open. Such a draft is enlarged smoothly. */
  readonly isSeen?: boolean;
}

// Lowers the priority of this process, so that it doesn't slow down other programs.
setPriority(Number(process.argv[3]));

process.on('message', async ({ place, source: known, share, isSeen = false }: Task) => {
  const drawing = allDrawings[place];
  if (!drawing) throw new Error(`No drawing ${place}`);
  const source = share === undefined ? digest(formats, drawing.source()) : 'draft';
  if (source !== known) {
    let index = 0;
    for (const picture of drawing.draw(share))
      await savePicture(path.join(folder, drawing.paths[index++] ?? ''), picture, share !== undefined, isSeen);
  }
  process.send?.(source);
});
