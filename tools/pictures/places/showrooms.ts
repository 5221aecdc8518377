/** The halls where aircraft are sold. One picture of each serves for every hour and weather, so no sky is seen. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { type Material, Model } from '../light/sceneModel.ts';
import { box } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';
import { type Aeroplane, aeroplane, airliner, businessJet, trainerPlane, twinTurboprop } from '../things/aeroplane.ts';
import { sign } from '../things/buildings.ts';
import { plant, satinFinish, wood } from '../things/furniture.ts';
import { ribbedMetal } from '../things/materials.ts';
import { bunting, priceBoard } from '../things/officeBuildings.ts';
import { hangarBuilding } from './hangars.ts';

/**
 * Builds a sales hall with aircraft on show, in three sizes. Each size is a function that passes
 * its measures, materials and offers to one shared builder. The builder adds the hangar first,
 * then places the sign, carpet, price boards, bunting and plants as shares of the hall's measures
 * or multiples of its scale. The hall reaches from about z = 0 back to -depth, so the places of
 * the offers have a negative z.
 */
interface Offer {
  readonly plane: Aeroplane;
  /**
   * Handed to the price board as text, so the thousands separator or the "M" for millions has to
   * be written here.
   */
  readonly price: string;
  /**
   * The sign also decides which way the price board turns: a negative x is the left side of the
   * hall.
   */
  readonly x: number;
  readonly z: number;
  /**
   * In degrees. A positive turn on the left and a negative one on the right point the noses toward
   * the middle.
   */
  readonly turn: number;
}

interface Showroom {
  readonly width: number;
  readonly depth: number;
  readonly height: number;
  readonly wall: Material;
  readonly door: Material;
  readonly beams: Material;
  readonly floor: Material;
  /**
   * Not read here. It reaches `hangarBuilding` with the rest of the properties.
   */
  readonly lampStrength: number;
  readonly offers: readonly Offer[];
  /** The size of the price boards and the plants. It is larger in a large hall. */
  readonly scale: number;
}

const carpet: Material = { colour: '#a8504a', pattern: { kind: 'carpet', size: 1, strength: 0.3 } };
const polished = (colour: string, size: number): Material => ({
  colour,
  pattern: { kind: 'tiles', size, strength: 0.6 },
  gloss: 0.1,
  blur: 0.05,
});

/**
 * `door` is taken out of the rest because `hangarBuilding` uses that name for the range of x that
 * the door covers. The material goes in as `closedDoor`.
 */
const showroom = ({ offers, door, scale, ...room }: Showroom): Scene => {
  const { width, depth, height } = room;
  const model = new Model();
  // The door takes up 72 percent of the width. In the small hall it reaches from -8.64 to 8.64.
  hangarBuilding(model, { ...room, door: [-width * 0.36, width * 0.36], closedDoor: door });
  // The height at which the bunting hangs. The small hall gives 7.4 * 0.78 = 5.77, and the sign is
  // then at 4.16.
  const high = height * 0.78;
  // The sign hangs below the beams.
  sign(model, 'AIRCRAFT SALES', [0, high * 0.72, 0.3 - depth], [width * 0.34, width * 0.04], '#34486e', '#fff3e0');
  // The carpet covers the depth from 2 to 82 percent. In the small hall that is z = -0.4 to -16.4.
  box(model, carpet, [0, 0, -depth * 0.42], [2.3 * scale, 0.012, depth * 0.8]);
  for (const { plane, price, x, z, turn } of offers) {
    model.put({ x, z, turn }, () => aeroplane(model, plane));
    // The board stands nearer to the middle and to the viewer than its aeroplane. For x = -5.6 and
    // z = -11 in the small hall it is at -3.47 and -7, turned by 14 toward the aisle.
    model.put({ x: x * 0.62, z: z + depth * 0.2, turn: x < 0 ? 14 : -14, scale }, () => priceBoard(model, price));
  }
  // The two strings start at opposite walls and meet in the middle, farther back. The last
  // argument is 16, 17 and 21 for the three scales.
  for (const side of [-1, 1]) {
    bunting(model, [side * width * 0.48, high, -depth * 0.25], [0, high, -depth * 0.6], Math.round(12 + scale * 4));
    // The plants are 1.9 * scale from the middle and the carpet's half width is 1.15 * scale, so
    // they stand clear of its line at each scale.
    plant(model, [side * 1.9 * scale, 0, -depth + 0.8 * scale], 1.2 * scale, 4 + side);
  }
  return {
    highSun: [0.4, 0.66, -0.6],
    lowSun: [0.36, 0.3, -0.85],
    dust: 0.006,
    model,
    camera: { from: [0, 1.3 + 0.4 * scale, -0.6], toward: [0, 1.5 + 0.7 * scale, -depth / 2], angle: 74 },
  };
};

const small = (): Scene =>
  showroom({
    width: 24,
    depth: 20,
    height: 7.4,
    lampStrength: 5,
    scale: 1,
    wall: { colour: '#b79a78', pattern: { kind: 'boards', size: 2.2, strength: 0.9 } },
    door: { colour: '#6f8f8c', pattern: { kind: 'boards', size: 2.2, strength: 0.9 } },
    beams: wood('#8a684a'),
    floor: polished('#b3a48f', 2),
    offers: [
      { plane: trainerPlane(palette.coral), price: '48,000', x: -5.6, z: -11, turn: 42 },
      { plane: trainerPlane(palette.teal), price: '61,500', x: 5.8, z: -12.4, turn: -36 },
    ],
  });

const medium = (): Scene =>
  showroom({
    width: 40,
    depth: 32,
    height: 12,
    lampStrength: 12,
    scale: 1.3,
    wall: ribbedMetal('#a9b3b8'),
    door: ribbedMetal('#8fa3a8'),
    beams: satinFinish('#6d7788'),
    floor: polished('#aaa69d', 3),
    offers: [
      { plane: twinTurboprop(palette.coral), price: '1.25 M', x: -9, z: -17, turn: 42 },
      { plane: businessJet(palette.teal), price: '4.8 M', x: 10, z: -20, turn: -38 },
    ],
  });

/**
 * The airliner is 37.5 long and turns about its middle, so it needs about 19 around its place.
 * From x = -22 it reaches at most to -41, which is inside the wall at -48.
 */
const large = (): Scene =>
  showroom({
    width: 96,
    depth: 74,
    height: 27,
    lampStrength: 60,
    scale: 2.2,
    wall: ribbedMetal('#c3c8cc'),
    door: ribbedMetal('#8a97ab'),
    beams: satinFinish('#788294'),
    floor: polished('#b5b1a8', 5),
    offers: [
      { plane: airliner(palette.coral, palette.amber), price: '98 M', x: -22, z: -42, turn: 40 },
      { plane: businessJet(palette.navy), price: '12.4 M', x: 19, z: -34, turn: -38 },
    ],
  });

export const showrooms = { small, medium, large };
