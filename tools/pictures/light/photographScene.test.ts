import { expect, test } from 'vitest';
import { createSceneLook } from './lightByHourAndWeather.ts';
import { photographScene } from './photographScene.ts';
import { Model } from './sceneModel.ts';
import { box } from './sceneShapes.ts';

/** A white yard with a roof over its left half, and a lamp under the roof. */
const yard = () => {
  const model = new Model();
  box(model, { colour: '#cccccc' }, [0, -1, 0], [40, 1, 40]);
  box(model, { colour: '#cccccc' }, [-10, 3, 0], [20, 0.2, 40]);
  model.lamp({ of: 'lamps', at: [-6, 1.5, 3], radius: 0.1, strength: 30, colour: '#ffffff' });
  return {
    model,
    camera: { from: [0, 2, 12], toward: [0, -1, 0], angle: 70 },
    highSun: [0, 1, 0],
    lowSun: [0, 0.2, -1],
  } as const;
};

test('by day the sunlit part of a scene is brightest, and at night the part under the lamp is brightest', () => {
  const [width, height] = [64, 36];
  const looks = [createSceneLook('day', 'calm'), createSceneLook('night', 'calm')];
  const [openByDay, openByNight] = [...photographScene(yard(), looks, width, height)].map(({ rgba }) => {
    // Returns the brightness of a spot on the ground.
    const at = (x: number): number => rgba[(20 * width + x) * 4 + 1] ?? 0;
    return at(56) - at(8);
  });
  expect(openByDay).toBeGreaterThan(40);
  expect(openByNight).toBeLessThan(-40);
});
