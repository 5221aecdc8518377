/** A place at several hours and in several weathers, as a drawing of the album. */
import { createHash } from 'node:crypto';
import type { Drawing } from '../drawing.ts';
import { type Look, looks } from './looks.ts';
import { photograph } from './photograph.ts';
import type { Scene } from './scene.ts';

export interface Size {
  readonly width: number;
  readonly height: number;
}
const wholeWindow: Size = { width: 1920, height: 1080 };

/** One picture for each look that has a path. */
export const series = (pathOf: (look: Look) => string | undefined, scene: () => Scene, size = wholeWindow): Drawing => {
  const shown = looks.filter((look) => pathOf(look) !== undefined);
  return views(
    shown.map((look) => pathOf(look) ?? ''),
    scene,
    shown,
    size,
  );
};

export const singleView = (path: string, scene: () => Scene, look: Look, size = wholeWindow): Drawing =>
  views([path], scene, [look], size);

const views = (paths: readonly string[], scene: () => Scene, shown: readonly Look[], { width, height }: Size): Drawing => ({
  paths,
  source: () => `${width} ${height} ${JSON.stringify(shown)} ${fingerprint(scene())}`,
  draw: () => photograph(scene(), shown, width, height),
});

const fingerprint = ({ model, ...view }: Scene): string => {
  const hash = createHash('sha256');
  for (const numbers of [model.corners, model.normals, model.spots, model.surfaces]) hash.update(Float32Array.from(numbers));
  hash.update(JSON.stringify([model.materials, model.lamps, model.openings, view]));
  return hash.digest('base64url');
};
