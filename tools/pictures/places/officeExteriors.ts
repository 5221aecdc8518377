/** The company's three offices from outside: a van, a house and a tower. Each is shown at only one hour, with a low sun. */
import { lightFromHex, mixRgb, scaleRgb } from '../light/colour.ts';
import { createSceneLook, type LightSourceName, type SceneLook } from '../light/lightByHourAndWeather.ts';
import type { Camera, Scene } from '../light/sceneAndCamera.ts';
import { Model } from '../light/sceneModel.ts';
import { box } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { aeroplane, airliner, trainerPlane } from '../things/aeroplane.ts';
import { apron, fence, lampPost, windsock } from '../things/airfield.ts';
import { controlTower, hangar } from '../things/buildings.ts';
import { asphalt, grass, timber } from '../things/materials.ts';
import { brickOffice, camper, deckChair, tallOffice } from '../things/officeBuildings.ts';
import { bush, fir, meadow, tree } from '../things/plants.ts';

/**
 * Composes three outdoor scenes on one plan: a new model gets grass and a row of distant trees
 * from surroundings, then its building, aeroplane and planting, and scene adds the camera and the
 * sky that all three share. The cameras stand at x = 0 and z = 0 and look towards negative z, so a
 * more negative z means farther away. The two looks made here are the ends between which the
 * exported lighting is mixed; what it does not override stays as in the evening.
 */
const [day, evening] = [createSceneLook('day', 'calm'), createSceneLook('evening', 'calm')];
/**
 * Mixes one named light of both looks, where a share of 0.5 lies halfway. The haze uses the same
 * mix as the horizon, so that distant things fade into the sky without a visible edge.
 */
const between = (name: LightSourceName, share: number) => mixRgb(day.lights[name], evening.lights[name], share);
/** An hour before sunset. */
export const goldenHourLighting: SceneLook = {
  ...evening,
  lights: {
    ...evening.lights,
    zenith: between('zenith', 0.45),
    horizon: between('horizon', 0.5),
    lowSun: lightFromHex('#ffc793', 3.4),
    lamps: scaleRgb(evening.lights.lamps, 1.8),
  },
  haze: between('horizon', 0.5),
  cloudLight: mixRgb(day.cloudLight, evening.cloudLight, 0.5),
  cloudShadow: mixRgb(day.cloudShadow, evening.cloudShadow, 0.5),
  brightness: 0.19,
};

/**
 * The sun directions belong to the whole set. Changing them moves the shadows in all three
 * pictures.
 */
const sky = { highSun: [-0.5, 0.8, 0.4], lowSun: [-0.75, 0.34, 0.42], hills: 0.09 } as const;

export const surroundings = (model: Model, distance: number): void => {
  // The upper side is at y = 0, where everything stands. In z the ground runs from 50 behind the
  // camera to 3050 in front of it.
  box(model, grass, [0, -1, -1500], [9000, 1, 3100]);
  for (let index = 0; index < 34; index++) {
    // Spreads the row evenly over 2.8 times the distance and then shifts each tree by 0 to 8. The
    // remainders stand in for chance, so every run gives the same row. With a distance of 160,
    // tree 1 lands at x = -224 + 13.6 + 1 = -209.4 and z = -160 - 31 = -191.
    const x = -distance * 1.4 + (index * distance * 2.8) / 33 + ((index * 37) % 9);
    const z = -distance - ((index * 71) % 40);
    // Indexes 0, 3, 6 and so on become firs, which makes 12 of the 34. The index is also passed
    // on, so neighbours need not look alike.
    if (index % 3 === 0) fir(model, [x, 0, z], 13 + ((index * 29) % 7), index);
    else tree(model, [x, 0, z], 11 + ((index * 31) % 6), index, 5);
  }
};

const scene = (model: Model, camera: Camera): Scene => ({ ...sky, model, camera });

const vanOutside = (): Scene => {
  const model = new Model();
  surroundings(model, 160);
  model.put({ x: 0.2, z: -9.6, turn: 10 }, () => {
    camper(model);
    // The chairs are placed inside the camper's own frame, so they move and turn with it.
    model.put({ x: -1.7, z: 2.6, turn: 24 }, () => deckChair(model, '#3f7f86'));
    model.put({ x: -0.5, z: 2.9, turn: -22 }, () => deckChair(model, '#e8b25c'));
  });
  model.put({ x: 10, z: -23, turn: 34, isOutdoors: true }, () => aeroplane(model, trainerPlane()));
  tree(model, [-9, 0, -15], 8.5, 3, 12);
  tree(model, [-14, 0, -24], 10, 6, 9);
  windsock(model, [3.4, 0, -42], 6.5);
  fence(model, [-24, 0, -22], [-7, 0, -26], timber);
  bush(model, [-5.6, 0, -9.6], 1.2, 5);
  // The test leaves out an ellipse around x = 0 and z = -9.2, 4 to each side and 3 in depth, so no
  // grass grows up through the van. A point at x = 5 on its axis gives 1.25 and keeps its grass.
  meadow(model, 26000, [-9, 9, -1.6, -15], (x, z) => Math.hypot(x / 4, (z + 9.2) / 3) > 1);
  return scene(model, { from: [0, 1.6, 0], toward: [0.2, 1.55, -9], angle: 58 });
};

const houseOutside = (): Scene => {
  const model = new Model();
  surroundings(model, 170);
  apron(model, [4, 0, -14], 40, 24);
  model.put({ x: -1.2, z: -17, turn: 14 }, () => brickOffice(model));
  model.put({ x: 11.5, z: -15, turn: -28, isOutdoors: true }, () => aeroplane(model, trainerPlane(palette.teal)));
  model.put({ x: 24, z: -42, turn: -20 }, () =>
    hangar(model, { width: 20, depth: 14, height: 8, colour: '#8fa3a8', roof: '#6b5c68', open: 0.6 }),
  );
  tree(model, [-13, 0, -19], 9.5, 3, 12);
  tree(model, [-17, 0, -31], 11, 7, 9);
  lampPost(model, [8, 0, -19], 5, 7);
  // The edge of the meadow runs at a slant: it lies at x = -5 where z is -2, and at x = -3.8 where
  // z is -14.
  meadow(model, 9000, [-14, -3, -2, -14], (x, z) => x < -5 - (z + 2) * 0.1);
  return scene(model, { from: [0, 1.75, 0], toward: [0.4, 2.5, -14], angle: 62 });
};

const towerOutside = (): Scene => {
  const model = new Model();
  // The trees have to begin beyond the asphalt strip, which reaches back to z = -220, hence the
  // larger distance.
  surroundings(model, 360);
  apron(model, [0, 0, -30], 160, 70);
  // The top lies at 0.02, just above the grass at 0, so the two surfaces do not coincide.
  box(model, asphalt, [60, -0.2, -190], [1200, 0.22, 60]);
  model.put({ x: -6, z: -62, turn: 18 }, () => tallOffice(model, 8, 40));
  model.put({ x: 46, z: -88, turn: -40, isOutdoors: true }, () => aeroplane(model, airliner()));
  controlTower(model, [34, 0, -150], 42);
  // The index moves each tree 1 nearer than the one before, from z = -38 to -35, and gives each a
  // different number for its shape.
  for (const [index, x] of [-28, -20, 16, 24].entries()) tree(model, [x, 0, -38 + index], 7, index + 2, 10);
  // The row runs from x = -18 and z = -31 to x = 12.8 and z = -37.3, so it recedes towards the
  // right.
  for (let pot = 0; pot < 8; pot++) bush(model, [-18 + pot * 4.4, 0, -31 + pot * -0.9], 1.3, pot);
  for (const [x, z] of [
    [-13, -24],
    [9, -26],
  ] as const)
    lampPost(model, [x, 0, z], 6, 14);
  return scene(model, { from: [0, 2, 0], toward: [0, 8.2, -30], angle: 66 });
};

export const officeExteriors = { van: vanOutside, house: houseOutside, tower: towerOutside };
