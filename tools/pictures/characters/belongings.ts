/** What people hold, and what stands beside them. */
import {
  darker,
  drawLine,
  drawOutlinedShape,
  lighter,
  lineColourOf,
  mixColours,
  type SvgDefinitions,
} from './coloursAndSvgShapes.ts';

/**
 * Returns SVG around an origin of its own, so whoever uses it must move it into place. Shades and
 * most outlines are derived from `colour`, while details such as paper and brass have fixed
 * colours.
 */
type Drawn = (paint: SvgDefinitions, colour: string) => string;

/**
 * The common fill of flat things. It runs from a darker lower left corner to a lighter upper right
 * one, so that they all seem lit from the same side.
 */
const sheet = (paint: SvgDefinitions, colour: string): string =>
  paint.gradient([0, 1, 1, 0], [0, darker(colour, 0.25)], [1, lighter(colour, 0.15)]);

/** The clipboard, tablet, folder, cap and book are held against the chest. 0, 0 is their middle. */
const clipboard: Drawn = (paint, colour) =>
  `${drawOutlinedShape('M-54,-78 L54,-78 L54,78 L-54,78Z', sheet(paint, colour), lineColourOf(colour))}${drawOutlinedShape('M-45,-66 L45,-66 L45,70 L-45,70Z', '#f6f2ea', '#9a94a8', 2)}
   ${drawLine('M-34,-40 L34,-40 M-34,-24 L20,-24 M-34,-8 L30,-8 M-34,8 L10,8', '#a9a4b8', 4)}${drawOutlinedShape('M-20,-86 L20,-86 L24,-66 L-24,-66Z', '#b9bcc8', '#5d5a70')}`;
/**
 * The small circle is a glint, set up and to the right of the lens's middle. The slanting white
 * line has an opacity of only 0.1, so it passes for a reflection on any `colour`.
 */
const tablet: Drawn = (paint, colour) =>
  `${drawOutlinedShape('M-62,-80 Q-62,-88 -54,-88 L54,-88 Q62,-88 62,-80 L62,80 Q62,88 54,88 L-54,88 Q-62,88 -62,80Z', sheet(paint, colour), lineColourOf(colour))}
   <circle cx="-44" cy="-70" r="8" fill="#15121c"/><circle cx="-42" cy="-72" r="2.6" fill="#8fb0d0"/>${drawLine('M36,-84 L-20,84', '#fff', 10, 0.1)}`;
/**
 * Painted from back to front, as later SVG shapes cover earlier ones: back cover, paper, front
 * cover, label. The front cover begins about 10 lower than the paper, so a strip of paper shows
 * above it, and the back cover's tab rises higher still.
 */
const folder: Drawn = (paint, colour) =>
  `${drawOutlinedShape('M-62,-64 L-20,-64 L-10,-74 L50,-74 L50,60 L-62,60Z', darker(colour, 0.25), lineColourOf(colour))}${drawOutlinedShape('M-52,-58 L56,-62 L54,54 L-54,56Z', '#f6f2ea', '#9a94a8', 2)}
   ${drawOutlinedShape('M-64,-48 L52,-52 L60,70 L-58,72Z', sheet(paint, colour), lineColourOf(colour))}${drawOutlinedShape('M-36,-22 L20,-24 L21,0 L-35,2Z', '#f6f2ea', lineColourOf(colour), 2)}`;
/**
 * Here `colour` tints just the band. Crown, peak, cord and badge keep their own colours.
 */
const cap: Drawn = (paint, colour) => {
  // The path closes with a straight line at the bottom. The band, drawn afterwards, covers this
  // edge.
  const crown = 'M-66,-6 C-92,-30 -92,-58 -64,-66 C-30,-80 36,-80 68,-64 C94,-54 92,-28 66,-4Z';
  // The order matters: the peak overlaps the band, and cord and badge lie on top. At the left, the
  // peak begins at 12 and the band ends at 16, so no gap opens between them.
  return `${drawOutlinedShape(crown, paint.gradient([0, 0, 1, 0], [0, '#b9b8cc'], [0.5, '#f2f1f6'], [1, '#fffaf0']), '#6d6880')}
    ${drawOutlinedShape('M-66,-8 C-30,-20 30,-20 66,-6 L68,16 C30,4 -30,4 -66,16Z', colour, lineColourOf(colour))}
    ${drawOutlinedShape('M-64,12 C-30,2 30,2 66,14 C70,34 44,44 4,44 C-40,44 -70,34 -64,12Z', '#1c1a28', '#0d0b14')}${drawLine('M-40,32 C-14,38 22,38 44,30', '#8a88a0', 4, 0.7)}
    ${drawLine('M-58,9 C-24,0 26,0 60,10', '#e8b659', 5)}${drawOutlinedShape('M0,-36 C-10,-30 -20,-30 -28,-34 C-24,-22 -12,-16 0,-14 C12,-16 24,-22 28,-34 C20,-30 10,-30 0,-36Z', '#e8b659', '#7a5236', 1.8)}`;
};
/**
 * The pages come first and reach further than the cover: to 50 instead of 42 at the right, and to
 * 62 instead of 58 at the bottom. What sticks out is the visible edge of the paper. The line at
 * -38 sets off a spine 12 wide.
 */
const book: Drawn = (paint, colour) =>
  `${drawOutlinedShape('M-46,-62 L44,-62 L50,-56 L50,62 L-46,62Z', '#f2ead8', '#8d8798')}${drawOutlinedShape('M-50,-64 L42,-64 L42,58 L-50,58Z', sheet(paint, colour), lineColourOf(colour))}${drawLine('M-38,-64 L-38,58', lineColourOf(colour), 3)}${drawLine('M-20,-34 L24,-34 M-20,-20 L12,-20', '#e8b659', 5)}`;

/** The wrench and the toolbox are held in a fist. 0, 0 is between the fingers, and the hand comes from above. */
const wrench: Drawn = (paint, colour) => {
  // Runs straight across instead of diagonally like `sheet`, from a dark left edge to a bright
  // right one, which makes the narrow handle look round. The mug is shaded in the same way.
  const steel = paint.gradient([0, 0, 1, 0], [0, darker(colour, 0.35)], [0.5, colour], [1, lighter(colour, 0.6)]);
  // The handle starts 34 above the origin, so its end shows above the fist. The jaw opens
  // downward, with a notch 16 wide between 0 and 16.
  return drawOutlinedShape(
    'M-9,-34 L9,-34 L9,92 C26,98 34,116 30,136 L16,122 L0,122 L-4,138 C-22,128 -28,104 -9,92Z',
    steel,
    lineColourOf(colour),
  );
};
/**
 * The handle is drawn twice along one path, 11 wide in dark and 5 wide in light, which leaves an
 * outline of 3 on both sides. Change both paths together. Its ends reach down to 34, behind the
 * lid that starts at 30, so the box must be drawn after it. Its bar is at height 0, where the
 * fingers close.
 */
const toolbox: Drawn = (paint, colour) =>
  `${drawLine('M-34,34 L-34,6 Q-34,0 -28,0 L28,0 Q34,0 34,6 L34,34', '#3a3848', 11)}${drawLine('M-34,34 L-34,6 Q-34,0 -28,0 L28,0 Q34,0 34,6 L34,34', '#8a8898', 5)}
   ${drawOutlinedShape('M-100,44 L-88,30 L88,30 L100,44 L100,128 L-100,128Z', sheet(paint, colour), lineColourOf(colour))}${drawLine('M-100,62 L100,62', lineColourOf(colour), 4)}
   ${drawOutlinedShape('M-58,54 L-38,54 L-38,76 L-58,76Z M38,54 L58,54 L58,76 L38,76Z', '#c9ccd6', '#5d5a70', 2)}${drawLine('M-88,44 L70,44', lighter(colour, 0.6), 4, 0.5)}`;
/** The case stands on the ground. 0, 0 is the point on the ground between its wheels, and the grip is 728 above this point. */
const flightCase: Drawn = (paint, colour) =>
  `${drawLine('M-34,-400 L-34,-728 L34,-728 L34,-400', '#3a3848', 12)}${drawLine('M-34,-400 L-34,-728 L34,-728 L34,-400', '#a4a6b4', 6)}${drawLine('M-34,-728 L34,-728', '#2a2634', 17)}
   ${drawOutlinedShape('M-104,-398 Q-104,-416 -86,-416 L86,-416 Q104,-416 104,-398 L104,-34 Q104,-18 90,-18 L-90,-18 Q-104,-18 -104,-34Z', sheet(paint, colour), lineColourOf(colour))}
   ${drawLine('M-104,-310 L104,-310', lineColourOf(colour), 5)}${drawLine('M-97,-394 Q-97,-409 -84,-409 L78,-409', lighter(colour, 0.7), 3.4, 0.5)}
   ${drawOutlinedShape('M-74,-270 L74,-270 L74,-70 L-74,-70Z', mixColours(colour, '#1d1838', 0.2), lineColourOf(colour), 2.2)}${drawLine('M-74,-254 L74,-254', '#e8b659', 3.4)}
   ${drawOutlinedShape('M-56,-386 L0,-386 L0,-338 L-56,-338Z', '#f4a950', '#7a5236', 2)}${drawLine('M-44,-370 L-12,-370 M-44,-356 L-22,-356', '#7a5236', 3.4)}
   ${[-78, 78].map((x) => `<circle cx="${x}" cy="-14" r="15" fill="#1c1a28"/><circle cx="${x}" cy="-14" r="5" fill="#8a88a0"/>`).join('')}`;

/** The mug and the radio are held in front of the chest. The hand comes from below. */
const mug: Drawn = (paint, colour) =>
  `${drawLine('M30,-26 C56,-30 56,14 28,12', lineColourOf(colour), 12)}${drawLine('M30,-26 C56,-30 56,14 28,12', colour, 7)}
   ${drawOutlinedShape('M-32,-44 L32,-44 L28,30 C14,38 -14,38 -28,30Z', paint.gradient([0, 0, 1, 0], [0, darker(colour, 0.35)], [0.5, colour], [1, lighter(colour, 0.4)]), lineColourOf(colour))}
   <ellipse cx="0" cy="-44" rx="32" ry="9" fill="#5b3d33" stroke="${lineColourOf(colour)}" stroke-width="2.4"/>`;
/**
 * The aerial is drawn first and reaches 10 below the top of the body, which hides its foot. The
 * outline is a fixed near-black, whatever `colour` is.
 */
const radio: Drawn = (paint, colour) =>
  `${drawLine('M12,-50 L12,-104', '#15121c', 9)}${drawOutlinedShape('M-24,-54 Q-24,-60 -18,-60 L18,-60 Q24,-60 24,-54 L24,50 L-24,50Z', sheet(paint, colour), '#0d0b14')}
   ${drawOutlinedShape('M-15,-48 L15,-48 L15,-26 L-15,-26Z', '#8fc9b9', '#0d0b14', 2)}${drawLine('M-14,-14 L14,-14 M-14,-5 L14,-5 M-14,4 L14,4', '#6d6a80', 3.4)}`;
/** The keys hang from the raised hand. */
const keys: Drawn = (_paint, colour) =>
  `<g transform="translate(-12,50)">${drawLine('M-14,-4 A14,14 0 1 1 -13,-3', darker(colour, 0.5), 7)}${drawLine('M-14,-4 A14,14 0 1 1 -13,-3', colour, 4)}
   ${drawOutlinedShape('M-8,8 L4,10 L0,54 L-10,62 L-16,52Z', '#c9ccd6', '#5d5a70', 2)}${drawOutlinedShape('M6,8 L18,4 L32,46 L24,54 L14,50Z', '#e8b659', '#7a5236', 2)}</g>`;

/**
 * `where` must fit the origin for which the drawing was made. The flight case, for example, has
 * its origin on the ground and its grip 728 above, so with 'fist' it would hang far off the hand.
 * `as const satisfies` checks each entry but keeps the exact names, so other code can derive a
 * type of all belongings from this object.
 */
export const belongings = {
  clipboard: { where: 'chest', draw: clipboard },
  tablet: { where: 'chest', draw: tablet },
  folder: { where: 'chest', draw: folder },
  cap: { where: 'chest', draw: cap },
  book: { where: 'chest', draw: book },
  wrench: { where: 'fist', draw: wrench },
  toolbox: { where: 'fist', draw: toolbox },
  flightCase: { where: 'ground', draw: flightCase },
  mug: { where: 'raised', draw: mug },
  radio: { where: 'raised', draw: radio },
  keys: { where: 'raised', draw: keys },
} as const satisfies Record<string, { where: 'chest' | 'fist' | 'ground' | 'raised'; draw: Drawn }>;
