/** What the page loads by path. It is linked, as copying it would slow every build down. */
import { existsSync, mkdirSync, realpathSync, rmSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import { project } from './runStep.mjs';

const folders = {
  images: 'dist/pictures/images',
  data: 'renderer/data',
  'sound/maintitle': 'renderer/sound/maintitle',
  sounds: 'renderer/sounds',
  videos: 'renderer/videos',
};

/** Links hold whole paths, so whoever has moved or copied the project needs new ones. */
export const linkAssets = () => {
  for (const [name, folder] of Object.entries(folders)) {
    const place = path.join(project, 'dist/renderer', name);
    const target = path.join(project, folder);
    if (!existsSync(target) || leadsTo(place, target)) continue;
    mkdirSync(path.dirname(place), { recursive: true });
    // Some ways to copy make a folder of a link.
    rmSync(place, { recursive: true, force: true });
    symlinkSync(target, place, 'junction');
  }
};

/** @type {(place: string, target: string) => boolean} */
const leadsTo = (place, target) => existsSync(place) && realpathSync(place) === realpathSync(target);
