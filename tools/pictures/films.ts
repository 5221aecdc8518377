/**
 * Finds the animated portraits: short films in which people breathe and blink. The page plays them in place of still portraits.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import { IDLE_VIDEO_BY_PNG } from '../../renderer/characters/idleVideos.ts';
import { copiedFiles, type Drawing } from './drawing.ts';

/** Returns the file in the repository that holds the film with this name. */
export const filmFileOf = (name: string): string => `renderer/videos/idle/${path.basename(name)}`;

export const filmPaths = [...IDLE_VIDEO_BY_PNG.values()].map((name) => name.slice(1));

export const filmDrawings: readonly Drawing[] = [
  copiedFiles(
    Object.fromEntries(filmPaths.filter((name) => existsSync(filmFileOf(name))).map((name) => [name, filmFileOf(name)])),
  ),
];
