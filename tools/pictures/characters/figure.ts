/** Draws a whole person, from the shoes to the hair. */
import { drawFarArm, drawNearArm, type farArmPoses, type nearArmPoses } from './arms.ts';
import { belongings } from './belongings.ts';
import { type BodyBuild, shoulderDropPerBreath, Tailor } from './clothesFitting.ts';
import { mixColours, reddenSkinColour, SvgDefinitions } from './coloursAndSvgShapes.ts';
import { roundToTenth } from './curves.ts';
import { drawBrows, drawFace, type Face } from './face.ts';
import { drawHair, hairOutlineOf } from './hair.ts';
import { backHair, frontHair, type Hair, hairLocks } from './haircuts.ts';
import { beards, headwear } from './headwear.ts';
import type { Outfit } from './outfits.ts';

/**
 * The keys are the names that `Person.build` accepts. `as const satisfies` checks the numbers
 * against `BodyBuild` and still keeps these exact keys for `keyof typeof builds`.
 */
const builds = {
  woman: {
    measures: [
      [40, 1, 2],
      [90, 1.02, 4],
      [200, 1, 0],
      [310, 0.98, -10],
      [430, 1.05, -16],
      [560, 1.05, -12],
      [860, 1.08, -4],
      [1260, 1.05, 2],
    ],
    limbs: 1,
    legs: 0.75,
  },
  sturdyWoman: {
    measures: [
      [40, 1.08, 2],
      [90, 1.12, 4],
      [200, 1.14, 0],
      [310, 1.2, -8],
      [430, 1.2, -12],
      [560, 1.2, -10],
      [860, 1.2, -4],
      [1260, 1.12, 2],
    ],
    limbs: 1.1,
    legs: 0.73,
  },
  man: {
    measures: [
      [30, 1.2, 2],
      [90, 1.32, 4],
      [200, 1.28, 2],
      [310, 1.36, -4],
      [430, 1.16, -8],
      [560, 1.16, -8],
      [860, 1.22, -4],
      [1260, 1.2, 0],
    ],
    limbs: 1.18,
    legs: 0.77,
  },
  sturdyMan: {
    measures: [
      [30, 1.34, 2],
      [90, 1.46, 4],
      [200, 1.46, 2],
      [310, 1.56, -2],
      [430, 1.36, -6],
      [560, 1.32, -6],
      [860, 1.32, -4],
      [1260, 1.26, 0],
    ],
    limbs: 1.32,
    legs: 0.74,
  },
} as const satisfies Record<string, BodyBuild>;

export interface Person {
  readonly face: Face;
  readonly hair: Hair;
  readonly outfit: Outfit;
  readonly build?: keyof typeof builds;
  readonly near?: keyof typeof nearArmPoses;
  readonly far?: keyof typeof farArmPoses;
  /**
   * Pairs of a name and a colour. Things with the same `where` land on the same spot in the order
   * of this list, so a later one covers an earlier one.
   */
  readonly holds?: readonly (readonly [keyof typeof belongings, colour: string])[];
  readonly wears?: readonly (readonly [keyof typeof headwear, colour: string])[];
  readonly beard?: keyof typeof beards;
  /** Degrees by which the head leans to the right. */
  readonly lean?: number;
}

/** The small movements of a person who stands still, at one moment of an animated portrait. */
export interface IdlePose {
  /** From 0, breathed in as in the still picture, to 1, breathed out. */
  readonly breath: number;
  /** How far the eyes are open, up to 1. */
  readonly lids: number;
  /**
   * Both in degrees. `nod` tilts the head with all its hair. For the hair behind the head, `sway` is added to `nod`. `sway` is
   * negative, so that this hair moves less than the head.
   */
  readonly nod: number;
  readonly sway: number;
}
const still: IdlePose = { breath: 0, lids: 1, nod: 0, sway: 0 };

/** How high haircuts and headwear reach above the chin, where this isn't `usualHeight`. */
const heights: Readonly<Record<string, number>> = {
  bald: 322,
  buzz: 338,
  receding: 344,
  quiff: 374,
  mop: 372,
  pixie: 366,
  afro: 396,
  twinBuns: 382,
  topBun: 442,
  highTail: 358,
  headset: 370,
};
const usualHeight = 357;
/**
 * Shrinks hair, face and headwear in `onHead`. The top of the picture is worked out with the same
 * factor, so both uses must stay equal.
 */
const headSize = 0.9;
const soles = 1354;

const drawNeck = (tailor: Tailor, skin: string): string => {
  const warm = reddenSkinColour(skin);
  const shadow = `<path d="${tailor.fit('M-40,-50 L-40,14 C-10,38 30,30 46,0 L46,-50Z')}" fill="${mixColours(warm, '#1d1838', 0.15)}" opacity="0.75"/>`;
  return tailor.skin(
    tailor.fit('M-33,-60 C-30,0 -32,30 -44,52 L10,112 L56,52 C42,30 40,0 42,-60Z'),
    mixColours(skin, warm, 0.1),
    shadow,
  );
};

export const drawPerson = (person: Person, { breath, lids, nod, sway } = still): string => {
  const { hair, holds = [], wears = [], lean = 0 } = person;
  // Blinking scales the person's own eye size: eyes of 0.8 with `lids` at 0.5 give 0.4.
  const face = { ...person.face, eyes: (person.face.eyes ?? 1) * lids };
  const build: BodyBuild = builds[person.build ?? (face.male ? 'man' : 'woman')];
  // Gathers gradients and other definitions while the parts are drawn, so it must be written into
  // the SVG after `figure` is complete.
  const paint = new SvgDefinitions();
  const tailor = new Tailor(paint, build, breath);
  const worn = person.outfit({ tailor, female: !face.male, skin: face.skin });
  const held = (where: (typeof belongings)[keyof typeof belongings]['where']) =>
    holds
      .filter(([name]) => belongings[name].where === where)
      .map(([name, colour]) => belongings[name].draw(paint, colour))
      .join('');
  const has = (where: string) => holds.some(([name]) => belongings[name].where === where);

  // A pose named by the person wins. Otherwise a thing at the chest decides before one in the fist
  // or on the ground, so a person with both gets `across`.
  const near = person.near ?? (has('chest') ? 'across' : has('fist') || has('ground') ? 'carry' : 'down');
  const far = person.far ?? (has('raised') ? 'raised' : 'down');
  const farArm = drawFarArm(tailor, far, worn.sleeve, face.skin);
  const ground = tailor.point([0, soles])[1];
  // Things on the ground take their x from this point and their y from `ground`, so they stand
  // straight below the hand.
  const grip = tailor.point([-162, 500]);
  const at = ([x, y]: readonly [number, number], content: string, turn = 0) =>
    content && `<g transform="translate(${roundToTenth(x)},${roundToTenth(y)}) rotate(${turn})">${content}</g>`;

  // The transforms work from right to left: the head shrinks and turns around its own origin at
  // the chin, then moves to the neck. With a lean of 3, a nod of 2 and a sway of -1, the head
  // turns by 5 degrees and the back hair by 4.
  const onHead = (content: string, turn = 0) =>
    `<g transform="translate(4,${roundToTenth(6 + shoulderDropPerBreath * breath)}) rotate(${lean + nod + turn}) scale(${headSize})">${content}</g>`;
  const front = frontHair[hair.front];
  const head =
    drawHair(paint, hairLocks[hair.locks ?? 'none'], hair.colour, 6) +
    drawFace(paint, face, hairOutlineOf(front)) +
    (person.beard ? beards[person.beard](paint, hair.colour) : '') +
    drawHair(paint, front, hair.colour) +
    drawBrows(face, hair.colour) +
    wears.map(([name, colour]) => headwear[name](paint, colour)).join('');

  // Later parts cover earlier ones. The back hair comes first and the head last. A raised far arm
  // moves from behind the top to in front of it, together with what it holds, and the near arm
  // closes over things at the chest or in the fist.
  const figure = [
    onHead(drawHair(paint, backHair[hair.back ?? 'none'], hair.colour, 18), sway),
    at([grip[0], ground], held('ground')),
    worn.legs,
    far === 'raised' ? '' : farArm,
    worn.top,
    drawNeck(tailor, face.skin),
    worn.neck,
    at(tailor.point([52, 212]), held('raised')),
    far === 'raised' ? farArm : '',
    at(tailor.point([2, 276]), held('chest'), -8),
    at(grip, held('fist')),
    drawNearArm(tailor, near, worn.sleeve, face.skin),
    onHead(head),
  ].join('');

  const parts = [hair.back ?? '', ...wears.map(([name]) => name)];
  // A front haircut without an entry counts as `usualHeight`, but back hair and headwear without
  // one count as 0 and change nothing. A `topBun` at the back of a usual front gives 442, so `top`
  // becomes 442 * 0.9 + 2 = 399.8.
  const tallest = Math.max(heights[hair.front] ?? usualHeight, ...parts.map((name) => heights[name] ?? 0));
  const top = tallest * headSize + 2;
  const height = top + ground;
  // The view ends exactly at `ground` and is half as wide as it is high, like the 1000 by 2000
  // image. It is centred on x = 4, where `onHead` puts the head.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1000" height="2000" viewBox="${4 - height / 4} ${-top} ${height / 2} ${height}">${paint}${figure}</svg>`;
};
