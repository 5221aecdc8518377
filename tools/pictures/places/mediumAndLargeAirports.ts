/** The two kinds of airport with a tower: regional and international. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { Model } from '../light/sceneModel.ts';
import { box } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { aeroplane, airliner, businessJet, trainerPlane, twinTurboprop } from '../things/aeroplane.ts';
import { apron, groundLamp, lampPost, trafficCone, windsock } from '../things/airfield.ts';
import { fuelTruck, jetBridge, luggageCart, terminal, tug } from '../things/airportVehiclesAndTerminals.ts';
import { controlTower, hangar } from '../things/buildings.ts';
import { asphalt, concrete, grass, runwayPaint } from '../things/materials.ts';
import { bush, fir, tree } from '../things/plants.ts';

/** A runway that crosses the picture, its lamps in a row. */
const crossingRunway = (model: Model, z: number, width: number): void => {
  // The box starts 0.3 below the ground and is 0.31 tall, so the asphalt ends 1 cm above the
  // grass. The paint then starts at exactly 0.01 and lies on top of it. Change one of these
  // heights and the dashes sink in or float.
  box(model, asphalt, [0, -0.3, z], [2400, 0.31, width]);
  // The centre dashes are 17 long and 30 apart, which leaves gaps of 13. A lamp stands one unit
  // outside either edge: with a width of 34 that is z + 18 and z - 18.
  for (let x = -420; x <= 420; x += 30) {
    box(model, runwayPaint, [x, 0.01, z], [17, 0.01, 0.9]);
    for (const side of [-1, 1]) groundLamp(model, [x + 8, 0, z + (side * width) / 2 + side], '#fff0cf');
  }
};

/**
 * The scatter comes from remainders of the index and not from random numbers, so the same
 * arguments give the same row. For index 1 with z = -250 and height 13, x is -460 + 20 + 11 =
 * -429, the depth is -250 - 25 = -275, and the tree is 14 tall.
 */
const treeLine = (model: Model, z: number, height: number): void => {
  for (let index = 0; index < 46; index++) {
    // The shift is at most 12, less than the spacing of 20, so neighbours stay in order from left
    // to right.
    const x = -460 + index * 20 + ((index * 37) % 13);
    const depth = z - ((index * 71) % 46);
    // Indexes 0, 3, 6 and so on become firs, which start 15 per cent taller than the other trees.
    if (index % 3 === 0) fir(model, [x, 0, depth], height * 1.15 + ((index * 29) % 6), index);
    else tree(model, [x, 0, depth], height + ((index * 31) % 5), index, 5);
  }
};

/**
 * The view runs towards negative z, so near must be the larger number, or the length near - far
 * turns negative. From 3 to -58 the stripe is 61 long with its middle at -27.5.
 */
const taxiLine = (model: Model, x: number, near: number, far: number): void =>
  box(model, { ...runwayPaint, colour: '#e0b050' }, [x, 0.005, (near + far) / 2], [0.2, 0.006, near - far]);

/**
 * Both airports spread this into their scene, so a change here relights both pictures.
 */
const light = { highSun: [-0.55, 0.8, 0.45], lowSun: [-0.3, 0.12, -0.95] } as const;

export const mediumAirport = (): Scene => {
  const model = new Model();
  // The grass has its top at y = 0, the level on which everything else stands. It reaches from z =
  // 50, behind the camera, to z = -3050.
  box(model, grass, [0, -1, -1500], [9000, 1, 3100]);
  apron(model, [0, 0, -28], 150, 64);
  taxiLine(model, 2.4, 3, -58);
  crossingRunway(model, -128, 34);
  treeLine(model, -250, 13);
  model.put({ x: -31, z: -46, turn: 20 }, () => terminal(model, { width: 38, depth: 16, height: 7.5 }));
  controlTower(model, [-5, 0, -74], 24);
  // The trainer is put inside the hangar's group, so its place and turn are relative to the
  // hangar: -22 and 24 add up to a heading of 2 degrees. Move the hangar and the aircraft goes
  // with it.
  model.put({ x: 28, z: -42, turn: -22 }, () => {
    hangar(model, { width: 24, depth: 18, height: 9.4, colour: '#8fa3a8', roof: '#6b5c68', open: 0.7, name: 'HANGAR 2' });
    model.put({ x: 1, z: -9, turn: 24 }, () => aeroplane(model, trainerPlane(palette.coral)));
  });
  model.put({ x: 5.2, z: -20, turn: 40, isOutdoors: true }, () => aeroplane(model, twinTurboprop()));
  model.put({ x: -12, z: -32, turn: 62, isOutdoors: true }, () => aeroplane(model, businessJet()));
  model.put({ x: 15.5, z: -21, turn: -52 }, () => fuelTruck(model));
  model.put({ x: -7.6, z: -23.4, turn: 70 }, () => tug(model));
  // The cones stand in front of the turboprop, on either side of it: their middle is x = 5.4, next
  // to the aircraft's 5.2. They have their own scene coordinates, so they must be moved by hand if
  // the aircraft moves.
  for (const [x, z] of [
    [0.4, -13.6],
    [10.4, -14.4],
  ] as const)
    trafficCone(model, [x, 0, z]);
  windsock(model, [13, 0, -84], 8);
  for (const [x, z] of [
    [-20, -26],
    [21.5, -24],
    [4, -62],
  ] as const)
    lampPost(model, [x, 0, z], 11, 34);
  bush(model, [-24, 0, -33], 1.4, 3);
  return { ...light, model, camera: { from: [0, 1.9, 0], toward: [0, 3.3, -20], angle: 68 }, hills: 0.09 };
};

export const largeAirport = (): Scene => {
  const model = new Model();
  box(model, grass, [0, -1, -2000], [12000, 1, 4100]);
  apron(model, [0, 0, -90], 520, 200, { ...concrete, pattern: { kind: 'tiles', size: 8 } });
  taxiLine(model, 3, 4, -160);
  crossingRunway(model, -290, 50);
  treeLine(model, -440, 16);
  model.put({ x: -66, z: -72, turn: 34 }, () => {
    terminal(model, { width: 110, depth: 34, height: 17, name: 'INTERNATIONAL' });
    // Both bridges are in the terminal's coordinates and turn with it. Their x must stay within
    // half its width, 55 to either side.
    for (const x of [-20, 26]) model.put({ x, z: 3 }, () => jetBridge(model, 17, 4.4));
  });
  controlTower(model, [-12, 0, -168], 50);
  model.put({ x: 9.5, z: -52, turn: 44, isOutdoors: true }, () => aeroplane(model, airliner()));
  model.put({ x: -34, z: -62, turn: 64, isOutdoors: true }, () => aeroplane(model, airliner(palette.teal, palette.coral)));
  model.put({ x: 62, z: -112, turn: -40, isOutdoors: true }, () => aeroplane(model, airliner(palette.plum, palette.amber)));
  model.put({ x: -14, z: -27, turn: 58 }, () => tug(model));
  // The carts trail the tug in a straight line. Each step is 3.2 to the left and 2 back, and 3.2 /
  // 2 is the tangent of 58 degrees, the heading that the tug and carts share. A new heading
  // therefore needs new steps as well.
  for (const [index, x] of [-17.4, -20.6, -23.8].entries())
    model.put({ x, z: -28.9 - index * 2, turn: 58 }, () => luggageCart(model, index));
  model.put({ x: 29, z: -33, turn: -58 }, () => fuelTruck(model));
  for (const [x, z] of [
    [4.4, -21],
    [13.5, -20],
    [19.5, -24],
  ] as const)
    trafficCone(model, [x, 0, z]);
  for (const [x, z] of [
    [-40, -44],
    [41, -52],
    [-4, -118],
    [70, -84],
  ] as const)
    lampPost(model, [x, 0, z], 22, 190);
  // The camera looks up by 2.6 over a distance of 20, more steeply than at the medium airport,
  // where it is 1.4 over 20.
  return { ...light, model, camera: { from: [0, 2, 0], toward: [0, 4.6, -20], angle: 68 }, hills: 0.075 };
};
