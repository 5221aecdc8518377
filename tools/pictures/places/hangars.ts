/** Hangars from inside. Open doors show the hour and the weather. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { type Material, Model, type Point } from '../light/sceneModel.ts';
import { ball, box, lathedShape, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { aeroplane, airliner, businessJet, trainerPlane, twinTurboprop } from '../things/aeroplane.ts';
import { apron, lampPost, trafficCone } from '../things/airfield.ts';
import { controlTower } from '../things/buildings.ts';
import { bulbColour } from '../things/deskware.ts';
import { satinFinish, wood } from '../things/furniture.ts';
import { grass, ribbedMetal } from '../things/materials.ts';
import { fir, tree } from '../things/plants.ts';
import {
  barrel,
  crate,
  engineStand,
  extinguisher,
  hoist,
  lockers,
  stepladder,
  toolChest,
  tyres,
  workbench,
} from '../things/workshop.ts';

/**
 * The measurements from which `hangarBuilding` derives walls, roof, frames, lamps and doorway. The
 * hall is centred on x 0 and runs from z 0 behind the viewer to z -depth at the door. Both ends of
 * the door must lie within half the width on either side, or the wall pieces beside it would get
 * negative widths.
 */
interface HangarDesign {
  readonly width: number;
  readonly depth: number;
  /**
   * Height of the ridge. Eaves, door and lamp size are all fractions of it.
   */
  readonly height: number;
  readonly wall: Material;
  readonly beams: Material;
  readonly floor: Material;
  /** Where the door begins and ends, from left to right. */
  readonly door: readonly [number, number];
  /** The material of the door, if it is closed. */
  readonly closedDoor?: Material;
  /**
   * Strength of a single lamp. Three hang from each inner frame, so a deeper hall also becomes
   * brighter: depth 24 gives 15 lamps, depth 62 gives 45.
   */
  readonly lampStrength: number;
}

/** Adds a closed door: two leaves under a rail, each braced by a cross. */
const slidingDoor = (
  model: Model,
  leaf: Material,
  frame: Material,
  [from, to]: readonly [number, number],
  high: number,
  z: number,
) => {
  // The width of one leaf, half the doorway. For a door from -5.2 to 5.2 the leaves cover -5.2 to
  // 0 and 0 to 5.2.
  const width = (to - from) / 2;
  box(model, frame, [(from + to) / 2, high - 0.04, z + 0.1], [width * 2 + 1, 0.12, 0.12], 0.01);
  for (const side of [0, 1]) {
    const [left, right] = [from + side * width, from + (side + 1) * width];
    box(model, leaf, [(left + right) / 2, 0, z], [right - left, high, 0.08]);
    // Posts and crossbars stand out 0.035 beyond the leaf's surface, so they are not buried in it.
    for (const x of [left + 0.1, right - 0.1]) box(model, frame, [x, 0.03, z + 0.05], [0.18, high - 0.05, 0.05], 0.01);
    for (const up of [0.03, high / 2, high - 0.22])
      box(model, frame, [(left + right) / 2, up, z + 0.05], [right - left, 0.18, 0.05], 0.01);
    // Each leaf gets one slanting bar in its lower half and one in its upper half. They rise to
    // the right on the left leaf and to the left on the right leaf, so the door is symmetrical.
    for (const [low, top] of [
      [0.15, high / 2],
      [high / 2, high - 0.15],
    ] as const)
      tube(
        model,
        frame,
        [
          [side ? right : left, low, z + 0.06],
          [side ? left : right, top, z + 0.06],
        ],
        0.06,
        4,
      );
  }
};

/** Adds the building. Its door is at the back, and the viewer stands inside at the front. */
export const hangarBuilding = (
  model: Model,
  { width, depth, height, wall, beams, floor, door, closedDoor, lampStrength }: HangarDesign,
): void => {
  const [from, to] = door;
  // The roof starts at 78 per cent of the ridge height. For a height of 10.5 the eaves are at
  // 8.19, and the door's upper edge, at nine tenths of that, is at about 7.37.
  const eaves = height * 0.78;
  box(model, floor, [0, -0.2, -depth / 2], [width, 0.2, depth]);
  // The walls are shifted outwards by half their thickness, so the clear width inside is exactly
  // the width of the design.
  for (const side of [-1, 1]) box(model, wall, [side * (width / 2 + 0.1), 0, -depth / 2], [0.2, height, depth]);
  box(model, wall, [0, 0, 0.1], [width, height, 0.2]);
  const head = eaves * 0.9;
  // Three pieces leave the doorway free: one on each side and one above. With a width of 15 and a
  // door starting at -5.2, the left piece is 2.3 wide and centred at -6.35.
  box(model, wall, [(-width / 2 + from) / 2, 0, -depth - 0.1], [from + width / 2, height, 0.2]);
  box(model, wall, [(width / 2 + to) / 2, 0, -depth - 0.1], [width / 2 - to, height, 0.2]);
  box(model, wall, [(from + to) / 2, head, -depth - 0.1], [to - from, height - head, 0.2]);
  // A hangar has either leaves or an opening, never both. The opening lies 0.02 beyond the outer
  // face of the back wall and ends at the same height as the piece above the door.
  if (closedDoor) slidingDoor(model, closedDoor, beams, [from, to], head, -depth);
  else model.opening({ corner: [from, 0.02, -depth - 0.22], across: [to - from, 0, 0], up: [0, head - 0.02, 0] });
  // The two halves of the roof.
  const slope = (height - eaves) / (width / 2);
  for (const side of [-1, 1]) {
    // `roll` takes degrees, hence the conversion. A hall 30 wide and 10.5 high has a slope of
    // 0.154, a lean of about 8.8 degrees.
    const lean = (Math.atan(slope) * 180) / Math.PI;
    // Each half is centred a quarter of the width from the middle. Dividing by the cosine turns
    // the flat distance into the length along the slope, about 15.18 instead of 15; the extra 0.3
    // and 0.4 let the roof overlap the ridge and the end walls.
    model.put({ x: (side * width) / 4, y: (eaves + height) / 2 + 0.1, z: -depth / 2, roll: -side * lean }, () =>
      box(model, wall, [0, 0, 0], [width / 2 / Math.cos(Math.atan(slope)) + 0.3, 0.12, depth + 0.4]),
    );
  }
  // This counts the gaps, so the loop makes one frame more. Depth 24 gives 6 gaps of 3.9 and 7
  // frames from z -0.3 to -23.7. The depth must be at least 2, because zero gaps would make the
  // division below fail.
  const frames = Math.round(depth / 4);
  for (let frame = 0; frame <= frames; frame++) {
    const z = -0.3 - (frame * (depth - 0.6)) / frames;
    const at = (x: number, up: number): Point => [x, up, z];
    for (const side of [-1, 1]) {
      tube(model, beams, [at(side * (width / 2 - 0.12), 0), at(side * (width / 2 - 0.12), eaves - 0.1)], width * 0.006 + 0.03, 6);
      tube(model, beams, [at(side * (width / 2), eaves - 0.08), at(0, height - 0.1)], width * 0.005 + 0.03, 6);
    }
    tube(model, beams, [at(-width / 2, eaves - 0.1), at(width / 2, eaves - 0.1)], width * 0.004 + 0.03, 6);
    // Six pairs of struts zigzag between the tie beam and the rafters. Dividing by 3.2 rather than
    // 3 ends them just short of the walls, at 14.06 in a hall whose half width is 15.
    for (let brace = -3; brace < 3; brace++) {
      const x = (brace / 3.2) * (width / 2);
      const next = ((brace + 1) / 3.2) * (width / 2);
      // Height of the rafter at a given x, less a little so that the strut ends inside it. The
      // absolute value makes both sides of the roof alike.
      const top = (place: number): number => height - 0.12 - Math.abs(place) * slope;
      tube(
        model,
        beams,
        [at(x, eaves - 0.1), at((x + next) / 2, top((x + next) / 2)), at(next, eaves - 0.1)],
        width * 0.002 + 0.02,
        5,
      );
    }
    // The first and last frames stand against the end walls and get no lamps. Anything that every
    // frame needs must come before this line.
    if (frame === 0 || frame === frames) continue;
    for (const x of [-0.28, 0, 0.28]) hangarLamp(model, at(x * width, eaves - 0.35), height * 0.045, lampStrength);
  }
};

const hangarLamp = (model: Model, [x, y, z]: Point, size: number, strength: number): void => {
  // The outline runs from the wide rim at the bottom to a point on the axis at the top, which
  // makes a shade open downwards.
  lathedShape(
    model,
    satinFinish('#4a5568'),
    [x, y, z],
    [
      [size, 0],
      [size * 0.3, size * 0.8],
      [size * 0.1, size],
      [0, size * 1.05],
    ],
    14,
  );
  ball(model, { colour: '#fff0d6', glow: ['lamps', 8] }, [x, y + size * 0.1, z], size * 0.42, 7);
  // The light source hangs fully below the rim: its top is at y - 0.1 × size. Higher up, the shade
  // would catch part of its light.
  model.lamp({ of: 'lamps', at: [x, y - size * 0.6, z], radius: size * 0.5, strength, colour: bulbColour });
};

/**
 * Moves the origin to the doorway, so z counts outwards from there. The depth must be the one
 * given to the building, or the ground would begin inside the hall or leave a gap before it.
 */
const outside = (model: Model, depth: number): void =>
  model.put({ z: -depth, isOutdoors: true }, () => {
    box(model, grass, [0, -1.01, -1500], [8000, 1, 3000]);
    apron(model, [0, -0.015, -40], 200, 80);
    // Remainders of the index stand in for chance, so the trees vary but come out the same on
    // every run. Index 1 gives x -225, z -221 and height 12. Every third tree is a fir.
    for (let index = 0; index < 34; index++) {
      const x = -240 + index * 14 + ((index * 37) % 9);
      if (index % 3 === 0) fir(model, [x, 0, -190 - ((index * 71) % 40)], 13 + ((index * 29) % 6), index);
      else tree(model, [x, 0, -190 - ((index * 71) % 40)], 11 + ((index * 31) % 6), index, 5);
    }
  });

const light = { highSun: [0.4, 0.66, -0.6], lowSun: [0.36, 0.3, -0.85], hills: 0.07, dust: 0.012 } as const;
const concreteFloor: Material = {
  colour: '#a5a29b',
  pattern: { kind: 'tiles', size: 4, strength: 0.8 },
  gloss: 0.06,
  blur: 0.06,
};
const line = (colour: string): Material => ({ colour, gloss: 0.05, blur: 0.1 });

/** The hangar of the first office, and of small airports: a wooden shed just large enough for one aeroplane. */
export const shed = (place: 'home' | 'away' = 'home'): Scene => {
  const isHome = place === 'home';
  const model = new Model();
  // The door later spreads this material and replaces only the colour, so its boards match the
  // walls.
  const boards: Material = { colour: isHome ? '#a88a6a' : '#93a094', pattern: { kind: 'boards', size: 2.2, strength: 0.9 } };
  hangarBuilding(model, {
    width: 15,
    depth: 13,
    height: 5.6,
    wall: boards,
    beams: wood('#8a684a'),
    floor: concreteFloor,
    door: [-5.2, 5.2],
    // A single picture serves for every hour and weather, so the door is closed.
    closedDoor: { ...boards, colour: isHome ? '#8f6f52' : '#7c8a80' },
    lampStrength: 3,
  });
  model.put({ x: -0.4, z: -7.6, turn: 34 }, () => aeroplane(model, isHome ? trainerPlane() : trainerPlane(palette.teal)));
  model.put({ x: -6.9, z: -5.2, turn: 90 }, () => workbench(model, 2.8));
  model.put({ x: -6.6, z: -2.7, turn: 82 }, () => toolChest(model));
  model.put({ x: 6.7, z: -6.6, turn: -90 }, () => workbench(model, 3));
  model.put({ x: 5.4, z: -3.4, turn: -30 }, () => engineStand(model));
  barrel(model, [-5.9, 0, -9.7], '#3f6d78');
  barrel(model, [-6.5, 0, -9.2], '#c98a4b');
  tyres(model, [6.4, 0, -9.6], 4);
  crate(model, [5.6, 0, -10.6], 0.8, 14);
  extinguisher(model, [-7.1, 0.6, -7.4]);
  // These lamps are behind the viewer. As there is no daylight, one side of the aeroplane would be black without them.
  for (const x of [-4, 3]) model.lamp({ of: 'lamps', at: [x, 3.4, -0.3], radius: 0.6, strength: 2.5, colour: bulbColour });
  // The camera stands 0.4 inside the front wall, which closes the hall at z 0. Moving it to a
  // positive z would put it in or behind that wall.
  return { ...light, model, camera: { from: [-0.6, 1.65, -0.4], toward: [-0.6, 1.75, -8], angle: 74 } };
};

/** A steel hangar for several aircraft with two engines. */
export const steelHangar = (colour: string, stripe: string): Scene => {
  const model = new Model();
  // This repeats the depth of the building below. Both numbers have to change together.
  outside(model, 24);
  hangarBuilding(model, {
    width: 30,
    depth: 24,
    height: 10.5,
    wall: ribbedMetal(colour),
    beams: satinFinish('#6d7788'),
    floor: concreteFloor,
    door: [-11.5, 11.5],
    lampStrength: 6,
  });
  // The floor's surface is at y 0. The stripe starts a hair above it so that the two surfaces do
  // not coincide, and it ends half a unit short of both end walls.
  box(model, line(palette.amber), [-1.6, 0.002, -12], [0.16, 0.004, 23]);
  for (const x of [-13, 11]) box(model, line('#d9d2c2'), [x, 0.002, -12], [0.12, 0.004, 22]);
  model.put({ x: -2.2, z: -15, turn: 32 }, () => aeroplane(model, twinTurboprop(stripe)));
  model.put({ x: 8.6, z: -18, turn: -30 }, () => aeroplane(model, trainerPlane(palette.teal)));
  model.put({ x: -6.2, z: -10.6, turn: 56 }, () => stepladder(model, 1.2));
  model.put({ x: -8.4, z: -6.4, turn: 40 }, () => toolChest(model));
  model.put({ x: -7.2, z: -5.8, turn: 24 }, () => toolChest(model, '#3f6d78'));
  model.put({ x: 6.4, z: -7.4, turn: -34 }, () => engineStand(model));
  model.put({ x: -14.6, z: -9, turn: 90 }, () => workbench(model, 4));
  model.put({ x: -14.7, z: -14.5, turn: 90 }, () => lockers(model, 7));
  model.put({ x: 14.6, z: -11, turn: -90 }, () => workbench(model, 4));
  for (const [x, z, tone] of [
    [-12.6, -19.6, '#3f6d78'],
    [-13.3, -19, '#c98a4b'],
    [-12, -20.4, '#8a5f5a'],
  ] as const)
    barrel(model, [x, 0, z], tone);
  tyres(model, [12.6, 0, -15.4], 5);
  trafficCone(model, [-4.6, 0, -9.4]);
  trafficCone(model, [1.4, 0, -8.8]);
  // Placed from the hall's origin, not the doorway, so the post stands 28 units outside. Its x is
  // beyond the door's edge at 11.5, yet it shows because the view widens with distance.
  lampPost(model, [16, 0, -52], 10, 60);
  return { ...light, model, camera: { from: [-1, 1.8, -0.6], toward: [-1, 2.7, -14], angle: 74 } };
};

/** A hall in which an airliner looks small. */
export const greatHangar = (colour: string, stripe: string): Scene => {
  const model = new Model();
  outside(model, 62);
  hangarBuilding(model, {
    width: 78,
    depth: 62,
    height: 25,
    wall: ribbedMetal(colour),
    beams: satinFinish('#788294'),
    floor: concreteFloor,
    door: [-33, 33],
    lampStrength: 42,
  });
  // Floor stripes are thicker and lie higher here than in the smaller hangar.
  for (const x of [-6, 22]) box(model, line(palette.amber), [x, 0.004, -31], [0.3, 0.006, 60]);
  model.put({ x: -9, z: -37, turn: 34 }, () => aeroplane(model, airliner(stripe)));
  model.put({ x: 25, z: -40, turn: -34 }, () => aeroplane(model, businessJet(palette.coral)));
  model.put({ x: -7, z: -15.5, turn: 40 }, () => stepladder(model, 2.6));
  model.put({ x: -11.5, z: -8.6, turn: 44 }, () => toolChest(model));
  model.put({ x: -10, z: -7.6, turn: 30 }, () => toolChest(model, '#3f6d78'));
  model.put({ x: 9, z: -11, turn: -20 }, () => hoist(model, 3));
  model.put({ x: 9.2, z: -11 }, () => engineStand(model));
  // Two layers of three crates. Index 4 is in the second column of the upper layer, at x 17.3 and
  // y 1.1, which equals the crate's size, so it rests on the one below. Small shifts and turns
  // keep the pile from looking too regular.
  for (let index = 0; index < 6; index++)
    crate(model, [16 + (index % 3) * 1.3, index > 2 ? 1.1 : 0, -14 - (index % 2) * 0.2], 1.1, index * 7);
  for (const [x, z] of [
    [-15, -13],
    [-2, -12],
    [4, -15],
  ] as const)
    trafficCone(model, [x, 0, z]);
  controlTower(model, [-26, 0, -190], 40);
  lampPost(model, [30, 0, -110], 16, 300);
  // The camera looks slightly upwards, from 1.9 to 5, to bring in more of the high roof.
  return { ...light, model, camera: { from: [-3, 1.9, -0.8], toward: [-3, 5, -30], angle: 74 } };
};
