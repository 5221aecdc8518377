/** The first office: an old camper van beside the airfield, with a corner for each kind of work. */

import type { Camera, Scene } from '../../light/sceneAndCamera.ts';
import { type Material, Model, type Point } from '../../light/sceneModel.ts';
import { box, curvedSurface, cylinder, lathedShape } from '../../light/sceneShapes.ts';
import { palette } from '../../palette.ts';
import { trainerPlane } from '../../things/aeroplane.ts';
import {
  clock,
  headset,
  laptop,
  modelPlane,
  mug,
  papers,
  pendantLamp,
  pens,
  radio,
  stringLights,
} from '../../things/deskware.ts';
import {
  binders,
  chromeMaterial,
  curtain,
  cushion,
  framedPicture,
  officeChair,
  plainFinish,
  plant,
  rug,
  satinFinish,
  sideboard,
  sofa,
  wood,
} from '../../things/furniture.ts';
import { airfieldOutside, windowWall } from '../../things/room.ts';
import { pinBoard, poster, radarScreenPicture, stripedCarpetTexture, wallMap } from '../../things/wallAndMonitorPictures.ts';
import { playerDesk } from './playerDesk.ts';

/**
 * Models one room and photographs it from several places. The shell comes first, then the sofa
 * corner, a replaceable middle part and the dispatcher's desk, and last the things on walls and
 * ceiling. Each entry of vanOffice calls view, which by default builds a fresh interior and works
 * out from the camera position how much of the foreground to skip. Three entries share the same
 * furnishing and differ only in camera, while myinfo puts the player's desk where the kitchen
 * would be. The measurements here fix the room: x from -4.7 to 4.7, and z from -1.25 at the
 * windows to 2.3.
 */
const length = 9.4;
const half = length / 2;
const deep = 1.25;
/** Where the wall behind the viewer stands. */
const front = 2.3;
/**
 * The straight part of the window wall ends at this height and the bend into the ceiling begins.
 * The window heads at 1.74 have to stay below it.
 */
const wallTop = 1.86;
const panelling: Material = { colour: '#b98b62', pattern: { kind: 'boards', size: 1, strength: 0.8 }, gloss: 0.03, blur: 0.3 };
const cream = satinFinish('#eadfc8');
const mint = satinFinish('#86b5a8');
const oak = wood('#a8784e');

/** Adds the inside of the van: a floor of boards, and walls that bend into the ceiling. */
const shell = (model: Model): void => {
  const floor: Material = { colour: '#8f6446', pattern: { kind: 'planks', size: 1.2, strength: 0.8 }, gloss: 0.05, blur: 0.15 };
  // The room is 2.3 + 1.25 = 3.55 deep, and its centre lies at z = 0.525 because the two walls are
  // not equally far from 0.
  box(model, floor, [0, -0.1, (front - deep) / 2], [length, 0.1, front + deep]);
  // The curtains in interior repeat these three centres, and the wall pictures hang in the gaps
  // between and beside the windows, so a window cannot be moved alone.
  const windows = [-3, 0, 3].map((x) => ({ x, width: 1.7, panes: 2 }));
  windowWall(model, panelling, chromeMaterial, {
    left: -half,
    right: half,
    height: wallTop,
    z: -deep,
    sill: 0.96,
    head: 1.74,
    windows,
  });
  // The panel and the ledge on it reach up to 0.86, which leaves 0.1 free below the window sill at
  // 0.96.
  box(model, mint, [0, 0, -deep + 0.012], [length, 0.82, 0.025]);
  box(model, cream, [0, 0.82, -deep + 0.02], [length, 0.04, 0.05], 0.01);
  // A line that bends from the wall into the ceiling, and then runs level to the front.
  const arch = (x: number, inward = 0): Point[] => [
    ...Array.from({ length: 10 }, (_, step): Point => {
      // Ten steps cover a quarter turn. With no inward shift, step 0 gives y = 1.86 at z = -1.25,
      // and step 9 gives y = 2.36 at z = -0.35. The last point then carries the ceiling level to
      // the front wall.
      const angle = (step / 9) * (Math.PI / 2);
      return [x, wallTop + (0.5 - inward) * Math.sin(angle), -deep + (1 - Math.cos(angle)) * 0.9 + inward];
    }),
    [x, wallTop + 0.5 - inward, front],
  ];
  // Both lines come from the same function and so have eleven points each, which lets the surface
  // run between matching points.
  curvedSurface(model, cream, [arch(-half), arch(half)]);
  for (let rib = 1; rib < 8; rib++) {
    // Seven ribs stand 9.4 / 8 = 1.175 apart, from x = -3.525 to 3.525. None falls on the end
    // walls, because the loop leaves out 0 and 8.
    const x = -half + (rib * length) / 8;
    // The shift of 0.012 brings the ribs slightly into the room. Without it they would lie in the
    // same surface as the cream lining.
    curvedSurface(model, wood('#9c6b48'), [arch(x - 0.03, 0.012), arch(x + 0.03, 0.012)]);
  }
  // The 0.05 is half the wall's thickness, so the inner faces lie exactly at the ends of the
  // floor. The height of 2.5 passes the ceiling at 2.36 and leaves no gap there.
  for (const side of [-1, 1])
    box(model, panelling, [side * (half + 0.05), 0, (front - deep) / 2], [0.1, 2.5, front + deep + 0.3]);
  box(model, plainFinish('#cdbb9b'), [0, 0, front + 0.05], [length, 2.5, 0.1]);
};

const hr = (model: Model): void => {
  model.put({ x: -3.45, z: -0.78 }, () => sofa(model, '#b8715c', 1.75));
  cushion(model, [-3.9, 0.45, -0.72], '#f0d6a2', 20);
  cushion(model, [-3.02, 0.45, -0.7], '#2f7f86', -16);
  framedPicture(model, [-1.72, 1.32, -deep + 0.02], [0.62, 0.42], pinBoard(), oak, '#b58a5c');
  model.put({ x: -1.72, z: -deep + 0.2 }, () => {
    sideboard(model, oak, [0.72, 0.92, 0.36], 2, cream);
    binders(model, -0.3, 0.02, 7);
    // A second row of binders stands on top of the sideboard, so 0.92 has to match the sideboard's
    // height.
    model.put({ y: 0.92 }, () => binders(model, -0.3, 0.1, 3));
    modelPlane(model, [0.21, 0.92, 0.02], trainerPlane(palette.teal), 0.3, 50);
  });
};

const kitchen = (model: Model): void => {
  model.put({ x: 0, z: -deep + 0.3 }, () => {
    box(model, cream, [0, 0.05, 0], [1.9, 0.83, 0.52], 0.015);
    // The worktop starts where the cupboard ends, 0.05 + 0.83 = 0.88, and its upper side is at
    // 0.915, the y of the things that stand on it.
    box(model, oak, [0, 0.88, 0.01], [1.96, 0.035, 0.57], 0.012);
    for (const x of [-0.62, 0, 0.62]) {
      box(model, mint, [x, 0.12, 0.262], [0.56, 0.7, 0.016], 0.008);
      // A cylinder stands upright by itself. Leaning it by 90 makes the knob stick out of the door
      // towards the room.
      model.put({ x: x + 0.2, y: 0.74, z: 0.275, lean: 90 }, () => cylinder(model, chromeMaterial, [0, 0, 0], 0.016, 0.025, 14));
    }
    // A coffee machine with a mug.
    box(model, satinFinish('#b5483c'), [0.62, 0.915, -0.04], [0.26, 0.3, 0.24], 0.03);
    box(model, chromeMaterial, [0.62, 0.925, 0.1], [0.2, 0.015, 0.12], 0.005);
    mug(model, [0.62, 0.94, 0.1], '#f0e6d2', 0.8);
    // The outline is a list of pairs of radius and height, turned about the upright axis. The last
    // radius of 0 closes the top.
    lathedShape(
      model,
      chromeMaterial,
      [-0.62, 0.915, 0],
      [
        [0.09, 0],
        [0.1, 0.1],
        [0.06, 0.17],
        [0.015, 0.19],
        [0, 0.2],
      ],
      20,
    );
    for (const [index, colour] of ['#d9a866', '#3f6d78', '#c4694f'].entries())
      lathedShape(
        model,
        satinFinish(colour),
        [-0.28 + index * 0.13, 0.915, -0.1],
        [
          [0.045, 0],
          [0.05, 0.12],
          [0.04, 0.13],
          [0, 0.135],
        ],
        16,
      );
  });
};

const dispatcher = (model: Model): void => {
  model.put({ x: 3.05, z: -0.86 }, () => {
    box(model, oak, [0, 0.72, 0], [2.1, 0.04, 0.62], 0.012);
    for (const x of [-1, 1]) box(model, mint, [x * 0.95, 0, 0], [0.05, 0.72, 0.55], 0.01);
    // The desk top ends at 0.72 + 0.04 = 0.76, so everything placed in here can use y = 0.
    model.put({ y: 0.76 }, () => {
      radio(model, [-0.78, 0, -0.12]);
      model.put({ x: -0.12, z: -0.06, turn: 6 }, () => laptop(model, radarScreenPicture()));
      headset(model, [0.32, 0, -0.1]);
      papers(model, [0.66, 0, 0.02], 8);
      pens(model, [0.92, 0, -0.14]);
      mug(model, [-0.42, 0, 0.14], '#f0b49a', 0.85);
    });
  });
  model.put({ x: 3.5, z: -0.12, turn: 205 }, () => officeChair(model, '#3f6d78'));
};

/**
 * The middle of the room is passed in as a function, since it differs between the views. It works
 * on the same model as the rest and should keep to the space between the sofa corner and the
 * dispatcher's desk.
 */
const interior = (furnish: (model: Model) => void = kitchen): Model => {
  const model = new Model();
  airfieldOutside(model, 0.7, trainerPlane(), true);
  shell(model);
  hr(model);
  furnish(model);
  dispatcher(model);
  // A curtain hangs at both sides of each window: 0.84 from the centre, just inside the window's
  // half width of 0.85.
  for (const x of [-3, 0, 3])
    for (const side of [-1, 1]) curtain(model, [x + side * 0.84, 1.82, -deep + 0.07], 0.28, 0.9, '#e3a27a');
  rug(model, [-0.2, 0, 0.25], [3.1, 1.3], stripedCarpetTexture('#94635a', ['#e6d3ae', '#5d8a88', '#d3a184']), '#9d7468');
  framedPicture(model, [1.5, 1.3, -deep + 0.02], [0.8, 0.37], wallMap(), oak, '#c9bd98');
  framedPicture(model, [-4.42, 1.3, -deep + 0.02], [0.3, 0.42], poster(0), oak, '#b98a78');
  clock(model, [4.35, 1.38, -deep + 0.01], 0.13, 4, 50, chromeMaterial);
  plant(model, [1.62, 0, -0.9], 0.85, 3);
  // The two strings meet at x = 0, so the end of the first and the start of the second must stay
  // the same point.
  stringLights(model, [-half + 0.1, 2.2, -0.75], [0, 2.22, -0.75], 12, 0.12);
  stringLights(model, [0, 2.22, -0.75], [half - 0.1, 2.2, -0.75], 12, 0.12);
  pendantLamp(model, [-2, 2.35, -0.2], 0.42, palette.coral, 0.5, 0.7);
  pendantLamp(model, [2, 2.35, -0.2], 0.42, palette.teal, 0.5, 0.7);
  return model;
};

/**
 * The wide views stand behind the front wall, so near has to reach past it: from z = 3.5 it is 3.5
 * - 2.3 + 0.05 = 1.25, which ends 0.05 inside the room. For a camera already in the room, such as
 * z = 1.05, the result would be negative and becomes 0. Callers cannot pass near themselves, and
 * the default model is built anew for each call.
 */
const view = (camera: Omit<Camera, 'near'>, model = interior()): Scene => ({
  model,
  camera: { ...camera, near: Math.max(0, camera.from[2] - front + 0.05) },
  highSun: [0.35, 0.62, -0.6],
  lowSun: [0.6, 0.5, -0.62],
  hills: 0.05,
  dust: 0.02,
});

/**
 * Both the view and the player's desk receive this camera, so the desk is laid out for the very
 * viewpoint from which it is seen.
 */
const atDesk: Camera = { from: [0.05, 1.3, 1.05], toward: [0.05, 1.03, -0.6], angle: 58 };

export const vanOffice = {
  office: () => view({ from: [0, 1.2, 3.5], toward: [0, 1.16, -1], angle: 62 }),
  hr: () => view({ from: [-2.6, 1.2, 2.5], toward: [-2.7, 1.1, -1], angle: 62 }),
  dispatcher: () => view({ from: [2.6, 1.2, 2.5], toward: [2.5, 1.1, -1], angle: 62 }),
  // Passing its own furnish function replaces the kitchen, while the sofa corner and the
  // dispatcher's desk stay in the room.
  myinfo: () =>
    view(
      atDesk,
      interior((model) =>
        playerDesk(model, {
          camera: atDesk,
          top: oak,
          body: mint,
          cup: [0.66, 0.44, 0.98],
          cupColour: '#c4765e',
          plane: trainerPlane(),
          distance: 1.35,
          laptopAt: 0,
          photoAt: -0.02,
        }),
      ),
    ),
};
