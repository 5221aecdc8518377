/** The shops of small, medium and large airports. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { type Material, Model } from '../light/sceneModel.ts';
import { box } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { type Aeroplane, airliner, trainerPlane, twinTurboprop } from '../things/aeroplane.ts';
import { bulbColour, pendantLamp, stringLights } from '../things/deskware.ts';
import { framedPicture, plainFinish, plant, satinFinish, shelves, wood } from '../things/furniture.ts';
import { cardStand, goods, shopCounter } from '../things/goods.ts';
import { airfieldOutside, room } from '../things/room.ts';
import { poster } from '../things/wallAndMonitorPictures.ts';

/**
 * Builds the scene of an airport's shop in one of three sizes. A table holds what differs between
 * the sizes, such as materials, height, aeroplane and seed. One function takes an entry of it and
 * adds the airfield outside, the room, the racks, the counter and the decoration to a single
 * model. It returns that model together with the camera and the directions of the sun. The floor
 * plan is the same for the three sizes, so places along x and z are fixed numbers, while much of
 * what hangs high follows the height.
 */
interface Shop {
  readonly wall: Material;
  readonly floor: Material;
  readonly board: Material;
  /**
   * The order matters, because `shop` spreads this pair into the last two arguments of
   * `shopCounter`.
   */
  readonly counter: readonly [body: string, top: string];
  /**
   * Colours the window frame and also the letters of the banner, except for the one dark colour
   * that `banner` replaces.
   */
  readonly frame: string;
  /**
   * The racks, the window's head, the lamps and the banner are placed from this. With 2.7 the
   * window ends at 2.2 and the racks are 2.15 high.
   */
  readonly height: number;
  /** Whether strips of light are mounted under the shelves. */
  readonly lit: boolean;
  readonly shade: string;
  readonly plane: Aeroplane;
  /**
   * The racks, the goods on the counter, the plant and the poster add their own offsets to this
   * number or take it as it is.
   */
  readonly seed: number;
}

/**
 * `satisfies` checks the entries against `Shop` but keeps the three names as the type of the keys,
 * so `shop` accepts no other size.
 */
const shops = {
  small: {
    wall: { colour: '#b8946c', pattern: { kind: 'boards', size: 1.2, strength: 0.8 } },
    floor: { colour: '#8f6f54', pattern: { kind: 'planks', size: 1.5, strength: 0.8 }, gloss: 0.04, blur: 0.16 },
    board: wood('#9c734f'),
    counter: ['#7f9f9a', '#b98d62'],
    frame: '#efe4cf',
    height: 2.7,
    lit: false,
    shade: palette.coral,
    plane: trainerPlane(),
    seed: 1,
  },
  medium: {
    wall: { colour: '#c3ccc4', pattern: { kind: 'mottled', size: 2, strength: 0.12 } },
    floor: { colour: '#b0a493', pattern: { kind: 'tiles', size: 0.9, strength: 0.6 }, gloss: 0.06, blur: 0.08 },
    board: wood('#c2a27e'),
    counter: ['#3f6d78', '#d9c3a0'],
    frame: '#f2ecdf',
    height: 3,
    lit: false,
    shade: palette.teal,
    plane: twinTurboprop(),
    seed: 4,
  },
  large: {
    wall: { colour: '#56607c', pattern: { kind: 'mottled', size: 2, strength: 0.12 } },
    floor: { colour: '#a8a4a0', pattern: { kind: 'tiles', size: 1.4, strength: 0.5 }, gloss: 0.08, blur: 0.04 },
    board: wood('#d0b48e'),
    counter: ['#e8ddca', '#8a6248'],
    frame: '#3d465c',
    height: 3.3,
    lit: true,
    shade: '#c79b5a',
    plane: airliner(),
    seed: 7,
  },
} as const satisfies Record<string, Shop>;

export const shop = (size: keyof typeof shops): Scene => {
  // The annotation widens the literal types of the chosen entry to those of `Shop`, so that the
  // code below treats the three sizes alike.
  const { wall, floor, board, counter: till, frame, height, lit, shade, plane, seed }: Shop = shops[size];
  const model = new Model();
  airfieldOutside(model, 0.4, plane, size !== 'large');
  const windows = [{ x: 0.5, width: 2.5, panes: 3 }];
  room(model, {
    left: -5.2,
    right: 5.2,
    back: -2.6,
    front: 3.6,
    height,
    wall,
    sides: wall,
    floor,
    ceiling: plainFinish('#ddd2c0'),
    frame: satinFinish(frame),
    sill: 1,
    head: height - 0.5,
    windows,
  });
  // Adds a rack of shelves at the back wall. The callback fills one shelf, and its coordinates are
  // relative to that shelf.
  const rack = (x: number, width: number, rows: number, from: number) =>
    model.put({ x, z: -2.38 }, () =>
      shelves(model, board, [width, height - 0.55, 0.36], rows, (row, wide) => {
        // Neighbouring shelves of a rack are four apart in their seeds, so they do not get the
        // same number.
        goods(model, wide, from + row * 4);
        if (!lit) return;
        // (height - 0.55) / rows is the distance between shelves. In the large shop that is 2.75 /
        // 5 = 0.55, so the strip is 0.5 above its shelf, just under the next one. The lamp sits
        // 0.05 below the strip.
        box(model, { colour: '#fff0d6', glow: ['lamps', 5] }, [0, (height - 0.55) / rows - 0.05, 0.12], [wide, 0.012, 0.02]);
        model.lamp({
          of: 'lamps',
          at: [0, (height - 0.55) / rows - 0.1, 0.14],
          radius: 0.03,
          strength: 0.07,
          colour: bulbColour,
        });
      }),
    );
  // The middle between the second and the third rack is at about x = 0.5, which leaves the place
  // of the window free.
  rack(-3.95, 1.75, 5, seed);
  rack(-1.98, 1.75, 5, seed + 2);
  rack(2.95, 1.75, 5, seed + 5);
  rack(4.6, 1.1, 5, seed + 1);
  // The goods are put inside the counter's own `put`, so they move with the counter. Their y of
  // 1.025 is measured from the counter's foot.
  model.put({ x: 0.9, z: -1.05 }, () => {
    shopCounter(model, 2.7, ...till);
    model.put({ x: -0.85, y: 1.025, z: 0.05 }, () => goods(model, 0.6, seed + 2));
    model.put({ x: -0.1, y: 1.025, z: 0.02 }, () => goods(model, 0.45, seed + 5));
  });
  cardStand(model, [-2.7, 0, -1.1]);
  plant(model, [3.05, 0, -1.5], 0.95, seed + 3);
  // The size 2.2 by 0.3 has the same proportions as the 1100 by 150 of the SVG. Change both
  // together, or the letters are stretched. The picture is 0.01 in front of the back wall, so the
  // two surfaces do not coincide.
  framedPicture(model, [0.5, height - 0.24, -2.59], [2.2, 0.3], banner(frame), board, '#c79b5a');
  model.put({ x: 5.19, z: -1, turn: -90 }, () => framedPicture(model, [0, 1.7, 0], [0.7, 1], poster(seed), board));
  for (const x of [-2.9, -0.95, 1.95, 3.9]) pendantLamp(model, [x, height - 0.02, -0.9], 0.45, shade, 1, 0.85);
  // The string hangs at a fixed 2.5, which suits the small shop's ceiling at 2.7.
  if (size === 'small') stringLights(model, [-5.1, 2.5, -2.1], [5.1, 2.5, -2.1], 22, 0.18);
  return {
    model,
    camera: { from: [-0.2, 1.5, 3.3], toward: [-0.2, 1.36, -2], angle: 70 },
    highSun: [0.38, 0.62, -0.6],
    lowSun: [0.6, 0.45, -0.66],
    hills: 0.05,
    dust: 0.012,
  };
};

/**
 * The large shop's frame colour is nearly as dark as the board behind the letters, so a light
 * colour replaces it. The comparison needs exactly the string in the table: change the frame
 * there, and this must change too.
 */
const banner = (
  colour: string,
): string => `<svg xmlns="http://www.w3.org/2000/svg" width="1100" height="150"><rect width="1100" height="150" fill="#34486e"/>
  <text x="550" y="106" font-family="Pretendard" font-weight="800" font-size="92" letter-spacing="14" text-anchor="middle" fill="${colour === '#3d465c' ? '#f4dfba' : colour}">PILOT SHOP</text></svg>`;
