/** The outdoor part of the third office: a roofed terrace above the apron. */

import type { Scene } from '../../light/sceneAndCamera.ts';
import { type Material, Model } from '../../light/sceneModel.ts';
import { box, cylinder, tube } from '../../light/sceneShapes.ts';
import { bulbColour, floorLamp, laptop, mug, papers } from '../../things/deskware.ts';
import {
  armchair,
  cushion,
  framedPicture,
  mattBlack,
  plant,
  rug,
  satinFinish,
  sofa,
  table,
  wood,
} from '../../things/furniture.ts';
import { darkSteel } from '../../things/materials.ts';
import { poster, screenMap, stripedCarpetTexture } from '../../things/wallAndMonitorPictures.ts';
import { apronBelow } from './headquarters.ts';

/**
 * Builds the scene in one pass: one Model is made at the end, the apron, the roofed shell, the
 * lounge and the work table add their shapes to it in turn, and it is returned with its sun
 * directions and camera. These five numbers are the edges that the floor, roof, wall and railing
 * share, so they move together when one changes. The furniture has its own coordinates and does
 * not follow left or right. In these coordinates y is 0 at the floor, and a lower z lies farther
 * from the viewer.
 */
const [left, right, back, front, height] = [-7, 7, -3.6, 0.9, 3];
const walnut = wood('#7b5b47');
const ash = wood('#c2a27e');
const brass: Material = { colour: '#c79b5a', gloss: 0.25, blur: 0.2 };
const planks: Material = { colour: '#9b7f66', pattern: { kind: 'planks', size: 1.4, strength: 0.7 }, gloss: 0.03, blur: 0.3 };

const roof = (model: Model): void => {
  // Gives 14, 4.5 and -1.35. The boxes are centred in x and z but stand on their y, so the floor
  // at -0.1 with a thickness of 0.1 has its top at 0.
  const [width, depth, middle] = [right - left, front - back, (front + back) / 2];
  box(model, planks, [0, -0.1, middle], [width, 0.1, depth]);
  // This part of the floor has no roof above it, so rain and snow reach it.
  box(model, { ...planks, outdoors: true }, [0, -0.1, front + 3], [width + 6, 0.1, 6]);
  box(model, satinFinish('#40485a'), [0, height + 0.14, middle], [width + 0.3, 0.18, depth + 0.3]);
  // The slats lie 14 / 34 = 0.41 apart. The half step leaves equal gaps at both ends, with the
  // first slat at x = -6.79 and the last at 6.79.
  for (let slat = 0; slat < 34; slat++)
    box(model, ash, [left + (slat + 0.5) * (width / 34), height, middle], [0.07, 0.14, depth]);
  for (const x of [left + 0.1, -2.2, 2.6, right - 0.1]) cylinder(model, darkSteel, [x, 0, back + 0.1], 0.06, height, 10);
  for (const x of [-4.4, 0.2, 4.8]) {
    box(model, { colour: '#fff0d6', glow: ['lamps', 6] }, [x, height - 0.05, middle], [0.08, 0.05, 2.6]);
    // Three lamps hang 0.15 below each glowing strip, which runs from z = -2.65 to -0.05. Strip
    // and lamps both name 'lamps' as their light, so one setting governs them.
    for (const z of [-2.4, -1.4, -0.4])
      model.lamp({ of: 'lamps', at: [x, height - 0.2, z], radius: 0.1, strength: 0.8, colour: bulbColour });
  }
  box(model, satinFinish('#3c4b6b'), [left - 0.1, 0, middle], [0.2, height, depth]);
  // After the turn of 90 the picture's own z points along x into the terrace, so its 0.01 holds it
  // just clear of the wall face at x = -7.
  model.put({ x: left, z: -1.3, turn: 90 }, () =>
    framedPicture(model, [0, 1.75, 0.01], [0.8, 1.15], poster(0), mattBlack, '#b98a78'),
  );
  for (const up of [0.28, 0.54, 0.8])
    tube(
      model,
      darkSteel,
      [
        [left, up, back],
        [right, up, back],
      ],
      0.012,
      5,
    );
  box(model, walnut, [0, 1.03, back], [width, 0.05, 0.1], 0.01);
};

const lounge = (model: Model): void => {
  rug(model, [-4.3, 0, -1.5], [3.6, 2.6], stripedCarpetTexture('#6d7a86', ['#e0cfae', '#b98a72', '#4f7f86']), '#7f8890');
  model.put({ x: -4.4, z: -2.6 }, () => sofa(model, '#8a5f4c', 2.4));
  cushion(model, [-5.2, 0.45, -2.55], '#d9c29a', 16);
  cushion(model, [-3.7, 0.45, -2.53], '#4f7f86', -14);
  model.put({ x: -6, z: -1, turn: 70 }, () => armchair(model, '#4f6f78'));
  model.put({ x: -4.3, z: -1.2 }, () => {
    // The height 0.36 returns as the y of the mug and the plant, so change all three together.
    table(model, walnut, [1.2, 0.36, 0.62], brass);
    mug(model, [0.34, 0.36, 0.04], '#f0e6d2', 0.85);
    plant(model, [-0.1, 0.36, -0.04], 0.26, 4, '#e4c38e');
  });
  floorLamp(model, [-6.4, 0, -2.9], 1.75);
};

const workTable = (model: Model): void => {
  model.put({ x: 2.2, z: -1.6, turn: -4 }, () => {
    table(model, walnut, [2.6, 0.74, 0.95], brass);
    // Moves the origin up to the table top, so that the things on it can use y = 0. The value must
    // equal the table height of 0.74.
    model.put({ y: 0.74 }, () => {
      model.put({ x: -0.5, turn: 12 }, () => laptop(model, screenMap()));
      papers(model, [0.3, 0, 0.12], 12);
      mug(model, [0.8, 0, 0.1], '#e8a77e');
    });
  });
  for (const [x, size, seed] of [
    [-1, 1.5, 6],
    [5.6, 1.8, 3],
    [-0.1, 0.9, 8],
  ] as const)
    plant(model, [x, 0, back + 0.45], size, seed, '#d9cdb8');
};

export const terrace = (): Scene => {
  const model = new Model();
  apronBelow(model);
  roof(model);
  // Shifts the whole group, so coordinates inside lounge are not those of the scene: the rug at x
  // = -4.3 ends up at -3.4.
  model.put({ x: 0.9 }, () => lounge(model));
  workTable(model);
  return {
    highSun: [0.42, 0.66, -0.55],
    lowSun: [0.62, 0.34, -0.72],
    hills: 0.05,
    model,
    camera: { from: [-0.4, 1.55, 3.9], toward: [-0.4, 1.5, -2], angle: 74 },
  };
};
