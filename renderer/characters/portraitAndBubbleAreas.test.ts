/*
 * Checks the geometry of a speech bubble in three stages: the area that a picture fills in its
 * box, the point on the head that the tail aims at, and the bubble's final position among the
 * panels. The last two share `portrait` and small masks built by `maskOf`, so that the expected
 * numbers can be worked out by hand.
 */
import { describe, expect, test } from 'vitest';
import { alphaMask } from './characterSilhouette.ts';
import {
  type BubbleLayoutInput,
  characterBubbleAnchor,
  characterBubbleLayout,
  containedPortrait,
} from './portraitAndBubbleAreas.ts';

/**
 * Ten times the size of the 32 by 64 mask, so column c begins at x = 100 + 10c, and the middle of
 * row r is at y = 205 + 10r.
 */
const portrait = { left: 100, top: 200, width: 320, height: 640 };

/** Builds the mask that marks a picture's opaque pixels. `rows` holds the first and the last opaque column of each row. */
const maskOf = (rows: Readonly<Record<number, readonly [number, number]>>, dilations = 0) => {
  const pixels = new Uint8Array(32 * 64 * 4);
  for (const [y, [first, last]] of Object.entries(rows)) {
    // Sets only the fourth byte of a pixel, its alpha value.
    for (let x = first; x <= last; x++) pixels[(Number(y) * 32 + x) * 4 + 3] = 5;
  }
  return alphaMask(pixels, 32, 64, dilations);
};

test.each([
  [800, true, { left: 60, width: 80 }],
  [800, false, { left: 10, width: 80 }],
  [3600, true, { left: 10, top: 50, width: 180, height: 50 }],
  [0, true, { left: 10, top: 0, width: 180, height: 100 }],
])(
  'a character’s picture that is %i pixels wide and 1,000 pixels high stands on the lower edge of its box (horizontally centred: %s)',
  (naturalWidth, centred, expected) => {
    const box = { left: 10, top: 0, width: 180, height: 100 };
    expect(containedPortrait(box, naturalWidth, 1000, centred)).toMatchObject(expected);
  },
);

describe('the game finds a character’s head in the picture', () => {
  // The head is measured 5 rows below the first opaque one, since 8% of 64 rounds to 5. In the
  // first case that is row 15, whose last opaque column 20 ends at x = 100 + 21 * 10 = 310. In the
  // last case, row 65 is limited to 63.
  test.each([
    ['a little below the top of the picture', { 10: [5, 6], 15: [3, 20] }, { x: 310, y: 355 }],
    ['at its top row, if the row below is empty', { 10: [5, 6] }, { x: 170, y: 355 }],
    ['near the lower edge of the picture', { 60: [0, 0], 63: [0, 31] }, { x: 420, y: 835 }],
  ] as const)('a character’s head is located by the opaque pixels of the picture (the head is %s)', (_, rows, anchor) => {
    expect(characterBubbleAnchor(portrait, maskOf(rows))).toEqual(anchor);
  });

  test('the position of the head is estimated if the whole picture is transparent', () => {
    expect(maskOf({})).toBeNull();
    const { x, y } = characterBubbleAnchor(portrait, null);
    expect([x, y]).toEqual([expect.closeTo(324), expect.closeTo(276.8)]);
  });

  test('the mask of a picture’s opaque pixels is widened by one pixel in all directions, but not beyond the picture’s edges', () => {
    const rows = maskOf({ 0: [31, 31], 20: [8, 8] }, 1)?.rows ?? [];
    // Bit x of a row stands for column x. Column 31 has no right neighbour, so only bits 30 and 31
    // are set, and column 8 grows to bits 7 to 9.
    expect([0, 1, 2, 18, 19, 20, 21, 22, 63].map((y) => rows[y])).toEqual([
      0xc0000000,
      0xc0000000,
      0,
      0,
      0b111 << 7,
      0b111 << 7,
      0b111 << 7,
      0,
      0,
    ]);
  });
});

describe('a speech bubble is placed beside the character', () => {
  // The bubble's tail must point at x = 310 and y = 355, on the right edge of the head.
  const room: BubbleLayoutInput = {
    portrait,
    mask: maskOf({ 10: [5, 6], 15: [3, 20] }),
    rightLimit: 1000,
    rootHeight: 900,
    preferredWidth: 200,
    minWidth: 160,
    bubbleHeight: 60,
  };
  const across = { left: 300, top: 320, width: 400, height: 40 };

  // Without changes, the bubble starts 12 pixels right of the anchor and 22 above it: 322 and 333.
  // With a right limit of 510, 510 - 310 - 24 leaves a width of 176. In the last case, the tops
  // 248 and 262 both cover 2 rows of a panel, the least possible, and 262 is nearer to 333.
  test.each<[string, Partial<BubbleLayoutInput>, object]>([
    ['stands beside the head', {}, { left: 322, top: 333, width: 200 }],
    ['becomes narrower before it leaves its place', { rightLimit: 510 }, { left: 322, width: 176 }],
    ['moves over the character if it can’t become narrower', { rightLimit: 400 }, { left: 228, width: 160 }],
    ['has no width where there is no room', { leftLimit: 500, rightLimit: 520 }, { left: 512, width: 0 }],
    ['stays inside the screen', { rootHeight: 380 }, { top: 308 }],
    ['begins at the top when it is too tall', { bubbleHeight: 890 }, { top: 12 }],
    ['moves below a panel that is in its way', { obstacles: [across] }, { top: 372 }],
    ['moves above a panel if that is nearer', { obstacles: [{ ...across, top: 350 }] }, { top: 278 }],
    ['ignores panels that are beside it', { obstacles: [{ ...across, left: 0, width: 310 }] }, { top: 333 }],
    [
      'stays in its place if every other place is covered, too',
      { obstacles: [{ left: 0, top: 0, width: 1000, height: 900 }] },
      { top: 333 },
    ],
    [
      'takes the nearest of the places where the panels cover it least',
      { obstacles: [across, { ...across, top: 360, height: 500 }, { ...across, top: 0, height: 250 }] },
      { top: 262 },
    ],
  ])(
    'a speech bubble stays near the character’s head, and avoids panels where possible (the bubble %s)',
    (_, changed, expected) => {
      // Compares only the properties that a case names.
      expect(characterBubbleLayout({ ...room, ...changed })).toMatchObject(expected);
    },
  );
});
