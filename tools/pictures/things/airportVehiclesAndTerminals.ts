/** Vehicles and buildings of larger airports. All fronts face the viewer. */
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, rectangle, slabFromOutline, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { sign } from './buildings.ts';
import { darkSteel, paintedSurface, rubber, steel } from './materials.ts';

/**
 * The wheel is built upright about its own centre and then rolled, so that its axle lies along x.
 * The hub is 0.26 long and the tyre 0.24, so the hub stands out by 0.01 on both sides.
 */
const wheel = (model: Model, [x, y, z]: Point, radius: number): void =>
  model.put({ x, y, z, roll: 90 }, () => {
    cylinder(model, rubber, [0, -0.12, 0], radius, 0.24, 16);
    cylinder(model, steel, [0, -0.13, 0], radius * 0.55, 0.26, 10);
  });

const glass: Material = { colour: '#2a3854', gloss: 0.15, blur: 0.03, outdoors: true };
const glossy = (colour: string): Material => ({ colour, gloss: 0.05, blur: 0.06, outdoors: true });

/** A small tractor that pulls aircraft. */
export const tug = (model: Model, colour: string = palette.amber): void => {
  // The tug is built around the origin, with its front toward positive z.
  const paint = glossy(colour);
  box(model, paint, [0, 0.35, 0], [1.7, 0.6, 3.4], 0.08);
  box(model, paint, [0, 0.95, -0.5], [1.6, 0.14, 1.5], 0.05);
  // The posts lean slightly inward and end at 1.9, inside the roof, which spans 1.88 to 1.96.
  for (const x of [-0.72, 0.72])
    for (const z of [-1.2, 0.2])
      tube(
        model,
        darkSteel,
        [
          [x, 0.95, z],
          [x * 0.95, 1.9, z - 0.05],
        ],
        0.035,
      );
  box(model, paint, [0, 1.88, -0.52], [1.6, 0.08, 1.6], 0.03);
  rectangle(model, glass, [-0.7, 1.05, 0.22], [1.4, 0, 0], [0, 0.82, -0.06]);
  // The height of the axle equals the radius, so the wheels just touch the ground. The lorry and
  // the cart below keep the same rule.
  for (const x of [-0.82, 0.82]) for (const z of [-1.1, 1.1]) wheel(model, [x, 0.38, z], 0.38);
  // The body ends at z = 1.7, so the flat lamps at 1.71 show in front of it.
  for (const x of [-0.55, 0.55]) ball(model, { colour: '#fff0d0', glow: ['lamps', 7] }, [x, 0.72, 1.71], [0.1, 0.1, 0.02], 7);
  ball(model, { colour: '#ffb257', glow: ['lamps', 14] }, [0, 2, -0.5], 0.08, 6);
};

/** A tank lorry. */
export const fuelTruck = (model: Model): void => {
  const cab = glossy('#efe6d6');
  // The front of the cab is at 2.5 + 0.9 = 3.4. The windscreen at 3.405 and the headlamps at 3.41
  // depend on that and must move with it.
  box(model, cab, [0, 0.55, 2.5], [2.2, 1.9, 1.8], 0.14);
  rectangle(model, glass, [-0.95, 1.45, 3.405], [1.9, 0, 0], [0, 0.78, 0]);
  for (const x of [-0.75, 0.75]) ball(model, { colour: '#fff0d0', glow: ['lamps', 7] }, [x, 0.85, 3.41], [0.14, 0.1, 0.02], 7);
  box(model, darkSteel, [0, 0.5, -0.6], [1.9, 0.25, 6.6], 0.03);
  // The lean lays the upright cylinders down, so their heights become distances toward the back.
  // The tank runs from z = 1.4 to -3.5, which leaves 0.2 between it and the cab.
  model.put({ y: 1.75, z: 1.4, lean: -90 }, () => {
    cylinder(model, glossy('#e8e1d4'), [0, 0, 0], 1.02, 4.9, 26);
    // The coloured band is 0.01 wider in radius than the tank, as it would otherwise vanish into
    // the surface.
    cylinder(model, glossy(palette.signal), [0, 1.2, 0], 1.03, 0.5, 26);
  });
  for (const x of [-0.95, 0.95]) for (const z of [2.4, -1.6, -2.8]) wheel(model, [x, 0.5, z], 0.5);
};

/** A cart full of suitcases. */
export const luggageCart = (model: Model, seed: number): void => {
  box(model, darkSteel, [0, 0.38, 0], [1.5, 0.1, 2.7], 0.02);
  for (const x of [-0.6, 0.6]) for (const z of [-0.9, 0.9]) wheel(model, [x, 0.2, z], 0.2);
  for (const x of [-0.7, 0.7])
    for (const z of [-1.3, 1.3])
      tube(
        model,
        steel,
        [
          [x, 0.4, z],
          [x, 1.9, z],
        ],
        0.03,
      );
  box(model, paintedSurface('#d8d2c6'), [0, 1.88, 0], [1.56, 0.05, 2.8], 0.02);
  // The bags lie two across and two deep, in two layers. Bag 5, for instance, goes to x = 0.33, y
  // = 0.94 and z = -0.55. Layers are 0.46 apart and bags 0.42 high, so they don't touch. `seed`
  // shifts the row of colours: with seed 4, bag 3 takes colour 7 % 5 = 2. A negative seed can give
  // a negative index, for which the fallback colour steps in.
  for (let bag = 0; bag < 8; bag++)
    box(
      model,
      glossy(['#c8654f', '#34486e', '#7f9f7a', '#e0b062', '#5d4a6f'][(bag + seed) % 5] ?? '#34486e'),
      [((bag % 2) - 0.5) * 0.66, 0.48 + Math.floor(bag / 4) * 0.46, (Math.floor(bag / 2) % 2) * 1.1 - 0.55],
      [0.58, 0.42, 0.86],
      0.05,
    );
};

interface Terminal {
  /**
   * Besides the size, the width sets how many posts and lamps stand along the front.
   */
  readonly width: number;
  readonly depth: number;
  readonly height: number;
  /**
   * Without a name, or with an empty one, the hall gets no sign.
   */
  readonly name?: string;
}

/** A hall of lit glass under a roof that rises toward the apron. */
export const terminal = (model: Model, { width, depth, height, name }: Terminal): void => {
  const wall = paintedSurface('#cfc8bb');
  // The sizes and places of the shapes come from remainders of `item`, so they look irregular but
  // are the same on each run. Item 1, for instance, stands at x = 54 + 17 = 71 and is 18 + 13 = 31
  // wide.
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="300"><defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#ffe3b8"/><stop offset="1" stop-color="#c98f5c"/></linearGradient></defs>
    <rect width="1600" height="300" fill="url(#a)"/>${Array.from({ length: 30 }, (_, item) => `<rect x="${item * 54 + ((item * 17) % 20)}" y="${210 - ((item * 37) % 50)}" width="${18 + ((item * 13) % 26)}" height="120" fill="#8a5c43" opacity="0.7"/>`).join('')}
    ${Array.from({ length: 6 }, (_, board) => `<rect x="${120 + board * 260}" y="60" width="120" height="54" fill="#34486e"/>`).join('')}<path d="M0 150H1600" stroke="#5f6a7c" stroke-width="6"/>${Array.from({ length: 40 }, (_, post) => `<rect x="${post * 40}" width="6" height="300" fill="#5f6a7c"/>`).join('')}</svg>`;
  box(model, wall, [0, 0, -depth / 2], [width, height * 0.2, depth]);
  // The shift by 0.5 keeps the back flush with the base and sets the front at z = -1, which is 1
  // behind the glass.
  box(model, wall, [0, 0, -depth / 2 - 0.5], [width - 1, height, depth - 1]);
  // The glass stands on the base, at 0.2 of the height, and ends at 0.92 of it.
  rectangle(
    model,
    { colour: '#c79e70', picture, glow: ['lamps', 0.4], gloss: 0.12, blur: 0.03, outdoors: true },
    [-width / 2, height * 0.2, 0],
    [width, 0, 0],
    [0, height * 0.72, 0],
  );
  // One edge of the roof, from back to front. It rises from 0.9 to 1.18 of the height and juts out
  // 4 beyond the glass. The surface is spanned between two such edges, each 1 outside the walls.
  const roof = (x: number): Point[] => [
    [x, height * 0.9, -depth],
    [x, height, -depth * 0.5],
    [x, height * 1.18, 4],
  ];
  curvedSurface(model, paintedSurface('#7a6f80'), [roof(-width / 2 - 1), roof(width / 2 + 1)]);
  // This strip covers the front edge of the roof. At a height of 10 it spans 11.6 to 12.1, with
  // the edge at 11.8.
  slabFromOutline(
    model,
    paintedSurface('#e6dfd2'),
    [0, height * 1.16, 4.05],
    [
      [-width / 2 - 1, 0],
      [width / 2 + 1, 0],
      [width / 2 + 1, 0.5],
      [-width / 2 - 1, 0.5],
    ],
    0.3,
  );
  // The posts are 12 apart, counted from the left end. A width of 60 gives six, the last at the
  // right end; with other widths, the remainder is left over on the right.
  for (let post = 0; post <= width / 12; post++)
    tube(
      model,
      steel,
      [
        [-width / 2 + post * 12, 0, 2.6],
        [-width / 2 + post * 12, height * 1.12, 3.2],
      ],
      0.18,
      8,
    );
  // The lamps stand in the middle of sections 14 wide. A width of 56 gives four, at -21, -7, 7 and
  // 21.
  for (let lamp = 0; lamp < width / 14; lamp++)
    model.lamp({ of: 'lamps', at: [-width / 2 + 7 + lamp * 14, height * 0.7, 3], radius: 0.5, strength: 16, colour: '#ffd3a4' });
  if (name) sign(model, name, [0, height * 1.24, 4.1], [name.length * 1.5, 2.2], '#4a4560', '#ffe9cf');
};

/** A passage on legs that leads to an aircraft's door. */
export const jetBridge = (model: Model, length: number, height: number): void => {
  // The passage starts at z = 0 and runs toward the viewer. `height` is the level of its
  // underside, where its legs end.
  const wall = paintedSurface('#dcd5c8');
  box(model, wall, [0, height, length / 2], [2.6, 2.7, length], 0.1);
  box(model, wall, [0, height - 0.1, length], [3.4, 3, 3], 0.3);
  // The strips of window lie 0.01 outside the walls. They run from z = 1 to `length - 2`, so
  // `length` must be greater than 3.
  for (const side of [-1.31, 1.31])
    rectangle(
      model,
      { colour: '#b98f66', glow: ['lamps', 0.5], outdoors: true },
      [side, height + 1, 1],
      [0, 0, length - 3],
      [0, 0.9, 0],
    );
  for (const x of [-0.9, 0.9])
    tube(
      model,
      darkSteel,
      [
        [x, 0, length - 2],
        [x, height, length - 2],
      ],
      0.16,
      8,
    );
};
