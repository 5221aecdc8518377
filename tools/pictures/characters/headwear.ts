/** What people wear on their heads and faces. The chin is at 0, 0. */

import { darker, drawLine, drawOutlinedShape, lighter, lineColourOf, type SvgDefinitions } from './coloursAndSvgShapes.ts';
import { enlargeFacialFeatures } from './face.ts';

/**
 * Returns SVG in the coordinates of the unscaled head. `drawPerson` shrinks and turns it with the
 * rest of the head.
 */
type Drawn = (paint: SvgDefinitions, colour: string) => string;

/**
 * The round lens needs two half ellipses, because an SVG arc that ends where it starts draws
 * nothing. Its ends lie `x - width` and `x + width` apart, so each arc is exactly one half.
 */
const lens = (x: number, width: number, round: boolean): string =>
  round
    ? `M${x - width},-122 A${width},33 0 1 1 ${x + width},-122 A${width},33 0 1 1 ${x - width},-122Z`
    : `M${x - width},-146 C${x - width / 2},-152 ${x + width / 2},-152 ${x + width},-146 C${x + width + 2},-116 ${x + width - 10},-94 ${x},-94 C${x - width + 10},-94 ${x - width - 2},-116 ${x - width},-146Z`;

const glasses =
  (round: boolean): Drawn =>
  (_paint, colour) => {
    const frame = `${lens(-34, 42, round)}${lens(65, 36, round)}`;
    // The bridge and the side pieces start at the edges of the lenses: -34 + 42 = 8 and 65 - 36 =
    // 29 for the bridge, -34 - 42 = -76 and 65 + 36 = 101 for the sides. A change to a lens must
    // be repeated here.
    const rest = 'M8,-130 C14,-138 22,-138 29,-130 M-76,-132 L-114,-138 M101,-132 L112,-134';
    // The frame is stroked twice, dark at 6.4 and then in its colour at 4, which leaves a dark
    // edge of 1.2 on either side. Other thin pieces below get their edges in the same way.
    return enlargeFacialFeatures(`<path d="${frame}" fill="#dfeaff" opacity="0.16"/>${drawLine(`${frame}${rest}`, darker(colour, 0.35), 6.4)}${drawLine(`${frame}${rest}`, colour, 4)}
      ${drawLine('M-58,-138 L-66,-116 M-44,-142 L-60,-100 M46,-138 L40,-116', '#fff', 4, 0.4)}`);
  };

/** Only the near side of the headset is drawn, because the head hides the far side. */
const headset: Drawn = (paint, colour) => {
  // The band peaks at 362 above the chin, and half of its 17 wide stroke brings that to 370.5. The
  // `headset` entry in `heights` of figure.ts must follow if the band is raised.
  const band = 'M-124,-150 C-150,-290 -84,-362 10,-362 C98,-362 146,-290 126,-160';
  const cup =
    'M-146,-146 C-150,-160 -126,-168 -116,-156 C-104,-136 -104,-92 -114,-74 C-126,-62 -148,-70 -146,-86 C-152,-104 -152,-128 -146,-146Z';
  // The order matters: the cup hides the near end of the band, the arm of the microphone runs over
  // the cup, and the dark tip covers the end of the arm.
  return `${drawLine(band, darker(colour, 0.6), 17)}${drawLine(band, colour, 12)}${drawLine('M-70,-336 C-30,-358 40,-358 74,-338', lighter(colour, 0.6), 3.4, 0.7)}
    ${paint.round(7, drawOutlinedShape(cup, colour, lineColourOf(colour)))}
    ${drawLine('M-130,-76 C-124,-40 -90,-24 -46,-30', darker(colour, 0.6), 8)}${drawLine('M-130,-76 C-124,-40 -90,-24 -46,-30', lighter(colour, 0.2), 4.4)}
    ${drawOutlinedShape('M-52,-40 C-36,-44 -22,-38 -22,-30 C-22,-22 -38,-18 -52,-22Z', '#2a2634', '#15121c')}`;
};

const studs: Drawn = (_paint, colour) =>
  `<circle cx="-122" cy="-72" r="7" fill="${colour}" stroke="${lineColourOf(colour)}" stroke-width="2"/><circle cx="-120" cy="-74" r="2.4" fill="#fff"/>`;
const hoops: Drawn = (_paint, colour) => {
  // The path stays open, from x = -122 to x = -118, so the ring has a small gap at the ear.
  const hoop = 'M-122,-76 C-142,-66 -142,-34 -122,-32 C-106,-34 -106,-66 -118,-76';
  return drawLine(hoop, darker(colour, 0.5), 6.4) + drawLine(hoop, colour, 4);
};
/**
 * The short wire ends at -60, just inside the drop that starts at -62, so the drop hides its end.
 */
const drops: Drawn = (_paint, colour) =>
  drawLine('M-121,-76 L-121,-60', darker(colour, 0.4), 3) +
  drawOutlinedShape('M-121,-62 C-132,-44 -130,-34 -121,-33 C-112,-34 -110,-44 -121,-62Z', colour, lineColourOf(colour), 2);

/**
 * Shared by the moustache, the beard and the chin of the goatee, so that both parts of a goatee
 * have matching shades.
 */
const beardFill = (paint: SvgDefinitions, colour: string) =>
  paint.gradient([0, 0, 1, 0.4], [0, darker(colour, 0.4)], [0.6, colour], [1, lighter(colour, 0.1)]);
const moustacheShape = 'M18,-76 C4,-82 -14,-74 -28,-56 C-12,-54 6,-56 19,-62 C32,-56 48,-56 62,-60 C50,-76 32,-82 18,-76Z';
const moustache: Drawn = (paint, colour) =>
  enlargeFacialFeatures(drawOutlinedShape(moustacheShape, beardFill(paint, colour), lineColourOf(colour), 2));
/**
 * The second loop in the path is the mouth. With `evenodd` it stays empty whichever way it runs;
 * without the hole the beard would cover the mouth, because it is painted after the face.
 */
const beard: Drawn = (paint, colour) =>
  `<path fill-rule="evenodd" d="M-119,-130 C-122,-84 -118,-54 -98,-26 C-72,6 -30,24 16,24 C52,24 88,2 104,-36 C114,-64 116,-96 114,-128 C106,-98 98,-74 82,-64 C70,-58 62,-70 50,-76 C38,-82 26,-80 19,-76 C10,-81 -4,-80 -16,-74 C-30,-66 -40,-56 -56,-58 C-84,-64 -104,-94 -113,-130Z M-12,-56 C2,-62 36,-62 48,-58 C46,-40 34,-32 18,-32 C4,-32 -8,-40 -12,-56Z" fill="${beardFill(paint, colour)}" stroke="${lineColourOf(colour)}" stroke-width="2.2"/>`;
const goatee: Drawn = (paint, colour) =>
  moustache(paint, colour) +
  drawOutlinedShape(
    'M-10,-32 C4,-20 32,-20 46,-34 C46,-6 36,16 18,18 C-2,16 -12,-8 -10,-32Z',
    beardFill(paint, colour),
    lineColourOf(colour),
    2,
  );
/**
 * A blurred and faint patch without an outline. It leaves the mouth free by the same `evenodd`
 * hole as `beard`.
 */
const stubble: Drawn = (paint, colour) =>
  paint.blurred(
    3,
    `<path fill-rule="evenodd" d="M-117,-110 C-116,-72 -98,-40 -70,-16 C-40,6 -10,8 14,8 C46,8 82,-12 100,-50 C110,-74 114,-96 113,-112 C98,-90 80,-78 60,-80 C40,-84 0,-84 -24,-80 C-60,-74 -96,-84 -117,-110Z M-14,-58 C2,-64 36,-64 50,-60 C46,-44 34,-38 18,-38 C4,-38 -10,-44 -14,-58Z" fill="${colour}" opacity="0.22"/>`,
  );

/** Cloth that covers the hair and falls over the shoulders. */
const headscarf: Drawn = (paint, colour) => {
  const fill = paint.gradient([0, 0.5, 1, 0], [0, darker(colour, 0.35)], [0.5, colour], [1, lighter(colour, 0.2)]);
  // The first loop is the cloth and the second is the opening for the face, which ends at the
  // chin, y = 0. The `evenodd` rule below cuts it out.
  const around =
    'M-150,20 C-170,-60 -170,-240 -96,-326 C-40,-372 60,-372 108,-320 C166,-250 164,-70 150,10 C160,60 150,100 120,120 C60,150 -60,150 -130,124 C-156,100 -158,60 -150,20Z M-100,-160 C-106,-100 -96,-62 -70,-34 C-46,-10 -10,0 14,0 C42,0 70,-16 86,-46 C104,-80 108,-120 102,-164 C92,-236 50,-268 2,-268 C-52,-268 -94,-230 -100,-160Z';
  const folds =
    'M-120,-250 C-60,-330 60,-336 110,-262 M-134,-180 C-130,-110 -126,-50 -80,10 M130,-190 C134,-110 120,-40 84,6 M-130,40 C-80,80 -10,60 60,20 M-120,90 C-60,110 40,100 120,50 M-100,20 C-40,60 40,60 96,10';
  return paint.round(
    12,
    `<path fill-rule="evenodd" d="${around}" fill="${fill}" stroke="${lineColourOf(colour)}" stroke-width="2.4"/>${drawLine(folds, darker(colour, 0.4), 5, 0.4)}${drawLine(folds, lighter(colour, 0.4), 2, 0.3)}`,
  );
};

/**
 * The pin is drawn level around its own centre, then turned and moved to its place, so its size
 * can change without working out slanted coordinates.
 */
const hairpin: Drawn = (_paint, colour) =>
  `<g transform="translate(-92,-232) rotate(-52)">${drawOutlinedShape('M-24,-6 L24,-6 L24,6 L-24,6Z', colour, lineColourOf(colour))}${drawLine('M-18,-2 L18,-2', lighter(colour, 0.7), 2.4)}</g>`;
const headband: Drawn = (_paint, colour) => {
  const band = 'M-132,-176 C-130,-300 -60,-334 8,-334 C84,-334 134,-290 132,-180';
  return (
    drawLine(band, lineColourOf(colour), 23) +
    drawLine(band, colour, 18) +
    drawLine('M-84,-294 C-40,-330 40,-336 90,-298', lighter(colour, 0.5), 4, 0.6)
  );
};
/**
 * The goggles rest on the forehead, well above the eyes. `colour` sets the strap and the rims,
 * while the glass keeps its fixed blues.
 */
const goggles: Drawn = (paint, colour) => {
  const strap = 'M-134,-220 C-80,-262 80,-264 134,-224';
  const glass = paint.gradient([0, 0, 1, 1], [0, '#8fc9d9'], [0.5, '#3d6a90'], [1, '#26345c']);
  // The same path is drawn around x = -44 and x = 52, after the strap, so the glasses cover its
  // middle. Each spans 42 to both sides, which leaves a gap from -2 to 10.
  return `${drawLine(strap, darker(colour, 0.6), 20)}${drawLine(strap, colour, 15)}
    ${[-44, 52].map((x) => drawOutlinedShape(`M${x - 42},-256 C${x - 38},-288 ${x + 38},-288 ${x + 42},-256 C${x + 40},-222 ${x - 40},-222 ${x - 42},-256Z`, glass, darker(colour, 0.5), 9) + drawLine(`M${x - 26},-262 L${x - 10},-274`, '#fff', 5, 0.7)).join('')}`;
};

/**
 * The keys are the names for `Person.wears`, and figure.ts looks them up in `heights` too. A new
 * piece that rises above the hair needs an entry there, or the picture may cut it off.
 */
export const headwear = {
  glasses: glasses(false),
  roundGlasses: glasses(true),
  headset,
  studs,
  hoops,
  drops,
  headscarf,
  hairpin,
  headband,
  goggles,
} as const;

/** Beards, which are drawn in the colour of the hair. */
export const beards = { moustache, beard, goatee, stubble } as const;
