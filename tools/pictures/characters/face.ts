/** Draws faces that are turned a little to the right. The chin is at 0, 0. */
import {
  darker,
  drawLine,
  drawOutlinedShape,
  lighter,
  lineColourOf,
  mixColours,
  reddenSkinColour,
  type SvgDefinitions,
} from './coloursAndSvgShapes.ts';

export interface Face {
  /**
   * Must have the form #rrggbb, as must `iris`: the colour helpers cut the channels out at fixed
   * positions, and a short form such as #abc would yield NaN.
   */
  readonly skin: string;
  readonly iris: string;
  /**
   * Left out, it counts as female. It selects the jaw and lashes, and also changes eye size,
   * blush, default lip colour and the thickness of the brows.
   */
  readonly male?: boolean;
  /** How the eyes slant: from -1, drooping, to 1, rising. */
  readonly tilt?: number;
  /** How far the eyes are open: 0 is closed, 0.8 sleepy, 1.1 wide open. */
  readonly eyes?: number;
  readonly mouth?: keyof typeof mouths;
  readonly brows?: keyof typeof browShapes;
  /** How broad the face is: 0.94 is narrow, 1.06 broad. */
  readonly breadth?: number;
  readonly nose?: 'small' | 'long' | 'broad';
  readonly marks?: readonly (keyof typeof marks)[];
  /**
   * Overrides the lip colour that `drawFace` otherwise derives from the skin. Needs the form
   * #rrggbb too, because the open mouths mix it with another colour.
   */
  readonly lips?: string;
}

/**
 * The two outlines share the right side of the skull and differ mainly in the jaw: at about 40
 * above the chin, the left edge is at -98 for men and at -82 for women. The path has to stay
 * closed, since `drawFace` also clips the blush and the hair's shadow with it.
 */
const faceOutline = (male = false): string =>
  male
    ? 'M-118,-176 C-122,-118 -117,-72 -98,-40 C-74,-8 -30,10 14,10 C48,10 84,-14 102,-52 C114,-82 118,-126 115,-176 C114,-270 62,-318 0,-318 C-70,-318 -116,-270 -118,-176Z'
    : 'M-117,-176 C-121,-118 -112,-68 -82,-36 C-56,-10 -18,7 13,7 C40,7 72,-16 92,-50 C111,-82 118,-126 115,-176 C114,-270 62,-318 0,-318 C-70,-318 -115,-270 -117,-176Z';

const ink = '#33202e';

/**
 * Draws one eye around its own origin, then scales, turns and moves it into the face. `far` means
 * the eye at the right, which is slightly smaller because the head is turned.
 */
const drawEye = (paint: SvgDefinitions, face: Face, far: boolean): string => {
  const { iris, male, tilt = 0, eyes = 1 } = face;
  const white = 'M-29,4 C-24,-16 -9,-23 4,-22 C18,-21 27,-12 29,0 C24,17 12,22 -2,22 C-15,22 -25,15 -29,4Z';
  const colour = paint.gradient([0, 0, 0, 1], [0, darker(iris, 0.6)], [0.5, iris], [1, lighter(iris, 0.5)]);
  // The order matters: the shadow of the upper lid darkens iris and pupil, but the two highlights
  // come after it and stay bright.
  const ball = `<circle cx="4" cy="-1" r="23" fill="${darker(iris, 0.7)}"/><circle cx="4" cy="-1" r="21" fill="${colour}"/>
    <circle cx="5" cy="-2" r="10.5" fill="#1d1020"/>
    <path d="M-32,-30 H32 V-6 C12,-17 -12,-17 -32,-1Z" fill="#47264e" opacity="0.42"/>
    <ellipse cx="13" cy="-9" rx="6" ry="6.6" fill="#fff"/><circle cx="-4" cy="10" r="3.4" fill="#fff" opacity="0.7"/>`;
  // Women's lashes end in a wing at the outer corner, which is on the left of the near eye and on
  // the right of the far one. Hence two shapes, while one is enough for men.
  const lashes = male
    ? 'M-32,4 C-24,-19 -9,-25.5 5,-25 C19,-24 28,-14 31,0 C25,-10 15,-18.5 3,-19 C-11,-19.5 -22,-10 -32,4Z'
    : far
      ? 'M39,-12 L29,-9 C23,-20 12,-27 0,-27 C-14,-27 -27,-16 -31,2 C-25,-9 -14,-17.5 -1,-18 C12,-18.5 22,-11 27,1 C32,-1 36,-5 39,-12Z'
      : 'M-42,-11 L-30,-7 C-23,-21 -9,-28 5,-27 C19,-26 29,-14 31,0 C25,-10 15,-17.5 3,-18 C-11,-18.5 -22,-10 -27,4 C-32,3 -38,-2 -42,-11Z';
  const skinLine = lineColourOf(face.skin);
  const size = (male ? 0.88 : 1) * (far ? 0.94 : 1.04);
  // The eyes turn in opposite directions, so that both outer corners move up together. With a tilt
  // of 0.5 the near eye turns by 4 degrees and the far one by -4.
  const place = `translate(${far ? 64 : -35},-123) rotate(${(far ? -8 : 8) * tilt})`;
  // A height scaled by 0 would make the eye vanish, so a closed eye gets a drawing of its own.
  // Only exactly 0 leads here; a value such as 0.1 gives a very flat open eye.
  if (eyes === 0) {
    const lid = 'M-31,2 C-17,17 15,18 31,3 C15,11 -15,10 -31,2Z';
    const wing = male ? '' : far ? 'M28,4 L38,5 L24,10Z' : 'M-28,4 L-40,5 L-24,11Z';
    return `<g transform="${place} scale(${size})">${drawOutlinedShape(lid + wing, ink, ink)}${drawLine('M-22,-10 C-10,-17 12,-18 24,-9', skinLine, 2, 0.4)}</g>`;
  }
  // `eyes` changes the height alone: a woman's near eye at 0.8 is scaled by 1.04 across and 0.832
  // down. The lashes follow the eyeball to cover its clipped upper edge.
  return `<g transform="${place} scale(${size},${size * eyes * (male ? 0.92 : 1)})">
    ${drawOutlinedShape(white, '#fbf4ec', 'none')}${paint.inside(white, ball)}
    <path d="${lashes}" fill="${ink}"/>
    ${drawLine('M-18,18 C-8,25 10,26 22,15', skinLine, 1.8, 0.6)}
    ${drawLine('M-25,-25 C-12,-36 12,-37 26,-24', skinLine, 2, male ? 0.7 : 0.5)}
  </g>`;
};

const lipLine = '#7c2f42';
/**
 * Each entry draws a mouth at its final place in the face, right of the middle because the head is
 * turned. The keys are also the permitted values of `Face.mouth`, so a new entry needs no change
 * there.
 */
const mouths = {
  smile: (lips: string) =>
    `<path d="M-6,-54 C8,-60 16,-58 20,-56 C26,-59 36,-60 46,-57 C38,-38 4,-34 -6,-54Z" fill="${lips}" opacity="0.55"/>
     ${drawLine('M-13,-57 C2,-44 36,-44 50,-60', lipLine, 4)}`,
  // Teeth and tongue lie on the dark opening. The line repeats the path of the opening and comes
  // last, to cover their edges.
  grin: (lips: string) =>
    `<path d="M-17,-61 C4,-53 36,-54 54,-64 C50,-34 34,-24 17,-24 C0,-24 -13,-36 -17,-61Z" fill="#6c1f2e"/>
     <path d="M-15,-58 C4,-51 36,-52 52,-61 C51,-54 49,-50 47,-46 C32,-40 4,-40 -10,-45 C-13,-50 -14,-54 -15,-58Z" fill="#fdf8f0"/>
     <path d="M-1,-31 C8,-39 28,-39 36,-32 C30,-26 24,-24 17,-24 C10,-24 4,-26 -1,-31Z" fill="#d9606a"/>
     ${drawLine('M-17,-61 C4,-53 36,-54 54,-64 C50,-34 34,-24 17,-24 C0,-24 -13,-36 -17,-61Z', mixColours(lips, lipLine, 0.5), 3.4)}`,
  smirk: (lips: string) =>
    `<path d="M-2,-50 C10,-57 18,-56 22,-55 C30,-58 38,-60 48,-62 C40,-40 10,-34 -2,-50Z" fill="${lips}" opacity="0.5"/>
     ${drawLine('M-8,-50 C12,-44 38,-48 54,-67', lipLine, 4)}`,
  calm: (lips: string) =>
    `<path d="M-2,-52 C8,-59 16,-58 20,-56 C26,-59 34,-59 42,-54 C32,-40 8,-38 -2,-52Z" fill="${lips}" opacity="0.6"/>
     ${drawLine('M-6,-51 C8,-47 30,-47 45,-54', lipLine, 3.8)}`,
  chat: (lips: string) =>
    `<path d="M-4,-56 C10,-60 30,-61 44,-59 C42,-38 32,-32 20,-32 C8,-32 -1,-40 -4,-56Z" fill="#6c1f2e"/>
     <path d="M-2,-54 C10,-58 30,-59 43,-57 L41,-50 C28,-47 10,-47 0,-49Z" fill="#fdf8f0"/>
     ${drawLine('M-4,-56 C10,-60 30,-61 44,-59 C42,-38 32,-32 20,-32 C8,-32 -1,-40 -4,-56Z', mixColours(lips, lipLine, 0.5), 3.4)}`,
} as const;

/**
 * Each pair holds the near brow first and the far brow second; `drawBrows` relies on this order.
 */
const browShapes = {
  soft: [
    'M-74,-168 C-58,-187 -32,-190 -8,-179 C-32,-181 -54,-178 -74,-168Z',
    'M98,-170 C84,-187 62,-190 42,-180 C62,-181 82,-179 98,-170Z',
  ],
  raised: [
    'M-74,-174 C-60,-198 -32,-202 -8,-187 C-32,-191 -54,-188 -74,-174Z',
    'M98,-172 C84,-190 62,-193 42,-182 C62,-184 82,-182 98,-172Z',
  ],
  straight: [
    'M-76,-171 C-56,-184 -30,-185 -6,-176 C-30,-176 -54,-174 -76,-171Z',
    'M100,-172 C84,-184 62,-185 42,-177 C62,-177 82,-176 100,-172Z',
  ],
  firm: [
    'M-76,-178 C-56,-190 -30,-184 -4,-168 C-30,-173 -54,-176 -76,-178Z',
    'M102,-180 C84,-190 62,-184 40,-169 C62,-174 82,-178 102,-180Z',
  ],
  kind: [
    'M-76,-164 C-60,-184 -34,-193 -10,-189 C-34,-185 -56,-177 -76,-164Z',
    'M100,-166 C86,-184 64,-193 44,-190 C64,-185 84,-177 100,-166Z',
  ],
} as const;

const marks = {
  // The heights look scattered but are computed from the index, so every drawing is the same: the
  // first four are -88, -81, -74 and -84, and none leaves the range from -88 to -72.
  freckles: (skin: string) =>
    [-70, -56, -44, -62, -34, 54, 68, 82, 74, 10, 32]
      .map(
        (x, index) =>
          `<circle cx="${x}" cy="${-88 + ((index * 7) % 17)}" r="2.5" fill="${darker(reddenSkinColour(skin), 0.25)}" opacity="0.6"/>`,
      )
      .join(''),
  mole: (skin: string) => `<circle cx="-22" cy="-46" r="3.4" fill="${darker(skin, 0.6)}"/>`,
  moleByEye: (skin: string) => `<circle cx="92" cy="-94" r="3.2" fill="${darker(skin, 0.6)}"/>`,
  lines: (skin: string) =>
    [
      'M-22,-84 C-32,-74 -34,-62 -30,-52',
      'M58,-84 C66,-74 68,-64 64,-54',
      'M-76,-112 L-88,-118',
      'M-76,-104 L-90,-104',
      'M-40,-216 C-10,-222 40,-222 66,-216',
    ]
      .map((path) => drawLine(path, darker(reddenSkinColour(skin), 0.2), 2.6, 0.55))
      .join(''),
} as const;

/**
 * Each entry holds the line of the nose and the x position of the highlight on it, which has to
 * move with the shape.
 */
const noses = {
  small: ['M16,-89 C22,-82 31,-81 34,-88', 30],
  long: ['M14,-86 C20,-77 34,-75 38,-84 M40,-100 C38,-112 34,-122 32,-130', 32],
  broad: ['M6,-86 C12,-77 20,-79 24,-77 C30,-76 38,-78 42,-86', 27],
} as const;

/** Enlarges the parts of the face a little, such as the eyes and the mouth. */
export const enlargeFacialFeatures = (content: string): string =>
  `<g transform="translate(14,-104) scale(1.1) translate(-14,104)">${content}</g>`;

/**
 * Builds the face from back to front: ears, head, shadow of the hair and blush, then the features.
 * `hairShadow` is a path in face coordinates; it is shifted, blurred and clipped to the head. The
 * brows are left to `drawBrows`.
 */
export const drawFace = (paint: SvgDefinitions, face: Face, hairShadow: string): string => {
  const { skin, male, breadth = 1, mouth = 'smile', nose = 'small' } = face;
  const outline = faceOutline(male);
  const warm = reddenSkinColour(skin);
  const line = lineColourOf(skin);
  const fill = paint.gradient([0, 0.4, 1, 0.25], [0, mixColours(skin, warm, 0.5)], [0.4, skin], [1, lighter(skin, 0.22)]);
  const blush = paint.glow([0, '#e8586a', male ? 0.16 : 0.3], [1, '#e8586a', 0]);
  const ear = 'M-110,-140 C-134,-156 -142,-122 -134,-98 C-128,-74 -112,-64 -103,-76Z';
  const farEar = 'M108,-138 C122,-150 130,-124 124,-102 C120,-84 110,-76 104,-82Z';
  // A chosen colour wins. Otherwise men get the reddened skin tone, and women the same tone with
  // 45% of a stronger red.
  const lips = face.lips ?? (male ? warm : mixColours(warm, '#c4424f', 0.45));
  const [noseLine, noseTip] = noses[nose];
  // The ears come first so that the head covers their inner edges. `breadth` stretches only this
  // group, about x = 0; eyes, nose and mouth keep their width and place on a broad or narrow face.
  return `<g transform="scale(${breadth},1)">${drawOutlinedShape(farEar, warm, line)}${drawOutlinedShape(ear, mixColours(skin, warm, 0.5), line)}
    ${drawLine('M-116,-128 C-130,-128 -130,-106 -118,-94', warm, 5, 0.8)}${paint.round(14, drawOutlinedShape(outline, fill, line))}
    ${paint.inside(
      outline,
      `${paint.blurred(5, `<path d="${hairShadow}" transform="translate(-5,15)" fill="${darker(warm, 0.1)}" opacity="0.7"/>`)}
       <ellipse cx="-54" cy="-82" rx="38" ry="25" fill="${blush}"/><ellipse cx="84" cy="-82" rx="28" ry="24" fill="${blush}"/>`,
    )}</g>
    ${enlargeFacialFeatures(
      `${(face.marks ?? []).map((mark) => marks[mark](skin)).join('')}${drawEye(paint, face, false)}${drawEye(paint, face, true)}
       ${drawLine(noseLine, darker(warm, 0.25), 3.4, 0.85)}<ellipse cx="${noseTip}" cy="-101" rx="6" ry="9" fill="#fff" opacity="0.2"/>
       ${mouths[mouth](lips)}${drawLine('M10,-27 C16,-24 26,-24 31,-28', warm, 5, 0.7)}`,
    )}`;
};

/** The brows are drawn over the hair. Otherwise a fringe would hide the person's mood. */
export const drawBrows = (face: Face, colour: string): string => {
  const brow = darker(colour, 0.35);
  const [near, far] = browShapes[face.brows ?? 'soft'];
  // The stroke has the colour of the fill and so thickens the brow, by half its width on each
  // side: 3 for men, 1.3 for women.
  const line = `stroke="${brow}" stroke-width="${face.male ? 6 : 2.6}" stroke-linejoin="round"`;
  // Needs the same enlargement as the features in `drawFace`, or the brows would no longer sit
  // correctly above the eyes.
  return enlargeFacialFeatures(`<path d="${near}${far}" fill="${brow}" ${line}/>`);
};
