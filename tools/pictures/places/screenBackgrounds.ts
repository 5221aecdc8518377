/** The backgrounds of the hub map, of the recruitment of staff, and of the screens that present new employees. */

import { createSceneLook, type SceneLook } from '../light/lightByHourAndWeather.ts';
import type { Scene } from '../light/sceneAndCamera.ts';
import { Model } from '../light/sceneModel.ts';
import { palette } from '../palette.ts';
import { aeroplane, airliner, businessJet } from '../things/aeroplane.ts';
import { dispatchOffices } from './dispatchOffices.ts';
import { greatHangar, steelHangar } from './hangars.ts';
import { mediumAirport } from './mediumAndLargeAirports.ts';
import { headquarters } from './office/headquarters.ts';

/**
 * Supplies backgrounds in two ways. The two scenes above the clouds are modelled here with one
 * aeroplane each, while the others borrow a finished airport, hangar or office and look at it from
 * a new place through seenFrom. The entries are functions, so a scene is built when its picture is
 * drawn and not when the module loads. The two looks here are exported for the drawings that use
 * these scenes.
 */
export const duskLighting: SceneLook = createSceneLook('evening', 'calm');
export const nightLighting: SceneLook = createSceneLook('night', 'calm');

/** The sky above the clouds, with an airliner in the distance. */
export const aboveClouds = (): Scene => {
  const model = new Model();
  // The empty wheels list has to come after the spread to replace the airliner's own, as the
  // aeroplane is in flight.
  model.put({ x: 13, y: 5.6, z: -62, turn: 152, roll: -7, lean: 3 }, () => aeroplane(model, { ...airliner(), wheels: [] }));
  return {
    model,
    camera: { from: [0, 6, 0], toward: [0, 5.6, -40], angle: 66 },
    highSun: [0.5, 0.8, 0.4],
    lowSun: [-0.28, 0.07, -0.95],
    below: 'clouds',
  };
};

/** The background for newly hired pilots: a business jet above the clouds. */
const besideJet = (): Scene => {
  const model = new Model();
  model.put({ x: 4.5, y: 3.2, z: -24, turn: 58, roll: 9, lean: 4 }, () =>
    aeroplane(model, { ...businessJet(palette.coral), wheels: [] }),
  );
  // The low sun stands ahead of the camera, to the left and only about 5 degrees above the
  // horizon.
  return {
    model,
    camera: { from: [0, 6, 0], toward: [0, 5.9, -40], angle: 66 },
    highSun: [0.5, 0.8, 0.4],
    lowSun: [-0.5, 0.09, -0.86],
    below: 'clouds',
  };
};

/**
 * Copies the scene with another camera. The model, the sun directions and the other settings stay
 * those of the borrowed place, so changes made there show up here as well.
 */
const seenFrom = (scene: Scene, camera: Scene['camera']): Scene => ({ ...scene, camera });

export const recruitmentBackgrounds = {
  pilot: () => seenFrom(mediumAirport(), { from: [-3, 1.7, -6], toward: [6, 3.4, -24], angle: 60 }),
  // The new employee's picture below shows the same office from the opposite side, with the camera
  // at x = 3.8 instead of -3.6.
  dispatcher: () => seenFrom(dispatchOffices.large(), { from: [-3.6, 1.5, 3.4], toward: [0.6, 1.6, -3], angle: 62 }),
  mechanic: () => seenFrom(steelHangar('#b4b9bd', palette.teal), { from: [-9.5, 1.7, -2], toward: [-2, 2.3, -15], angle: 62 }),
  administration: () => seenFrom(headquarters.office(), { from: [-1, 1.45, 3.6], toward: [-4, 1.3, -2], angle: 60 }),
};

export const newEmployeeBackgrounds = {
  pilot: besideJet,
  dispatcher: () => seenFrom(dispatchOffices.large(), { from: [3.8, 1.5, 3.6], toward: [0.2, 1.7, -3], angle: 60 }),
  // Uses the same colours as the hangar of the third office in the list of place drawings, so
  // change them in both.
  mechanic: () => seenFrom(greatHangar('#c3c8cc', palette.navy), { from: [8, 1.9, -6], toward: [-6, 5, -34], angle: 66 }),
  operation: () => seenFrom(headquarters.office(), { from: [3, 1.5, 3.6], toward: [0.4, 1.5, -2.5], angle: 62 }),
};
