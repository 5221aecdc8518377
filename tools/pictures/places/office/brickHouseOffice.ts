/** The second office: a room of its own in a brick house on the apron. */

import type { Camera, Scene } from '../../light/sceneAndCamera.ts';
import { type Material, Model } from '../../light/sceneModel.ts';
import { box } from '../../light/sceneShapes.ts';
import { palette } from '../../palette.ts';
import { twinTurboprop } from '../../things/aeroplane.ts';
import {
  clock,
  deskLamp,
  floorLamp,
  globe,
  headset,
  keyboard,
  modelPlane,
  monitor,
  mug,
  papers,
  pendantLamp,
  pens,
} from '../../things/deskware.ts';
import {
  binders,
  books,
  cabinet,
  chromeMaterial,
  curtain,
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
import { airfieldOutside, windowWall } from '../../things/room.ts';
import { flightBoard, poster, radarScreenPicture, stripedCarpetTexture, wallMap } from '../../things/wallAndMonitorPictures.ts';
import { playerDesk } from './playerDesk.ts';

/**
 * The shell is built from these limits: 11.2 wide, 6.2 deep, with its middle at z = 0.8. Left and
 * right must stay mirror images, because floor, ceiling and front wall are centred on x = 0. Most
 * furniture has fixed coordinates and does not follow a change here.
 */
const [left, right, back, front, height] = [-5.6, 5.6, -2.3, 3.9, 2.85];
const oak = wood('#b98d62');
const walnut = wood('#7d5540');
const brick: Material = { colour: '#9c8073', pattern: { kind: 'bricks', size: 1, strength: 0.6 } };
const plaster: Material = { colour: '#d8cbb6', pattern: { kind: 'mottled', size: 2, strength: 0.12 } };

const shell = (model: Model): void => {
  const floor: Material = { colour: '#a0846a', pattern: { kind: 'planks', size: 1.5, strength: 0.7 }, gloss: 0.05, blur: 0.14 };
  const [width, depth, middle] = [right - left, front - back, (front + back) / 2];
  // The floor's top is at y = 0, so furniture placed without a y stands on it.
  box(model, floor, [0, -0.1, middle], [width, 0.1, depth]);
  // The ceiling is wider and deeper than the room by 0.5 on every side, which covers the tops of
  // the side and front walls standing outside the limits.
  box(model, plainFinish('#e3d9c8'), [0, height, middle], [width + 1, 0.1, depth + 1]);
  // The width is split into five strips of 2.24 with a beam in the middle of each, the first at x
  // = -4.48. A beam is 0.17 tall but starts 0.16 below the ceiling, so it reaches 1 cm into it and
  // leaves no gap.
  for (let beam = 0; beam < 5; beam++)
    box(model, { ...walnut, gloss: 0 }, [left + (beam + 0.5) * (width / 5), height - 0.16, middle], [0.16, 0.17, depth]);
  // The walls are shifted outwards by half their thickness, so their inner faces lie exactly on
  // left and right. The front wall does the same with 0.1 of its 0.2.
  for (const x of [left - 0.08, right + 0.08]) box(model, plaster, [x, 0, middle], [0.16, height, depth]);
  box(model, plaster, [0, 0, front + 0.1], [width, height, 0.2]);
  // This list sets both the openings in the wall and the places of the curtains. The windows cover
  // -4.5 to -2.5, -1.15 to 1.45 and 3 to 4.8. The shelves and the wall map use the gaps between
  // them, so check those when a window is moved or widened.
  const windows = [
    { x: -3.5, width: 2, panes: 2 },
    { x: 0.15, width: 2.6, panes: 3 },
    { x: 3.9, width: 1.8, panes: 2 },
  ];
  windowWall(model, brick, satinFinish('#e9e0cf'), { left, right, height, z: back, sill: 0.92, head: 2.32, windows });
  box(model, walnut, [0, 0, back + 0.015], [width, 0.12, 0.03], 0.008);
  // Curtains go 0.1 beyond either edge of a window. For the middle one, 2.6 wide at x = 0.15, that
  // is -1.25 and 1.55.
  for (const { x, width: wide } of windows)
    for (const side of [-1, 1]) curtain(model, [x + side * (wide / 2 + 0.1), 2.5, back + 0.1], 0.36, 2.4, '#c9beaa');
};

const hr = (model: Model): void => {
  model.put({ x: -3.5, z: -1.55 }, () => sofa(model, '#5f8a88', 2));
  // The cushions are placed in room coordinates and not in the sofa's group, so they have to be
  // moved together with it.
  cushion(model, [-4.1, 0.45, -1.5], '#e9c58c', 16);
  cushion(model, [-2.95, 0.45, -1.48], '#c4765e', -14);
  model.put({ x: -3.4, z: -0.45 }, () => {
    table(model, oak, [0.95, 0.38, 0.5], mattBlack);
    books(model, -0.32, -0.2, 0.04, 5);
    mug(model, [0.2, 0.38, 0.02], '#f0e6d2', 0.8);
    papers(model, [-0.15, 0.38, 0.02], 12, 3);
  });
  rug(model, [-3.4, 0, -0.4], [2.9, 1.9], stripedCarpetTexture('#8d7f92', ['#e6d3ae', '#c98a72', '#5f8a88']), '#9c8c92');
  floorLamp(model, [-4.95, 0, -1.75]);
  // The shelves hand the callback a row number and a width, and it fills that row in the row's own
  // coordinates. Five rows are asked for.
  model.put({ x: -1.83, z: back + 0.36 }, () =>
    shelves(model, walnut, [0.96, 2.1, 0.3], 5, (row, width) => {
      // Rows 1 and 2 fall through to the books, which stop short of the right end by 0.12 per row
      // number: 0.12 in row 1 and 0.24 in row 2. The row number also varies the last argument, 4
      // and then 5.
      if (row === 0) binders(model, -width / 2, width / 2, 4);
      else if (row === 3) modelPlane(model, [0, 0, 0], twinTurboprop(palette.coral), 0.36, 62);
      else if (row === 4) plant(model, [0.1, 0, 0], 0.3, 9, '#e4c38e');
      else books(model, -width / 2, width / 2 - row * 0.12, 0.27, row + 3);
    }),
  );
};

/**
 * This is what fills the middle of the room unless the caller of interior brings something else.
 * The sideboard is 0.8 tall and so stays below the window sill at 0.92.
 */
const meeting = (model: Model): void => {
  model.put({ x: 0.2, z: -1.85 }, () => {
    sideboard(model, oak, [1.9, 0.8, 0.42], 4, satinFinish('#7f9f9a'));
    globe(model, [-0.7, 0.8, 0], 0.12);
    mug(model, [0.1, 0.8, 0.05], '#c4765e', 0.9);
    mug(model, [0.24, 0.8, -0.03], '#f0e6d2', 0.9);
    box(model, satinFinish('#3f4a5c'), [0.66, 0.8, -0.02], [0.24, 0.32, 0.26], 0.03);
    // The plate reaches to z = 0.17 while the dark box ends at 0.11, so 6 cm of chrome stick out
    // in front.
    box(model, chromeMaterial, [0.66, 0.81, 0.12], [0.18, 0.014, 0.1], 0.005);
  });
  plant(model, [1.62, 0, -1.85], 1.15, 6);
};

const dispatcher = (model: Model): void => {
  model.put({ x: 3.75, z: -1.4 }, () => {
    desk(model, oak, satinFinish('#3f5570'), [2.1, 0.74, 0.8]);
    // The lift of 0.74 equals the height of the desk, so y = 0 in here is the desk top. The two
    // monitors are turned by 8 degrees in opposite directions, towards the place between them.
    model.put({ y: 0.74 }, () => {
      model.put({ x: -0.42, z: -0.18, turn: 8 }, () => monitor(model, radarScreenPicture()));
      model.put({ x: 0.26, z: -0.18, turn: -8 }, () => monitor(model, flightBoard()));
      keyboard(model, [-0.1, 0, 0.18]);
      deskLamp(model, [-0.88, 0, -0.16], 0, '#c4765e');
      headset(model, [0.84, 0, -0.18]);
      papers(model, [0.66, 0, 0.16], -10);
      mug(model, [-0.62, 0, 0.2], '#f0e6d2');
      pens(model, [0.72, 0, -0.26]);
    });
  });
  // The chair is in room coordinates, outside the desk's group, so moving the desk leaves it
  // behind.
  model.put({ x: 4.35, z: -0.45, turn: 214 }, () => officeChair(model, '#b8715c'));
  model.put({ x: 5.25, z: -1.9 }, () => cabinet(model, '#7f9f9a', 3));
  // The picture hangs 1 cm in front of the wall plane, which keeps the two surfaces from
  // coinciding.
  framedPicture(model, [2.22, 1.6, back + 0.01], [0.88, 0.41], wallMap(), walnut, '#c9bd98');
  // The clocks are at x = 1.92, 2.22 and 2.52, so the middle one is straight above the centre of
  // the map.
  for (const [index, hour] of [3, 8, 11].entries())
    clock(model, [1.92 + index * 0.3, 2.14, back + 0.01], 0.11, hour, 50, chromeMaterial);
};

/**
 * Every call builds a fresh model, and furnish gets it after the shell and the sofa corner are in
 * place. Whatever it adds replaces the meeting furniture, so it can use the middle of the room
 * without running into the sideboard.
 */
const interior = (furnish: (model: Model) => void = meeting): Model => {
  const model = new Model();
  airfieldOutside(model, 0.4, twinTurboprop(), true);
  shell(model);
  hr(model);
  furnish(model);
  dispatcher(model);
  framedPicture(model, [-5.05, 1.6, back + 0.01], [0.46, 0.66], poster(1), walnut, '#9fae8c');
  framedPicture(model, [5.28, 1.7, back + 0.01], [0.5, 0.7], poster(2), walnut, '#b98a5c');
  for (const x of [-3.4, 0.2, 3.8])
    pendantLamp(model, [x, height - 0.05, -0.6], 0.55, x === 0.2 ? palette.teal : '#d8a25c', 1.2, 1.1);
  return model;
};

const light = { highSun: [0.38, 0.62, -0.6], lowSun: [0.6, 0.45, -0.66], hills: 0.05, dust: 0.015 } as const;
/**
 * The default is evaluated anew on each call that leaves the model out, so no two scenes share a
 * model.
 */
const view = (camera: Camera, model = interior()): Scene => ({ model, camera, ...light });

/**
 * The same camera takes the picture and tells playerDesk where to put the cup. With two different
 * cameras the cup would miss its place in the picture.
 */
const atDesk: Camera = { from: [0.15, 1.34, 0.75], toward: [0.15, 0.97, -0.95], angle: 58 };

/**
 * The entries are functions, so a room is built when its picture is asked for and not when the
 * module loads.
 */
export const brickHouseOffice = {
  office: () => view({ from: [0.1, 1.45, 3.7], toward: [0.1, 1.3, -2], angle: 70 }),
  hr: () => view({ from: [-2.5, 1.4, 2.6], toward: [-2.7, 1.2, -2], angle: 66 }),
  dispatcher: () => view({ from: [2.9, 1.4, 2.6], toward: [2.9, 1.2, -2], angle: 66 }),
  // The cup's place is given as pixels over the picture size: 980 / 1672 is about 0.59 of the
  // width and 560 / 941 about 0.6 of the height. It stands at 0.74, on the desk top. The desk's
  // middle ends up at z = 0.75 - 1.68 = -0.93.
  myinfo: () =>
    view(
      atDesk,
      interior((model) =>
        playerDesk(model, {
          camera: atDesk,
          top: oak,
          body: satinFinish('#7f9f9a'),
          cup: [980 / 1672, 560 / 941, 0.74],
          cupColour: '#e9dfcd',
          plane: twinTurboprop(),
          distance: 1.68,
          laptopAt: -0.24,
          photoAt: 0.3,
        }),
      ),
    ),
};
