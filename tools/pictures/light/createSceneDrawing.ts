/** Draws a place at several hours and in several weathers. */
import type { Drawing } from '../drawing.ts';
import { digest, digestOfFolder } from '../files/digest.ts';
import { allSceneLooks, type SceneLook } from './lightByHourAndWeather.ts';
import { photographScene } from './photographScene.ts';
import type { Scene } from './sceneAndCamera.ts';

interface Size {
  readonly width: number;
  readonly height: number;
}
const wholeWindow: Size = { width: 1920, height: 1080 };

/** Draws the scene in each look for which `pathOf` returns a path. A look is a time of day with a kind of weather. */
export const createSceneDrawing = (
  pathOf: (look: SceneLook) => string | undefined,
  scene: () => Scene,
  size = wholeWindow,
): Drawing => {
  const shown = allSceneLooks.filter((look) => pathOf(look) !== undefined);
  return views(
    shown.map((look) => pathOf(look) ?? ''),
    scene,
    shown,
    size,
  );
};

export const createFixedHourDrawing = (path: string, scene: () => Scene, look: SceneLook, size = wholeWindow): Drawing =>
  views([path], scene, [look], size);

const views = (paths: readonly string[], scene: () => Scene, shown: readonly SceneLook[], { width, height }: Size): Drawing => {
  // The scene is built once for both `source` and `draw`, unless the memory is needed in between.
  let built: WeakRef<Scene> | undefined;
  return {
    paths,
    source: () => {
      const shownScene = scene();
      built = new WeakRef(shownScene);
      return digest(codeDigest, JSON.stringify([width, height, shown]), digestOfScene(shownScene));
    },
    draw: (share = 1) => photographScene(built?.deref() ?? scene(), shown, Math.round(width * share), Math.round(height * share)),
  };
};

/** The digest of the code in this folder. When it changes, the pictures are drawn again. */
export const codeDigest = digestOfFolder(import.meta.dirname);

export const digestOfScene = ({ model, ...view }: Scene): string => {
  const numbers = [model.corners, model.normals, model.spots, model.surfaces].map(
    (list) => new Uint8Array(Float32Array.from(list).buffer),
  );
  return digest(...numbers, JSON.stringify([model.materials, model.lamps, model.openings, view]));
};
