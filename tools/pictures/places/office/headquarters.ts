/** The third office: a large room high above the apron, with windows from wall to wall. */

import type { Camera, Scene } from '../../light/sceneAndCamera.ts';
import { type Material, Model } from '../../light/sceneModel.ts';
import { box } from '../../light/sceneShapes.ts';
import { palette } from '../../palette.ts';
import { aeroplane, airliner, businessJet, twinTurboprop } from '../../things/aeroplane.ts';
import { apron, groundLamp, lampPost } from '../../things/airfield.ts';
import { controlTower, hangar } from '../../things/buildings.ts';
import {
  bulbColour,
  deskLamp,
  floorLamp,
  globe,
  headset,
  keyboard,
  modelPlane,
  monitor,
  mug,
  papers,
  pens,
} from '../../things/deskware.ts';
import {
  armchair,
  binders,
  books,
  cushion,
  desk,
  framedPicture,
  mattBlack,
  officeChair,
  plainFinish,
  plant,
  rug,
  satinFinish,
  shelves,
  sideboard,
  sofa,
  table,
  wood,
} from '../../things/furniture.ts';
import { asphalt, grass } from '../../things/materials.ts';
import { tree } from '../../things/plants.ts';
import { windowWall } from '../../things/room.ts';
import { flightBoard, poster, radarScreenPicture, screenMap, stripedCarpetTexture } from '../../things/wallAndMonitorPictures.ts';
import { playerDesk } from './playerDesk.ts';

/**
 * The room is 14 wide and 7.2 deep, and its middle is at z = 0.8. As floor, ceiling and front wall
 * are centred on x = 0, left and right must stay opposite numbers. Furniture with fixed
 * coordinates has to be moved by hand when a limit changes.
 */
const [left, right, back, front, height] = [-7, 7, -2.8, 4.4, 3.2];
const walnut = wood('#7b5b47');
const ash = wood('#c2a27e');
const brass: Material = { colour: '#c79b5a', gloss: 0.25, blur: 0.2 };
const navy: Material = { colour: '#3c4b6b', pattern: { kind: 'mottled', size: 2, strength: 0.1 } };

/** The apron with several aircraft, seven metres below the office. */
export const apronBelow = (model: Model): void =>
  model.put({ y: -7, isOutdoors: true }, () => {
    // Heights in this group count from the ground, which is at -7 in the room's coordinates. The
    // grass starts at z = -10, well beyond the window wall at -2.8, and runs to -2990.
    box(model, grass, [0, -1, -1500], [8000, 1, 2980]);
    apron(model, [0, 0, -60], 260, 100);
    // The runway's top is 3 cm above the grass, as it starts at -0.2 and is 0.23 tall. It covers z
    // from -170 to -210, and the two rows of lamps stand 2 outside these edges.
    box(model, asphalt, [0, -0.2, -190], [1200, 0.23, 40]);
    for (let x = -300; x <= 300; x += 24) for (const z of [-168, -212]) groundLamp(model, [x, 0, z], '#fff0cf');
    // The aircraft do not set isOutdoors themselves, since the group around them carries it.
    model.put({ x: -15, z: -58, turn: 66 }, () => aeroplane(model, airliner()));
    model.put({ x: 19, z: -44, turn: 40 }, () => aeroplane(model, businessJet(palette.coral)));
    model.put({ x: 43, z: -84, turn: -24 }, () =>
      hangar(model, { width: 34, depth: 24, height: 13, colour: '#8fa0a8', roof: '#66586a', open: 0.7 }),
    );
    controlTower(model, [-62, 0, -140], 34);
    for (const x of [-34, 4, 40]) lampPost(model, [x, 0, -104], 15, 300);
    // Depth and height vary by remainders of the index, so the row is the same on every run. For
    // index 1 the tree is at x = -307 and z = -300 - 11 = -311, and it is 14 + 3 = 17 tall.
    for (let index = 0; index < 30; index++)
      tree(model, [-330 + index * 23, 0, -300 - ((index * 71) % 60)], 14 + ((index * 31) % 7), index, 5);
  });

/**
 * The shell is made from the limits above, with inner wall faces exactly on them. Floor and walls
 * meet at y = 0, and the ceiling overhangs by 0.5 all round to cover the walls' tops.
 */
const shell = (model: Model): void => {
  const floor: Material = { colour: '#a89a8b', pattern: { kind: 'tiles', size: 1.2, strength: 0.5 }, gloss: 0.06, blur: 0.06 };
  const [width, depth, middle] = [right - left, front - back, (front + back) / 2];
  box(model, floor, [0, -0.1, middle], [width, 0.1, depth]);
  box(model, plainFinish('#d9d0c2'), [0, height, middle], [width + 1, 0.1, depth + 1]);
  // There is a slat every 14 / 34, about 0.41, which leaves some 0.34 open between them. Their
  // lower edge is at 3.06, just above the light strips, which end at 3.05.
  for (let slat = 0; slat < 34; slat++)
    box(model, { ...ash, gloss: 0 }, [left + (slat + 0.5) * (width / 34), height - 0.14, middle], [0.07, 0.13, depth]);
  for (const x of [left - 0.08, right + 0.08]) box(model, navy, [x, 0, middle], [0.16, height, depth]);
  box(model, navy, [0, 0, front + 0.1], [width, height, 0.2]);
  // The windows are 4.2 wide with centres 4.55 apart, so a pier of 0.35 remains between them and
  // at both ends of the wall. Wider windows or a narrower room use up these piers first.
  const windows = [-4.55, 0, 4.55].map((x) => ({ x, width: 4.2, panes: 3 }));
  windowWall(model, navy, satinFinish('#40485a'), { left, right, height, z: back, sill: 0.16, head: 2.86, windows });
  // A strip consists of two things: a glowing box that can be seen and three lamps 0.16 below its
  // lower side, spread along its length of 3. Both carry the name 'lamps', so keep the name the
  // same in both places.
  for (const x of [-4.4, 0, 4.4]) {
    box(model, { colour: '#fff0d6', glow: ['lamps', 6] }, [x, height - 0.2, -0.4], [0.08, 0.05, 3]);
    for (const z of [-1.4, -0.4, 0.6])
      model.lamp({ of: 'lamps', at: [x, height - 0.36, z], radius: 0.1, strength: 0.7, colour: bulbColour });
  }
};

const hr = (model: Model): void => {
  model.put({ x: -4.6, z: -1.35 }, () => sofa(model, '#8a5f4c', 2.5));
  // Sofa and cushions do not share a group. Shift the sofa and both cushions need the same shift.
  cushion(model, [-5.4, 0.45, -1.3], '#d9c29a', 16);
  cushion(model, [-3.8, 0.45, -1.28], '#4f7f86', -14);
  model.put({ x: -6.1, z: 0.3, turn: 64 }, () => armchair(model, '#4f6f78'));
  // Table, mug and plant use the same height of 0.36, so a taller table needs all three changed.
  model.put({ x: -4.5, z: 0.1 }, () => {
    table(model, walnut, [1.2, 0.36, 0.62], brass);
    books(model, -0.4, -0.26, 0.05, 3);
    mug(model, [0.34, 0.36, 0.04], '#f0e6d2', 0.85);
    plant(model, [0.02, 0.36, -0.04], 0.26, 4, '#e4c38e');
  });
  rug(model, [-4.6, 0, 0], [3.8, 2.5], stripedCarpetTexture('#6d7a86', ['#e0cfae', '#b98a72', '#4f7f86']), '#7f8890');
  floorLamp(model, [-6.35, 0, -1.9], 1.75);
  // The shelves stand in front of the pier between the left and the middle window, whose centre is
  // x = -2.275. Being 1.05 wide, they also cover a little of the glass on both sides.
  model.put({ x: -2.25, z: back + 0.4 }, () =>
    shelves(model, walnut, [1.05, 1.95, 0.32], 5, (row, width) => {
      // Rows 1 and 3 are left for the books. Their right end moves in by 0.1 per row number, so
      // row 1 stops 0.1 short and row 3 stops 0.3 short.
      if (row === 0) binders(model, -width / 2, width / 2, 6);
      else if (row === 2) modelPlane(model, [0, 0, 0], businessJet(), 0.4, 60);
      else if (row === 4) modelPlane(model, [0.1, 0, 0], twinTurboprop(palette.coral), 0.36, 118);
      else books(model, -width / 2, width / 2 - row * 0.1, 0.25, row + 8);
    }),
  );
};

/**
 * This is the default filling for the middle of the room. The picture at the player's desk leaves
 * it out, because that desk takes the same place.
 */
const middleOfRoom = (model: Model): void => {
  model.put({ x: 0.3, z: -1.5 }, () => {
    sideboard(model, walnut, [2, 0.66, 0.44], 4, ash);
    globe(model, [-0.76, 0.66, 0], 0.14);
    modelPlane(model, [0.05, 0.66, 0.02], airliner(), 0.62, 66);
    box(model, satinFinish('#31394a'), [0.76, 0.66, -0.02], [0.26, 0.34, 0.26], 0.03);
    mug(model, [0.76, 0.68, 0.13], '#f0e6d2', 0.8);
  });
  plant(model, [2.15, 0, -2.15], 1.7, 6, '#d9cdb8');
};

const dispatcher = (model: Model): void => {
  model.put({ x: 4.75, z: -1.1 }, () => {
    desk(model, walnut, satinFinish('#3d4a60'), [2.6, 0.74, 0.85]);
    // The things on the desk are lifted by its height of 0.74. The outer monitors are 8 cm nearer
    // than the middle one and turned inwards by 16 degrees, so the three form a shallow arc.
    model.put({ y: 0.74 }, () => {
      model.put({ x: -0.72, z: -0.14, turn: 16 }, () => monitor(model, radarScreenPicture(), 0.62));
      model.put({ x: 0, z: -0.22 }, () => monitor(model, screenMap(), 0.7));
      model.put({ x: 0.72, z: -0.14, turn: -16 }, () => monitor(model, flightBoard(), 0.62));
      keyboard(model, [0, 0, 0.2]);
      deskLamp(model, [-1.14, 0, -0.1], 0, '#c79b5a');
      headset(model, [1.12, 0, 0]);
      papers(model, [-0.62, 0, 0.22], 12);
      mug(model, [0.52, 0, 0.22], '#e8a77e');
      pens(model, [1.14, 0, 0.22]);
    });
  });
  // The chair is not part of the desk's group. Its x and z are room coordinates and must be
  // adjusted when the desk moves.
  model.put({ x: 5.35, z: -0.05, turn: 208 }, () => officeChair(model, '#8a5f4c'));
};

/**
 * The view outside, the shell, the sofa corner and the dispatcher's desk are in every picture of
 * this office. Only the part between the last two can be exchanged.
 */
const interior = (furnish: (model: Model) => void = middleOfRoom): Model => {
  const model = new Model();
  apronBelow(model);
  shell(model);
  hr(model);
  furnish(model);
  dispatcher(model);
  // A turn of -90 makes the picture's front face left, into the room. Its own z of 0.01 then
  // becomes 1 cm of distance from the right wall.
  model.put({ x: right, z: -1, turn: -90 }, () =>
    framedPicture(model, [0, 1.7, 0.01], [0.8, 1.15], poster(0), mattBlack, '#b98a78'),
  );
  return model;
};

/**
 * The spread in view gives all pictures of this office the same suns, hills and dust.
 */
const light = { highSun: [0.42, 0.66, -0.55], lowSun: [0.62, 0.34, -0.72], hills: 0.05, dust: 0.012 } as const;
/**
 * Leaving out the model builds a complete new room for that call, so a scene can be changed
 * without touching another.
 */
const view = (camera: Camera, model = interior()): Scene => ({ model, camera, ...light });

/**
 * This camera has two uses that must agree: it is the scene's camera, and playerDesk works out the
 * cup's position from it.
 */
const atDesk: Camera = { from: [0.1, 1.36, 0.3], toward: [0.1, 1, -1.4], angle: 58 };

/**
 * Each entry is a function that builds its scene on demand. The cameras of the first three stand
 * inside the room, the office one at z = 4.2, just in front of the wall at 4.4.
 */
export const headquarters = {
  office: () => view({ from: [0.1, 1.5, 4.2], toward: [0.1, 1.42, -2], angle: 74 }),
  hr: () => view({ from: [-3.6, 1.45, 3.1], toward: [-3.9, 1.25, -2], angle: 68 }),
  dispatcher: () => view({ from: [3.9, 1.45, 2.9], toward: [3.8, 1.25, -2], angle: 68 }),
  // Here the rim is at 420 / 1672, about 0.25 of the width, and 632 / 941, about 0.67 of the
  // height, lower and further left than in the brick house. The desk's middle is at z = 0.3 - 1.56
  // = -1.26.
  myinfo: () =>
    view(
      atDesk,
      interior((model) =>
        playerDesk(model, {
          camera: atDesk,
          top: walnut,
          body: satinFinish('#3d4a60'),
          cup: [420 / 1672, 632 / 941, 0.74],
          cupColour: '#f0e6d2',
          plane: airliner(),
          distance: 1.56,
          laptopAt: 0.1,
          photoAt: 0.34,
        }),
      ),
    ),
};
