/** Draws a single thing with a transparent background, lit as in a studio. */
import type { Drawing, Pixels } from '../drawing.ts';
import { digest } from '../files/digest.ts';
import { lightFromHex } from './colour.ts';
import { computeLightMap } from './computeLightMap.ts';
import { toScreenBrightness } from './createPictureFromLight.ts';
import { codeDigest, digestOfScene } from './createSceneDrawing.ts';
import { createSceneLook, type SceneLook } from './lightByHourAndWeather.ts';
import { removeGrain } from './photographScene.ts';
import { type Exposure, pixelValueToLight, renderExposures } from './renderExposures.ts';
import { type Camera, prepareScene, type Scene } from './sceneAndCamera.ts';
import { Model } from './sceneModel.ts';

const day = createSceneLook('day', 'calm');
const studio: SceneLook = {
  ...day,
  lights: {
    ...day.lights,
    zenith: lightFromHex('#c9d4ea', 0.8),
    horizon: lightFromHex('#ffe9d2', 0.75),
    highSun: lightFromHex('#fff0dc', 2.6),
    lowSun: lightFromHex('#ff9f6b', 1.1),
    lamps: lightFromHex('#ffe9cf', 0.8),
  },
};

const defaultCamera: Camera = { from: [1.35, 1.5, 3.4], toward: [0, 0.5, 0], angle: 20, isTilted: true };

/** `build` adds the thing to the model: around [0, 0, 0], and about one metre high. */
export const createTransparentDrawing = (
  path: string,
  size: number,
  build: (model: Model) => void,
  camera = defaultCamera,
): Drawing => {
  // Makes a new model on each call, so `build` runs for `source` and again for `draw`. It has to
  // add the same thing each time, or the digest won't describe the picture that is drawn.
  const scene = (): Scene => {
    const model = new Model();
    build(model);
    return { model, camera, highSun: [-0.55, 0.8, 0.6], lowSun: [0.9, 0.35, -0.5] };
  };
  return {
    paths: [path],
    // `size` isn't part of the scene. Without it here, a change of size would leave the digest as
    // it was.
    source: () => digest(codeDigest, `${size}`, digestOfScene(scene())),
    draw: (share = 1) => [photographAlone(scene(), Math.round(size * share))],
  };
};

const photographAlone = (scene: Scene, size: number): Pixels => {
  const prepared = prepareScene(scene);
  const map = removeGrain(computeLightMap(prepared, size, size, 8));
  // The thing is drawn in front of black and in front of white. Where these pictures differ, the background shows through.
  const before = (shade: number): Exposure => ({
    look: studio,
    backdrop: {
      paint: (into) => {
        into.fill(shade);
      },
    },
    plate: new Uint16Array(size * size * 3),
    outside: [1, 1, 1],
  });
  const [black, white] = [before(0), before(1)];
  renderExposures(prepared, map, [black, white], size, size);
  const rgba = new Uint8Array(size * size * 4);
  for (let pixel = 0; pixel < size * size; pixel++) {
    // Bare background gives 1 - 1 + 0 = 0, and a solid surface looks the same in both pictures and
    // gives 1. With 0.2 on black and 0.7 on white, half is covered: 1 - 0.7 + 0.2 = 0.5. Green
    // stands for all channels.
    const covered =
      1 - pixelValueToLight(white.plate[pixel * 3 + 1] as number) + pixelValueToLight(black.plate[pixel * 3 + 1] as number);
    // Pixels with almost nothing in them stay fully transparent, which also avoids dividing by
    // nearly 0.
    if (covered < 0.01) continue;
    // In front of black, a partly covered pixel holds only its share of the thing's light.
    // Dividing restores the full colour, such as 0.2 / 0.5 = 0.4, because the coverage is stored
    // separately as the fourth byte.
    for (let channel = 0; channel < 3; channel++)
      rgba[pixel * 4 + channel] =
        toScreenBrightness((pixelValueToLight(black.plate[pixel * 3 + channel] as number) / covered) * 0.62) * 255;
    rgba[pixel * 4 + 3] = Math.min(1, covered) * 255;
  }
  return { width: size, height: size, rgba };
};
