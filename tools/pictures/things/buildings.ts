/** Hangars and control towers, and parts such as roofs, signs and lit windows. All fronts face the viewer. */
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, rectangle, slabFromOutline, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { darkSteel, paintedSurface, ribbedMetal, steel } from './materials.ts';

/**
 * The glowing bulbs and the lamps beside them share this colour, so that what is seen matches the
 * light it casts.
 */
const warmLight = '#ffd3a4';

/**
 * `at` is the middle of the lower edge. The text isn't fitted to the sign, so the caller must
 * choose a width that suits the number of letters.
 */
export const sign = (
  model: Model,
  text: string,
  at: Point,
  [width, height]: readonly [number, number],
  ground: string,
  ink: string,
): void => {
  // The picture is 400 high whatever the size of the sign, and its width follows, so letters
  // aren't stretched. A sign of 4 by 0.8 gets a picture of 2000 by 400. The hangar and the
  // terminal both allow about 272 of these units per letter, for type of size 270.
  const scale = 400 / height;
  rectangle(
    model,
    {
      colour: ground,
      outdoors: true,
      picture: `<svg xmlns="http://www.w3.org/2000/svg" width="${Math.round(width * scale)}" height="400">
        <rect width="100%" height="100%" fill="${ground}"/>
        <text x="50%" y="290" font-family="Pretendard" font-weight="800" font-size="270" letter-spacing="12" text-anchor="middle" fill="${ink}">${text}</text></svg>`,
    },
    [at[0] - width / 2, at[1], at[2]],
    [width, 0, 0],
    [0, height, 0],
  );
};

interface Hangar {
  readonly width: number;
  /**
   * The building runs from the front at z = 0 back to z = -depth.
   */
  readonly depth: number;
  /**
   * The height of the ridge. The side walls end at 0.72 of it.
   */
  readonly height: number;
  /**
   * Used for the walls and for the ground of the sign.
   */
  readonly colour: string;
  readonly roof: string;
  /** How much of the door is open, from 0 to 1. The door opens from its middle. */
  readonly open: number;
  readonly name?: string;
}

/** Adds a hangar. Its door is in the middle of the front, which is at z = 0. */
export const hangar = (model: Model, { width, depth, height, colour, roof, open, name }: Hangar): void => {
  const wall = ribbedMetal(colour);
  const inside = paintedSurface('#b7ad9c');
  const top = ribbedMetal(roof);
  const half = width / 2;
  // At a width of 20, `half` is 10 and `doorHalf` 7.8, which leaves a fixed piece of wall 2.2 wide
  // on each side.
  const doorHalf = half * 0.78;
  const eaves = height * 0.72;
  // This is half of the opening, measured from the middle.
  const gap = doorHalf * open;
  for (const side of [-1, 1]) {
    box(model, wall, [side * half, 0, -depth / 2], [0.15, eaves, depth]);
    box(model, wall, [(side * (half + doorHalf)) / 2, 0, 0], [half - doorHalf, eaves, 0.15]);
    // On each side, two leaves of the door slide behind one another.
    const leaf = (doorHalf - gap) / 2 + 0.05;
    // With a width of 20 and the door half open, a leaf is 2 wide. The outer one spans 5.8 to 7.8
    // and the inner one 3.9 to 5.9, so they overlap by 0.1 and the inner one ends at `gap`. Their
    // different depths, 0.2 and 0.3, keep them from cutting into each other.
    box(model, ribbedMetal('#d8cfc0'), [side * (doorHalf - leaf / 2), 0.03, 0.2], [leaf, eaves - 0.25, 0.06]);
    box(model, ribbedMetal('#cfc5b4'), [side * (doorHalf - leaf * 1.45), 0.03, 0.3], [leaf, eaves - 0.25, 0.06]);
  }
  // The rail starts just above the tops of the leaves and is wide enough to hold them in any
  // position.
  box(model, steel, [0, eaves - 0.2, 0.25], [doorHalf * 2 + 0.4, 0.18, 0.3]);
  // The outline goes round in order and begins 0.15 below the eaves, so that the gable overlaps
  // the top of the wall. It serves for both the front and the back.
  const gable: readonly (readonly [number, number])[] = [
    [-half, eaves - 0.15],
    [half, eaves - 0.15],
    [half, eaves],
    [0, height],
    [-half, eaves],
  ];
  slabFromOutline(model, wall, [0, 0, 0.08], gable, 0.15);
  box(model, inside, [0, 0, -depth], [width, eaves, 0.15]);
  slabFromOutline(model, inside, [0, 0, -depth], gable, 0.15);
  box(
    model,
    { colour: '#9f9a92', pattern: { kind: 'mottled', size: 3 }, gloss: 0.05, blur: 0.2 },
    [0, -0.05, -depth / 2],
    [width, 0.07, depth],
  );
  // With a width of 20 and a height of 10, the eaves are at 7.2 and the roof rises by 2.8. Each
  // half is then about 10.9 long and leans about 15.6 degrees.
  const slope = Math.hypot(half + 0.5, height - eaves);
  const lean = (Math.atan2(height - eaves, half) * 180) / Math.PI;
  // Each half of the roof is placed at the middle of its slope and rolled so that its outer edge
  // falls. The shift of 0.2 moves most of the extra length past the eaves, while a little still
  // reaches over the ridge to close it.
  for (const side of [-1, 1])
    model.put({ x: (side * half) / 2, y: (eaves + height) / 2, z: -depth / 2, roll: -side * lean }, () =>
      box(model, top, [side * 0.2, 0.05, 0], [slope, 0.12, depth + 0.9]),
    );
  // Six lamps hang in two columns, at 0.2, 0.5 and 0.8 of the depth.
  for (let row = 0; row < 3; row++)
    for (const x of [-0.5, 0.5]) {
      const at: Point = [x * half, eaves - 0.5, -depth * (0.2 + row * 0.3)];
      lathedShape(
        model,
        darkSteel,
        [at[0], at[1], at[2]],
        [
          [0.3, 0],
          [0.08, 0.22],
          [0, 0.24],
        ],
        10,
      );
      // The ball is the bulb one sees, and the lamp below it is what lights the hall. Each needs
      // the other to look right, so move them together.
      ball(model, { colour: warmLight, glow: ['lamps', 8] }, [at[0], at[1] - 0.02, at[2]], 0.13, 6);
      model.lamp({ of: 'lamps', at: [at[0], at[1] - 0.25, at[2]], radius: 0.14, strength: 1.3, colour: warmLight });
    }
  for (const x of [-1, 1]) wallLamp(model, [x * (doorHalf + 0.5), eaves - 0.5, 0.1]);
  if (name) sign(model, name, [0, eaves + 0.12, 0.12], [name.length * 0.42, 0.62], colour, '#f4ecdd');
};

/** A bulb under a hood, on a wall that faces the viewer. */
export const wallLamp = (model: Model, at: Point, strength = 1): void => {
  // The arm ends 0.42 in front of the wall. The hood, the bulb and the lamp use the same offset.
  // `strength` changes the light that is cast, but not how bright the bulb looks.
  tube(model, darkSteel, [at, [at[0], at[1] + 0.18, at[2] + 0.2], [at[0], at[1] + 0.12, at[2] + 0.42]], 0.018, 6);
  lathedShape(
    model,
    darkSteel,
    [at[0], at[1] - 0.06, at[2] + 0.42],
    [
      [0.17, 0],
      [0.05, 0.16],
      [0, 0.18],
    ],
    12,
  );
  ball(model, { colour: warmLight, glow: ['lamps', 8] }, [at[0], at[1] - 0.05, at[2] + 0.42], 0.06, 6);
  model.lamp({ of: 'lamps', at: [at[0], at[1] - 0.18, at[2] + 0.42], radius: 0.07, strength, colour: warmLight });
};

/** A lit window with somebody's things behind it. */
export const litWindow = (model: Model, at: Point, [width, height]: readonly [number, number], seed = 0): void => {
  // The blind hangs lower, at 90 of 240, when the seed is a multiple of three, as the default of 0
  // is. The seed also moves the furniture right by 13 and the round shape left by 9 per step, so
  // large seeds push them out of the picture.
  const blinds = seed % 3 === 0 ? 90 : 30;
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="240"><defs><linearGradient id="a" x2="0" y2="1">
      <stop stop-color="#ffdfae"/><stop offset="1" stop-color="#d99a5c"/></linearGradient></defs><rect width="300" height="240" fill="url(#a)"/>
      <path d="M${20 + seed * 13} 240 V150 H${90 + seed * 13} V240Z M170 240 V190 H280 V240Z M200 190 V160 H222 V190Z" fill="#8a5c43"/>
      <circle cx="${236 - seed * 9}" cy="168" r="22" fill="#6c7a4c"/><rect width="300" height="${blinds}" fill="#f3e3c5"/>
      <path d="M150 0 V240 M0 120 H300" stroke="#efe6d8" stroke-width="10"/></svg>`;
  const frame = paintedSurface('#efe6d8');
  // The frame is a full box behind the pane. It is 0.16 wider than the pane, and what sticks out
  // looks like a border. The pane sits 0.01 in front of it.
  box(model, frame, [at[0], at[1] - 0.06, at[2]], [width + 0.16, height + 0.14, 0.08]);
  rectangle(
    model,
    { colour: '#c9a070', picture, glow: ['lamps', 0.45], gloss: 0.08, blur: 0.05 },
    [at[0] - width / 2, at[1], at[2] + 0.05],
    [width, 0, 0],
    [0, height, 0],
  );
  box(model, frame, [at[0], at[1] - 0.1, at[2] + 0.08], [width + 0.24, 0.05, 0.2]);
};

/** A roof that slopes to all four sides. The given point is the middle between its eaves. */
export const hipRoof = (model: Model, material: Material, [x, y, z]: Point, [width, height, depth]: Point): void => {
  // Half the length of the ridge, which runs along x. A roof of 12 by 8 gets a ridge from x - 2 to
  // x + 2. If the depth is as large as the width or larger, a ridge 0.1 long remains.
  const ridge = Math.max(0.1, width - depth) / 2;
  // The corners go round from the front left: front right, back right, back left.
  const eaves: Point[] = [
    [x - width / 2, y, z + depth / 2],
    [x + width / 2, y, z + depth / 2],
    [x + width / 2, y, z - depth / 2],
    [x - width / 2, y, z - depth / 2],
  ];
  const [a, b, c, d] = eaves as [Point, Point, Point, Point];
  const left: Point = [x - ridge, y + height, z];
  const right: Point = [x + ridge, y + height, z];
  // Front and back have four corners each and so take two triangles, while the ends take one. The
  // last two triangles close the underside.
  for (const corners of [
    [a, b, right],
    [a, right, left],
    [b, c, right],
    [c, d, left],
    [c, left, right],
    [d, a, left],
    [a, b, c],
    [a, c, d],
  ] as Point[][])
    model.triangle(material, corners);
  tube(model, paintedSurface('#efe6d8'), [a, b, c, d, a], 0.07, 6);
};

/** A glass cab on a shaft. Together they are about `height` metres high. */
export const controlTower = (model: Model, at: Point, height: number): void => {
  const [x, y, z] = at;
  const wall = paintedSurface('#d8d0c2');
  // Despite the name this is used as a radius. A tower of 30 gets 3.3, so the shaft is about 4.1
  // in radius at its foot and 3 below the cab.
  const width = height * 0.11;
  lathedShape(
    model,
    wall,
    at,
    [
      [width * 1.25, 0],
      [width, height * 0.12],
      [width * 0.92, height * 0.72],
      [width * 1.7, height * 0.8],
    ],
    8,
  );
  const cab = y + height * 0.8;
  // Here `up` is an absolute height, whereas the profiles given to `lathedShape` are measured from
  // the point passed with them.
  const ring = (radius: number, up: number): Point[] =>
    Array.from({ length: 8 }, (_, side) => [
      x + Math.sin((side / 8) * Math.PI * 2) * radius,
      up,
      z + Math.cos((side / 8) * Math.PI * 2) * radius,
    ]);
  // The glass widens from 1.72 to 2 times `width`, so it leans outward. The edge below, at 1.75,
  // and the roof, at 2.2, both reach beyond it.
  curvedSurface(
    model,
    { colour: '#cfa878', glow: ['lamps', 0.35], gloss: 0.2, blur: 0.03 },
    [ring(width * 1.72, cab + height * 0.02), ring(width * 2, cab + height * 0.12)],
    true,
  );
  lathedShape(
    model,
    wall,
    [x, cab, z],
    [
      [width * 1.75, 0],
      [width * 1.75, height * 0.02],
    ],
    8,
  );
  lathedShape(
    model,
    paintedSurface('#7c4a44'),
    [x, cab + height * 0.12, z],
    [
      [width * 2.2, 0],
      [width * 2.2, height * 0.012],
      [width * 0.5, height * 0.045],
      [0, height * 0.05],
    ],
    8,
  );
  // The mast starts inside the tip of the roof and ends where the ball begins. At a height of 30
  // the ball tops out near 32.8.
  cylinder(model, steel, [x, cab + height * 0.16, z], 0.05, height * 0.12, 6);
  ball(model, { colour: palette.signal, glow: ['lamps', 20] }, [x, cab + height * 0.285, z], height * 0.009, 5);
};
