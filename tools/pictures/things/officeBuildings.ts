/** The company's three offices from outside, and decorations for offices and aircraft dealers. All fronts face the viewer. */
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, rectangle, slabFromOutline, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { hipRoof, litWindow, sign, wallLamp } from './buildings.ts';
import { stringLights } from './deskware.ts';
import { darkSteel, paintedSurface, rubber, steel, timber } from './materials.ts';
import { bush } from './plants.ts';

/**
 * Builds a camper van, a brick house and an office tower, along with a deck chair, bunting and a
 * price board. Each builder adds its shapes straight to the model around its own origin, with +z
 * towards the viewer. Walls come first as plain volumes, and details such as frames, glass and
 * signs are then set a few hundredths further forward, so the walls don't hide them. Views through
 * windows and the printed board are SVG text that is handed over as a material's picture. Lit
 * surfaces and lamps share the name 'lamps'.
 */
const lacquer = (colour: string): Material => ({ colour, gloss: 0.06, blur: 0.06, outdoors: true });

/**
 * The cylinders are built standing up, and a lean of 90 degrees turns their upper end to the
 * viewer. The tyre is centred on the given point, and the disc and the hub each stand out a little
 * further on that side.
 */
const wheel = (model: Model, [x, y, z]: Point, radius: number): void =>
  model.put({ x, y, z, lean: 90 }, () => {
    cylinder(model, rubber, [0, -0.12, 0], radius, 0.24, 20);
    cylinder(model, lacquer('#efe6d6'), [0, 0.09, 0], radius * 0.62, 0.05, 18);
    cylinder(model, steel, [0, 0.12, 0], radius * 0.3, 0.05, 14);
  });

/** A camper van of the sixties, its long side to the viewer and its nose to the right. */
export const camper = (model: Model): void => {
  const [cream, coral] = [lacquer('#efe4cf'), lacquer('#d9775f')];
  const side = 1.1;
  // Cross-sections of the van from the back to the nose: position, share of the full width, height of the floor, height of the
  // roof.
  const cuts = [
    [-3.45, 0.86, 0.62, 2.1],
    [-3.4, 0.97, 0.55, 2.4],
    [-3.1, 1, 0.5, 2.62],
    [2.1, 1, 0.5, 2.62],
    [2.75, 0.99, 0.5, 2.42],
    [3.25, 0.95, 0.52, 1.6],
    [3.5, 0.88, 0.56, 1.42],
    [3.56, 0.8, 0.66, 1.2],
  ] as const;
  // Returns one closed outline of the van at position `x`. Angle 0 is the middle of the floor, and
  // the outline then climbs the side nearest the viewer, crosses the roof and returns behind. The
  // 17th point repeats the first for a full circle, which closes the ring.
  const ring = ([x, wide, low, high]: readonly [number, number, number, number], from: number, to: number): Point[] =>
    Array.from({ length: 17 }, (_, step) => {
      const angle = from + ((to - from) * step) / 16;
      // An exponent below 1 pushes the ellipse outward into a rounded rectangle: at 45 degrees,
      // 0.71 becomes 0.86. The sign is handled separately, because a negative number to a
      // fractional power is NaN.
      const squared = (value: number): number => Math.sign(value) * Math.abs(value) ** 0.45;
      return [x, (low + high) / 2 - (squared(Math.cos(angle)) * (high - low)) / 2, squared(Math.sin(angle)) * side * wide];
    });
  curvedSurface(
    model,
    cream,
    cuts.map((cut) => ring(cut, 0, Math.PI * 2)),
    true,
  );
  // Closes both open ends. The second line has as many points as the ring, all at its middle, so
  // the surface becomes a flat lid.
  for (const cap of [cuts[0], cuts.at(-1) ?? cuts[0]])
    curvedSurface(
      model,
      cream,
      [ring(cap, 0, Math.PI * 2), ring(cap, 0, Math.PI * 2).map(([x]): Point => [x, (cap[2] + cap[3]) / 2, 0])],
      true,
    );
  box(model, coral, [0, 0.62, side - 0.015], [6.3, 0.62, 0.06], 0.025);
  box(model, steel, [0, 1.24, side + 0.01], [6.5, 0.035, 0.04], 0.01);
  // The middle is 0.4 up and the radius is 0.4, so the wheels just touch the ground.
  for (const x of [-2.35, 2.3]) {
    wheel(model, [x, 0.4, side - 0.08], 0.4);
    wheel(model, [x, 0.4, -side + 0.1], 0.4);
  }
  const frame = steel;
  // `x` is the middle of the window. `seed` isn't random here: it only widens the brown block and
  // shifts the green circle in the picture, so that the windows differ. With 1 the block ends at
  // 158, with 4 at 182. The pane lies 0.002 in front of the frame.
  const window = (x: number, width: number, seed: number) => {
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="160"><defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#ffe3b4"/><stop offset="1" stop-color="#d9935a"/></linearGradient></defs><rect width="300" height="160" fill="url(#a)"/>
      <path d="M0 0H70Q50 90 60 160H0Z M300 0H230Q250 90 240 160H300Z" fill="#e58f6c"/><path d="M110 160V120H${150 + seed * 8}V160Z" fill="#7d5540"/><circle cx="${190 + seed * 5}" cy="130" r="16" fill="#5f7f52"/></svg>`;
    box(model, frame, [x, 1.4, side + 0.005], [width + 0.08, 0.68, 0.05], 0.05);
    rectangle(
      model,
      { colour: '#d9a56c', picture, glow: ['lamps', 0.55], gloss: 0.12, blur: 0.03, outdoors: true },
      [x - width / 2, 1.45, side + 0.032],
      [width, 0, 0],
      [0, 0.58, 0],
    );
  };
  window(-2.35, 1.2, 1);
  window(-0.85, 1.2, 4);
  window(1.55, 0.8, 2);
  // The door between the windows, with a step below it.
  box(model, coral, [0.5, 0.62, side + 0.012], [0.82, 1.56, 0.03], 0.04);
  rectangle(
    model,
    { colour: '#d9a56c', glow: ['lamps', 0.5], outdoors: true },
    [0.22, 1.5, side + 0.03],
    [0.56, 0, 0],
    [0, 0.5, 0],
  );
  ball(model, steel, [0.82, 1.25, side + 0.045], 0.03, 7);
  box(model, timber, [0.5, 0.2, side + 0.3], [0.9, 0.07, 0.4], 0.01);
  for (const z of [-0.62, 0.62])
    ball(model, { colour: '#fff0cf', glow: ['lamps', 5], gloss: 0.2, blur: 0.05 }, [3.52, 0.98, z], [0.06, 0.14, 0.14], 10);
  box(model, steel, [3.5, 0.5, 0], [0.16, 0.14, 2], 0.06);
  rectangle(
    model,
    { colour: '#2a3854', gloss: 0.2, blur: 0.03, outdoors: true },
    [3.21, 1.66, side * 0.86],
    [-0.42, 0.68, 0.02],
    [0, 0, -side * 1.72],
  );
  // An awning in front of the door.
  for (let stripe = 0; stripe < 10; stripe++) {
    // Each stripe is a surface of its own, because a surface takes one material. Ten stripes of
    // 0.44 run from -2.9 to 1.5 and share their edges. The cloth falls gently until 2.1 in front
    // of the van, then drops almost straight as a short flap.
    const x = -2.9 + stripe * 0.44;
    curvedSurface(model, { colour: stripe % 2 ? '#f1e8d8' : '#d9775f', outdoors: true }, [
      [
        [x, 2.42, side],
        [x + 0.44, 2.42, side],
      ],
      [
        [x, 2.2, side + 1.2],
        [x + 0.44, 2.2, side + 1.2],
      ],
      [
        [x, 2.02, side + 2.1],
        [x + 0.44, 2.02, side + 2.1],
      ],
      [
        [x, 1.84, side + 2.12],
        [x + 0.44, 1.84, side + 2.12],
      ],
    ]);
  }
  // The poles stand 0.04 inside the ends of the awning, under the line where the flap begins, and
  // the string of lights runs between them.
  for (const x of [-2.86, 1.46])
    tube(
      model,
      timber,
      [
        [x, 0, side + 2.1],
        [x, 2.04, side + 2.1],
      ],
      0.03,
    );
  stringLights(model, [-2.86, 2, side + 2.1], [1.46, 2, side + 2.1], 11, 0.12);
  wallLamp(model, [1.1, 2.15, side], 0.9);
  sign(model, 'WINGLOOM', [-1.6, 0.72, side + 0.03], [2.4, 0.42], '#d9775f', '#fff3e0');
};

export const deckChair = (model: Model, colour: string): void => {
  // On each side, two bars cross: a long one from the front foot to the top of the back, and a
  // short one from the rear foot to the front of the seat.
  for (const x of [-0.28, 0.28]) {
    tube(
      model,
      timber,
      [
        [x, 0, 0.42],
        [x, 0.95, -0.42],
      ],
      0.02,
      6,
    );
    tube(
      model,
      timber,
      [
        [x, 0, -0.38],
        [x, 0.5, 0.3],
      ],
      0.02,
      6,
    );
  }
  // Gives the left and right edge of the cloth at one point along it, where 0 is the front and 1
  // the top. The sine makes it sag between them: the height goes from 0.42 to 0.33 halfway and
  // then up to 0.94.
  const line = (share: number): Point[] =>
    [-0.26, 0.26].map((x): Point => [x, 0.42 + share * share * 0.52 - 0.22 * Math.sin(share * Math.PI), 0.2 - share * 0.6]);
  curvedSurface(
    model,
    { colour, outdoors: true },
    Array.from({ length: 9 }, (_, step) => line(step / 8)),
  );
};

/** A brick house with large windows, like those of a shop. */
export const brickOffice = (model: Model): void => {
  const brick: Material = { colour: '#a17b6b', pattern: { kind: 'bricks', size: 1, strength: 0.6 }, outdoors: true };
  const trim = paintedSurface('#eee5d5');
  // The depth is 8 and the middle is at -4, so the front wall lies at z = 0. The small z values
  // below are distances from it.
  box(model, brick, [0, 0, -4], [13, 3.5, 8]);
  hipRoof(
    model,
    { colour: '#5f5468', pattern: { kind: 'ribs', size: 0.35, strength: 0.5 }, outdoors: true },
    [0, 3.5, -4],
    [14, 2.5, 9],
  );
  // The gap between -2.1 and 2.4 leaves room for the door at 0.2. The index varies the windows and
  // bushes, and the bushes start 0.1 below the rim of their box.
  for (const [index, x] of [-4.7, -2.1, 2.4, 4.9].entries()) {
    litWindow(model, [x, 0.95, 0.02], [1.9, 1.7], index + 1);
    box(model, timber, [x, 0.62, 0.24], [1.9, 0.2, 0.26], 0.02);
    bush(model, [x - 0.4, 0.72, 0.24], 0.42, index);
    bush(model, [x + 0.45, 0.72, 0.24], 0.42, index + 2);
  }
  // Surround, door and pane are stacked, with fronts at 0.09, 0.12 and 0.125, so each shows in
  // front of the one before.
  box(model, trim, [0.2, 0, 0.04], [1.5, 2.75, 0.1], 0.02);
  box(model, paintedSurface(palette.teal), [0.2, 0.05, 0.08], [1.2, 2.25, 0.08], 0.02);
  rectangle(model, { colour: '#d9a56c', glow: ['lamps', 0.5], outdoors: true }, [-0.2, 1.2, 0.125], [0.8, 0, 0], [0, 0.9, 0]);
  slabFromOutline(
    model,
    paintedSurface('#c9775f'),
    [0.2, 2.62, 1.1],
    [
      [-1.3, 0],
      [1.3, 0],
      [1.3, 0.12],
      [-1.3, 0.12],
    ],
    1.1,
  );
  for (const x of [-0.95, 1.35]) wallLamp(model, [x, 2.25, 0.04], 1.2);
  sign(model, 'WINGLOOM', [0.2, 2.86, 0.14], [3.6, 0.6], '#34486e', '#ffe9cf');
  box(model, paintedSurface('#b9b2a6'), [0.2, 0, 0.9], [2.6, 0.12, 1.6], 0.02);
};

/** An office tower with lit glass walls, and plants on every third floor. */
export const tallOffice = (model: Model, floors: number, width: number): void => {
  const storey = 3.6;
  const depth = width * 0.62;
  const slab = paintedSurface('#e3dccf');
  // Draws twelve bays, each 100 wide. Arithmetic on bay and floor decides which are lit, so the
  // pattern is the same on each run but differs between neighbouring floors. On floor 0, bay 1
  // gives 7 and is lit, while bay 2 gives 14 % 11 = 3 and stays dark. Lit bays also get a blind
  // from 0 to 49 long.
  const picture = (
    floor: number,
  ): string => `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="170"><rect width="1200" height="170" fill="#3a4560"/>
    ${Array.from({ length: 12 }, (_, bay) => {
      const isLit = (bay * 7 + floor * 5) % 11 > 3;
      return `<rect x="${bay * 100 + 4}" y="6" width="92" height="164" fill="${isLit ? ['#ffdfae', '#f6c88e', '#ffe9c8'][(bay + floor) % 3] : '#465474'}"/>${isLit ? `<path d="M${bay * 100 + 12} 170V${118 - ((bay * 13) % 20)}H${bay * 100 + 46}V170Z" fill="#8a5c43"/><circle cx="${bay * 100 + 72}" cy="128" r="15" fill="#5f7f52"/><rect x="${bay * 100 + 4}" y="6" width="92" height="${(bay * 29 + floor * 17) % 50}" fill="#f3e3c5"/>` : ''}`;
    }).join('')}</svg>`;
  for (let floor = 0; floor < floors; floor++) {
    const up = floor * storey;
    // After every three floors, the tower gets narrower.
    const inset = Math.floor(floor / 3) * 1.6;
    // Floors 0 to 2 have the full width and floors 3 to 5 lose 1.6 on each side, so a width of 20
    // becomes 16.8. The depth loses the inset only once, half of it at the front, which is why
    // `front` uses inset / 2.
    const wide = width - inset * 2;
    box(model, slab, [0, up, -depth / 2], [wide + 1, 0.5, depth + 1 - inset]);
    const glass = {
      colour: '#b08f6c',
      picture: picture(floor),
      glow: ['lamps', 0.42],
      gloss: 0.14,
      blur: 0.03,
      outdoors: true,
    } as const;
    const front = -inset / 2 - 0.1;
    rectangle(model, glass, [-wide / 2, up + 0.5, front], [wide, 0, 0], [0, storey - 0.5, 0]);
    for (const side of [-1, 1])
      rectangle(model, glass, [(side * wide) / 2, up + 0.5, front], [0, 0, -depth + inset], [0, storey - 0.5, 0]);
    // True for floors 3, 6, 9 and so on, the first floor of each narrower block. The ground floor
    // is left out.
    if (floor % 3 === 0 && floor > 0)
      for (let pot = 0; pot < 6; pot++)
        bush(model, [-width / 2 + 2 + (pot * (width - 4)) / 5, up + 0.5, front + 0.55], 0.8, pot + floor);
  }
  const top = floors * storey;
  // The last floor drawn is floors - 1, so its inset is the one the roof must match. With nine
  // floors this gives 3.2; using `floors` itself would give 4.8, and the roof would be smaller
  // than the storey below it.
  const inset = Math.floor((floors - 1) / 3) * 1.6;
  box(model, slab, [0, top, -depth / 2], [width - inset * 2 + 1, 0.6, depth + 1 - inset]);
  sign(model, 'WINGLOOM', [0, top + 0.7, -inset / 2 + 0.1], [width * 0.62, 2.3], '#34486e', '#ffe9cf');
  tube(
    model,
    darkSteel,
    [
      [width * 0.24, top, -depth / 2],
      [width * 0.24, top + 7, -depth / 2],
    ],
    0.09,
    6,
  );
  ball(model, { colour: palette.signal, glow: ['lamps', 16] }, [width * 0.24, top + 7, -depth / 2], 0.18, 6);
  // The canopy over the entrance has fixed sizes, whatever the width of the tower. Its posts end
  // at 2.9, exactly at its underside, and the lamps hang 0.4 below that.
  box(model, paintedSurface('#c9775f'), [0, 2.9, 1.6], [6, 0.24, 3.4], 0.04);
  for (const x of [-2.7, 2.7])
    tube(
      model,
      steel,
      [
        [x, 0, 3],
        [x, 2.9, 3],
      ],
      0.09,
      8,
    );
  for (const x of [-2, 0, 2]) model.lamp({ of: 'lamps', at: [x, 2.5, 1.5], radius: 0.14, strength: 4, colour: '#ffd3a4' });
};

/** Little flags on a cord. */
export const bunting = (model: Model, from: Point, to: Point, flags: number): void => {
  // Gives a point on the cord for a share from 0 to 1. The last term is 0 at both ends and
  // greatest in the middle, where 1.6 * 0.25 lowers the cord by 0.4, however long it is.
  const at = (share: number): Point => [
    from[0] + (to[0] - from[0]) * share,
    from[1] + (to[1] - from[1]) * share - 1.6 * share * (1 - share),
    from[2] + (to[2] - from[2]) * share,
  ];
  tube(
    model,
    darkSteel,
    Array.from({ length: 21 }, (_, step) => at(step / 20)),
    0.01,
    5,
  );
  for (let flag = 0; flag < flags; flag++) {
    // Each flag fills its slot from 12 to 88 percent, which leaves gaps between neighbours. Its
    // corners come from the same curve as the cord, so they follow the sag. With ten flags, the
    // first spans shares 0.012 to 0.088.
    const [left, right, middle] = [at((flag + 0.12) / flags), at((flag + 0.88) / flags), at((flag + 0.5) / flags)];
    const colour = ['#d9775f', '#f1e8d8', '#3f7f86', '#e8b25c'][flag % 4] ?? '#d9775f';
    model.triangle({ colour, outdoors: true }, [left, right, [middle[0], middle[1] - 0.42, middle[2] + 0.06]]);
  }
};

/** A folding board that shows a price. */
export const priceBoard = (model: Model, price: string): void => {
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="360" height="500"><rect width="360" height="500" fill="#f3ead8"/><rect width="360" height="120" fill="#d9775f"/><text x="180" y="80" font-family="Pretendard" font-weight="800" font-size="58" text-anchor="middle" fill="#fff3e0">FOR SALE</text>
    <path d="M60 250L190 196L230 194L196 214L152 230L122 284L106 288L122 240L86 252L74 268L64 270L70 250Z" fill="#34486e"/><text x="180" y="400" font-family="Pretendard" font-weight="800" font-size="66" text-anchor="middle" fill="#34486e">${price}</text><path d="M60 440H300" stroke="#d9775f" stroke-width="8"/></svg>`;
  // The two boards lean towards each other from 0.42 apart. At 12 degrees each upper edge moves by
  // about 0.22, so they meet at the top like a folded stand.
  model.put({ lean: -12 }, () => {
    box(model, timber, [0, 0, 0], [0.78, 1.08, 0.03], 0.008);
    rectangle(model, { colour: '#efe3cd', picture, outdoors: true }, [-0.35, 0.05, 0.018], [0.7, 0, 0], [0, 0.98, 0]);
  });
  model.put({ z: -0.42, lean: 12 }, () => box(model, timber, [0, 0, 0], [0.78, 1.06, 0.03], 0.008));
};
