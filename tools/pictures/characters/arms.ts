/** Draws arms in their poses, with sleeves and hands. The near arm is on the left side of the picture. */

import type { Tailor } from './clothesFitting.ts';
import {
  brightness,
  darker,
  drawLine,
  drawOutlinedShape,
  lighter,
  lineColourOf,
  mixColours,
  reddenSkinColour,
} from './coloursAndSvgShapes.ts';
import { clothCrease, type LimbPointAndRadius, limbSideLines } from './curves.ts';

type HandName = keyof typeof hands;
interface Arm {
  /** Shoulder, upper arm, elbow, forearm, wrist. */
  readonly joints: readonly [LimbPointAndRadius, LimbPointAndRadius, LimbPointAndRadius, LimbPointAndRadius, LimbPointAndRadius];
  readonly hand: HandName;
  /** The side of the elbow where the sleeve has its folds: 1 for the right, -1 for the left. */
  readonly inner: 1 | -1;
  readonly turned?: number;
}

export const nearArmPoses = {
  down: {
    joints: [
      [-92, 112, 38],
      [-122, 190, 36],
      [-144, 290, 31],
      [-150, 370, 30],
      [-142, 456, 25],
    ],
    hand: 'relaxed',
    inner: 1,
  },
  hip: {
    joints: [
      [-92, 112, 38],
      [-140, 190, 36],
      [-184, 276, 32],
      [-172, 326, 31],
      [-120, 372, 25],
    ],
    hand: 'flat',
    inner: 1,
    turned: 14,
  },
  across: {
    joints: [
      [-92, 112, 38],
      [-126, 190, 36],
      [-142, 282, 32],
      [-104, 326, 31],
      [-22, 340, 25],
    ],
    hand: 'flat',
    inner: 1,
    turned: -6,
  },
  carry: {
    joints: [
      [-92, 112, 38],
      [-126, 190, 36],
      [-150, 288, 31],
      [-158, 370, 30],
      [-160, 450, 25],
    ],
    hand: 'fist',
    inner: 1,
  },
  pocket: {
    joints: [
      [-92, 112, 38],
      [-136, 190, 36],
      [-178, 284, 32],
      [-152, 352, 31],
      [-92, 398, 26],
    ],
    hand: 'hidden',
    inner: 1,
  },
} as const satisfies Record<string, Arm>;

export const farArmPoses = {
  down: {
    joints: [
      [100, 112, 32],
      [126, 190, 31],
      [144, 286, 28],
      [148, 360, 27],
      [148, 446, 23],
    ],
    hand: 'relaxed',
    inner: -1,
  },
  pocket: {
    joints: [
      [100, 112, 32],
      [134, 190, 31],
      [174, 282, 29],
      [150, 348, 28],
      [98, 392, 24],
    ],
    hand: 'hidden',
    inner: -1,
  },
  raised: {
    joints: [
      [100, 112, 32],
      [128, 190, 31],
      [144, 280, 29],
      [124, 300, 29],
      [72, 262, 24],
    ],
    hand: 'fist',
    inner: -1,
  },
  open: {
    joints: [
      [100, 112, 32],
      [130, 190, 31],
      [144, 282, 29],
      [158, 302, 28],
      [188, 262, 23],
    ],
    hand: 'palm',
    inner: -1,
  },
} as const satisfies Record<string, Arm>;

/** Hands, drawn downward from the wrist at 0, 0, with the thumb on the right. */
const hands = {
  relaxed: (finger: Finger, palm: Palm) =>
    finger('M-10,42 Q-14,62 -6,76', 12) +
    finger('M-1,46 Q-3,68 5,82', 12) +
    finger('M8,46 Q9,68 14,80', 12) +
    palm('M-15,-4 C-20,16 -20,38 -15,52 C-6,58 8,58 15,52 C20,36 18,16 14,-4Z') +
    finger('M13,16 Q26,32 21,54', 12, 'M-4,4 L12,4 L17,26 L2,34Z'),
  flat: (finger: Finger, palm: Palm) =>
    finger('M-11,44 Q-13,64 -9,80', 12) +
    finger('M-2,46 Q-2,70 1,88', 12) +
    finger('M7,46 Q9,68 11,84', 12) +
    palm('M-15,-4 C-20,16 -20,38 -15,52 C-6,57 8,57 15,52 C20,36 18,16 14,-4Z') +
    finger('M12,14 Q28,22 30,44', 12, 'M-4,4 L12,4 L16,24 L2,32Z'),
  fist: (finger: Finger, palm: Palm) =>
    palm('M-15,-4 C-21,12 -22,34 -17,50 C-8,58 10,58 18,50 C22,34 18,12 14,-4Z') +
    finger('M-13,46 Q-14,56 -6,58', 12) +
    finger('M-3,48 Q-4,60 4,60', 12) +
    finger('M7,46 Q8,58 15,55', 12) +
    finger('M14,14 Q26,26 14,42', 12, 'M-4,4 L12,4 L14,22 L2,30Z'),
  palm: (finger: Finger, palm: Palm) =>
    finger('M-10,44 Q-20,64 -22,80', 11) +
    finger('M-2,46 Q-7,70 -7,90', 11) +
    finger('M7,46 Q8,70 9,88', 11) +
    palm('M-15,-4 C-20,16 -20,38 -15,52 C-6,57 8,57 15,52 C20,36 18,16 14,-4Z') +
    finger('M13,18 Q30,28 36,46', 12, 'M-4,4 L12,4 L16,26 L2,34Z'),
  hidden: () => '',
} as const;
type Finger = (path: string, breadth: number, joined?: string) => string;
type Palm = (path: string) => string;

const drawHand = (tailor: Tailor, skin: string, name: HandName): string => {
  const line = lineColourOf(skin);
  const warm = reddenSkinColour(skin);
  const fill = tailor.paint.gradient([0, 0, 1, 0], [0, mixColours(skin, warm, 0.8)], [0.6, skin], [1, lighter(skin, 0.12)]);
  const finger: Finger = (path, breadth, joined) =>
    drawLine(path, line, breadth + 4.2) +
    drawLine(path, mixColours(skin, warm, 0.14), breadth) +
    (joined ? `<path d="${joined}" fill="${skin}"/>` : '');
  // The outline is open at the wrist, where the arm continues.
  return hands[name](finger, (path) => `<path d="${path}" fill="${fill}"/>${drawLine(path.replace('Z', ''), line, 2.2)}`);
};

export interface Sleeve {
  readonly colour: string;
  /** Down to the wrist, rolled up to the elbow, or short. */
  readonly length: 'long' | 'rolled' | 'short';
  /** The colour of a shirt's cuff that shows below the sleeve. */
  readonly cuff?: string;
  /**
   * Returns SVG for the end of the sleeve, such as rank rings. In this SVG, the sleeve points down and is twice `radius` wide.
   */
  readonly trim?: (radius: number) => string;
  /**
   * False when the sleeve belongs to another garment than the one on the body, such as a shirt under a vest. The sleeve then gets
   * a clear outline of its own.
   */
  readonly sewn?: false;
}

/** Returns a point between two joints: the first joint if `part` is 0, the second if it is 1. */
const onWay = (from: LimbPointAndRadius, to: LimbPointAndRadius, part: number): LimbPointAndRadius =>
  [0, 1, 2].map((axis) => (from[axis] ?? 0) + ((to[axis] ?? 0) - (from[axis] ?? 0)) * part) as unknown as LimbPointAndRadius;

const drawArm = (tailor: Tailor, arm: Arm, sleeve: Sleeve, skin: string, far: boolean): string => {
  const { paint } = tailor;
  const { joints, inner } = arm;
  const [shoulder, upper, elbow, forearm, wrist] = joints;
  const wider = sleeve.length === 'long' ? 1 : 1.06;
  const covered: readonly LimbPointAndRadius[] = {
    long: joints,
    rolled: [shoulder, upper, elbow, onWay(elbow, forearm, 0.55)],
    short: [shoulder, onWay(shoulder, upper, 0.6), onWay(upper, elbow, 0.35)],
  }[sleeve.length].map(([x, y, radius]) => [x, y, radius * wider] as const);

  const shadeOf = (limbJoints: readonly LimbPointAndRadius[], colour: string) =>
    paint.blurred(
      9,
      `<path d="${tailor.limb(limbJoints.map(([x, y, r]) => [x - r * 1.1, y + 6, r * 0.75] as const))}" fill="${darker(colour, 0.75)}" opacity="${0.6 - 0.3 * brightness(colour)}"/>`,
    );
  const dim = (path: string) => (far ? `<path d="${path}" fill="#1d1838" opacity="0.2"/>` : '');
  const bare = (): string => {
    const thin = joints.map(([x, y, radius], index) => [x, y, radius * (index === 4 ? 0.64 : 0.78)] as const);
    const outline = tailor.limb(thin);
    return tailor.skin(outline, skin, dim(outline), limbSideLines(tailor.fitLimb(thin), !far));
  };

  const { colour } = sleeve;
  const [x, y, r] = elbow;
  const end = covered.at(-1) ?? wrist;
  const outline = tailor.limb(covered);
  const folds =
    sleeve.length === 'short'
      ? tailor.folds(
          colour,
          clothCrease([end[0] + r * inner, end[1] - 34], [end[0], end[1] - 30], [end[0] - r * inner, end[1] - 48], 5),
        )
      : tailor.folds(
          colour,
          clothCrease([x + r * inner, y - 30], [x + 4 * inner, y - 16], [x - r * 0.7 * inner, y - 36], 6),
          clothCrease([x + r * inner, y - 4], [x + 2, y + 5], [x - r * 0.8 * inner, y - 8], 7),
          clothCrease([x + r * inner, y + 14], [x, y + 25], [x - r * 0.5 * inner, y + 32], 5),
        );
  const sheen = tailor.shine(
    colour,
    clothCrease([shoulder[0] + 12, shoulder[1]], [upper[0] + 16, upper[1]], [x + 10, y - 34], 7),
  );
  const scale = tailor.build.limbs;
  const handSize = scale > 1.1 ? 1.16 : 1;
  const hand = tailor.atEnd(
    joints,
    () =>
      `<g transform="rotate(${arm.turned ?? 0}) scale(${(far ? -1 : 1) * handSize},${handSize})">${drawHand(tailor, skin, arm.hand)}</g>`,
  );
  // A hand in a pocket isn't drawn. Instead, the pocket's edge crosses the wrist.
  const pocket = (radius: number) =>
    arm.hand === 'hidden' ? drawLine(`M${-radius - 9},3 Q0,-3 ${radius + 9},3`, '#1a1530', 5, 0.75) : '';
  const cuff = (radius: number) =>
    sleeve.cuff && arm.hand !== 'hidden'
      ? drawOutlinedShape(
          `M${4 - radius},-8 L${4 - radius},7 Q0,12 ${radius - 4},7 L${radius - 4},-8Z`,
          sleeve.cuff,
          lineColourOf(sleeve.cuff),
          2.2,
        )
      : '';
  const hem = (radius: number) =>
    sleeve.length === 'long'
      ? ''
      : drawOutlinedShape(
          `M${-radius - 1},-13 Q0,-7 ${radius + 1},-13 L${radius + 1},2 Q0,8 ${-radius - 1},2Z`,
          lighter(colour, 0.1),
          lineColourOf(colour),
          2.4,
        );
  return `${sleeve.length === 'long' ? '' : bare()}${hand}${tailor.atEnd(joints, cuff)}
    ${tailor.fitted(outline, colour, shadeOf(covered, colour) + dim(outline) + folds + sheen, limbSideLines(tailor.fitLimb(covered), !far))}${drawLine(outline, lineColourOf(colour), 2.2, sleeve.sewn === false ? 1 : 0.3)}
    ${tailor.atEnd(covered, (radius) => hem(radius) + (sleeve.trim?.(radius) ?? ''))}${tailor.atEnd(joints, pocket)}`;
};

export const drawNearArm = (tailor: Tailor, pose: keyof typeof nearArmPoses, sleeve: Sleeve, skin: string): string =>
  drawArm(tailor, nearArmPoses[pose], sleeve, skin, false);
export const drawFarArm = (tailor: Tailor, pose: keyof typeof farArmPoses, sleeve: Sleeve, skin: string): string =>
  drawArm(tailor, farArmPoses[pose], sleeve, skin, true);

/** Draws the rings on a sleeve that show a pilot's rank. */
export const rankRings =
  (count: number, colour: string) =>
  (radius: number): string =>
    Array.from({ length: count }, (_, index) => {
      const y = -14 - index * 11;
      const ring = `M${-radius + 1},${y} Q0,${y + 6} ${radius - 1},${y}`;
      return drawLine(ring, darker(colour, 0.45), 7) + drawLine(ring, colour, 5);
    }).join('');
