/** The outdoor part of the first office: a workplace under the awning of the camper van. */

import type { Scene } from '../../light/sceneAndCamera.ts';
import { Model } from '../../light/sceneModel.ts';
import { box } from '../../light/sceneShapes.ts';
import { palette } from '../../palette.ts';
import { aeroplane, trainerPlane } from '../../things/aeroplane.ts';
import { fence, lampPost, windsock } from '../../things/airfield.ts';
import { headset, laptop, modelPlane, mug, papers, pendantLamp, pens, radio } from '../../things/deskware.ts';
import { binders, officeChair, plant, rug, satinFinish, sideboard, wood } from '../../things/furniture.ts';
import { timber } from '../../things/materials.ts';
import { camper, deckChair } from '../../things/officeBuildings.ts';
import { bush, meadow, tree } from '../../things/plants.ts';
import { radarScreenPicture, stripedCarpetTexture } from '../../things/wallAndMonitorPictures.ts';
import { surroundings } from '../officeExteriors.ts';

/**
 * Oak serves for both the sideboard and the table top, while mint is for the table's two side
 * panels.
 */
const oak = wood('#a8784e');
const mint = satinFinish('#86b5a8');

/** A wooden floor in front of the van. It is dry as far as the awning reaches. */
const workplace = (model: Model): void => {
  // The floor covers x from -3 to 1.6 and z from 1.1 to 3.2 in the van's coordinates, and its top
  // is at 0.1.
  box(model, { colour: '#a07a58', pattern: { kind: 'planks', size: 1.2, strength: 0.8 } }, [-0.7, 0, 2.15], [4.6, 0.1, 2.1]);
  // Everything in this group stands on the boards because of the lift by 0.1. The pendant lamps
  // below are outside it, so their height of 2.24 counts from the ground and not from the floor.
  model.put({ y: 0.1 }, () => {
    rug(model, [-1.1, 0, 2.3], [2.6, 1.3], stripedCarpetTexture('#94635a', ['#e6d3ae', '#5d8a88', '#d3a184']), '#9d7468');
    model.put({ x: -2.25, z: 1.5 }, () => {
      // The sideboard is 0.8 tall, and the binders and the model plane are placed at that same
      // height. The three numbers have to change together.
      sideboard(model, oak, [0.9, 0.8, 0.4], 2, satinFinish('#eadfc8'));
      model.put({ y: 0.8 }, () => binders(model, -0.4, 0.05, 7));
      modelPlane(model, [0.26, 0.8, 0.02], trainerPlane(palette.teal), 0.3, 50);
    });
    model.put({ x: -0.75, z: 1.95, turn: 6 }, () => {
      // The top starts at 0.72, where the side panels end, and is 0.04 thick. That gives the 0.76
      // at which the things on the table are placed.
      box(model, oak, [0, 0.72, 0], [1.6, 0.04, 0.66], 0.012);
      for (const side of [-1, 1]) box(model, mint, [side * 0.74, 0, 0], [0.05, 0.72, 0.58], 0.01);
      model.put({ y: 0.76 }, () => {
        radio(model, [-0.6, 0, -0.12]);
        model.put({ x: 0, z: -0.04, turn: 8 }, () => laptop(model, radarScreenPicture()));
        headset(model, [0.36, 0, -0.1]);
        papers(model, [0.56, 0, 0.1], 8);
        pens(model, [0.72, 0, -0.16]);
        mug(model, [-0.3, 0, 0.16], '#f0b49a', 0.85);
      });
    });
    model.put({ x: -0.5, z: 2.75, turn: 200 }, () => officeChair(model, '#3f6d78'));
    plant(model, [-2.72, 0, 2.75], 0.9, 3);
    plant(model, [1.3, 0, 1.55], 0.7, 6, '#86b5a8');
  });
  pendantLamp(model, [-1.6, 2.24, 2], 0.34, palette.coral, 0.6, 0.7);
  pendantLamp(model, [0.3, 2.24, 2], 0.34, palette.teal, 0.6, 0.7);
};

export const awningOffice = (): Scene => {
  const model = new Model();
  surroundings(model, 160);
  // Van, workplace and deck chair share one group, so they keep their places relative to each
  // other when the van is moved or turned.
  model.put({ x: 0.7, z: -7.2, turn: 8 }, () => {
    camper(model);
    workplace(model);
    // The chair's place is 0.8 beyond the right edge of the wooden floor, so it stands at ground
    // level without the lift of 0.1.
    model.put({ x: 2.4, z: 2.5, turn: -22 }, () => deckChair(model, '#e8b25c'));
  });
  model.put({ x: 10, z: -20, turn: 34, isOutdoors: true }, () => aeroplane(model, trainerPlane()));
  tree(model, [-7.5, 0, -14], 8.5, 3, 12);
  tree(model, [-13, 0, -24], 10, 6, 9);
  windsock(model, [5, 0, -42], 6.5);
  lampPost(model, [-5.4, 0, -8], 5, 7);
  fence(model, [-24, 0, -20], [-5, 0, -24], timber);
  bush(model, [-4.9, 0, -7.4], 1.2, 5);
  // The test is true outside an ellipse around (0.4, -6.2), which reaches 4.2 to the sides and 3
  // to front and back. At the centre it gives 0 and fails, while (5, -6.2) gives about 1.1 and
  // passes. The ellipse surrounds the workplace but is written in scene coordinates, so it does
  // not follow the van's group.
  meadow(model, 16000, [-8, 8, -1.2, -13], (x, z) => Math.hypot((x - 0.4) / 4.2, (z + 6.2) / 3) > 1);
  return {
    highSun: [-0.5, 0.8, 0.4],
    lowSun: [-0.75, 0.34, 0.42],
    hills: 0.09,
    model,
    camera: { from: [0, 1.5, 0], toward: [0.3, 1.42, -5], angle: 64 },
  };
};
