/**
 * Finds the animated portraits: short films in which people breathe and blink. The page plays them in place of still portraits.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import { IDLE_VIDEO_BY_PNG } from '../../renderer/characters/idleVideos.ts';
import { createDrawingFromFiles, type Drawing } from './drawing.ts';

/** Returns the file in the repository that holds the film with this name. */
export const portraitFilmFile = (name: string): string => `renderer/videos/idle/${path.basename(name)}`;

export const portraitFilmPaths = [...IDLE_VIDEO_BY_PNG.values()].map((name) => name.slice(1));

export const portraitFilmDrawings: readonly Drawing[] = [
  createDrawingFromFiles(
    Object.fromEntries(
      portraitFilmPaths.filter((name) => existsSync(portraitFilmFile(name))).map((name) => [name, portraitFilmFile(name)]),
    ),
  ),
];
