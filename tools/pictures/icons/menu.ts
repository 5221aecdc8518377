/** The icons of the menu: small things that could stand on a desk. */
import type { Drawing } from '../drawing.ts';
import { createTransparentDrawing } from '../light/createTransparentDrawing.ts';
import type { Camera } from '../light/sceneAndCamera.ts';
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, rectangle, slabFromOutline, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { aeroplane, businessJet, trainerPlane } from '../things/aeroplane.ts';
import { hangar } from '../things/buildings.ts';
import { chromeMaterial, mattBlack, plainFinish, satinFinish, wood } from '../things/furniture.ts';
import { worldLandPath } from '../things/wallAndMonitorPictures.ts';

/**
 * The hex value is repeated as the background of the pictures laid on the price tag and the coin,
 * so that the edges of those pictures don't show. Change it in all of these places together.
 */
const gold: Material = { colour: '#e9ae45', gloss: 0.22, blur: 0.12 };

/**
 * There is no viewBox, so `content` is drawn in units of the given width and height, from the top
 * left corner.
 */
const picture = (width: number, height: number, content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`;

/**
 * Three closed shapes, which together cover about 6 to 58 across and 7 to 59 down. Whoever draws
 * them has to move and scale them: on the bag, `translate(60 50) scale(4.600)` brings them to
 * about 88 to 327 across in a picture 400 wide.
 */
const feathers =
  'M6 35C26 37 45 28 58 7C56 29 38 45 13 42C10 41.500 7.500 39 6 35Z M13 44.500C34 46 50 36 57 22C56 39 41 52 20 50.500C17 50 14.500 48 13 44.500Z M21 53C36 53.500 47 47.500 54 37C52 50 42 59 28 58C25 57.500 22.500 56 21 53Z';

/** Adds a flat thing that leans back a little, so that its front can be seen. */
const upright = (model: Model, build: () => void, turn = 14): void => model.put({ y: 0.02, turn, lean: -8 }, build);

const badge = (model: Model): void =>
  upright(model, () => {
    // The sides of 400 and 560 have nearly the same ratio as the rectangle of 0.64 by 0.9 that
    // carries the picture, so the portrait is hardly stretched.
    const face = picture(
      400,
      560,
      `<rect width="400" height="560" fill="#fff6e6"/><rect width="400" height="130" fill="#34507c"/><path transform="translate(140 6) scale(1.900)" d="${feathers}" fill="#ffd9a0"/>
      <rect x="90" y="160" width="220" height="220" rx="18" fill="#a9cbd6"/><path d="M110 380C120 300 280 300 290 380Z" fill="#34507c"/><circle cx="200" cy="262" r="58" fill="#f2c5a0"/><path d="M138 250Q200 160 262 250Q230 214 138 250Z" fill="#26345c"/><rect x="70" y="410" width="260" height="26" rx="8" fill="#34507c"/><rect x="110" y="456" width="180" height="18" rx="8" fill="#a9b4c8"/><rect x="110" y="490" width="180" height="18" rx="8" fill="#a9b4c8"/>`,
    );
    box(model, satinFinish('#f3e7d0'), [0, 0, 0], [0.72, 0.98, 0.05], 0.03);
    // The card is 0.05 thick, so its front is at 0.025. The picture lies 0.002 before it, as two
    // surfaces at the same depth would compete for the same pixels.
    rectangle(model, { colour: '#e9dfd0', picture: face }, [-0.32, 0.04, 0.027], [0.64, 0, 0], [0, 0.9, 0]);
    box(model, chromeMaterial, [0, 0.96, 0], [0.14, 0.1, 0.07], 0.02);
    // The factor -1 or 1 mirrors the same strap to the left and the right of the clip.
    for (const side of [-1, 1])
      tube(
        model,
        satinFinish('#d9775f'),
        [
          [side * 0.03, 1.04, 0],
          [side * 0.2, 1.22, -0.06],
          [side * 0.28, 1.3, -0.2],
        ],
        0.022,
      );
  });

const house = (model: Model): void => {
  const wall = satinFinish('#e9cfa8');
  model.put({ turn: 4 }, () => {
    // The top of this slab is at -0.04 + 0.05 = 0.01, a little above the foot of the walls at 0,
    // so no gap can show beneath them.
    box(model, satinFinish('#8fa06a'), [0, -0.04, 0], [1.3, 0.05, 0.95], 0.02);
    box(model, wall, [-0.1, 0, -0.05], [0.72, 0.95, 0.6], 0.015);
    box(model, satinFinish('#d9775f'), [0.42, 0, -0.02], [0.36, 0.55, 0.5], 0.015);
    box(model, satinFinish('#34507c'), [-0.1, 0.95, -0.05], [0.8, 0.07, 0.68], 0.02);
    box(model, satinFinish('#34507c'), [0.42, 0.55, -0.02], [0.42, 0.05, 0.56], 0.015);
    // Three floors of three windows, without the middle one on the ground floor, where the door
    // goes. Bay 1 is at -0.33 + 0.23 = -0.1, which is also the x of the door. The highest windows
    // end at 0.12 + 0.56 + 0.16 = 0.84, below the roof at 0.95.
    for (let floor = 0; floor < 3; floor++)
      for (let bay = 0; bay < 3; bay++)
        if (floor > 0 || bay !== 1)
          box(
            model,
            { colour: '#ffd98c', glow: ['lamps', 0.55] },
            [-0.33 + bay * 0.23, 0.12 + floor * 0.28, 0.25],
            [0.14, 0.16, 0.02],
            0.008,
          );
    box(model, satinFinish('#2f7f86'), [-0.1, 0, 0.25], [0.16, 0.26, 0.03], 0.01);
    box(model, { colour: '#ffd98c', glow: ['lamps', 0.55] }, [0.42, 0.2, 0.235], [0.22, 0.2, 0.02], 0.008);
    // The pole starts at 1, inside the roof, whose top is at 0.95 + 0.07 = 1.02.
    tube(
      model,
      chromeMaterial,
      [
        [0.14, 1, -0.2],
        [0.14, 1.28, -0.2],
      ],
      0.012,
    );
    // Two rows of points, the lower edge first. The first point of each row has the x and z of the
    // pole, so the flag has to move along with it.
    curvedSurface(model, { colour: '#d9775f' }, [
      [
        [0.14, 1.14, -0.2],
        [0.38, 1.12, -0.16],
      ],
      [
        [0.14, 1.27, -0.2],
        [0.38, 1.26, -0.16],
      ],
    ]);
  });
};

/**
 * The hangar and the aeroplane are built in much larger units than the icons. The scale of 0.082
 * turns the width of 14 into about 1.15.
 */
const smallHangar = (model: Model): void =>
  model.put({ scale: 0.082, turn: 4, z: 0.35 }, () => {
    hangar(model, { width: 14, depth: 8, height: 9, colour: '#6f9aa6', roof: '#c96a55', open: 0.86 });
    // This is nested in the placement of the hangar, so both scales apply, 0.082 * 0.98, and the
    // shift of -0.6 is in units of the hangar, about -0.05 in the icon.
    model.put({ z: -0.6, scale: 0.98 }, () => aeroplane(model, trainerPlane(palette.coral)));
  });

const planeForSale = (model: Model): void => {
  // `wheels` has to come after the spread, or the wheels of the jet would replace the empty list.
  // The plane is shown in flight.
  model.put({ x: -0.12, y: 0.4, z: -0.2, scale: 0.078, turn: 52, lean: 10 }, () =>
    aeroplane(model, { ...businessJet(palette.coral), wheels: [] }),
  );
  model.put({ x: 0.34, y: 0.02, z: 0.62, turn: 18, roll: -12 }, () => {
    // The outline runs around the tag from its lower left corner, and narrows from 0.4 to 0.16 at
    // the top.
    slabFromOutline(
      model,
      gold,
      [0, 0, 0],
      [
        [-0.2, 0],
        [0.2, 0],
        [0.2, 0.34],
        [0.08, 0.48],
        [-0.08, 0.48],
        [-0.2, 0.34],
      ],
      0.035,
    );
    rectangle(
      model,
      {
        colour: '#e9ae45',
        picture: picture(
          200,
          200,
          `<rect width="200" height="200" fill="#e9ae45"/><text x="100" y="158" font-family="Pretendard" font-weight="800" font-size="180" text-anchor="middle" fill="#7d4a1f">$</text>`,
        ),
      },
      [-0.15, 0.04, 0.002],
      [0.3, 0, 0],
      [0, 0.3, 0],
    );
    // The outline has no opening, so a dark, almost flat ball serves as the hole of the tag.
    ball(model, plainFinish('#5b3d33'), [0, 0.41, 0.004], [0.035, 0.035, 0.006], 8);
  });
};

const bag = (model: Model): void =>
  model.put({ turn: 12 }, () => {
    const paper = satinFinish('#d9775f');
    // The background has the colour of the paper, so only the feathers stand out on the bag.
    const face = picture(
      400,
      400,
      `<rect width="400" height="400" fill="#d9775f"/><path transform="translate(60 50) scale(4.600)" d="${feathers}" fill="#ffe9cf"/>`,
    );
    box(model, paper, [0, 0, 0], [0.8, 0.78, 0.4], 0.012);
    rectangle(model, { colour: '#d9775f', picture: face }, [-0.33, 0.06, 0.204], [0.66, 0, 0], [0, 0.66, 0]);
    // Each handle is half an ellipse in 12 steps: it starts at x 0.17, reaches its top of 0.76 +
    // 0.25 = 1.01 at step 6 and ends at x -0.17. Both ends are at 0.76, just inside the bag, which
    // is 0.78 high.
    for (const z of [-0.12, 0.17])
      tube(
        model,
        satinFinish('#5b3d33'),
        Array.from(
          { length: 13 },
          (_, step): Point => [Math.cos((step / 12) * Math.PI) * 0.17, 0.76 + Math.sin((step / 12) * Math.PI) * 0.25, z],
        ),
        0.018,
      );
    // The goods start below the rim of the bag, this one at 0.84 - 0.12 = 0.72, so they seem to
    // stick out of it.
    ball(model, satinFinish('#3f7f86'), [0.18, 0.84, 0], [0.13, 0.12, 0.1], 12);
    box(model, satinFinish('#f1e3c4'), [-0.17, 0.7, 0], [0.2, 0.24, 0.14], 0.012);
  });

const world = (model: Model): void => {
  // The map is 360 by 180 units, one for each degree, and is enlarged four times to keep the
  // coasts sharp.
  const map = picture(
    1440,
    720,
    `<g transform="scale(4)"><rect width="360" height="180" fill="#3f86b4"/><path d="${worldLandPath}" fill="#8fb26a"/></g>`,
  );
  // The rings run from the south pole to the north pole: ring 0 is at y 0.04, ring 12 is the
  // equator at 0.52 and ring 24 is at 1. Each has 49 points for 48 steps, so the last point meets
  // the first and the globe is closed.
  const lines = Array.from({ length: 25 }, (_, ring) => {
    const height = (ring / 24 - 0.5) * Math.PI;
    return Array.from({ length: 49 }, (_, side): Point => {
      // The added 2.2 radians turn the globe, and so decide which part of the map faces the
      // camera.
      const angle = (side / 48) * Math.PI * 2 + 2.2;
      return [
        Math.cos(height) * Math.sin(angle) * 0.48,
        0.52 + Math.sin(height) * 0.48,
        Math.cos(height) * Math.cos(angle) * 0.48,
      ];
    });
  });
  curvedSurface(model, { colour: '#5f94a0', picture: map, gloss: 0.06, blur: 0.1 }, lines);
  // Returns a point of the flight path for a share from 0 to 1. The path stays 0.62 from the
  // vertical axis, outside the globe with its radius of 0.48, and goes around it by 4.4 radians,
  // about 252 degrees, while it rises and sinks.
  const way = (share: number): Point => {
    const angle = share * 4.4 - 2.6;
    return [Math.sin(angle) * 0.62, 0.52 + Math.sin(angle + 0.7) * 0.24, Math.cos(angle) * 0.62];
  };
  tube(
    model,
    { colour: '#ffe9cf', glow: ['lamps', 0.3] },
    Array.from({ length: 30 }, (_, step) => way(step / 29)),
    0.013,
    7,
  );
  // The plane sits at the end of the line, at about x 0.60 and z -0.14. Its `turn` is a fixed
  // number that does not follow from `way`, so it needs adjusting when the path changes.
  const [x, y, z] = way(1);
  model.put({ x, y: y - 0.03, z, turn: 96, roll: 0, scale: 0.022 }, () =>
    aeroplane(model, { ...businessJet(palette.coral), wheels: [] }),
  );
};

const clipboard = (model: Model): void =>
  upright(model, () => {
    box(model, wood('#a8744c'), [0, 0, 0], [0.82, 1.08, 0.04], 0.02);
    // The rows are 100 apart. The first three ticks are green and the fourth is pale, like a task
    // still to be done. The bars are 200, 160, 120 and again 200 wide, to look like lines of text.
    const ticks = Array.from(
      { length: 4 },
      (_, line) =>
        `<path d="M44 ${96 + line * 100}l24 26 44 -56" fill="none" stroke="${line < 3 ? '#3f9a72' : '#c9b79a'}" stroke-width="17" stroke-linecap="round"/><rect x="150" y="${84 + line * 100}" width="${200 - (line % 3) * 40}" height="24" rx="10" fill="#8a94a8"/>`,
    ).join('');
    rectangle(
      model,
      { colour: '#f3ead8', picture: picture(400, 480, `<rect width="400" height="480" fill="#fff8ea"/>${ticks}`) },
      [-0.35, 0.06, 0.022],
      [0.7, 0, 0],
      [0, 0.86, 0],
    );
    box(model, chromeMaterial, [0, 0.94, 0.02], [0.34, 0.13, 0.06], 0.03);
    tube(
      model,
      satinFinish('#34507c'),
      [
        [0.44, 0.16, 0.1],
        [0.2, 0.6, 0.12],
      ],
      0.028,
      10,
    );
    // The tip ends at the point where the pen begins, so the two tubes have to be moved together.
    tube(
      model,
      gold,
      [
        [0.46, 0.12, 0.1],
        [0.44, 0.16, 0.1],
      ],
      0.016,
      8,
    );
  });

/** The coin that is the icon for miles. It must be recognisable at the height of a line of text. */
const coin = (model: Model): void =>
  model.put({ y: 0.52, turn: 8, lean: 82 }, () => {
    // The points are pairs of radius and height. From 0.42 to 0.5 the rim is at 0.12, while the
    // field within it is at 0.085. The shift of -0.06 puts the middle of the thickness at 0, the
    // point around which the coin is tilted.
    lathedShape(
      model,
      gold,
      [0, -0.06, 0],
      [
        [0, 0],
        [0.5, 0],
        [0.54, 0.02],
        [0.54, 0.1],
        [0.5, 0.12],
        [0.42, 0.12],
        [0.42, 0.085],
        [0, 0.085],
      ],
      48,
    );
    // The field is at -0.06 + 0.085 = 0.025, and the picture lies just above it. Leaning by -90
    // lays the upright rectangle flat on the coin. Its corners are 0.29 * 1.414 = 0.41 from the
    // centre, so they stay within the rim at 0.42.
    model.put({ y: 0.0255, lean: -90 }, () =>
      rectangle(
        model,
        {
          ...gold,
          picture: picture(
            256,
            256,
            `<rect width="256" height="256" fill="#e9ae45"/><path transform="translate(-2 -2) scale(4)" d="${feathers}" fill="#8a5418"/>`,
          ),
        },
        [-0.29, -0.29, 0],
        [0.58, 0, 0],
        [0, 0.58, 0],
      ),
    );
  });

/**
 * Shoulders, head and cap share the axis at x -0.06, so that value must change in all of them at
 * once.
 */
const newcomer = (model: Model): void => {
  const cloth = satinFinish('#34507c');
  lathedShape(
    model,
    cloth,
    [-0.06, 0, 0],
    [
      [0.4, 0],
      [0.41, 0.14],
      [0.34, 0.34],
      [0.16, 0.44],
      [0.1, 0.48],
    ],
    30,
  );
  // The head reaches down to 0.7 - 0.235 = 0.465, below the top of the collar at 0.48, so the two
  // join without a gap.
  ball(model, satinFinish('#f2c5a0'), [-0.06, 0.7, 0], 0.235, 18);
  lathedShape(
    model,
    cloth,
    [-0.06, 0.8, 0],
    [
      [0.24, 0],
      [0.245, 0.06],
      [0.31, 0.15],
      [0.29, 0.19],
      [0, 0.21],
    ],
    30,
  );
  // The band is a few thousandths wider than the cap at the same height, otherwise the cap would
  // hide it.
  lathedShape(
    model,
    gold,
    [-0.06, 0.815, 0],
    [
      [0.243, 0],
      [0.247, 0.035],
    ],
    30,
  );
  // The peak of the cap is a strip between two arcs, which span 0.85 radians to either side of
  // straight ahead. The outer arc is 0.035 lower, so the peak slopes down.
  curvedSurface(
    model,
    mattBlack,
    [0.24, 0.37].map((radius, row) =>
      Array.from(
        { length: 13 },
        (_, step): Point => [
          -0.06 + Math.sin((step / 12) * 1.7 - 0.85) * radius,
          0.81 - row * 0.035,
          Math.cos((step / 12) * 1.7 - 0.85) * radius,
        ],
      ),
    ),
  );
  ball(model, gold, [-0.06, 0.9, 0.262], [0.045, 0.032, 0.012], 8);
  slabFromOutline(
    model,
    satinFinish('#f3ead8'),
    [-0.06, 0.22, 0.4],
    [
      [-0.09, 0.14],
      [0, -0.02],
      [0.09, 0.14],
    ],
    0.02,
  );
  // The round plus sign. Leaning the cylinder by 90 turns its flat end to the front, at z 0.04,
  // and the bars reach 0.065, so they stand out from it. Boxes start at their y, hence -0.13 for a
  // height of 0.26 to centre the bar.
  model.put({ x: 0.42, y: 0.2, z: 0.36, turn: 18 }, () => {
    model.put({ lean: 90 }, () => cylinder(model, satinFinish('#3f9a72'), [0, -0.04, 0], 0.22, 0.08, 32));
    box(model, plainFinish('#fff8ea'), [0, -0.13, 0.05], [0.075, 0.26, 0.03], 0.01);
    box(model, plainFinish('#fff8ea'), [0, -0.0375, 0.05], [0.26, 0.075, 0.03], 0.01);
  });
};

/**
 * The shared viewpoint, from which the rows below take `from` and `isTilted`, while they set
 * `toward` and `angle` to suit the size of their model.
 */
const closer: Camera = { from: [1, 1.2, 3.4], toward: [0, 0.53, 0], angle: 18.5, isTilted: true };
/**
 * The coin is seen from nearer the middle, so that its face looks almost round.
 */
const before: Camera = { from: [0.3, 0.7, 3.6], toward: [0, 0.52, 0], angle: 17.6, isTilted: true };

/**
 * The names become file names exactly as written, so whatever shows an icon depends on their
 * spelling. `as const` keeps each row a tuple, which gives `name`, `build` and `camera` their own
 * types. In the rows, the spread has to come first for the other values to win.
 */
export const menuDrawings: readonly Drawing[] = (
  [
    ['myinfo', badge, { ...closer, toward: [0, 0.64, 0], angle: 22 }],
    ['company', house, { ...closer, toward: [0.02, 0.54, 0], angle: 26 }],
    ['hangar', smallHangar, { ...closer, toward: [0, 0.34, 0], angle: 22 }],
    ['aircraftmarket', planeForSale, { ...closer, toward: [0, 0.5, 0], angle: 24 }],
    ['itemshop', bag, { ...closer, toward: [0, 0.53, 0], angle: 20 }],
    ['world', world, { ...closer, toward: [0, 0.53, 0], angle: 23.5 }],
    ['mission', clipboard, { ...closer, toward: [0.02, 0.56, 0], angle: 20 }],
    ['milieage', coin, before],
    ['recruit', newcomer, { ...closer, toward: [0.04, 0.47, 0], angle: 21.5 }],
  ] as const
).map(([name, build, camera]) => createTransparentDrawing(`images/icons/menu/${name}.png`, 256, build, camera));
