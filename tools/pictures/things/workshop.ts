/** The equipment of a mechanic. It stands on the floor of a hangar, with its front to the viewer. */
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, cylinder, lathedShape, rectangle, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { chromeMaterial, mattBlack, satinFinish, wood } from './furniture.ts';
import { toolWall } from './wallAndMonitorPictures.ts';

/**
 * Shared by the tyres and by the wheels of the chest, the steps, the engine stand and the hoist.
 */
const rubber: Material = { colour: '#2a2c33' };

export const toolChest = (model: Model, colour: string = palette.signal): void => {
  const paint = satinFinish(colour);
  // The wheels have their middle at 0.05 and a radius of 0.05, so they touch the floor and end at
  // 0.1, where the case starts.
  for (const x of [-0.36, 0.36]) for (const z of [-0.2, 0.2]) ball(model, rubber, [x, 0.05, z], 0.05, 6);
  box(model, paint, [0, 0.1, 0], [0.9, 0.82, 0.5], 0.02);
  for (let drawer = 0; drawer < 6; drawer++) {
    const tall = drawer < 2 ? 0.17 : 0.1;
    // Two deep drawers start at 0.13 and 0.31, and four shallow ones follow from 0.49, which is
    // 0.13 + 2 * 0.18. The last one ends at 0.905, just under the lid at 0.92. If one height
    // changes, the others have to follow.
    const up = drawer < 2 ? 0.13 + drawer * 0.18 : 0.49 + (drawer - 2) * 0.105;
    box(model, paint, [0, up, 0.25], [0.82, tall, 0.016], 0.006);
    // The handle is placed further forward than the drawer, so that it stands out from its front.
    box(model, chromeMaterial, [0, up + tall - 0.025, 0.264], [0.76, 0.014, 0.016], 0.005);
  }
  box(model, mattBlack, [0, 0.92, 0], [0.92, 0.02, 0.52], 0.006);
};

/** A bench with its tools on the wall behind. */
export const workbench = (model: Model, width: number): void => {
  const top = wood('#a67c55');
  // The top ends at 0.84 + 0.07 = 0.91, which is the height at which the things on the bench are
  // placed.
  box(model, top, [0, 0.84, 0], [width, 0.07, 0.7], 0.012);
  for (const side of [-1, 1]) box(model, satinFinish('#4a5a70'), [side * (width / 2 - 0.08), 0, 0], [0.1, 0.84, 0.6], 0.01);
  box(model, top, [0, 0.22, 0], [width - 0.2, 0.03, 0.55]);
  // The crates stand on the shelf, whose upper side is at 0.25. They do not move with `width` and
  // reach 0.77 to each side, so the bench has to be at least 1.8 wide to keep them clear of the
  // legs.
  for (let crate = 0; crate < 3; crate++)
    box(
      model,
      satinFinish(['#c98a4b', '#5f7f8a', '#8a5f5a'][crate] ?? '#c98a4b'),
      [(crate - 1) * 0.55, 0.25, 0],
      [0.44, 0.26, 0.4],
      0.02,
    );
  // The factor 0.42 is 504 / 1200, the shape of the picture from `toolWall`, so the tools are not
  // stretched at any width.
  rectangle(model, { colour: '#8f8a80', picture: toolWall() }, [-width / 2, 1.1, -0.34], [width, 0, 0], [0, width * 0.42, 0]);
  // A vice, a tin, and the part that is being repaired.
  box(model, satinFinish('#3f6d78'), [-width / 2 + 0.3, 0.91, 0.2], [0.14, 0.14, 0.2], 0.02);
  cylinder(model, chromeMaterial, [-width / 2 + 0.3, 1.02, 0.32], 0.012, 0.02, 8);
  cylinder(model, satinFinish(palette.amber), [0.25, 0.91, -0.1], 0.07, 0.16, 16);
  // Each pair is a radius and a height, from the bottom up. The last radius of 0 closes the top.
  lathedShape(
    model,
    chromeMaterial,
    [0.62, 0.91, 0.05],
    [
      [0.12, 0],
      [0.12, 0.05],
      [0.06, 0.06],
      [0.06, 0.16],
      [0, 0.16],
    ],
    18,
  );
};

/**
 * The wider radii at 0.31 and 0.6 make two ribs. At the end the outline goes in and down by 0.01,
 * so that the lid lies a little below the rim.
 */
export const barrel = (model: Model, at: Point, colour: string): void => {
  const paint = satinFinish(colour);
  lathedShape(
    model,
    paint,
    at,
    [
      [0.27, 0],
      [0.28, 0.02],
      [0.27, 0.04],
      [0.27, 0.29],
      [0.285, 0.31],
      [0.27, 0.33],
      [0.27, 0.58],
      [0.285, 0.6],
      [0.27, 0.62],
      [0.27, 0.86],
      [0.28, 0.88],
      [0.25, 0.88],
      [0.25, 0.87],
      [0, 0.87],
    ],
    22,
  );
};

/** Steps on wheels, from which a mechanic reaches an engine. */
export const stepladder = (model: Model, height: number, colour: string = palette.amber): void => {
  const paint = satinFinish(colour);
  // A height of 1.2 gives 5 treads, and the upper side of the last is then exactly at 1.2. For a
  // height that is no multiple of 0.24, the top tread does not end level with the rails.
  const treads = Math.round(height / 0.24);
  for (let tread = 0; tread < treads; tread++)
    box(model, satinFinish('#6a7280'), [0, (tread + 1) * 0.24 - 0.03, -tread * 0.22], [0.62, 0.03, 0.24], 0.005);
  // This is the rear edge of the top tread. With 5 treads its middle is at -0.88, and half its
  // depth of 0.24 leads to -1, the same as -5 * 0.22 + 0.1.
  const back = -treads * 0.22 + 0.1;
  for (const side of [-0.33, 0.33]) {
    tube(
      model,
      paint,
      [
        [side, 0.05, 0.14],
        [side, height, back],
      ],
      0.025,
    );
    tube(
      model,
      paint,
      [
        [side, 0, back],
        [side, height + 0.9, back],
      ],
      0.022,
    );
    // The handrail ends at the top of the rear post, so a change to the 0.9 there has to be made
    // here too.
    tube(
      model,
      paint,
      [
        [side, 0.95, 0.1],
        [side, height + 0.9, back + 0.1],
        [side, height + 0.9, back],
      ],
      0.02,
    );
    ball(model, rubber, [side, 0.06, back], 0.06, 6);
  }
};

/**
 * The step of 0.17 is the height of one tyre, so they lie on each other without gaps. Odd ones are
 * shifted a little to make the pile uneven. The outline ends where it starts, which leaves the
 * hole in the middle open.
 */
export const tyres = (model: Model, at: Point, count: number): void => {
  for (let tyre = 0; tyre < count; tyre++)
    lathedShape(
      model,
      rubber,
      [at[0] + (tyre % 2) * 0.03, at[1] + tyre * 0.17, at[2]],
      [
        [0.14, 0.02],
        [0.25, 0],
        [0.3, 0.05],
        [0.3, 0.12],
        [0.25, 0.17],
        [0.14, 0.15],
        [0.14, 0.02],
      ],
      22,
    );
};

/** An engine without its casing, on a stand: a drum with cylinders all around. */
export const engineStand = (model: Model): void => {
  const frame = satinFinish(palette.signal);
  for (const side of [-0.4, 0.4]) {
    tube(
      model,
      frame,
      [
        [side, 0.06, 0.4],
        [side, 0.06, -0.4],
      ],
      0.03,
    );
    // The struts lean inwards and end just inside the drum, which has its axis at 0.95 and a
    // radius of 0.24.
    tube(
      model,
      frame,
      [
        [side, 0.06, 0],
        [side * 0.5, 0.86, 0],
      ],
      0.03,
    );
    for (const z of [-0.4, 0.4]) ball(model, rubber, [side, 0.05, z], 0.05, 6);
  }
  // The drum is described standing upright, and leaning it by 90 degrees lays its axis level. The
  // cylinders are added inside this call so that they tip over with it.
  model.put({ y: 0.95, lean: 90 }, () => {
    lathedShape(
      model,
      chromeMaterial,
      [0, 0, 0],
      [
        [0.2, -0.25],
        [0.24, -0.15],
        [0.24, 0.12],
        [0.12, 0.26],
        [0.05, 0.32],
        [0.05, 0.42],
        [0, 0.42],
      ],
      18,
    );
    // The outer call turns each cylinder about the axis of the drum by a seventh of a circle, and
    // the inner one leans it outwards. They are nested because the lean has to follow the turn.
    for (let part = 0; part < 7; part++)
      model.put({ turn: (360 / 7) * part, z: 0 }, () =>
        model.put({ lean: 90 }, () => {
          // The cylinder starts 0.2 from the axis, inside the drum's radius of 0.24, so no gap
          // shows at its foot.
          lathedShape(
            model,
            satinFinish('#5a6272'),
            [0, 0.2, 0],
            [
              [0.065, 0],
              [0.075, 0.02],
              [0.065, 0.04],
              [0.075, 0.06],
              [0.065, 0.08],
              [0.075, 0.1],
              [0.065, 0.12],
              [0.05, 0.18],
              [0, 0.18],
            ],
            10,
          );
        }),
      );
  });
};

export const crate = (model: Model, at: Point, size: number, turn: number): void =>
  model.put({ x: at[0], y: at[1], z: at[2], turn }, () => {
    const board = wood('#b58e62');
    // The core is 0.04 smaller than the crate, so that the boards stand out from it.
    box(model, wood('#9c7750'), [0, 0.01, 0], [size - 0.04, size - 0.04, size - 0.04]);
    for (const side of [-1, 1])
      for (const up of [0, size - 0.08]) {
        box(model, board, [0, up, (side * size) / 2], [size, 0.08, 0.025], 0.004);
        box(model, board, [(side * size) / 2, up, 0], [0.025, 0.08, size], 0.004);
      }
    // These uprights are 0.003 further forward than the boards they cross, so that the two faces
    // do not lie in the same plane.
    for (const side of [-1, 1]) box(model, board, [side * (size / 2 - 0.04), 0, size / 2 + 0.003], [0.08, size, 0.025], 0.004);
  });

export const extinguisher = (model: Model, at: Point): void => {
  lathedShape(
    model,
    satinFinish('#c8463a'),
    at,
    [
      [0.075, 0],
      [0.08, 0.02],
      [0.08, 0.4],
      [0.03, 0.48],
      [0.025, 0.52],
      [0, 0.52],
    ],
    16,
  );
  // The hose starts inside the neck and hangs about 0.1 from the axis, outside the body's radius
  // of 0.08.
  tube(
    model,
    mattBlack,
    [
      [at[0], at[1] + 0.5, at[2]],
      [at[0] + 0.09, at[1] + 0.46, at[2] + 0.02],
      [at[0] + 0.1, at[1] + 0.25, at[2] + 0.03],
    ],
    0.01,
    6,
  );
};

export const lockers = (model: Model, count: number): void => {
  for (let locker = 0; locker < count; locker++) {
    // Centres the row on x = 0. Three lockers stand at -0.42, 0 and 0.42, and their width of 0.41
    // leaves a narrow gap between them.
    const x = (locker - (count - 1) / 2) * 0.42;
    const paint = satinFinish(['#5f7f8a', '#7f9f9a', '#5f7f8a', '#c98a6b'][locker % 4] ?? '#5f7f8a');
    box(model, paint, [x, 0.06, 0], [0.41, 1.84, 0.5], 0.008);
    box(model, paint, [x, 0.1, 0.25], [0.37, 1.76, 0.012], 0.005);
    for (let slot = 0; slot < 4; slot++) box(model, mattBlack, [x, 1.64 + slot * 0.04, 0.262], [0.2, 0.01, 0.002]);
    box(model, chromeMaterial, [x + 0.13, 0.95, 0.265], [0.02, 0.11, 0.018], 0.005);
  }
};

export const hoist = (model: Model, height: number): void => {
  const frame = satinFinish(palette.amber);
  // Each side is one bent tube that goes from wheel to wheel over the top.
  for (const side of [-1.1, 1.1]) {
    tube(
      model,
      frame,
      [
        [side, 0.05, -0.5],
        [side, height, 0],
        [side, 0.05, 0.5],
      ],
      0.04,
    );
    for (const z of [-0.5, 0.5]) ball(model, rubber, [side, 0.06, z], 0.06, 6);
  }
  // The beam encloses the tops of both frames at `height` and extends 0.15 beyond them.
  box(model, frame, [0, height - 0.06, 0], [2.5, 0.14, 0.1], 0.01);
  tube(
    model,
    chromeMaterial,
    [
      [0.2, height, 0],
      [0.2, height * 0.62, 0],
    ],
    0.012,
  );
  // The weight is centred on the lower end of the line, so that it hides the cut end.
  ball(model, satinFinish('#3a4050'), [0.2, height * 0.62, 0], [0.09, 0.12, 0.07], 8);
};
