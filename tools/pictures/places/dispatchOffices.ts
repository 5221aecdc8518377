/** The offices where an airport's own dispatcher hands out missions: a hut, an office and an operations room. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { Model } from '../light/sceneModel.ts';
import { box, rectangle } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { airliner, trainerPlane, twinTurboprop } from '../things/aeroplane.ts';
import {
  bulbColour,
  clock,
  deskLamp,
  headset,
  keyboard,
  laptop,
  monitor,
  mug,
  papers,
  pendantLamp,
  pens,
  radio,
} from '../things/deskware.ts';
import {
  binders,
  cabinet,
  chromeMaterial,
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
  sofa,
  table,
  wood,
} from '../things/furniture.ts';
import { airfieldOutside, room } from '../things/room.ts';
import {
  flightBoard,
  pinBoard,
  poster,
  radarScreenPicture,
  screenMap,
  stripedCarpetTexture,
  wallMap,
} from '../things/wallAndMonitorPictures.ts';

/**
 * Every office below spreads these values into its scene, so a change here alters all three
 * pictures. Both sun vectors have a negative z, which is the side where the back walls and their
 * windows lie.
 */
const light = { highSun: [0.38, 0.62, -0.6], lowSun: [0.6, 0.45, -0.66], hills: 0.05, dust: 0.012 } as const;

/**
 * Each scene function here makes a fresh model and passes it to helpers that add to it, then
 * returns it with the light and a camera. In these coordinates y points up, and z falls from the
 * viewer towards the back wall.
 */
const hut = (): Scene => {
  const model = new Model();
  const boards = { colour: '#a9b3a2', pattern: { kind: 'boards', size: 1.3, strength: 0.7 } } as const;
  const pine = wood('#b08a62');
  // Whatever hangs on or stands against the back wall takes its z from this value, so the wall can
  // move without leaving those things behind. The table, chair and plain numbers do not follow.
  const back = -2.1;
  airfieldOutside(model, 0.3, trainerPlane(palette.teal), false);
  room(model, {
    left: -4.2,
    right: 4.2,
    back,
    front: 3.2,
    height: 2.6,
    wall: boards,
    sides: boards,
    ceiling: { colour: '#c9b493', pattern: { kind: 'boards', size: 1.3, strength: 0.6 } },
    floor: { colour: '#967658', pattern: { kind: 'planks', size: 1.4, strength: 0.8 }, gloss: 0.04, blur: 0.16 },
    frame: satinFinish('#efe4cf'),
    sill: 0.95,
    head: 2.1,
    windows: [
      { x: -2.1, width: 1.5, panes: 2 },
      { x: 1.5, width: 1.9, panes: 3 },
    ],
  });
  model.put({ x: 1.5, z: -1.55 }, () => {
    table(model, pine, [2.3, 0.76, 0.75]);
    // The inner origin is raised to the table's height, so y is 0 for things standing on it.
    // Offsets add up: the radio ends at x 1.5 - 0.9 = 0.6. The 0.76 must stay equal to the height
    // passed to the table.
    model.put({ y: 0.76 }, () => {
      radio(model, [-0.9, 0, -0.14]);
      model.put({ x: 0.1, z: -0.06 }, () => laptop(model, radarScreenPicture()));
      headset(model, [0.56, 0, -0.16]);
      papers(model, [-0.4, 0, 0.1], 14);
      mug(model, [-0.62, 0, 0.18], '#f0e6d2');
      deskLamp(model, [0.96, 0, -0.16], 180, '#c8654f');
      pens(model, [0.74, 0, 0.08]);
    });
  });
  model.put({ x: 2.1, z: -0.62, turn: 200 }, () => officeChair(model, '#7f6a5c'));
  // The picture lies 0.01 in front of the wall so that the two surfaces do not coincide.
  framedPicture(model, [-0.42, 1.55, back + 0.01], [1.05, 0.48], wallMap(), pine, '#c9bd98');
  framedPicture(model, [-3.45, 1.6, back + 0.01], [0.72, 0.48], pinBoard(), pine, '#b58a5c');
  clock(model, [-0.42, 2.15, back + 0.01], 0.13, 9, 10, chromeMaterial);
  model.put({ x: -3.4, z: back + 0.3 }, () => cabinet(model, '#7f9f9a', 3));
  // This plant shares x and z with the cabinet and stands on top of it. It is not nested in the
  // cabinet's placement, so the two have to be moved together.
  plant(model, [-3.4, 1.08, back + 0.3], 0.42, 7, '#e4c38e');
  // The callback fills one shelf at a time. Binders start at the left end and stop 0.3 earlier for
  // each higher row number: with a width of 1, row 1 is filled from -0.5 to 0.2, which leaves a
  // gap on the right.
  model.put({ x: -0.45, z: back + 0.25 }, () =>
    shelves(model, pine, [1.1, 0.95, 0.32], 2, (row, width) => binders(model, -width / 2, width / 2 - row * 0.3, row + 5)),
  );
  plant(model, [3.4, 0, -1.5], 0.95, 4);
  rug(model, [0, 0, 0.1], [2.9, 1.7], stripedCarpetTexture('#7d8a86', ['#e0cfae', '#b8715c']), '#86908a');
  pendantLamp(model, [1.5, 2.58, -0.9], 0.5, palette.amber, 1.2, 1);
  pendantLamp(model, [-2, 2.58, -0.9], 0.5, palette.amber, 1, 1);
  // The camera has to stay inside the room, so its z of 3 is a little less than the front wall's
  // 3.2.
  return { ...light, model, camera: { from: [-0.1, 1.45, 3], toward: [-0.1, 1.28, -2], angle: 68 } };
};

const officeRoom = (): Scene => {
  const model = new Model();
  // The side walls spread this material and then set their own colour. The colour must come after
  // the spread, or the grey of this paint would win; the mottled pattern is kept.
  const paint = { colour: '#b9c2c0', pattern: { kind: 'mottled', size: 2, strength: 0.12 } } as const;
  const beech = wood('#c4a27a');
  const back = -2.5;
  airfieldOutside(model, 0.4, twinTurboprop(palette.navy), true);
  room(model, {
    left: -5.4,
    right: 5.4,
    back,
    front: 3.7,
    height: 2.9,
    wall: paint,
    sides: { ...paint, colour: '#5f7f8a' },
    ceiling: plainFinish('#dcd5c8'),
    floor: { colour: '#8c8f94', pattern: { kind: 'carpet', size: 0.6, strength: 0.5 } },
    frame: satinFinish('#f2ecdf'),
    sill: 0.95,
    head: 2.35,
    windows: [
      { x: -3.2, width: 2.4, panes: 3 },
      { x: 3.3, width: 2.4, panes: 3 },
    ],
  });
  model.put({ x: 2.3, z: -1.3 }, () => {
    desk(model, beech, satinFinish('#5f7f8a'), [2.5, 0.74, 0.85]);
    model.put({ y: 0.74 }, () => {
      model.put({ x: -0.5, z: -0.16, turn: 10 }, () => monitor(model, radarScreenPicture()));
      model.put({ x: 0.2, z: -0.18, turn: -8 }, () => monitor(model, screenMap()));
      keyboard(model, [-0.16, 0, 0.2]);
      headset(model, [0.92, 0, -0.1]);
      papers(model, [0.72, 0, 0.16], -12);
      mug(model, [-0.86, 0, 0.16], '#c8654f');
      pens(model, [1.08, 0, 0.12]);
    });
  });
  model.put({ x: 3, z: -0.3, turn: 208 }, () => officeChair(model, '#3f6d78'));
  framedPicture(model, [0, 1.78, back + 0.01], [2.1, 0.96], wallMap(), beech, '#c9bd98');
  // The four clocks sit at x -0.75, -0.25, 0.25 and 0.75, centred above the map. They share the
  // minute 20 and differ only in the hour, like clocks for different parts of the world.
  for (const [index, hour] of [3, 8, 11, 5].entries())
    clock(model, [-0.75 + index * 0.5, 2.52, back + 0.01], 0.13, hour, 20, mattBlack);
  model.put({ x: -0.6, z: back + 0.28 }, () =>
    shelves(model, beech, [1.5, 1.1, 0.34], 3, (row, width) => binders(model, -width / 2, width / 2 - row * 0.2, row + 2)),
  );
  // `as const` keeps each entry a pair of a number and a string. Without it, x and tone would both
  // have the type `string | number`, and the calls would not compile.
  for (const [x, tone] of [
    [-4.9, '#7f9f9a'],
    [-4.4, '#c4906c'],
    [-3.9, '#7f9f9a'],
  ] as const)
    model.put({ x, z: back + 0.32 }, () => cabinet(model, tone, 3));
  plant(model, [-4.7, 1.08, back + 0.32], 0.5, 7, '#e4c38e');
  plant(model, [-1.75, 0, -1.6], 1.15, 3, '#d9cdb8');
  // The quarter turn lays the poster along the right wall, 0.02 inside its x of 5.4. The picture's
  // own position is therefore given from the turned origin.
  model.put({ x: 5.38, z: -1, turn: -90 }, () => framedPicture(model, [0, 1.7, 0], [0.75, 1.05], poster(2), mattBlack));
  framedPicture(model, [-1.55, 1.62, back + 0.01], [0.62, 0.78], pinBoard(), beech, '#b58a5c');
  framedPicture(model, [1.55, 1.62, back + 0.01], [0.56, 0.78], poster(1), beech, '#9fae8c');
  model.put({ x: -3.1, z: -0.7 }, () => sofa(model, '#b8715c', 1.6));
  // The cushion uses room coordinates although it lies on the sofa, so it needs the same shift
  // whenever the sofa moves.
  cushion(model, [-3.5, 0.45, -0.65], '#e9d3a6', 14);
  rug(model, [-2.2, 0, 0.35], [3, 1.8], stripedCarpetTexture('#6d7a86', ['#e0cfae', '#b8715c', '#5f8a88']), '#7f8890');
  // The panel helper is a constant defined further down. That works because this function runs
  // only after the whole module has loaded. The height must equal the room's height.
  for (const x of [-3, 0, 3]) ceilingPanel(model, x, 2.9, -0.7, 1);
  return { ...light, model, camera: { from: [-0.1, 1.5, 3.5], toward: [-0.1, 1.36, -2], angle: 70 } };
};

const operations = (): Scene => {
  const model = new Model();
  const slate = { colour: '#5c6681', pattern: { kind: 'mottled', size: 2, strength: 0.1 } } as const;
  const back = -3.2;
  airfieldOutside(model, 5, airliner(), false);
  // A window's x is its middle. These two cover -6.15 to -2.45 and 3 to 6.2, which leaves the wall
  // between them free for the screens.
  room(model, {
    left: -6.6,
    right: 6.6,
    back,
    front: 4.4,
    height: 3.5,
    wall: slate,
    sides: slate,
    ceiling: plainFinish('#8d93a3'),
    floor: { colour: '#8f939c', pattern: { kind: 'tiles', size: 1.3, strength: 0.5 }, gloss: 0.07, blur: 0.05 },
    frame: satinFinish('#39435a'),
    sill: 0.5,
    head: 2.9,
    windows: [
      { x: -4.3, width: 3.7, panes: 3 },
      { x: 4.6, width: 3.2, panes: 3 },
    ],
  });
  // A wall of screens that everybody in the room can read.
  const screen = (x: number, y: number, width: number, height: number, picture: string) => {
    // A box is placed by the middle of its base, so lowering it by 0.03 and adding 0.06 to both
    // sizes gives an even border. Its front face is at back + 0.09, and the picture lies 0.002
    // before that; any further back, the case would hide it.
    box(model, mattBlack, [x, y - 0.03, back + 0.05], [width + 0.06, height + 0.06, 0.08], 0.01);
    rectangle(
      model,
      { colour: '#3c5a8c', picture, glow: ['screens', 2.4] },
      [x - width / 2, y, back + 0.092],
      [width, 0, 0],
      [0, height, 0],
    );
    // The glowing picture and this lamp share the group `screens`. The lamp stands half a unit
    // before the wall and points into the room, slightly downwards. Its strength is the same for
    // every screen, whatever the size.
    model.lamp({
      of: 'screens',
      at: [x, y + height / 2, back + 0.5],
      radius: 0.3,
      strength: 0.5,
      colour: '#b9d2ff',
      toward: [0, -0.1, 1],
    });
  };
  // The y passed here is the lower edge. The big screen covers 1.5 to 2.92 and the two small ones
  // 0.72 to 1.42, so with their borders the rows stay 0.02 apart. Together the small ones are
  // nearly as wide as the big one.
  screen(0.35, 1.5, 3.1, 1.42, screenMap());
  screen(-0.45, 0.72, 1.45, 0.7, flightBoard());
  screen(1.13, 0.72, 1.45, 0.7, radarScreenPicture());
  // Both desks carry the same things and are turned by opposite angles. Everything inside the
  // placement turns with its desk; the chairs below do not, so they are placed separately.
  for (const [x, turn] of [
    [-2.4, 12],
    [3.1, -12],
  ] as const)
    model.put({ x, z: -1.1, turn }, () => {
      desk(model, wood('#b08d6a'), satinFinish('#3d4a60'), [2.3, 0.74, 0.85]);
      model.put({ y: 0.74 }, () => {
        model.put({ x: -0.42, z: -0.16, turn: 10 }, () => monitor(model, flightBoard(), 0.6));
        model.put({ x: 0.3, z: -0.16, turn: -10 }, () => monitor(model, radarScreenPicture(), 0.6));
        keyboard(model, [-0.05, 0, 0.2]);
        headset(model, [0.94, 0, -0.06]);
        mug(model, [-0.78, 0, 0.18], '#e8a77e');
        papers(model, [0.66, 0, 0.18], -12);
      });
    });
  model.put({ x: 3.6, z: 0, turn: 200 }, () => officeChair(model, '#8a5f4c'));
  model.put({ x: -2.9, z: 0, turn: 160 }, () => officeChair(model, '#8a5f4c'));
  // With steps of 0.72 the clocks run from -0.75 to 1.41. Their middle is 0.33, almost that of the
  // big screen below them.
  for (const [index, hour] of [3, 8, 11, 5].entries())
    clock(model, [-0.75 + index * 0.72, 3.2, back + 0.01], 0.13, hour, 20, chromeMaterial);
  plant(model, [-6, 0, -2.5], 1.6, 3, '#d9cdb8');
  plant(model, [2.45, 0, -2.7], 1.3, 8, '#d9cdb8');
  for (const x of [-4, 0, 4]) ceilingPanel(model, x, 3.5, -0.8, 1.1);
  return { ...light, model, camera: { from: [0, 1.6, 4.2], toward: [0, 1.62, -2], angle: 72 } };
};

/** A flat lamp let into the ceiling. */
const ceilingPanel = (model: Model, x: number, height: number, z: number, strength: number): void => {
  // The panel is 0.03 thick and starts that far below the given height, so its upper side meets
  // the ceiling.
  box(model, { colour: '#fff0d6', glow: ['lamps', 5] }, [x, height - 0.03, z], [1.2, 0.03, 0.3]);
  // Two lamps spread the light along the panel, and hang below it so that it does not block them.
  // The strength counts for each lamp, so a panel gives twice the value passed.
  for (const side of [-0.4, 0.4])
    model.lamp({ of: 'lamps', at: [x + side, height - 0.2, z], radius: 0.12, strength, colour: bulbColour });
};

/**
 * The keys are the size names by which the list of drawings looks up an office. The values are
 * functions, so no scene is built until a drawing asks for it.
 */
export const dispatchOffices = { small: hut, medium: officeRoom, large: operations };
