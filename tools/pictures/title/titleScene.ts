/** The background of the title screen: an apron after the rain, just after sunset. */
import { scaleRgb } from '../light/colour.ts';
import { createSceneLook, type SceneLook } from '../light/lightByHourAndWeather.ts';
import type { Scene } from '../light/sceneAndCamera.ts';
import { Model } from '../light/sceneModel.ts';
import { box } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { aeroplane, trainerPlane, twinTurboprop } from '../things/aeroplane.ts';
import { apron, groundLamp, lampPost, windsock } from '../things/airfield.ts';
import { controlTower, hangar } from '../things/buildings.ts';
import { asphalt, grass } from '../things/materials.ts';
import { fir, tree } from '../things/plants.ts';

const evening = createSceneLook('evening', 'calm');
export const titleLighting: SceneLook = {
  ...evening,
  ground: 'wet',
  sight: 5000,
  lights: { ...evening.lights, lamps: scaleRgb(evening.lights.lamps, 4) },
};

export const titleScene = (): Scene => {
  const model = new Model();
  box(model, grass, [0, -1, -900], [6000, 0.99, 2000]);
  apron(model, [0, 0, -10], 90, 70);
  box(model, asphalt, [0, -0.2, -150], [16, 0.215, 220]);
  for (let z = -46; z > -250; z -= 12) for (const side of [-1, 1]) groundLamp(model, [side * 8.8, 0, z], '#7fb4ff');
  model.put({ x: -8, z: -12.5, turn: 50 }, () => aeroplane(model, twinTurboprop(palette.coral)));
  model.put({ x: 17, z: -27, turn: -38 }, () => {
    hangar(model, { width: 17, depth: 15, height: 7.4, colour: '#7f8fa6', roof: '#5d4a5c', open: 0.8, name: 'WINGLOOM' });
    model.put({ x: 0.5, z: -7, turn: 25 }, () => aeroplane(model, trainerPlane(palette.teal)));
  });
  controlTower(model, [-34, 0, -95], 24);
  windsock(model, [11, 0, -62], 7);
  for (const [x, z] of [
    [-22, -42],
    [30, -16],
  ] as const)
    lampPost(model, [x, 0, z], 9, 14);
  for (let index = 0; index < 30; index++) {
    const x = -210 + index * 14 + ((index * 37) % 9);
    if (Math.abs(x) < 16) continue;
    if (index % 3) fir(model, [x, 0, -235 - ((index * 53) % 30)], 14 + ((index * 29) % 8), index);
    else tree(model, [x, 0, -230 - ((index * 71) % 40)], 12 + ((index * 31) % 6), index, 5);
  }
  return {
    model,
    camera: { from: [0, 1.5, 4], toward: [0, 3.4, -20], angle: 72 },
    highSun: [-0.5, 0.8, 0.4],
    lowSun: [0.03, 0.05, -1],
    hills: 0.1,
  };
};
