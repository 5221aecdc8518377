/**
 * The pictures shown before a new employee is revealed: a closed personnel file on a desk, and the light that comes out of it.
 */
import { createRasterizedDrawing, type Drawing } from '../drawing.ts';
import { scaleRgb } from '../light/colour.ts';
import { createFixedHourDrawing } from '../light/createSceneDrawing.ts';
import { createSceneLook, type SceneLook } from '../light/lightByHourAndWeather.ts';
import { type Camera, type Scene, scenePointToPicturePosition } from '../light/sceneAndCamera.ts';
import { Model, type Point } from '../light/sceneModel.ts';
import { box, rectangle, tube } from '../light/sceneShapes.ts';
import { bulbColour, mug, papers } from '../things/deskware.ts';
import { chromeMaterial, plainFinish, satinFinish, wood } from '../things/furniture.ts';

/**
 * Makes two kinds of picture that must fit over each other: a rendered scene of the desk, and
 * drawn glows in the colours of the grades. The glow is not rendered; outline repeats the file's
 * position and turn, projects its corners through the same camera and scales them to this size,
 * and shining draws around the result. The file's measurements, its resting place, the camera and
 * the picture size are therefore shared by both, and a change made in just one of them would move
 * the light off the file.
 */
const size = { width: 1672, height: 941 };
export const personnelFileCamera: Camera = { from: [0, 0.92, 0.6], toward: [0, 0, 0.01], angle: 48, isTilted: true };
/**
 * Width and depth are in metres and the turn is in degrees. Both the model and outline read them.
 */
const [width, depth, turn] = [0.46, 0.33, 7];

/**
 * The drawing is 1150 by 825, which is 2500 pixels per metre of the 0.46 by 0.33 cover. Keep this
 * ratio when the file changes size, or the print is stretched.
 */
const cover =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" width="1150" height="825"><defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="#d9b787"/><stop offset="1" stop-color="#c39a68"/></linearGradient></defs>
  <rect width="1150" height="825" fill="url(#a)"/><rect x="30" y="30" width="1090" height="765" rx="10" fill="none" stroke="#a37c4f" stroke-width="5"/>
  <rect x="330" y="150" width="490" height="190" fill="#f5ecd9"/><path d="M360 200H790M360 250H790M360 300H640" stroke="#b9a487" stroke-width="7"/>
  <g transform="translate(430 370) scale(4.500)" fill="#8a5f3c"><path d="M6 35C26 37 45 28 58 7C56 29 38 45 13 42C10 41.500 7.500 39 6 35Z"/><path d="M13 44.500C34 46 50 36 57 22C56 39 41 52 20 50.500C17 50 14.500 48 13 44.500Z"/><path d="M21 53C36 53.500 47 47.500 54 37C52 50 42 59 28 58C25 57.500 22.500 56 21 53Z"/></g>
  <g transform="rotate(-12 900 640)"><rect x="770" y="590" width="290" height="96" rx="8" fill="none" stroke="#b5483c" stroke-width="9"/><text x="915" y="660" font-family="Pretendard" font-weight="800" font-size="64" text-anchor="middle" fill="#b5483c">CREW</text></g></svg>`;

/** Builds the desk with the file on it. While the file slides in from the right, `away` is how many metres it still has to go. */
export const fileOnDesk = (away = 0, seenFrom = personnelFileCamera): Scene => {
  const model = new Model();
  box(model, wood('#6d4a38'), [0, -0.05, 0], [3, 0.05, 2]);
  box(model, satinFinish('#34506b'), [0, 0, 0.01], [0.8, 0.004, 0.52], 0.001);
  // At 0 the file rests in the middle with a turn of 7, the position that outline assumes. With
  // 0.5 to go it is at x = 0.5, z = -0.15 and a turn of 7 - 17 = -10, so it moves nearer and
  // straightens up into place as it slides. The y of 0.004 is the thickness of the mat beneath.
  model.put({ x: away, y: 0.004, z: -away * 0.3, turn: turn - away * 34 }, () => {
    box(model, satinFinish('#b78f5f'), [0, 0, 0], [width, 0.004, depth]);
    // The sheets are 0.002 thick but 0.0025 apart, which leaves a thin gap between them, and every
    // second one is shifted by 0.004 so that the edges show. The stack ends at 0.0135, where the
    // tab begins.
    for (let sheet = 0; sheet < 4; sheet++)
      box(
        model,
        plainFinish('#f3ecdd'),
        [0.004 * (sheet % 2), 0.004 + sheet * 0.0025, 0.002],
        [width - 0.02, 0.002, depth - 0.014],
      );
    // Starts at the near left corner and runs to the right and away from the viewer. Its height of
    // 0.016 clears the sheets and the tab; with the 0.004 of the mat it gives the 0.02 that
    // outline uses.
    rectangle(model, { colour: '#cba675', picture: cover() }, [-width / 2, 0.016, depth / 2], [width, 0, 0], [0, 0, -depth]);
    box(model, satinFinish('#c9a273'), [width * 0.3, 0.0135, -depth / 2 - 0.012], [0.12, 0.002, 0.03]);
    // The wire is one line bent back on itself, at a height just above the cover. It begins at z =
    // -0.19, beyond the file's far edge at -0.165, so it seems to grip that edge.
    const clip: Point[] = [
      [-0.17, 0.018, -0.19],
      [-0.17, 0.018, -0.11],
      [-0.15, 0.018, -0.11],
      [-0.15, 0.018, -0.18],
      [-0.165, 0.018, -0.18],
      [-0.165, 0.018, -0.125],
    ];
    tube(model, chromeMaterial, clip, 0.0022, 6);
  });
  mug(model, [-0.43, 0, -0.12], '#c4765e');
  papers(model, [0.47, 0, -0.1], -18);
  tube(
    model,
    satinFinish('#2b3552'),
    [
      [0.3, 0.009, 0.16],
      [0.42, 0.009, 0.06],
    ],
    0.006,
    8,
  );
  // The tip begins where the pen's body ends and continues in the same direction, so move the two
  // together.
  tube(
    model,
    chromeMaterial,
    [
      [0.294, 0.009, 0.165],
      [0.3, 0.009, 0.16],
    ],
    0.003,
    8,
  );
  // The beam comes down at about x = -0.04 and z = -0.08, close to the middle of the file: over
  // the drop of 0.62 it moves 0.26 to the right and 0.34 towards the viewer.
  model.lamp({ of: 'lamps', at: [-0.3, 0.62, -0.42], radius: 0.05, strength: 0.7, colour: bulbColour, toward: [0.42, -1, 0.55] });
  // A dark wall behind the desk.
  box(model, plainFinish('#2a2430'), [0, -1, -1.4], [24, 8, 0.1]);
  return { model, camera: seenFrom, highSun: [0, 1, 0.2], lowSun: [0, 0.3, -1] };
};

const night = createSceneLook('night', 'calm');
/**
 * Removes the high sun and cuts the light of the sky to a fifth, while the lamps keep their night
 * strength, so the desk lamp stands out. The changed lights have to come after the spread, or the
 * night values would replace them.
 */
export const lampOnlyLighting: SceneLook = {
  ...night,
  lights: {
    ...night.lights,
    zenith: scaleRgb(night.lights.zenith, 0.2),
    horizon: scaleRgb(night.lights.horizon, 0.2),
    highSun: [0, 0, 0],
  },
  brightness: 0.035,
};

/** Returns where the camera sees the file's four corners, in pixels, beginning with the far left one. */
const outline = (): [number, number][] => {
  // Turns the corners in the same sense as the model turns the file. The far left one, at -0.23
  // and -0.165 before the turn, comes to about x = -0.248 and z = -0.136.
  const angle = (turn * Math.PI) / 180;
  return [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
  ].map(([x = 0, z = 0]) => {
    // The signs of -1 and 1 become half the width and half the depth. They go round the file in
    // order, so the path drawn through them does not cross itself.
    const [px, pz] = [(x * width) / 2, (z * depth) / 2];
    const [toRight, down] = scenePointToPicturePosition(personnelFileCamera, [
      px * Math.cos(angle) + pz * Math.sin(angle),
      0.02,
      -px * Math.sin(angle) + pz * Math.cos(angle),
    ]);
    // The projection gives shares of the picture's width and height, which become pixels here.
    return [toRight * size.width, down * size.height];
  });
};

const shining = (colour: string, pale: string, rays: number): string => {
  const corners = outline();
  // Closes the four corners into one path, which is used for all the glows and for the sharp edge.
  const edge = `M${corners.map((corner) => corner.map((value) => value.toFixed(1)).join(' ')).join('L')}Z`;
  // The centre is the mean of the corners, and the divisor 4 is their number. Rays, sparks and the
  // colour gradient all start from this point.
  const [x, y] = [0, 1].map((axis) => corners.reduce((sum, corner) => sum + (corner[axis] ?? 0) / 4, 0)) as [number, number];
  const beams = Array.from({ length: rays }, (_, ray) => {
    // Spaces the rays evenly and adds 0, 0.07 or 0.14 radians in turn, so that they look less
    // regular. Ray 1 of 8 lies at 0.785 + 0.07 = 0.855.
    const angle = (ray / rays) * Math.PI * 2 + (ray % 3) * 0.07;
    // The length varies between 520 and 779 without real chance, so repeated runs give the same
    // picture. The gradient has faded out at 740, so longer rays end unseen.
    const reach = 520 + ((ray * 137) % 260);
    const wide = 0.018 + (ray % 4) * 0.009;
    // Each ray is a triangle from the centre. The factor 0.8 flattens the ring of rays, as the
    // desk is seen at a slant.
    return `<path d="M${x} ${y}L${x + Math.cos(angle - wide) * reach} ${y + Math.sin(angle - wide) * reach * 0.8}L${x + Math.cos(angle + wide) * reach} ${y + Math.sin(angle + wide) * reach * 0.8}Z"/>`;
  }).join('');
  const sparks = Array.from({ length: rays * 2 }, (_, spark) => {
    // A step of 2.4 radians, about 137.5 degrees, puts successive sparks far apart and spreads
    // them around the centre without visible spokes.
    const angle = spark * 2.4;
    const reach = 250 + ((spark * 89) % 330);
    return `<circle cx="${(x + Math.cos(angle) * reach).toFixed(1)}" cy="${(y + Math.sin(angle) * reach * 0.66).toFixed(1)}" r="${2 + (spark % 4) * 1.3}"/>`;
  }).join('');
  // Paints from back to front: rays, a wide blur, a narrow blur, the sharp edge and the sparks,
  // which come once blurred in the pale colour and once in white. No background is drawn, so the
  // rest stays transparent and the desk shows through. The two larger blurs have widened filter
  // areas, because the stroke and its blur reach outside the path and would otherwise be cut off.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size.width}" height="${size.height}"><defs>
    <filter id="far" x="-60%" y="-60%" width="220%" height="220%"><feGaussianBlur stdDeviation="58"/></filter><filter id="near" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="15"/></filter><filter id="soft"><feGaussianBlur stdDeviation="5"/></filter>
    <radialGradient id="fade" gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="740"><stop offset="0.3" stop-color="${pale}" stop-opacity="0.5"/><stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient></defs>
    <g fill="url(#fade)" filter="url(#soft)">${beams}</g><path d="${edge}" fill="${colour}" fill-opacity="0.1" stroke="${colour}" stroke-width="110" stroke-opacity="0.8" stroke-linejoin="round" filter="url(#far)"/><path d="${edge}" fill="${colour}" fill-opacity="0.16" stroke="${colour}" stroke-width="30" stroke-linejoin="round" filter="url(#near)"/>
    <path d="${edge}" fill="${pale}" fill-opacity="0.08" stroke="${pale}" stroke-width="7" stroke-linejoin="round"/><path d="${edge}" fill="none" stroke="#fff" stroke-width="2.500" stroke-linejoin="round"/><g fill="${pale}" filter="url(#soft)">${sparks}</g><g fill="#fff" opacity="0.8">${sparks}</g></svg>`;
};

/**
 * Holds the name used in the file path, the strong colour, the pale colour and the number of rays.
 * There are twice as many sparks as rays, so SSR gets 34 and 68 where C gets 8 and 16.
 */
const grades = [
  ['C', '#27ae60', '#b8f5cf', 8],
  ['R', '#4a90d9', '#c4e1ff', 14],
  ['SR', '#9b59b6', '#e6c6f7', 22],
  ['SSR', '#f0a500', '#ffe9b0', 34],
] as const;

/**
 * The desk is drawn without any glow, and the four glows are separate pictures of the same size,
 * so one desk serves for all grades.
 */
export const personnelFileDrawings: readonly Drawing[] = [
  createFixedHourDrawing('images/gacha/recruit.png', () => fileOnDesk(), lampOnlyLighting, size),
  ...grades.map(([grade, colour, pale, rays]) =>
    createRasterizedDrawing(`images/gacha/recruit_file_${grade}.png`, () => shining(colour, pale, rays)),
  ),
];
