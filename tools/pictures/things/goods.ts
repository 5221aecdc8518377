/** The goods that airport shops sell, in rows on a shelf, and the counter of a shop. */

import { createSeededRandom } from '../light/noise.ts';
import type { Model, Point } from '../light/sceneModel.ts';
import { ball, box, cylinder, lathedShape, rectangle } from '../light/sceneShapes.ts';
import { airliner, businessJet, trainerPlane, twinTurboprop } from './aeroplane.ts';
import { headset, modelPlane, mug } from './deskware.ts';
import { books, chromeMaterial, fabric, mattBlack, plainFinish, satinFinish } from './furniture.ts';

/**
 * Fills shelves with rows of goods and builds a shop's counter and card stand. `goods` picks one
 * row builder by number and passes the same number on as the seed, so it decides both the kind and
 * the colours. The row builders work from left to right around x = 0 with the shelf's surface at y
 * = 0, and stop short of the right end by a margin of their own. Most colours come from one shared
 * list, which is read in a circle.
 */
const colours = ['#c8654f', '#3f7f86', '#e0b062', '#5d4a6f', '#7f9f7a', '#e8dcc4', '#34486e', '#d98a72'];
/**
 * Wraps around the eight colours, so index 9 gives the second one. An index that is negative or
 * not whole finds no entry and gives the first colour, which is why callers round down after
 * dividing.
 */
const colourOf = (index: number): string => colours[index % colours.length] ?? '#c8654f';

const tins = (model: Model, width: number, seed: number): void => {
  // Three tins in a row share a colour, since the index is divided by 3 and rounded down. A width
  // of 0.9 holds seven tins, from -0.39 to 0.30.
  for (let x = -width / 2 + 0.06, index = seed; x < width / 2 - 0.05; x += 0.115, index++) {
    cylinder(model, satinFinish(colourOf(Math.floor(index / 3))), [x, 0, 0.02], 0.045, 0.13, 16);
    // The label is a cylinder only 0.0005 wider than the tin, just enough to lie outside it.
    cylinder(model, plainFinish('#f1e8d6'), [x, 0.04, 0.02], 0.0455, 0.045, 16);
    cylinder(model, chromeMaterial, [x, 0.13, 0.02], 0.043, 0.006, 16);
  }
};

const boxes = (model: Model, width: number, seed: number): void => {
  const random = createSeededRandom(seed);
  // `x` is the left edge and moves on in the body, because each box has its own width. Boxes are
  // up to 0.17 wide but the margin is 0.14, so the last can pass the end by almost 0.03.
  for (let x = -width / 2 + 0.02, index = seed; x < width / 2 - 0.14; index++) {
    const [wide, tall] = [0.1 + random() * 0.07, 0.12 + random() * 0.13];
    box(model, satinFinish(colourOf(index)), [x + wide / 2, 0, 0], [wide, tall, 0.16], 0.004);
    box(model, plainFinish('#f3ead9'), [x + wide / 2, tall * 0.55, 0.081], [wide * 0.7, tall * 0.22, 0.002]);
    // A ball flattened to a disc. An offset of 3 in a list of eight always gives a colour other
    // than the box's own.
    ball(model, plainFinish(colourOf(index + 3)), [x + wide / 2, tall * 0.3, 0.081], [wide * 0.2, wide * 0.2, 0.002], 8);
    x += wide + 0.012;
  }
};

const bottles = (model: Model, width: number, seed: number): void => {
  for (let x = -width / 2 + 0.06, index = seed; x < width / 2 - 0.04; x += 0.1, index++)
    lathedShape(
      model,
      { colour: colourOf(Math.floor(index / 4)), gloss: 0.1, blur: 0.05 },
      [x, 0, 0.02],
      [
        [0.036, 0],
        [0.038, 0.13],
        [0.014, 0.17],
        [0.014, 0.21],
        [0, 0.21],
      ],
      14,
    );
};

const folded = (model: Model, width: number, seed: number): void => {
  // Each pile alternates two colours, and doubling the index gives the next pile the following
  // two. The pairs repeat after four piles.
  for (let x = -width / 2 + 0.15, index = seed; x < width / 2 - 0.1; x += 0.3, index++)
    for (let layer = 0; layer < 4; layer++)
      box(model, fabric(colourOf(index * 2 + (layer % 2))), [x, layer * 0.045, 0], [0.26, 0.043, 0.22], 0.018);
};

const planes = (model: Model, width: number, seed: number): void => {
  // The four aeroplanes are made once and reused along the row. This local list hides the module's
  // `kinds` inside this function.
  const kinds = [trainerPlane('#3f7f86'), businessJet('#c8654f'), twinTurboprop('#5d4a6f'), airliner('#3f7f86', '#e0b062')];
  for (let x = -width / 2 + 0.17, index = seed; x < width / 2 - 0.1; x += 0.34, index++)
    modelPlane(model, [x, 0, 0], kinds[index % kinds.length] ?? trainerPlane(), 0.26, 52);
};

const cups = (model: Model, width: number, seed: number): void => {
  for (let x = -width / 2 + 0.08, index = seed; x < width / 2 - 0.06; x += 0.14, index++) mug(model, [x, 0, 0], colourOf(index));
};

const headsets = (model: Model, width: number): void => {
  for (let x = -width / 2 + 0.14; x < width / 2 - 0.08; x += 0.27) headset(model, [x, 0, 0]);
};

const caps = (model: Model, width: number, seed: number): void => {
  for (let x = -width / 2 + 0.12, index = seed; x < width / 2 - 0.08; x += 0.23, index++) {
    ball(model, fabric(colourOf(index)), [x, 0.03, -0.02], [0.09, 0.085, 0.1], 10);
    // The peak starts 0.03 inside the front of the dome, so the two look joined.
    box(model, fabric(colourOf(index)), [x, 0.03, 0.1], [0.13, 0.01, 0.1], 0.005);
  }
};

/**
 * The position in this list is the number that selects a kind, so reordering changes what existing
 * numbers show. It must stay below the builders, which are constants and can't be read before they
 * are set.
 */
const kinds = [boxes, headsets, planes, tins, folded, cups, bottles, caps];

/** Fills a shelf with one kind of goods. */
export const goods = (model: Model, width: number, kind: number): void => {
  // Remainders 0 to 7 select from the list and 8 gives books. Kind 12 has remainder 3, so it gives
  // tins with seed 12, whose first colour is number 4. Kind 3 also gives tins, but starts at
  // colour 1.
  if (kind % 9 === 8) books(model, -width / 2, width / 2, 0.22, kind);
  else kinds[kind % 9]?.(model, width, kind);
};

/** A counter with a till at its right end. */
export const shopCounter = (model: Model, width: number, body: string, top: string): void => {
  box(model, satinFinish(body), [0, 0.06, 0], [width, 0.92, 0.6], 0.015);
  // About one board for every 0.3: a width of 2 gives 7 boards, 0.286 apart and 0.266 wide.
  const boards = Math.round(width / 0.3);
  for (let board = 0; board < boards; board++)
    box(
      model,
      satinFinish(body),
      [-width / 2 + ((board + 0.5) * width) / boards, 0.1, 0.305],
      [width / boards - 0.02, 0.82, 0.02],
      0.008,
    );
  box(
    model,
    { colour: top, pattern: { kind: 'grain', size: 1, strength: 0.5 }, gloss: 0.05, blur: 0.1 },
    [0, 0.98, 0],
    [width + 0.08, 0.045, 0.7],
    0.015,
  );
  // 1.025 is the upper face of the counter top, 0.98 + 0.045.
  model.put({ x: width / 2 - 0.42, y: 1.025, turn: -12 }, () => till(model));
};

const till = (model: Model): void => {
  box(model, satinFinish('#4a566c'), [0, 0, 0], [0.36, 0.1, 0.34], 0.012);
  model.put({ y: 0.1, z: -0.02, lean: -24 }, () => {
    box(model, mattBlack, [0, 0, 0], [0.3, 0.21, 0.03], 0.01);
    rectangle(model, { colour: '#7fa6c4', glow: ['screens', 1.2] }, [-0.13, 0.02, 0.016], [0.26, 0, 0], [0, 0.17, 0]);
  });
};

/** A stand with cards for sale, which can be turned. */
export const cardStand = (model: Model, at: Point): void => {
  cylinder(model, chromeMaterial, at, 0.2, 0.02, 20);
  cylinder(model, chromeMaterial, at, 0.02, 1.6, 10);
  for (let row = 0; row < 5; row++)
    for (let side = 0; side < 6; side++)
      model.put({ x: at[0], y: at[1] + 0.45 + row * 0.23, z: at[2], turn: side * 60 + 12 }, () => {
        // The origin is on the pole and already turned, so moving along z goes outward. The six
        // sides are 60 degrees apart, and the highest card ends below the pole's tip at 1.6.
        box(model, chromeMaterial, [0, -0.01, 0.16], [0.15, 0.012, 0.03]);
        model.put({ z: 0.17, lean: -8 }, () =>
          box(model, plainFinish(colourOf(row * 5 + side * 3)), [0, 0, 0], [0.13, 0.18, 0.008]),
        );
      });
};
