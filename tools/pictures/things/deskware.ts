/** Small things that make a room somebody's own: screens, lamps, cups, clocks, models. */
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, cylinder, lathedShape, rectangle, tube } from '../light/sceneShapes.ts';
import { type Aeroplane, aeroplane } from './aeroplane.ts';
import { chromeMaterial, mattBlack, plainFinish, satinFinish, wood } from './furniture.ts';

/**
 * The colour of the light that bulbs cast. The bulbs themselves are drawn in a paler tone.
 */
export const bulbColour = '#ffd3a4';

/**
 * A screen on a foot. `averageColour` is the average colour of the picture on it, which reflections show in place of the picture.
 */
export const monitor = (model: Model, picture: string, width = 0.58, averageColour = '#4d6a92'): void => {
  // The height follows from the width: the default of 0.58 gives about 0.34.
  const height = width * 0.58;
  box(model, chromeMaterial, [0, 0, -0.02], [0.22, 0.012, 0.16], 0.005);
  box(model, chromeMaterial, [0, 0.01, -0.05], [0.05, 0.2, 0.015]);
  box(model, mattBlack, [0, 0.13, 0], [width + 0.02, height + 0.02, 0.025], 0.008);
  // The case ends at z = 0.0125, so the picture lies 0.001 in front of it. It starts 0.01 above
  // the case's lower edge, which leaves an even border all round.
  rectangle(
    model,
    { colour: averageColour, picture, glow: ['screens', 2.2], gloss: 0.04, blur: 0.02 },
    [-width / 2, 0.14, 0.0135],
    [width, 0, 0],
    [0, height, 0],
  );
  // The glow makes the screen look bright, and this lamp throws its light toward the viewer. Its
  // strength is the same for all widths.
  model.lamp({
    of: 'screens',
    at: [0, 0.14 + height / 2, 0.1],
    radius: 0.08,
    strength: 0.1,
    colour: '#b9d2ff',
    toward: [0, 0, 1],
  });
};

export const laptop = (model: Model, picture: string): void => {
  box(model, chromeMaterial, [0, 0, 0.1], [0.34, 0.014, 0.23], 0.006);
  // The dark field for the keys lies 0.0005 above the base, so that the two surfaces don't
  // coincide.
  rectangle(model, { colour: '#2c2f38' }, [-0.145, 0.0145, 0.13], [0.29, 0, 0], [0, 0, -0.11]);
  // Inside this block, positions are those of the upright lid. The lean then tips its top back,
  // and the picture goes with it.
  model.put({ y: 0.012, z: -0.015, lean: -14 }, () => {
    box(model, chromeMaterial, [0, 0, 0], [0.34, 0.225, 0.01], 0.005);
    rectangle(model, { colour: '#51709a', picture, glow: ['screens', 2] }, [-0.16, 0.01, 0.006], [0.32, 0, 0], [0, 0.205, 0]);
  });
  // The lamp is placed outside the tilted block, so its direction carries its own slight rise of
  // about 11 degrees.
  model.lamp({ of: 'screens', at: [0, 0.12, 0.05], radius: 0.05, strength: 0.05, colour: '#b9d2ff', toward: [0, 0.2, 1] });
};

export const keyboard = (model: Model, at: Point): void => {
  box(model, satinFinish('#d9d2c5'), at, [0.42, 0.016, 0.13], 0.006);
  // The keys are 0.028 apart and 0.023 wide. Fourteen of them span 13 × 0.028 = 0.364 between
  // their middles, hence the start at -0.182. Change the count or the spacing and that start must
  // change too.
  for (let row = 0; row < 4; row++)
    for (let key = 0; key < 14; key++)
      box(
        model,
        plainFinish('#f2ecdf'),
        [at[0] - 0.182 + key * 0.028, at[1] + 0.016, at[2] - 0.042 + row * 0.028],
        [0.023, 0.006, 0.023],
      );
  ball(model, satinFinish('#d9d2c5'), [at[0] + 0.3, at[1] + 0.01, at[2]], [0.03, 0.02, 0.05], 8);
};

export const mug = (model: Model, at: Point, colour = '#e9dfcd', size = 1): void => {
  const [radius, height] = [0.042 * size, 0.095 * size];
  // The profile climbs the outside, crosses the rim and goes down the inside as far as the drink,
  // so the mug has no modelled inside below that.
  lathedShape(
    model,
    satinFinish(colour),
    at,
    [
      [radius * 0.85, 0],
      [radius, height * 0.1],
      [radius, height],
      [radius * 0.9, height],
      [radius * 0.88, height * 0.84],
    ],
    22,
  );
  // The disc is slightly wider than the inside of the mug at this height, 0.9 against 0.88 of the
  // radius, so no gap shows at its edge.
  lathedShape(
    model,
    { colour: '#4a2f22', gloss: 0.08, blur: 0.05 },
    [at[0], at[1] + height * 0.84, at[2]],
    [
      [radius * 0.9, 0],
      [0, 0],
    ],
    16,
  );
  // Half a circle on the right, from -90 to 90 degrees. Both ends lie at 0.95 of the radius,
  // inside the wall, so that the handle looks attached.
  const ring = Array.from({ length: 9 }, (_, step): Point => {
    const angle = -Math.PI / 2 + (step / 8) * Math.PI;
    return [
      at[0] + radius * 0.95 + Math.cos(angle) * height * 0.3,
      at[1] + height * 0.52 + Math.sin(angle) * height * 0.3,
      at[2],
    ];
  });
  tube(model, satinFinish(colour), ring, 0.006 * size, 7);
};

/** A lamp with a jointed arm. `turn` is the direction in which it points, in degrees. */
export const deskLamp = (model: Model, at: Point, turn: number, colour = '#2f7f86'): void =>
  model.put({ x: at[0], y: at[1], z: at[2], turn }, () => {
    // Everything in this block is laid out for a lamp that points to the right, along x. `turn`
    // swings the whole of it.
    const paint = satinFinish(colour);
    lathedShape(
      model,
      paint,
      [0, 0, 0],
      [
        [0.09, 0],
        [0.085, 0.02],
        [0, 0.024],
      ],
      20,
    );
    tube(
      model,
      chromeMaterial,
      [
        [0, 0.02, 0],
        [-0.1, 0.26, 0],
        [0.1, 0.46, 0],
      ],
      0.008,
    );
    // This ball covers the bend in the arm and must stay at the arm's middle point.
    ball(model, paint, [-0.1, 0.26, 0], 0.018, 6);
    // The roll turns the open side of the shade down and to the right, at 28 degrees. The
    // direction of the lamp below, about 24 degrees, roughly follows it, so change both together.
    model.put({ x: 0.13, y: 0.4, roll: 28 }, () => {
      lathedShape(
        model,
        paint,
        [0, 0, 0],
        [
          [0.095, 0],
          [0.05, 0.09],
          [0.022, 0.12],
          [0, 0.125],
        ],
        20,
      );
      ball(model, { colour: '#fff0d6', glow: ['lamps', 9] }, [0, 0.015, 0], 0.032, 8);
    });
    model.lamp({ of: 'lamps', at: [0.15, 0.36, 0], radius: 0.04, strength: 0.42, colour: bulbColour, toward: [0.45, -1, 0] });
  });

/** A lamp that hangs from `at` on a cord. */
export const pendantLamp = (model: Model, at: Point, cord: number, colour = '#d8893f', strength = 1.1, size = 1): void => {
  // `y` is the level of the shade, `cord` below the point of suspension. At size 1 the cord ends
  // at y + 0.1, inside the shade, whose tip is at y + 0.12.
  const [x, y, z] = [at[0], at[1] - cord, at[2]];
  tube(model, mattBlack, [at, [x, y + 0.1, z]], 0.005, 5);
  lathedShape(
    model,
    satinFinish(colour),
    [x, y, z],
    [
      [0.2 * size, -0.12 * size],
      [0.17 * size, -0.03 * size],
      [0.07 * size, 0.07 * size],
      [0.02, 0.11 * size],
      [0, 0.12 * size],
    ],
    24,
  );
  ball(model, { colour: '#fff0d6', glow: ['lamps', 9] }, [x, y - 0.07 * size, z], 0.05 * size, 8);
  // The lamp lies below the shade's edge. At size 1 its top just reaches that edge, so the shade
  // doesn't swallow the light.
  model.lamp({ of: 'lamps', at: [x, y - 0.19 * size, z], radius: 0.07, strength, colour: bulbColour });
};

export const floorLamp = (model: Model, at: Point, height = 1.6): void => {
  const [x, y, z] = at;
  cylinder(model, chromeMaterial, at, 0.14, 0.02, 20);
  cylinder(model, chromeMaterial, at, 0.012, height, 8);
  lathedShape(
    model,
    { colour: '#f2ddba', glow: ['lamps', 1.5] },
    [x, y + height - 0.16, z],
    [
      [0.21, 0],
      [0.14, 0.28],
    ],
    24,
  );
  // The shade spans `height - 0.16` to `height + 0.12`. One lamp stands above it and one below,
  // both with their full radius outside it, so that light goes to the ceiling and to the floor.
  model.lamp({ of: 'lamps', at: [x, y + height + 0.22, z], radius: 0.1, strength: 0.5, colour: bulbColour });
  model.lamp({ of: 'lamps', at: [x, y + height - 0.3, z], radius: 0.1, strength: 0.55, colour: bulbColour });
};

/** Small bulbs on a cord that sags between its ends. */
export const stringLights = (model: Model, from: Point, to: Point, bulbs: number, sag: number): void => {
  // The factor 4 × share × (1 - share) is 0 at both ends and 1 in the middle, so `sag` is the
  // greatest drop. With a sag of 0.3, the cord hangs 0.225 below the straight line at a quarter of
  // the way.
  const at = (share: number): Point => [
    from[0] + (to[0] - from[0]) * share,
    from[1] + (to[1] - from[1]) * share - sag * 4 * share * (1 - share),
    from[2] + (to[2] - from[2]) * share,
  ];
  tube(
    model,
    mattBlack,
    Array.from({ length: 25 }, (_, step) => at(step / 24)),
    0.004,
    5,
  );
  for (let bulb = 0; bulb < bulbs; bulb++) {
    // Bulbs sit in the middle of equal sections, which keeps the ends free: four bulbs hang at
    // 0.125, 0.375, 0.625 and 0.875.
    const [x, y, z] = at((bulb + 0.5) / bulbs);
    cylinder(model, mattBlack, [x, y - 0.03, z], 0.009, 0.03, 6);
    ball(model, { colour: '#ffdfae', glow: ['lamps', 7] }, [x, y - 0.05, z], [0.02, 0.027, 0.02], 6);
    // One bulb in three casts light: 1, 4, 7 and so on. The others merely glow, so a string with a
    // single bulb lights nothing.
    if (bulb % 3 === 1) model.lamp({ of: 'lamps', at: [x, y - 0.1, z], radius: 0.04, strength: 0.16, colour: bulbColour });
  }
};

/** A clock on a wall, which shows this time. */
export const clock = (model: Model, at: Point, radius: number, hour: number, minute: number, rim: Material = mattBlack): void => {
  // The lean turns the axis of the shapes toward the viewer, so heights in the profiles become
  // distances from the wall.
  model.put({ x: at[0], y: at[1], z: at[2], lean: 90 }, () => {
    lathedShape(
      model,
      rim,
      [0, 0, 0],
      [
        [radius, 0],
        [radius, 0.03],
        [radius * 0.9, 0.035],
        [radius * 0.9, 0.024],
      ],
      28,
    );
    // The face is slightly wider than the opening of the rim and lies behind its inner edge, which
    // hides the seam.
    lathedShape(
      model,
      plainFinish('#f4eddf'),
      [0, 0.02, 0],
      [
        [radius * 0.92, 0],
        [0, 0],
      ],
      28,
    );
  });
  for (let mark = 0; mark < 12; mark++)
    model.put({ x: at[0], y: at[1], z: at[2] + 0.022, roll: mark * 30 }, () =>
      box(model, mattBlack, [0, radius * 0.72, 0], [radius * 0.035, radius * 0.12, 0.002]),
    );
  // The hour hand moves half a degree per minute: at 10:30 it stands at 300 + 15 = 315 degrees and
  // the minute hand at 180. Hours above 12 work too, since 22 gives 660, which is 300 after a full
  // turn. The roll is negative because a positive one runs counterclockwise. Each hand reaches 0.1
  // of the radius behind the centre.
  for (const [turn, length, wide] of [
    [hour * 30 + minute / 2, 0.45, 0.07],
    [minute * 6, 0.68, 0.045],
  ] as const)
    model.put({ x: at[0], y: at[1], z: at[2] + 0.026, roll: -turn }, () =>
      box(model, mattBlack, [0, -radius * 0.1, 0], [radius * wide, radius * length + radius * 0.1, 0.003]),
    );
};

/** A model aeroplane on a stand. `size` is its length in metres. */
export const modelPlane = (model: Model, at: Point, plane: Aeroplane, size: number, turn: number): void => {
  // The first number of the body's last entry is taken as the length, or 8 if the body has no
  // entries. A body that ends at 10 and a size of 0.3 give a scale of 0.03.
  const length = plane.body.at(-1)?.[0] ?? 8;
  cylinder(model, wood('#5b3d33'), at, 0.05, 0.015, 18);
  tube(
    model,
    chromeMaterial,
    [
      [at[0], at[1], at[2]],
      [at[0], at[1] + 0.12, at[2]],
    ],
    0.004,
    6,
  );
  // The aeroplane sits 0.02 below the end of the rod, so the rod reaches into it. The copy with an
  // empty list of wheels leaves the caller's `plane` unchanged.
  model.put({ x: at[0], y: at[1] + 0.1, z: at[2], turn, lean: 8, scale: size / length }, () =>
    aeroplane(model, { ...plane, wheels: [] }),
  );
};

export const globe = (model: Model, at: Point, radius: number): void => {
  const [x, y, z] = at;
  lathedShape(
    model,
    wood('#5b3d33'),
    at,
    [
      [radius * 0.6, 0],
      [radius * 0.5, 0.02],
      [0.012, 0.04],
      [0.012, radius * 0.5],
    ],
    18,
  );
  // The centre is at 1.5 times the radius, so the ball's lowest point meets the top of the stem at
  // half the radius.
  ball(
    model,
    { colour: '#4d7f94', pattern: { kind: 'mottled', size: radius * 1.4, strength: 1 }, gloss: 0.06, blur: 0.1 },
    [x, y + radius * 1.5, z],
    radius,
    16,
  );
  // Half a circle around the ball, 1.1 times its radius so that it stays clear. The 0.4 tilts it
  // by about 23 degrees.
  const ring = Array.from({ length: 17 }, (_, step): Point => {
    const angle = (step / 16) * Math.PI - Math.PI / 2 - 0.4;
    return [x + Math.cos(angle) * radius * 1.1, y + radius * 1.5 + Math.sin(angle) * radius * 1.1, z];
  });
  tube(model, chromeMaterial, ring, 0.006, 6);
};

export const papers = (model: Model, at: Point, turn: number, sheets = 5): void => {
  // Sheets are 0.002 thick and 0.0022 apart, so they never share a surface. The remainder turns
  // each by -5 to 5 degrees: the first three get -5, -2 and 1. It is the same on each run.
  for (let index = 0; index < sheets; index++)
    model.put({ x: at[0], y: at[1] + index * 0.0022, z: at[2], turn: turn + ((index * 47) % 11) - 5 }, () =>
      box(model, plainFinish(index % 3 === 1 ? '#e3d6ba' : '#f4efe4'), [0, 0, 0], [0.21, 0.002, 0.297]),
    );
};

export const pens = (model: Model, at: Point): void => {
  // The profile goes up the outside, over the rim and down the inside, which leaves the cup hollow
  // for the pens.
  lathedShape(
    model,
    satinFinish('#b5604c'),
    at,
    [
      [0.035, 0],
      [0.037, 0.1],
      [0.033, 0.1],
      [0.032, 0.01],
    ],
    16,
  );
  // The pens start from one point near the bottom and fan out. Each leans about 97 degrees (1.7
  // radians) further round than the last and ends 0.006 higher.
  for (const [index, colour] of ['#2f4563', '#d9a866', '#3f6d78', '#e2543f'].entries())
    tube(
      model,
      satinFinish(colour),
      [
        [at[0], at[1] + 0.02, at[2]],
        [at[0] + Math.sin(index * 1.7) * 0.035, at[1] + 0.17 + index * 0.006, at[2] + Math.cos(index * 1.7) * 0.035],
      ],
      0.004,
      6,
    );
};

/** A headset on a stand. */
export const headset = (model: Model, at: Point): void => {
  cylinder(model, wood('#7a5038'), at, 0.06, 0.012, 16);
  cylinder(model, wood('#7a5038'), at, 0.01, 0.24, 8);
  // The arc ends at 0.085 to either side, and the ear pads use the same distance, so both must
  // change together.
  const arc = Array.from({ length: 13 }, (_, step): Point => {
    const angle = (step / 12) * Math.PI;
    return [at[0] + Math.cos(angle) * 0.085, at[1] + 0.165 + Math.sin(angle) * 0.09, at[2]];
  });
  tube(model, mattBlack, arc, 0.008, 7);
  for (const side of [-1, 1]) ball(model, mattBlack, [at[0] + side * 0.085, at[1] + 0.14, at[2]], [0.022, 0.042, 0.036], 8);
  // The microphone's arm starts at the right pad and bends forward, toward the viewer.
  tube(
    model,
    mattBlack,
    [
      [at[0] + 0.09, at[1] + 0.12, at[2]],
      [at[0] + 0.07, at[1] + 0.07, at[2] + 0.07],
      [at[0] + 0.02, at[1] + 0.06, at[2] + 0.1],
    ],
    0.004,
    6,
  );
};

/** An old radio with dials. */
export const radio = (model: Model, at: Point): void => {
  box(model, wood('#8a5a3c'), at, [0.32, 0.19, 0.13], 0.03);
  // The front of the case is at z = 0.065. The lit scale lies 0.002 in front of it, and the slots
  // stand out by 0.001.
  rectangle(
    model,
    { colour: '#d9c49a', glow: ['lamps', 0.7] },
    [at[0] - 0.02, at[1] + 0.1, at[2] + 0.067],
    [0.15, 0, 0],
    [0, 0.05, 0],
  );
  for (let slot = 0; slot < 7; slot++)
    box(model, mattBlack, [at[0] - 0.125 + slot * 0.013, at[1] + 0.04, at[2] + 0.064], [0.006, 0.11, 0.004]);
  // A cylinder stands upright by default, so the lean turns the knobs to face the viewer.
  for (const x of [0.03, 0.1])
    model.put({ x: at[0] + x, y: at[1] + 0.055, z: at[2] + 0.065, lean: 90 }, () =>
      cylinder(model, chromeMaterial, [0, 0, 0], 0.017, 0.014, 14),
    );
  tube(
    model,
    chromeMaterial,
    [
      [at[0] + 0.13, at[1] + 0.19, at[2]],
      [at[0] + 0.22, at[1] + 0.5, at[2]],
    ],
    0.003,
    5,
  );
};
