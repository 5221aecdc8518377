/** Furniture, standing on the ground with its front to the viewer. */

import { createSeededRandom } from '../light/noise.ts';
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, rectangle, tube } from '../light/sceneShapes.ts';

/**
 * Builds furniture from boxes, tubes, balls and other simple shapes, which each builder adds to
 * the `model` it is given. The material makers and constants come first, because the builders take
 * their finishes from them. Boxes and cylinders are placed by the middle of their underside, so y
 * = 0 is the floor, and +z points to the viewer. `model.put` gives a part its own origin and tilt,
 * and the callback then works in those local coordinates. Builders with random variation take a
 * seed, so that the same arguments give the same object again.
 */
export const wood = (colour: string): Material => ({
  colour,
  pattern: { kind: 'grain', size: 1, strength: 0.6 },
  gloss: 0.03,
  blur: 0.25,
});
export const plainFinish = (colour: string): Material => ({ colour });
export const satinFinish = (colour: string): Material => ({ colour, gloss: 0.05, blur: 0.2 });
export const fabric = (colour: string): Material => ({ colour, pattern: { kind: 'carpet', size: 0.25, strength: 0.35 } });
export const chromeMaterial: Material = { colour: '#9ea5b1', gloss: 0.3, blur: 0.15 };
export const mattBlack: Material = { colour: '#23252d', gloss: 0.04, blur: 0.25 };

/**
 * The feet stand 0.05 inside the edges and the upper ends of the legs 0.1 inside, so the legs
 * spread towards the floor. They end at height - 0.04, which is 0.005 inside the top, so that no
 * gap shows.
 */
export const table = (model: Model, top: Material, [width, height, depth]: Point, legs: Material = top): void => {
  box(model, top, [0, height - 0.045, 0], [width, 0.045, depth], 0.012);
  for (const x of [-1, 1])
    for (const z of [-1, 1])
      tube(
        model,
        legs,
        [
          [x * (width / 2 - 0.05), 0, z * (depth / 2 - 0.05)],
          [x * (width / 2 - 0.1), height - 0.04, z * (depth / 2 - 0.1)],
        ],
        0.022,
      );
};

/** A desk with drawers on its right. */
export const desk = (model: Model, top: Material, body: Material, [width, height, depth]: Point): void => {
  box(model, top, [0, height - 0.04, 0], [width, 0.04, depth], 0.012);
  // The drawer block is 0.42 wide, so this middle leaves its outer face 0.05 inside the edge of
  // the top. On a desk 1.4 wide it runs from 0.23 to 0.65.
  const right = width / 2 - 0.26;
  box(model, body, [right, 0.06, 0], [0.42, height - 0.1, depth - 0.1], 0.01);
  for (let drawer = 0; drawer < 3; drawer++) {
    // Fronts repeat every (height - 0.13) / 3 but are only (height - 0.16) / 3 tall, which leaves
    // 0.01 between them. At height 0.74 they start at 0.09, 0.293 and 0.497, and the last ends at
    // 0.69, just below the block's upper edge at 0.70.
    const up = 0.09 + drawer * ((height - 0.13) / 3);
    box(model, body, [right, up, depth / 2 - 0.04], [0.39, (height - 0.16) / 3, 0.02], 0.008);
    box(model, chromeMaterial, [right, up + (height - 0.16) / 6, depth / 2 - 0.02], [0.12, 0.014, 0.02], 0.006);
  }
  box(model, body, [-width / 2 + 0.05, 0, 0], [0.04, height - 0.04, depth - 0.1], 0.01);
  box(model, body, [-0.1, height * 0.45, -depth / 2 + 0.08], [width - 0.5, height * 0.5, 0.02]);
};

export const officeChair = (model: Model, colour: string): void => {
  const cloth = fabric(colour);
  for (let foot = 0; foot < 5; foot++) {
    // The feet are 72 degrees apart, and the first points straight at the viewer, because sin 0 is
    // 0 and cos 0 is 1.
    const angle = (foot / 5) * Math.PI * 2;
    const end: Point = [Math.sin(angle) * 0.3, 0.07, Math.cos(angle) * 0.3];
    tube(model, mattBlack, [[0, 0.12, 0], end], 0.018);
    ball(model, mattBlack, [end[0], 0.03, end[2]], 0.03, 6);
  }
  cylinder(model, chromeMaterial, [0, 0.1, 0], 0.025, 0.34, 10);
  box(model, cloth, [0, 0.42, 0], [0.5, 0.09, 0.48], 0.045);
  // Padding and support bar share one origin at the rear edge of the seat, so they tilt together.
  // A negative lean tips the upper end away from the viewer.
  model.put({ y: 0.52, z: -0.23, lean: -8 }, () => {
    box(model, cloth, [0, 0.04, 0], [0.46, 0.56, 0.07], 0.035);
    box(model, mattBlack, [0, -0.1, -0.05], [0.06, 0.4, 0.03], 0.01);
  });
  for (const x of [-0.28, 0.28]) {
    tube(
      model,
      mattBlack,
      [
        [x * 0.8, 0.45, -0.05],
        [x, 0.5, -0.05],
        [x, 0.66, -0.05],
      ],
      0.014,
    );
    box(model, mattBlack, [x, 0.66, 0], [0.06, 0.03, 0.26], 0.014);
  }
};

export const sofa = (model: Model, colour: string, width: number): void => {
  const cloth = fabric(colour);
  // One seat for about every 0.75 between the arms: a width of 2 gives 1.6 / 0.75, rounded to 2.
  // The minimum of 1 keeps a narrow sofa from having no cushions and from dividing by zero below.
  const seats = Math.max(1, Math.round((width - 0.4) / 0.75));
  box(model, cloth, [0, 0.1, 0], [width, 0.24, 0.85], 0.05);
  box(model, cloth, [0, 0.14, -0.34], [width, 0.66, 0.22], 0.09);
  for (const x of [-1, 1]) box(model, cloth, [x * (width / 2 - 0.1), 0.1, 0.02], [0.2, 0.5, 0.86], 0.08);
  // The arms take 0.2 each, and another 0.02 keeps the cushions clear of them. The width must
  // therefore exceed 0.42.
  const wide = (width - 0.42) / seats;
  for (let seat = 0; seat < seats; seat++) {
    // Centres the row on x = 0: two seats 0.79 wide sit at -0.395 and 0.395.
    const x = (seat - (seats - 1) / 2) * wide;
    box(model, cloth, [x, 0.31, 0.09], [wide - 0.015, 0.16, 0.68], 0.06);
    model.put({ x, y: 0.44, z: -0.17, lean: -10 }, () => box(model, cloth, [0, 0, 0], [wide - 0.03, 0.4, 0.16], 0.07));
  }
  for (const x of [-1, 1])
    for (const z of [-0.33, 0.33]) cylinder(model, wood('#7a5038'), [x * (width / 2 - 0.1), 0, z], 0.022, 0.11, 8);
};

/**
 * `at` is the point the cushion rests on, not its middle. The ball's middle is 0.19 up with a
 * radius of 0.2, so it sinks in slightly before the lean is applied.
 */
export const cushion = (model: Model, at: Point, colour: string, turn: number): void =>
  model.put({ x: at[0], y: at[1], z: at[2], turn, lean: -18 }, () =>
    ball(model, fabric(colour), [0, 0.19, 0], [0.21, 0.2, 0.08], 12),
  );

/**
 * At 0.95 wide, `sofa` works out a single seat of 0.53 between the arms.
 */
export const armchair = (model: Model, colour: string): void => sofa(model, colour, 0.95);

export const cabinet = (model: Model, colour: string, drawers = 3): void => {
  const paint = satinFinish(colour);
  // Each drawer takes 0.34, of which its front fills 0.31. Three drawers give a height of 1.08,
  // and the top front ends at 1.04.
  const height = drawers * 0.34 + 0.06;
  box(model, paint, [0, 0, 0], [0.46, height, 0.58], 0.012);
  for (let drawer = 0; drawer < drawers; drawer++) {
    box(model, paint, [0, 0.05 + drawer * 0.34, 0.29], [0.42, 0.31, 0.02], 0.008);
    box(model, chromeMaterial, [0, 0.24 + drawer * 0.34, 0.305], [0.14, 0.02, 0.025], 0.008);
    box(model, plainFinish('#efe8da'), [0, 0.28 + drawer * 0.34, 0.302], [0.08, 0.035, 0.006]);
  }
};

/** A low cupboard with doors, on short legs. */
export const sideboard = (model: Model, body: Material, [width, height, depth]: Point, doors: number, front = body): void => {
  for (const x of [-1, 1])
    for (const z of [-1, 1]) cylinder(model, mattBlack, [x * (width / 2 - 0.06), 0, z * (depth / 2 - 0.06)], 0.018, 0.1, 8);
  box(model, body, [0, 0.1, 0], [width, height - 0.1, depth], 0.012);
  const wide = (width - 0.05) / doors;
  for (let door = 0; door < doors; door++) {
    const x = (door - (doors - 1) / 2) * wide;
    box(model, front, [x, 0.125, depth / 2], [wide - 0.012, height - 0.16, 0.018], 0.007);
    // Even doors have the knob near their right edge and odd doors near their left, so doors 0 and
    // 1 open as a pair, then 2 and 3. With an odd number, the last door has its knob on the right.
    const toMiddle = door % 2 === 0 ? 1 : -1;
    ball(model, chromeMaterial, [x + toMiddle * (wide / 2 - 0.06), height * 0.62, depth / 2 + 0.03], 0.014, 6);
  }
};

/** Adds open shelves. `fill` is called for each shelf, and puts things on it. */
export const shelves = (
  model: Model,
  board: Material,
  [width, height, depth]: Point,
  rows: number,
  fill: (row: number, width: number) => void,
): void => {
  for (const x of [-1, 1]) box(model, board, [x * (width / 2), 0, 0], [0.028, height, depth], 0.005);
  box(model, board, [0, 0, -depth / 2 + 0.01], [width, height, 0.015]);
  // There is one board more than there are rows, since the last one closes the top. Subtracting
  // the board's thickness puts its upper face exactly at `height`. `rows` must be at least 1,
  // because 0 would give 0 / 0.
  for (let row = 0; row <= rows; row++) box(model, board, [0, (row * (height - 0.028)) / rows, 0], [width, 0.028, depth], 0.005);
  // The origin moves to the upper face of the board, so `fill` can place things at y = 0. Row 0 is
  // the lowest. The width passed on is 0.06 smaller, which keeps goods off the side panels.
  for (let row = 0; row < rows; row++) model.put({ y: (row * (height - 0.028)) / rows + 0.028 }, () => fill(row, width - 0.06));
};

const spines = ['#b5604c', '#d9a866', '#3f6d78', '#7a8f62', '#e4d7bf', '#5d4a6f', '#2f4563', '#c98a72', '#8c8f9c'];

/** A row of books from left to right. Some of them lean. */
export const books = (model: Model, from: number, to: number, height: number, seed: number): void => {
  // Each book draws several numbers in a fixed order, one of them inside the `put` callback.
  // Adding or moving a draw changes the books that follow for the same seed.
  const random = createSeededRandom(seed);
  // `x` is the left edge of the next book, and only that edge is tested, so the last book can
  // reach slightly past `to`.
  for (let x = from; x < to; ) {
    const thick = 0.018 + random() * 0.032;
    const tall = height * (0.72 + random() * 0.28);
    const colour = spines[Math.floor(random() * spines.length)] ?? '#b5604c';
    const leans = random() < 0.12;
    model.put({ x: x + thick / 2, roll: leans ? 9 : 0 }, () => {
      box(model, satinFinish(colour), [0, 0, 0.01], [thick, tall, 0.17], 0.003);
      // The band is 0.001 wider than the book and 0.002 further forward, so it shows on the cover
      // instead of lying inside it.
      if (random() < 0.5) box(model, plainFinish('#efe3cc'), [0, tall * 0.7, 0.012], [thick + 0.001, tall * 0.07, 0.17]);
    });
    // A book rolled by 9 degrees shifts its upper end by about 0.16 of its height, so the next one
    // starts that much later. For a height of 0.25 this is 0.04.
    x += thick + 0.002 + (leans ? tall * 0.16 : 0);
  }
};

/** Folders with a label and a hole in the spine. */
export const binders = (model: Model, from: number, to: number, seed: number): void => {
  const random = createSeededRandom(seed);
  // `x` is the middle of a folder here, so the row starts half a width in. The step of 0.074
  // leaves 0.004 between folders.
  for (let x = from + 0.035; x < to - 0.03; x += 0.074) {
    const colour = spines[Math.floor(random() * spines.length)] ?? '#b5604c';
    box(model, satinFinish(colour), [x, 0, 0], [0.07, 0.31, 0.24], 0.004);
    box(model, plainFinish('#f3ecdd'), [x, 0.16, 0.121], [0.045, 0.1, 0.003]);
    ball(model, mattBlack, [x, 0.06, 0.121], [0.012, 0.012, 0.003], 6);
  }
};

/** A picture in a frame on a wall. `at` is the middle of its back. */
export const framedPicture = (
  model: Model,
  at: Point,
  [width, height]: readonly [number, number],
  picture: string,
  frame: Material,
  averageColour = '#c9b79a',
): void => {
  // The frame adds 0.025 on every side. Its front is 0.024 from the wall and the picture is at
  // 0.026, so the frame doesn't cover it.
  box(model, frame, [at[0], at[1] - height / 2 - 0.025, at[2] + 0.012], [width + 0.05, height + 0.05, 0.024], 0.006);
  rectangle(
    model,
    { colour: averageColour, picture, gloss: 0.03, blur: 0.05 },
    [at[0] - width / 2, at[1] - height / 2, at[2] + 0.026],
    [width, 0, 0],
    [0, height, 0],
  );
};

export const rug = (
  model: Model,
  at: Point,
  [width, depth]: readonly [number, number],
  picture: string,
  averageColour: string,
): void => {
  box(model, fabric(averageColour), at, [width, 0.012, depth], 0.005);
  // The picture starts at the front left corner and runs away from the viewer, so its lower edge
  // is nearest. It lies 0.002 above the rug's body.
  rectangle(
    model,
    { colour: averageColour, picture },
    [at[0] - width / 2, at[1] + 0.014, at[2] + depth / 2],
    [width, 0, 0],
    [0, 0, -depth],
  );
};

/** A curtain in folds, hanging from the height of `at`. */
export const curtain = (model: Model, at: Point, width: number, height: number, colour: string): void => {
  const folds = Math.max(3, Math.round(width * 9));
  // `up` is measured downward from `at`. All lines use the same points across, so the folds stay
  // aligned from top to bottom, while `deep` grows from 0.02 at the top to 0.045 at the hem.
  const line = (up: number, deep: number): Point[] =>
    Array.from({ length: folds * 6 + 1 }, (_, step) => {
      const share = step / (folds * 6);
      return [at[0] + (share - 0.5) * width, at[1] - up, at[2] + Math.sin(share * folds * Math.PI * 2) * deep];
    });
  curvedSurface(model, { colour, pattern: { kind: 'carpet', size: 0.2, strength: 0.2 } }, [
    line(height, 0.045),
    line(height * 0.5, 0.038),
    line(0.04, 0.026),
    line(0, 0.02),
  ]);
};

/** A pot with a plant, whose long leaves bend outward. */
export const plant = (model: Model, at: Point, size: number, seed: number, pot = '#c97f5e'): void => {
  const random = createSeededRandom(seed);
  const potHeight = size * 0.28;
  // The outline goes up the outside, over the rim, a tenth of the height down inside and then to
  // the axis, which closes the pot with a surface below the rim.
  lathedShape(
    model,
    satinFinish(pot),
    at,
    [
      [size * 0.1, 0],
      [size * 0.15, potHeight],
      [size * 0.13, potHeight],
      [size * 0.13, potHeight * 0.9],
      [0, potHeight * 0.9],
    ],
    18,
  );
  const greens = ['#4f7552', '#5f8558', '#466b54'].map((colour): Material => ({ colour, gloss: 0.04, blur: 0.3 }));
  const leaves = 15;
  for (let leaf = 0; leaf < leaves; leaf++) {
    // A turn of 2.4 radians, about 137.5 degrees, is close to the golden angle, so successive
    // leaves don't line up above each other.
    const angle = leaf * 2.4 + random() * 0.5;
    // Later leaves reach less far but rise higher, so the early ones spread low and the last ones
    // stand upright in the middle.
    const reach = size * (0.2 + 0.24 * random()) * (1.15 - leaf / leaves / 2);
    const rise = size * (0.42 + 0.36 * (leaf / leaves));
    const wide = size * (0.05 + random() * 0.03);
    const lines = Array.from({ length: 7 }, (_, step): Point[] => {
      const share = step / 6;
      const out = reach * share ** 1.4;
      const up = potHeight + rise * (share * 1.5 - share * share * 0.65);
      // The leaf is widest halfway along. The limit of 0.98 keeps a little width at the tip, where
      // sin(π) would bring it to nothing.
      const half = wide * Math.sin(Math.PI * Math.min(0.98, 0.08 + share * 0.92)) ** 0.8;
      // Three points across the leaf, at right angles to its direction. The middle one is lowered,
      // which folds the leaf along its centre.
      return [-1, 0, 1].map(
        (side): Point => [
          at[0] + Math.sin(angle) * out + Math.cos(angle) * half * side,
          at[1] + up - (side === 0 ? half * 0.3 : 0),
          at[2] + Math.cos(angle) * out - Math.sin(angle) * half * side,
        ],
      );
    });
    curvedSurface(model, greens[leaf % greens.length] as Material, lines);
  }
};
