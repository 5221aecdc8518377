/** The films of people who wait, which the page asks for beside their portraits. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import { IDLE_VIDEO_BY_PNG } from '../../renderer/characters/idleVideos.ts';
import { copies, type Drawing } from './drawing.ts';

/** Where a film is kept. */
export const filmOf = (name: string): string => `renderer/videos/idle/${path.basename(name)}`;

export const filmPaths = [...IDLE_VIDEO_BY_PNG.values()].map((name) => name.slice(1));

export const filmDrawings: readonly Drawing[] = [
  copies(Object.fromEntries(filmPaths.filter((name) => existsSync(filmOf(name))).map((name) => [name, filmOf(name)]))),
];
