/** The airfields where most careers begin: a few huts, a hangar, and a strip of grass or asphalt. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { type Material, Model } from '../light/sceneModel.ts';
import { box, slabFromOutline } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { aeroplane, trainerPlane } from '../things/aeroplane.ts';
import { apron, fence, groundLamp, lampPost, runway, trafficCone, windsock } from '../things/airfield.ts';
import { tug } from '../things/airportVehiclesAndTerminals.ts';
import { hangar, hipRoof, litWindow, sign, wallLamp } from '../things/buildings.ts';
import { asphalt, grass, gravel, paintedSurface, runwayPaint, timber } from '../things/materials.ts';
import { bush, fir, meadow, tree } from '../things/plants.ts';

/**
 * Builds two outdoor scenes of a small airfield, one with a grass strip and one with an asphalt
 * runway. Both begin with a huge slab of grass whose top is at y = 0, add the same trees, and then
 * put the buildings, aeroplanes and small things on it. Shared helpers draw the clubhouse and the
 * hangar around their own origin, and `put` moves and turns them into place. Flat layers lie a few
 * millimetres above one another, because surfaces at equal heights would compete for the same
 * pixels. The camera stands near the origin and looks toward negative z.
 */
const mown: Material = { ...grass, colour: '#8a985a' };

/** The flying club: a hut with a veranda. */
const clubhouse = (model: Model): void => {
  const wall = paintedSurface('#c9b190');
  const roof = paintedSurface('#7c4a44');
  // The hut reaches from z = -5 to 0, so the origin is at the foot of its front wall. The windows,
  // the door and the lamp have z = 0.03 to sit just in front of that wall.
  box(model, wall, [0, 0, -2.5], [8, 2.7, 5]);
  // The roof starts 0.1 below the top of the walls, so no gap shows. It is deeper than the hut and
  // its middle is farther forward, which covers the veranda's posts.
  hipRoof(model, roof, [0, 2.6, -2.1], [9.4, 1.9, 6.8]);
  for (const x of [-3.6, 0, 3.6]) box(model, paintedSurface('#efe6d8'), [x, 0, 0.7], [0.12, 2.6, 0.12]);
  box(model, timber, [0, 0, 0.45], [8, 0.14, 0.9]);
  litWindow(model, [-2.4, 1.05, 0.03], [1.5, 1.1], 1);
  litWindow(model, [2.5, 1.05, 0.03], [1.5, 1.1], 2);
  // The door starts at 0.12, a little below the veranda's floor at 0.14, and its back is 0.01
  // inside the wall.
  box(model, paintedSurface(palette.teal), [0.2, 0.12, 0.03], [0.95, 2.05, 0.08]);
  wallLamp(model, [1.05, 2.05, 0.03], 1.2);
  sign(model, 'FLYING CLUB', [0, 2.62, 1.4], [3.4, 0.42], '#7c4a44', '#f4ecdd');
};

const surroundings = (model: Model): void => {
  // These nearer trees stand at the left and the right. No tree is placed between x = -19 and 36,
  // which keeps the view to the runway open.
  for (const [x, z, height] of [
    [-30, -44, 9],
    [-25, -52, 11],
    [-38, -50, 10],
    [-19, -60, 8],
    [36, -62, 11],
    [43, -55, 10],
    [30, -72, 9],
  ] as const)
    tree(model, [x, 0, z], height, Math.round(x * x + z), 7);
  // A far row of 26 trees from x = -150 to about 160. The remainders scatter them without random
  // numbers, so the scene is the same each time. Index 1 gives x = -150 + 12.4 + 2 = -135.6, z =
  // -216 and height 12. The shift in x is at most 6, less than the step of 12.4, so neighbours
  // keep their order.
  for (let index = 0; index < 26; index++) {
    const x = -150 + index * 12.4 + ((index * 37) % 7);
    if (index % 3 === 0) fir(model, [x, 0, -190 - ((index * 53) % 30)], 13 + ((index * 29) % 7), index);
    else tree(model, [x, 0, -185 - ((index * 71) % 40)], 11 + ((index * 31) % 6), index, 5);
  }
};

/**
 * `as const` keeps the directions as tuples of three numbers instead of arrays of unknown length.
 */
const shownFrom = { highSun: [-0.55, 0.8, 0.45], lowSun: [-0.42, 0.13, -0.9], hills: 0.1 } as const;

/** Adds a hangar with an aeroplane in it. `forecourt` is how many metres the concrete reaches in front of the hangar's door. */
const withHangar = (model: Model, name: string, forecourt: number): void => {
  // With this middle and length the concrete reaches from 0.5 behind the door line to `forecourt`
  // in front of it. For 10.5 the middle is 5 and the length is 11.
  apron(model, [0, 0.006, (forecourt - 0.5) / 2], 16, forecourt + 0.5);
  hangar(model, { width: 15, depth: 14, height: 6.4, colour: '#8aa0a4', roof: '#6d5a5e', open: 0.72, name });
  model.put({ x: 1, z: -6.5, turn: 20 }, () => aeroplane(model, trainerPlane(palette.teal)));
};

/** Adds a mown runway. Along both sides, markers shaped like little tents alternate with lamps. */
const grassStrip = (model: Model, z: number, width: number): void => {
  const tent = [
    [-0.7, 0],
    [0.7, 0],
    [0, 0.5],
  ] as const;
  // The top is at -0.3 + 0.304 = 0.004, just above the surrounding grass.
  box(model, mown, [0, -0.3, z], [500, 0.304, width]);
  // There are 26 places on each side, from -200 to 200. The lamp is 8 farther along, halfway to
  // the next marker.
  for (let x = -200; x <= 200; x += 16)
    for (const side of [-0.5, 0.5]) {
      slabFromOutline(model, runwayPaint, [x, 0, z + side * width], tent, 0.5);
      groundLamp(model, [x + 8, 0, z + side * width], '#fff0cf');
    }
};

const grassField = (): Scene => {
  const model = new Model();
  box(model, grass, [0, -1, -900], [6000, 1, 2000]);
  surroundings(model);
  grassStrip(model, -86, 26);
  // The path reaches from z = -5 to -75. The near edge of the strip is at -86 + 13 = -73, so the
  // two meet.
  box(model, gravel, [7, -0.3, -40], [5, 0.304, 70]);
  model.put({ x: 10.5, z: -22, turn: -24 }, () => withHangar(model, 'HANGAR 1', 1));
  // The aeroplanes in the open are marked `isOutdoors`. The one that `withHangar` adds is not.
  model.put({ x: 1.5, z: -15.5, turn: 38, isOutdoors: true }, () => aeroplane(model, trainerPlane()));
  model.put({ x: -14, z: -27, turn: 20 }, () => clubhouse(model));
  fence(model, [-30, 0, -21], [-18.5, 0, -23], timber);
  fence(model, [-9, 0, -30], [-2, 0, -33], timber);
  windsock(model, [-4.5, 0, -46], 6.5);
  lampPost(model, [-7, 0, -23], 5.5);
  lampPost(model, [19.5, 0, -15], 5.5);
  bush(model, [-18.6, 0, -23.5], 1.5, 3);
  bush(model, [-9.4, 0, -24.8], 1.2, 4);
  // No grass grows on the path and in front of the hangar.
  meadow(model, 34000, [-12, 12, -2.4, -26], (x, z) => Math.abs(x - 7) > 2.6 && !(x > 0.5 + (z + 12) * -0.5 && z < -12.2));
  return { ...shownFrom, model, camera: { from: [0, 1.75, 0], toward: [0, 2.1, -20], angle: 66 } };
};

const asphaltField = (): Scene => {
  const model = new Model();
  box(model, grass, [0, -1, -900], [6000, 1, 2000]);
  surroundings(model);
  box(model, asphalt, [4, -0.2, -15], [46, 0.204, 40]);
  // The line starts at 0.005, above the asphalt's top at 0.004.
  box(model, { ...runwayPaint, colour: '#e0b050' }, [-3, 0.005, -18], [0.16, 0.006, 44]);
  // The runway leads from the apron toward the hills, so that its two rows of lamps meet at the horizon.
  model.put({ x: -9, z: -38, turn: 9 }, () => runway(model, 0, 0, 420, 18, '24'));
  // The long forecourt covers the ground between the hangar and the apron. Its height of 0.006
  // puts it above the asphalt.
  model.put({ x: 15.5, z: -27, turn: -30 }, () => withHangar(model, 'HANGAR 1', 10.5));
  model.put({ x: 5.4, z: -16.5, turn: 44, isOutdoors: true }, () => aeroplane(model, trainerPlane()));
  model.put({ x: 7, z: -33, turn: 58, isOutdoors: true }, () => aeroplane(model, trainerPlane(palette.plum)));
  model.put({ x: -23, z: -33, turn: 32 }, () => clubhouse(model));
  model.put({ x: 13.4, z: -14.5, turn: -40 }, () => tug(model));
  trafficCone(model, [1.2, 0, -12.2]);
  trafficCone(model, [9.8, 0, -12.8]);
  fence(model, [-34, 0, -19], [-20, 0, -22], timber);
  windsock(model, [1.5, 0, -58], 7);
  lampPost(model, [-16, 0, -25], 6.5, 9);
  lampPost(model, [21, 0, -17], 6.5, 9);
  bush(model, [-19.4, 0, -23.5], 1.4, 3);
  return { ...shownFrom, model, camera: { from: [0, 2.3, 0], toward: [0, 2.5, -20], angle: 66 } };
};

/**
 * The values are functions, so a scene is built when it is asked for and not when the module
 * loads.
 */
export const smallAirport = { grass: grassField, asphalt: asphaltField };
