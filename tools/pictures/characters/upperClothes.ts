/** What people wear above the waist. */

import type { Tailor } from './clothesFitting.ts';
import { darker, drawLine, drawOutlinedShape, lighter, lineColourOf, mixColours } from './coloursAndSvgShapes.ts';
import { clothCrease, type Point } from './curves.ts';

const dusk = '#1d1838';

const shirtBody =
  'M-40,44 C-70,60 -104,64 -118,84 C-132,104 -124,150 -114,200 C-106,236 -100,262 -98,290 C-97,304 -94,312 -88,318 C-40,332 50,336 94,326 C102,318 102,308 102,296 C104,270 112,246 122,212 C132,176 126,110 116,88 C104,68 80,62 52,46Z';
const jacketBody =
  'M-40,44 C-70,60 -104,64 -120,84 C-134,104 -128,150 -118,200 C-108,240 -94,276 -92,310 C-96,360 -124,400 -134,474 C-80,502 60,508 134,478 C132,420 112,370 102,322 C100,290 112,250 124,212 C134,176 128,110 118,88 C106,68 80,62 52,46Z';
const knitBody =
  'M-40,44 C-70,60 -104,64 -120,84 C-134,104 -128,150 -118,200 C-110,240 -102,276 -100,320 C-102,360 -110,380 -114,414 C-60,434 60,438 116,420 C116,384 108,360 106,324 C106,290 114,250 124,212 C134,176 128,110 118,88 C106,68 80,62 52,46Z';

/** Draws the shadows under the far arm, under the chest and along the near side. */
const bodyShade = (tailor: Tailor, female: boolean): string =>
  tailor.shade('M-146,60 C-134,200 -104,260 -96,320 C-96,380 -114,430 -124,500 L-160,500 L-170,60Z', 0.55, 16) +
  tailor.shade('M140,100 C134,180 116,260 108,320 L140,320 L150,100Z', 0.25, 9) +
  (female
    ? tailor.shade('M30,232 C70,250 110,240 130,206 L136,250 C110,276 60,276 30,258Z', 0.38, 10) +
      tailor.shade('M-96,236 C-60,262 -10,262 20,240 L20,266 C-20,280 -70,280 -100,258Z', 0.3, 10)
    : tailor.shade('M24,196 C60,216 100,212 126,190 L128,214 C96,232 56,232 24,214Z', 0.2, 10));

const waistFolds = (tailor: Tailor, colour: string): string =>
  tailor.folds(
    colour,
    clothCrease([-94, 300], [-50, 318], [10, 300], 7),
    clothCrease([-100, 270], [-70, 290], [-30, 288], 6),
    clothCrease([104, 296], [72, 312], [36, 304], 7),
    clothCrease([108, 262], [84, 284], [58, 286], 6),
    clothCrease([-118, 166], [-94, 196], [-70, 232], 7),
    clothCrease([122, 176], [102, 194], [88, 224], 6),
  );

/** Draws the triangle of a shirt that shows between lapels or in a neckline. */
const shirtFront = (tailor: Tailor, colour: string, depth = 310): string =>
  `<path d="${tailor.fit(`M-30,40 L30,${depth} L52,40Z`)}" fill="${colour}"/>` +
  tailor.shade(`M-30,40 L30,${depth} L14,${depth} L-44,40Z`, 0.3, 6);

export const collar = (tailor: Tailor, colour: string): string =>
  tailor.cloth('M-33,30 C-40,44 -46,52 -46,60 L-12,104 L10,72 C-8,62 -24,48 -33,30Z', colour) +
  tailor.cloth('M44,30 C50,44 56,50 56,58 L34,104 L10,72 C26,62 38,48 44,30Z', colour);

export const openCollar = (tailor: Tailor, colour: string): string =>
  tailor.cloth('M-33,28 C-42,44 -52,54 -52,64 L-26,112 L8,112 C-8,92 -26,60 -33,28Z', colour) +
  tailor.cloth('M44,28 C52,42 60,50 62,60 L44,108 L10,112 C24,92 40,58 44,28Z', colour);

export const tie = (tailor: Tailor, colour: string): string =>
  tailor.cloth('M0,72 L22,72 L26,92 L-2,92Z', colour) +
  tailor.cloth(
    'M1,92 L24,92 C32,150 38,220 38,262 L28,296 L10,264 C10,200 6,140 1,92Z',
    colour,
    tailor.shade('M0,92 L30,92 L30,104 L0,104Z', 0.7, 3),
  );

export const bowTie = (tailor: Tailor, colour: string): string =>
  tailor.cloth(
    'M10,88 C-10,66 -36,64 -44,76 C-46,94 -38,112 -26,114 C-12,110 0,100 10,88Z',
    colour,
    tailor.folds(colour, clothCrease([6, 88], [-14, 88], [-34, 84], 4)),
  ) +
  tailor.cloth(
    'M12,88 C28,66 50,64 58,76 C60,92 52,110 42,112 C30,108 20,100 12,88Z',
    colour,
    tailor.folds(colour, clothCrease([14, 88], [32, 88], [48, 84], 4)),
  ) +
  tailor.cloth(
    'M6,94 C0,120 -8,140 -12,162 L8,158 C14,136 14,114 14,96Z M12,94 C18,118 24,136 32,156 L46,146 C36,128 26,110 20,94Z',
    colour,
  ) +
  tailor.place([10, 88], 0, drawOutlinedShape('M-8,-8 L8,-9 L9,9 L-8,9Z', lighter(colour, 0.1), lineColourOf(colour)));

export const scarf = (tailor: Tailor, colour: string): string =>
  tailor.cloth(
    'M-44,34 C-20,62 32,64 52,34 C62,50 62,66 50,78 C26,98 -20,98 -46,76 C-56,64 -54,48 -44,34Z',
    colour,
    tailor.folds(colour, clothCrease([-48, 60], [0, 90], [54, 58], 6), clothCrease([-36, 48], [4, 72], [48, 46], 4)),
  ) +
  tailor.cloth(
    'M20,84 C40,100 48,130 44,170 L16,174 C18,140 12,110 4,90Z',
    colour,
    tailor.folds(colour, clothCrease([24, 100], [32, 130], [30, 168], 4)),
  );

const button = (tailor: Tailor, x: number, y: number, colour: string, radius = 7): string =>
  tailor.place(
    [x, y],
    0,
    `<circle r="${radius}" fill="${colour}" stroke="${lineColourOf(colour)}" stroke-width="2"/><circle cx="${radius * 0.28}" cy="${-radius * 0.28}" r="${radius * 0.36}" fill="${lighter(colour, 0.7)}"/>`,
  );

export const pilotWings = (tailor: Tailor, gold: string, x = 86, y = 168): string =>
  tailor.place(
    [x, y],
    4,
    `${drawOutlinedShape(
      'M0,0 C-8,-8 -20,-9 -28,-6 C-22,0 -12,6 0,7 C12,6 22,0 28,-6 C20,-9 8,-8 0,0Z',
      gold,
      lineColourOf(gold),
      1.6,
    )}<circle r="5.4" cy="1" fill="${gold}" stroke="${lineColourOf(gold)}" stroke-width="1.6"/>`,
  );

interface Look {
  readonly female: boolean;
  readonly colour: string;
  readonly shirt: string;
  /** The colour of buttons, badges and buckles. */
  readonly metal: string;
}

/** Draws the jacket of a suit or of a captain. Its neckline has room for a tie, a bow or an open collar. */
export const jacket = (tailor: Tailor, { female, colour, shirt, metal }: Look, buttons: 'row' | 'double' | 'one'): string => {
  const line = lineColourOf(colour);
  const pockets = 'M-100,396 L-44,404 M64,404 L108,396';
  const body = tailor.cloth(
    jacketBody,
    colour,
    bodyShade(tailor, female) +
      tailor.folds(
        colour,
        clothCrease([-92, 306], [-40, 326], [24, 312], 8),
        clothCrease([-94, 322], [-60, 350], [-20, 356], 7),
        clothCrease([102, 318], [70, 334], [34, 326], 7),
        clothCrease([104, 330], [84, 356], [60, 366], 6),
        clothCrease([-118, 170], [-92, 200], [-66, 236], 7),
        clothCrease([122, 180], [100, 196], [84, 226], 6),
      ) +
      tailor.shine(
        colour,
        clothCrease([60, 120], [96, 160], [104, 200], 9),
        clothCrease([50, 380], [80, 420], [92, 470], 8),
        clothCrease([-60, 400], [-70, 440], [-76, 480], 7),
      ) +
      tailor.seam('M36,318 C40,380 46,430 60,500', line, 2.6) +
      tailor.seam(pockets, line, 9, 0.9) +
      tailor.seam(pockets, lighter(colour, 0.15), 4) +
      tailor.shade(
        'M-48,50 C-82,90 -86,180 -66,210 C-40,260 0,300 36,340 L60,320 C80,240 90,160 88,110 C80,80 60,60 52,46Z',
        0.3,
        6,
      ),
  );
  const lapels =
    tailor.cloth('M-44,50 C-62,84 -72,120 -70,150 L-46,158 L-58,178 C-38,236 0,282 34,320 C26,240 -4,140 -34,56Z', colour) +
    tailor.cloth('M54,50 C74,84 82,120 80,150 L60,158 L70,178 C66,230 52,282 36,320 C36,240 42,140 46,56Z', colour);
  const places: readonly Point[] = {
    row: [
      [38, 340],
      [44, 392],
    ],
    double: [
      [4, 344],
      [62, 340],
      [2, 392],
      [66, 388],
      [2, 440],
      [72, 436],
    ],
    one: [[38, 342]],
  }[buttons].map(([x = 0, y = 0]) => [x, y]);
  return body + shirtFront(tailor, shirt) + lapels + places.map(([x, y]) => button(tailor, x, y, metal)).join('');
};

/** Draws a shirt that is tucked in. */
export const shirt = (tailor: Tailor, { female, shirt: colour }: Look, details = ''): string =>
  tailor.cloth(
    shirtBody,
    colour,
    bodyShade(tailor, female) +
      waistFolds(tailor, colour) +
      tailor.seam('M10,72 C20,150 28,240 28,334', lineColourOf(colour), 2.2, 0.6) +
      [120, 170, 220, 270].map((y) => button(tailor, 16 + y / 26, y, mixColours(colour, '#8a86a0', 0.4), 3.6)).join('') +
      details,
  );

/** Draws the loops on the shoulders that show the rank. */
export const epaulettes = (tailor: Tailor, colour: string, gold: string, count: number): string => {
  const bars = Array.from({ length: count }, (_, index) => `M${-20 + index * 10},-9 L${-20 + index * 10},9`).join('');
  const strap =
    drawOutlinedShape('M-32,-12 L26,-12 L34,0 L26,12 L-32,12Z', colour, lineColourOf(colour)) + drawLine(bars, gold, 5.4);
  return (
    tailor.place([-86, 74], -22, `<g transform="scale(-1,1)">${strap}</g>`) +
    tailor.place([90, 70], 20, `<g transform="scale(0.86,1)">${strap}</g>`)
  );
};

export const chestPockets = (tailor: Tailor, colour: string): string => {
  const pocket = (x: number, width: number) =>
    tailor.seam(
      `M${x},158 L${x + width},160 L${x + width - 1},212 L${x + width / 2},220 L${x + 1},211Z`,
      lineColourOf(colour),
      2.2,
      0.7,
    ) + tailor.seam(`M${x - 2},170 L${x + width / 2},180 L${x + width + 2},171`, lineColourOf(colour), 2.2, 0.7);
  return pocket(-76, 46) + pocket(52, 42);
};

/** A jumper, or a cardigan when it is open. */
export const knittedTop = (tailor: Tailor, { female, colour, shirt: below }: Look, open: boolean, sleeveless = false): string => {
  const ribs = Array.from({ length: 24 }, (_, index) => `M${-112 + index * 10},398 L${-112 + index * 10},440`).join('');
  const line = lineColourOf(colour);
  const body = tailor.cloth(
    knitBody,
    colour,
    bodyShade(tailor, female) +
      waistFolds(tailor, colour) +
      tailor.folds(colour, clothCrease([-108, 380], [-50, 396], [10, 380], 8), clothCrease([110, 376], [80, 392], [40, 388], 7)) +
      tailor.seam(ribs, line, 2.4, 0.5) +
      tailor.seam('M-116,396 C-60,414 60,418 118,400', line, 2.2, 0.8) +
      (sleeveless
        ? tailor.seam('M-102,70 C-84,120 -92,170 -116,214 M104,70 C96,120 104,170 124,210', lighter(colour, 0.2), 8, 0.8)
        : ''),
  );
  if (!open)
    return `${body}<path d="${tailor.fit('M-34,40 L12,150 L52,40Z')}" fill="${below}"/>${tailor.seam('M-42,46 C-28,90 -8,126 12,152 C28,126 44,90 56,46', line, 13)}${tailor.seam('M-42,46 C-28,90 -8,126 12,152 C28,126 44,90 56,46', lighter(colour, 0.08), 9)}`;
  const front = 'M-34,40 C-20,120 0,220 10,440 L66,440 C66,300 58,140 52,40Z';
  return (
    body +
    tailor.cloth(
      front,
      below,
      tailor.shade('M-34,40 C-20,120 0,220 10,440 L-12,440 L-54,40Z', 0.5, 8) +
        waistFolds(tailor, below) +
        tailor.seam('M12,80 C24,180 34,300 36,440', lineColourOf(below), 2, 0.6),
    ) +
    tailor.seam('M-38,46 C-22,120 -2,220 8,432 M56,46 C62,140 70,300 70,432', line, 14) +
    tailor.seam('M-38,46 C-22,120 -2,220 8,432 M56,46 C62,140 70,300 70,432', lighter(colour, 0.08), 10)
  );
};

/** Draws a short jacket that is gathered at the waist, and open over a shirt. */
export const bomberJacket = (tailor: Tailor, { female, colour, shirt: below, metal }: Look, fur?: string): string => {
  const line = lineColourOf(colour);
  const band = 'M-108,372 C-60,392 60,396 112,378 L110,414 C60,430 -60,428 -108,408Z';
  const front = 'M-30,44 C-20,130 0,230 8,392 L54,394 C56,280 54,130 50,44Z';
  const body =
    'M-40,44 C-70,58 -108,62 -126,84 C-140,106 -134,152 -126,204 C-120,250 -118,300 -122,350 C-122,372 -114,384 -106,386 C-40,404 60,406 112,390 C122,384 124,370 122,350 C118,300 122,250 130,212 C138,176 132,108 122,86 C106,64 80,58 52,46Z';
  const collarOf = fur ?? darker(colour, 0.2);
  return (
    tailor.cloth(
      body,
      colour,
      bodyShade(tailor, female) +
        waistFolds(tailor, colour) +
        tailor.folds(
          colour,
          clothCrease([-118, 340], [-70, 356], [-20, 344], 9),
          clothCrease([-116, 366], [-60, 372], [-30, 360], 7),
          clothCrease([118, 336], [90, 356], [62, 350], 8),
        ) +
        tailor.shine(
          colour,
          clothCrease([-86, 110], [-96, 150], [-86, 200], 10),
          clothCrease([78, 100], [104, 140], [104, 190], 10),
          clothCrease([-80, 270], [-86, 310], [-80, 340], 9),
        ) +
        tailor.seam('M-92,300 L-44,284 M72,288 L108,300', line, 7, 0.8),
    ) +
    tailor.cloth(
      front,
      below,
      tailor.shade('M-34,44 C-20,130 0,230 8,400 L-10,400 L-54,44Z', 0.55, 8) + waistFolds(tailor, below),
    ) +
    tailor.cloth(
      band,
      darker(colour, 0.22),
      tailor.seam(
        Array.from({ length: 22 }, (_, index) => `M${-104 + index * 10},370 L${-104 + index * 10},430`).join(''),
        line,
        2.4,
        0.6,
      ),
    ) +
    `<path d="${tailor.fit('M9,390 L52,392 L54,424 L10,424Z')}" fill="${below}"/>` +
    tailor.seam('M-36,60 C-22,130 0,230 8,420 M52,60 C56,140 58,280 54,420', metal, 4.4) +
    tailor.cloth(
      'M-38,28 C-58,44 -72,70 -66,100 C-54,120 -32,128 -18,120 C-30,96 -36,60 -38,28Z',
      collarOf,
      fur ? tailor.shine(fur, clothCrease([-60, 70], [-50, 90], [-34, 104], 8)) : '',
    ) +
    tailor.cloth('M48,28 C66,42 80,66 76,96 C66,116 46,124 36,114 C46,90 50,60 48,28Z', collarOf)
  );
};

export const apron = (tailor: Tailor, colour: string, metal: string): string =>
  tailor.seam('M-46,46 C-54,80 -56,110 -52,140 M58,46 C68,80 72,110 70,140', lineColourOf(colour), 15) +
  tailor.seam('M-46,46 C-54,80 -56,110 -52,140 M58,46 C68,80 72,110 70,140', colour, 11) +
  tailor.cloth(
    'M-58,136 C-20,146 40,146 78,134 C80,200 88,260 106,316 C122,400 134,560 132,700 C60,730 -60,732 -122,706 C-130,560 -124,400 -100,312 C-76,260 -62,200 -58,136Z',
    colour,
    tailor.shade('M-70,130 C-80,240 -130,400 -136,720 L-98,720 C-100,560 -100,420 -74,300 C-56,240 -50,200 -50,136Z', 0.45, 12) +
      tailor.folds(
        colour,
        clothCrease([-96, 320], [-30, 340], [40, 326], 8),
        clothCrease([100, 320], [70, 350], [30, 352], 7),
        clothCrease([-60, 540], [-50, 640], [-56, 720], 9),
        clothCrease([60, 540], [70, 640], [62, 726], 10),
        clothCrease([4, 560], [6, 650], [0, 730], 7),
      ) +
      tailor.seam('M-70,400 L94,398 L92,520 C40,534 -20,534 -72,520Z M12,400 L12,530', lineColourOf(colour), 2.6, 0.9) +
      tailor.seam('M-70,407 L94,405', lighter(colour, 0.3), 2, 0.6),
  ) +
  button(tailor, -50, 148, metal, 6) +
  button(tailor, 70, 146, metal, 6);

/** Draws the reflective vest that people wear over a shirt near aircraft. */
export const safetyVest = (tailor: Tailor, colour: string, female: boolean): string => {
  const stripe = (path: string) => tailor.seam(path, '#9a9cab', 25) + tailor.seam(path, '#e6e8ee', 20);
  const body =
    'M-46,48 C-70,60 -90,64 -100,74 C-94,120 -100,170 -114,206 C-106,250 -98,290 -100,330 C-102,370 -112,400 -116,430 C-60,450 60,452 118,434 C116,390 108,360 106,324 C106,290 114,250 122,212 C110,170 106,110 102,74 C86,62 70,58 56,48 C50,60 44,70 36,90 C26,120 22,140 20,160 C8,130 -26,80 -46,48Z';
  return tailor.cloth(
    body,
    colour,
    stripe('M-120,300 C-60,322 60,324 122,304') +
      stripe('M-120,374 C-60,394 60,396 122,380') +
      stripe('M-76,56 C-66,120 -70,200 -76,300') +
      stripe('M82,56 C86,120 88,200 84,300') +
      bodyShade(tailor, female) +
      waistFolds(tailor, colour) +
      tailor.seam('M20,156 C30,240 36,340 40,450', lineColourOf(colour), 3),
  );
};

/** The upper half of an overall, zipped up or tied around the waist by its sleeves. */
export const overall = (tailor: Tailor, { female, colour, shirt: below, metal }: Look, tied: boolean): string => {
  const line = lineColourOf(colour);
  if (tied)
    return (
      tailor.cloth(shirtBody, below, bodyShade(tailor, female) + waistFolds(tailor, below)) +
      tailor.seam('M-34,46 C-16,84 36,84 52,46', lineColourOf(below), 11) +
      tailor.seam('M-34,46 C-16,84 36,84 52,46', lighter(below, 0.06), 7) +
      tailor.cloth(
        'M-98,300 C-40,326 50,330 104,308 C112,330 110,352 102,364 C40,380 -50,378 -104,354 C-110,334 -106,314 -98,300Z',
        colour,
        tailor.folds(
          colour,
          clothCrease([-100, 330], [-20, 350], [60, 336], 8),
          clothCrease([100, 336], [60, 356], [10, 356], 6),
        ),
      ) +
      tailor.cloth(
        'M16,344 C-12,360 -34,420 -44,500 C-34,512 -14,514 -4,506 C4,450 18,400 38,366Z',
        colour,
        tailor.folds(colour, clothCrease([14, 370], [-8, 420], [-18, 490], 8)),
      ) +
      tailor.cloth(
        'M24,344 C48,362 66,410 70,478 C60,490 40,490 30,482 C30,430 22,390 10,364Z',
        colour,
        tailor.folds(colour, clothCrease([26, 368], [44, 410], [48, 470], 7)),
      ) +
      tailor.cloth(
        'M-2,332 C10,324 34,326 42,336 C46,350 42,366 30,372 C14,374 -2,366 -6,354Z',
        lighter(colour, 0.05),
        tailor.folds(colour, clothCrease([0, 344], [18, 350], [38, 342], 5)),
      )
    );
  return (
    tailor.cloth(
      shirtBody,
      colour,
      bodyShade(tailor, female) +
        waistFolds(tailor, colour) +
        tailor.seam('M10,90 C22,180 28,260 28,330', line, 9) +
        tailor.seam('M10,90 C22,180 28,260 28,330', metal, 4) +
        chestPockets(tailor, colour),
    ) +
    `<path d="${tailor.fit('M-30,40 L12,112 L48,40Z')}" fill="${below}"/>` +
    openCollar(tailor, colour) +
    tailor.cloth('M-102,304 C-40,322 50,326 108,312 L110,340 C50,352 -44,348 -106,330Z', darker(colour, 0.2)) +
    tailor.place([22, 332], 2, drawOutlinedShape('M-12,-13 L12,-13 L12,13 L-12,13Z', metal, lineColourOf(metal)))
  );
};

export const nameTag = (tailor: Tailor, colour: string): string =>
  tailor.place(
    [76, 190],
    3,
    drawOutlinedShape('M-21,-8 L21,-8 L21,8 L-21,8Z', colour, darker(dusk, 0), 1.8) +
      drawLine('M-14,-2 L14,-2 M-14,4 L6,4', '#6d6880', 2.4),
  );

/** A card on a ribbon around the neck. */
export const lanyard = (tailor: Tailor, colour: string): string =>
  tailor.seam('M-44,52 C-34,120 -12,190 14,232 C30,190 50,120 58,52', darker(colour, 0.45), 8) +
  tailor.seam('M-44,52 C-34,120 -12,190 14,232 C30,190 50,120 58,52', colour, 5.4) +
  tailor.place(
    [16, 264],
    3,
    drawOutlinedShape('M-22,-30 L22,-30 L22,32 L-22,32Z', '#f2f0f4', '#6d6880', 2.2) +
      `<path d="M-22,-30 H22 V-18 H-22Z" fill="${colour}"/><circle cx="-6" cy="0" r="8" fill="#b9a9b4"/>` +
      drawLine('M6,-4 L15,-4 M6,4 L15,4 M-14,18 L14,18', '#8d8798', 2.6),
  );
