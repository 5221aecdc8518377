/** What an airfield has besides buildings: runways, aprons, lamps, fences and the like. */
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, rectangle, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { asphalt, concrete, darkSteel, paintedSurface, rubber, runwayPaint } from './materials.ts';

/**
 * `at` is the foot of the post. The arm, the housing and the lamp are all measured from `head`,
 * the top of the post, so a change of height moves them together.
 */
export const lampPost = (model: Model, at: Point, height: number, strength = 5): void => {
  cylinder(model, darkSteel, at, height * 0.012 + 0.03, height, 8);
  const head: Point = [at[0], at[1] + height, at[2]];
  tube(model, darkSteel, [head, [head[0] + 0.5, head[1] + 0.16, head[2] + 0.3]], 0.03, 6);
  box(model, darkSteel, [head[0] + 0.6, head[1] + 0.1, head[2] + 0.36], [0.5, 0.09, 0.24], 0.02);
  box(model, { colour: '#ffe6bd', glow: ['lamps', 8] }, [head[0] + 0.6, head[1] + 0.08, head[2] + 0.36], [0.42, 0.03, 0.18]);
  // The lamp hangs 0.13 below the glowing panel. With its radius of 0.09 it reaches up to 0.04
  // above `head`, which keeps it clear of the panel at 0.08.
  model.lamp({
    of: 'lamps',
    at: [head[0] + 0.6, head[1] - 0.05, head[2] + 0.36],
    radius: 0.09,
    strength,
    colour: '#ffdcae',
    toward: [0, -1, 0.2],
  });
};

/** The sock shows that the wind comes from the left. */
export const windsock = (model: Model, at: Point, height: number): void => {
  cylinder(model, paintedSurface('#e9e2d3'), at, 0.05, height, 10);
  const [x, y, z] = [at[0], at[1] + height - 0.35, at[2]];
  // Neighbouring stripes share a ring: one ends at `ring(stripe + 1)` and the next begins there,
  // so the cloth has no gaps.
  for (let stripe = 0; stripe < 5; stripe++) {
    // `place` runs from 0 at the mouth to 5 at the tip. There the radius has shrunk from 0.34 to
    // 0.13, and the cloth is 2.6 long and has drooped by 2.6² × 0.055, or about 0.37.
    const ring = (place: number): Point[] =>
      Array.from({ length: 14 }, (_, side) => {
        const angle = (side / 14) * Math.PI * 2;
        const radius = 0.34 - place * 0.042;
        const along = place * 0.52;
        return [x + along + 0.1, y + Math.cos(angle) * radius - along * along * 0.055, z + Math.sin(angle) * radius];
      });
    const cloth: Material = { colour: stripe % 2 ? '#f1ebe0' : palette.signal, outdoors: true };
    curvedSurface(model, cloth, [ring(stripe), ring(stripe + 0.5), ring(stripe + 1)], true);
  }
};

/** Posts and rails along a line. */
export const fence = (model: Model, from: Point, to: Point, material: Material, height = 1.1): void => {
  // The length is measured on the ground. The height of `to` has no effect, because `at` starts
  // from the height of `from`, so the fence stays level.
  const length = Math.hypot(to[0] - from[0], to[2] - from[2]);
  // A fence 10 long gets 5 spans and thus 6 posts, 2 apart. At least one span is kept, because
  // `post / posts` below would otherwise divide by zero on a short fence.
  const posts = Math.max(1, Math.round(length / 2.2));
  const at = (share: number, up: number): Point => [
    from[0] + (to[0] - from[0]) * share,
    from[1] + up,
    from[2] + (to[2] - from[2]) * share,
  ];
  for (let post = 0; post <= posts; post++) cylinder(model, material, at(post / posts, 0), 0.05, height, 7);
  for (const up of [0.38, 0.78]) tube(model, material, [at(0, height * up), at(1, height * up)], 0.035, 6);
};

/** Adds a runway that leads away from the viewer, with lamps along both sides. `near` is where it begins. */
export const runway = (model: Model, x: number, near: number, length: number, width: number, number: string): void => {
  // The layers must stay in this order of height: the asphalt ends at 0.006, the paint at 0.010,
  // and the number lies at 0.011.
  box(model, asphalt, [x, -0.2, near - length / 2], [width, 0.206, length]);
  // `z` is the near end of the line. The box is placed by its middle, hence the shift by half its
  // length.
  const line = (at: number, z: number, wide: number, long: number) =>
    box(model, runwayPaint, [at, 0.004, z - long / 2], [wide, 0.006, long]);
  for (const side of [-1, 1]) line(x + side * (width / 2 - 0.6), near, 0.3, length);
  // The eight stripes lie evenly about the middle. On a runway 19 wide they are 2 apart, from -7
  // to 7.
  for (let stripe = 0; stripe < 8; stripe++) line(x + (stripe - 3.5) * (width / 9.5), near - 3, width / 18, 14);
  // The dashes begin beyond the stripes and the number, which ends 32 from the near end. Each is
  // 13 long, with a gap of 11.
  for (let z = near - 44; z > near - length; z -= 24) line(x, z, 0.45, 13);
  rectangle(
    model,
    {
      colour: '#8b8e93',
      outdoors: 'paved',
      picture: `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="600"><rect width="400" height="600" fill="#74787f"/>
        <text x="200" y="520" transform="scale(1 1)" font-family="Pretendard" font-weight="800" font-size="330" text-anchor="middle" fill="#e6e2d6">${number}</text></svg>`,
    },
    [x - width * 0.13, 0.011, near - 21],
    [width * 0.26, 0, 0],
    [0, 0, -11],
  );
  for (let z = near; z > near - length; z -= 18)
    for (const side of [-1, 1]) groundLamp(model, [x + side * (width / 2 + 0.7), 0, z], '#fff0cf');
  // On a runway 18 wide, the nine green lamps stand 2 apart, from -8 to 8, just before the near
  // end.
  for (let lamp = 0; lamp < 9; lamp++) groundLamp(model, [x + ((lamp - 4) * width) / 9, 0, near + 0.8], '#5dffa0');
};

/** Adds a small lamp that glows, but doesn't light its surroundings. */
export const groundLamp = (model: Model, at: Point, colour: string): void => {
  // The stem ends at 0.18 and the ball reaches down to 0.15, so the two overlap.
  cylinder(model, darkSteel, at, 0.06, 0.18, 6);
  ball(model, { colour, glow: ['lamps', 14] }, [at[0], at[1] + 0.24, at[2]], 0.09, 4);
};

export const trafficCone = (model: Model, at: Point): void => {
  box(model, rubber, at, [0.36, 0.03, 0.36]);
  // The bands share their edges, at 0.4 and 0.62 of the height, and `radius` is one straight slope
  // for all three, so they join into one smooth cone.
  for (const [low, high, colour] of [
    [0, 0.4, palette.signal],
    [0.4, 0.62, '#f1ebe0'],
    [0.62, 1, palette.signal],
  ] as const) {
    const radius = (share: number): number => 0.14 - share * 0.11;
    lathedShape(
      model,
      paintedSurface(colour),
      [at[0], at[1] + 0.03, at[2]],
      [
        [radius(low), low * 0.55],
        [radius(high), high * 0.55],
      ],
      14,
    );
  }
};

/** A slab of concrete to park on. */
export const apron = (model: Model, at: Point, width: number, depth: number, material: Material = concrete): void =>
  box(model, material, [at[0], at[1] - 0.2, at[2]], [width, 0.204, depth]);
