/** What people wear from the waist down. */

import type { Tailor } from './clothesFitting.ts';
import { darker, drawLine, drawOutlinedShape, lighter } from './coloursAndSvgShapes.ts';
import { clothCrease, type LimbPointAndRadius, limbOutline, type Point } from './curves.ts';

/** Returns SVG for both shoes. The first shoe is the one nearer to the viewer. */
type Shoes = (tailor: Tailor, colour: string) => readonly [string, string];

/**
 * Returns the gloss of the near shoe and then of the far one. The result is a plain array rather
 * than a pair, which is why callers give defaults when they take it apart.
 */
const shineOnToes = (tailor: Tailor, colour: string) => [
  tailor.shine(colour, clothCrease([0, 1286], [20, 1302], [36, 1318], 5)),
  tailor.shine(colour, clothCrease([146, 1268], [166, 1284], [184, 1296], 5)),
];

/**
 * The near shoe reaches down to about 1350 and the far one to about 1327. This step puts the far
 * foot deeper in the picture, and the other shoes keep it too.
 */
const pumps: Shoes = (tailor, colour) => {
  const [near = '', far = ''] = shineOnToes(tailor, colour);
  return [
    tailor.cloth(
      'M-66,1240 C-72,1268 -74,1292 -70,1306 L-66,1338 L-52,1338 L-46,1318 C-20,1342 10,1350 34,1350 C52,1350 54,1334 40,1320 C22,1298 6,1276 0,1240Z',
      colour,
      near,
    ),
    tailor.cloth(
      'M82,1226 C78,1250 74,1276 80,1290 L84,1320 L98,1320 L102,1298 C130,1318 160,1328 186,1326 C204,1324 202,1306 186,1296 C164,1282 150,1262 146,1226Z',
      colour,
      far,
    ),
  ];
};

const oxfords: Shoes = (tailor, colour) => {
  const [near = '', far = ''] = shineOnToes(tailor, colour);
  // The sole follows the colour of the shoe here, whereas boots and sneakers have a fixed one.
  const sole = darker(colour, 0.75);
  return [
    tailor.cloth(
      'M-70,1236 C-76,1268 -80,1304 -76,1334 C-60,1352 10,1356 40,1350 C56,1344 54,1326 36,1310 C20,1294 8,1272 2,1240Z',
      colour,
      near + tailor.seam('M-82,1336 C-40,1350 20,1350 56,1340', sole, 9),
    ),
    tailor.cloth(
      'M78,1222 C74,1250 70,1286 74,1312 C90,1328 160,1336 192,1328 C206,1320 202,1304 186,1292 C166,1278 152,1258 148,1226Z',
      colour,
      far + tailor.seam('M70,1314 C110,1328 170,1328 208,1316', sole, 9),
    ),
  ];
};

const boots: Shoes = (tailor, colour) => {
  const sole = '#241f2a';
  // Draws four slanted laces from a starting point at the top. Each step goes 5 right and 15 down,
  // and the lace grows by 2. For the near boot, step 2 runs from -10,1292 to 20,1287.
  const laces = (x: number, y: number) =>
    tailor.seam(
      [0, 1, 2, 3].map((step) => `M${x + step * 5},${y + step * 15} L${x + 26 + step * 7},${y - 5 + step * 15}`).join(' '),
      lighter(colour, 0.45),
      3.4,
      0.8,
    );
  // The sole comes after the laces in the details of each boot, and it is stroked 16 wide, thicker
  // than on the other shoes, to look heavy.
  return [
    tailor.cloth(
      'M-70,1230 C-78,1264 -84,1304 -82,1332 C-66,1352 14,1358 46,1350 C62,1342 60,1318 42,1302 C24,1288 10,1262 2,1230Z',
      colour,
      laces(-20, 1262) + tailor.seam('M-90,1336 C-40,1350 24,1350 64,1340', sole, 16),
    ),
    tailor.cloth(
      'M80,1222 C72,1250 64,1290 66,1314 C84,1332 166,1338 200,1330 C214,1320 210,1300 192,1286 C172,1272 156,1250 146,1222Z',
      colour,
      laces(114, 1248) + tailor.seam('M60,1316 C110,1330 174,1330 214,1318', sole, 16),
    ),
  ];
};

/**
 * The laces are written out for each shoe and stay nearly white, whatever the colour of the shoe.
 */
const sneakers: Shoes = (tailor, colour) => {
  const sole = '#eceaf0';
  return [
    tailor.cloth(
      'M-68,1240 C-76,1272 -82,1304 -78,1332 C-60,1352 14,1356 44,1348 C58,1340 54,1320 38,1306 C20,1292 8,1270 0,1240Z',
      colour,
      tailor.seam('M-22,1276 L6,1270 M-14,1292 L16,1284 M-6,1306 L26,1298', '#f4f2f6', 4) +
        tailor.seam('M-86,1334 C-40,1348 24,1348 60,1336', sole, 14),
    ),
    tailor.cloth(
      'M80,1226 C74,1252 70,1288 72,1312 C90,1330 164,1336 196,1328 C208,1318 204,1302 188,1290 C168,1276 152,1256 148,1226Z',
      colour,
      tailor.seam('M118,1262 L146,1254 M128,1276 L156,1268 M138,1290 L166,1282', '#f4f2f6', 4) +
        tailor.seam('M66,1314 C110,1328 172,1328 208,1316', sole, 14),
    ),
  ];
};

/**
 * The keys are the names for `Footwear.shoes`. A new kind must return the near shoe first, since
 * `drawShoes` relies on that order.
 */
const shoes = { pumps, oxfords, boots, sneakers } as const;
/**
 * `drawTrousers` uses both fields. `drawSkirt` reads just `shoeColour`, because it comes with its
 * own pumps. Both fall back to the same dark colour, which is written in two places.
 */
export interface Footwear {
  readonly shoes: keyof typeof shoes;
  readonly shoeColour?: string;
}

/**
 * The pair holds the near shoe first, but the far one is painted first, so that the near shoe lies
 * on top where they meet.
 */
const drawShoes = (tailor: Tailor, { shoes: name, shoeColour = '#2c2838' }: Footwear): string => {
  const [near, far] = shoes[name](tailor, shoeColour);
  return far + near;
};

/**
 * One path holds both legs: down the outside of the near leg, along its hem, up to the crotch at
 * 4,506, then down and around the far leg. The waist runs from -88,300 to 94,312, as it does in
 * `wide` and in the skirt, so tops fit all three.
 */
const slim =
  'M-88,300 C-92,346 -116,392 -123,460 C-124,600 -104,740 -92,860 C-90,980 -82,1120 -74,1262 C-50,1272 -24,1272 0,1268 C4,1130 10,980 6,860 C8,740 6,600 4,506 C20,620 28,740 36,856 C46,980 64,1110 76,1250 C100,1256 126,1250 148,1238 C142,1110 130,980 122,850 C126,730 128,590 122,450 C119,400 100,350 94,312 Z';
/**
 * Wider than `slim` mostly below the knee, where it bulges above the hem. The crotch and knees
 * stay at nearly the same height, because `drawTrousers` lays the same folds and shadows on both.
 */
const wide =
  'M-88,300 C-94,346 -120,392 -129,460 C-134,600 -118,740 -108,860 C-108,980 -102,1100 -96,1200 C-100,1230 -92,1262 -78,1268 C-50,1280 -14,1278 10,1268 C20,1250 14,1220 16,1196 C16,1080 16,980 12,860 C10,740 8,600 4,520 C20,620 28,740 34,856 C42,980 54,1100 62,1186 C56,1216 64,1246 76,1252 C104,1262 136,1256 160,1244 C170,1226 160,1200 156,1180 C150,1080 142,980 134,850 C134,730 134,590 126,450 C121,400 100,350 94,312 Z';

/** Draws trousers and shoes. Trousers with the cut `pressed` have a crease down the front. */
export const drawTrousers = (tailor: Tailor, colour: string, cut: 'pressed' | 'jeans' | 'loose', footwear: Footwear): string => {
  const loose = cut === 'loose';
  // Three shadows: the inside of the far leg, the outer edge of the near leg, and a band below the
  // waist. The first follows the inner edge of `slim` through 36,856 and 76,1250, so it has to
  // move with that outline.
  const shadows =
    tailor.shade(
      'M4,480 C20,620 28,740 36,856 C46,980 64,1110 76,1250 L100,1250 C84,1110 70,980 60,856 C56,740 56,600 60,440Z',
      0.55,
      10,
    ) +
    tailor.shade('M-136,300 C-146,500 -116,800 -120,1270 L-74,1270 C-80,1000 -84,700 -92,420Z', 0.45, 14) +
    tailor.shade('M-130,300 L130,300 L128,352 C60,366 -60,366 -130,352Z', 0.3, 10);
  // The creases gather at the crotch near y = 500, at the knees near 850 and at the hems near
  // 1200. A loose cut changes just the four at the hems, for instance from 7 to 12, since more
  // cloth bunches up on the shoes.
  const folds = tailor.folds(
    colour,
    clothCrease([4, 500], [-40, 520], [-100, 500], 9),
    clothCrease([4, 512], [-26, 550], [-70, 570], 7),
    clothCrease([6, 500], [50, 524], [100, 512], 8),
    clothCrease([2, 480], [30, 470], [90, 440], 6),
    clothCrease([-100, 850], [-50, 868], [-10, 846], 8),
    clothCrease([-100, 884], [-60, 892], [-30, 880], 6),
    clothCrease([8, 880], [-20, 892], [-50, 908], 6),
    clothCrease([38, 846], [76, 866], [122, 838], 8),
    clothCrease([40, 880], [70, 886], [96, 874], 5),
    clothCrease([-90, 1190], [-50, 1218], [-6, 1196], loose ? 12 : 7),
    clothCrease([6, 1222], [-30, 1244], [-72, 1238], loose ? 11 : 6),
    clothCrease([66, 1176], [104, 1202], [146, 1182], loose ? 12 : 7),
    clothCrease([154, 1206], [118, 1226], [84, 1222], loose ? 11 : 6),
  );
  // Pressed trousers get narrow lines of light down each leg, interrupted at the knee, which read
  // as a sharp crease. The other two cuts get broad, soft light instead, along with stitched
  // pockets and a fly.
  const seams =
    cut === 'pressed'
      ? tailor.shine(
          colour,
          clothCrease([-34, 540], [-40, 700], [-40, 850], 9),
          clothCrease([-40, 880], [-34, 1050], [-30, 1200], 8),
          clothCrease([88, 540], [92, 700], [90, 840], 8),
          clothCrease([94, 870], [108, 1020], [118, 1180], 7),
        )
      : tailor.shine(
          colour,
          clothCrease([-60, 560], [-66, 700], [-50, 830], 22),
          clothCrease([-50, 900], [-44, 1050], [-40, 1180], 18),
          clothCrease([78, 560], [88, 700], [86, 830], 20),
          clothCrease([92, 890], [104, 1020], [114, 1160], 16),
        ) +
        tailor.seam(
          'M-112,380 C-90,400 -70,390 -60,330 M110,384 C92,402 76,392 70,336 M10,330 L4,440 C2,460 -4,470 -6,500',
          darker(colour, 0.4),
          2.6,
          0.8,
        );
  // The shoes come first so that the trouser legs hang over them. The hems end near 1270, while
  // the shoes already start between about 1220 and 1240.
  return drawShoes(tailor, footwear) + tailor.cloth(loose ? wide : slim, colour, shadows + folds + seams);
};

/** Draws pumps on bare feet, as they are worn with a skirt. */
const drawPumps = (tailor: Tailor, skin: string, colour: string): string =>
  tailor.skin(tailor.fit('M88,1250 C84,1276 90,1296 108,1302 C140,1316 168,1312 172,1302 C156,1286 142,1270 138,1250'), skin) +
  tailor.cloth(
    'M84,1280 C80,1296 82,1308 86,1322 L97,1322 L102,1302 C130,1322 160,1330 188,1327 C206,1324 203,1306 186,1297 C172,1289 160,1284 148,1280 C134,1300 106,1300 84,1280Z',
    colour,
  ) +
  tailor.skin(tailor.fit('M-62,1264 C-66,1294 -60,1316 -40,1322 C0,1338 22,1332 26,1320 C10,1302 -6,1288 -10,1264'), skin) +
  tailor.cloth(
    'M-66,1298 C-70,1314 -68,1326 -64,1341 L-52,1341 L-46,1321 C-20,1343 10,1352 36,1350 C54,1348 54,1332 38,1319 C26,1309 12,1302 -2,1298 C-16,1320 -44,1320 -66,1298Z',
    colour,
  );

/**
 * `legColour` paints the legs, the creases at the knees and the feet in the pumps, so they have to
 * be one colour. `legsOf` passes the skin.
 */
export const drawSkirt = (tailor: Tailor, colour: string, legColour: string, footwear: Footwear): string => {
  // `joints` lists centre and radius from the thigh down to the ankle, and the point is the middle
  // of the knee creases. For the near knee at y = 900, the upper crease dips from 890 to 906 and
  // the lower one from 922 to 928.
  const leg = (joints: readonly LimbPointAndRadius[], [x, y]: Point, shade: string): string => {
    const outline = limbOutline(tailor.fitLimb(joints));
    const knee = tailor.folds(
      legColour,
      clothCrease([x - 24, y - 10], [x, y + 6], [x + 22, y - 12], 4),
      clothCrease([x - 12, y + 22], [x + 2, y + 28], [x + 16, y + 18], 3),
    );
    return tailor.skin(outline, legColour, shade + knee);
  };
  const skirt =
    'M-88,300 C-92,346 -118,392 -127,460 C-130,580 -116,700 -104,802 C-40,820 60,820 126,796 C132,700 132,580 124,450 C119,400 100,350 94,312 Z';
  // The leg starts at 700, about 100 above the hem, so no gap shows under the skirt. The shadow
  // from 790 to 850 begins beneath the cloth and ends below the hem, as if the skirt cast it.
  const nearLeg = leg(
    [
      [-56, 700, 50],
      [-50, 860, 41],
      [-52, 1010, 45],
      [-42, 1150, 32],
      [-36, 1284, 25],
    ],
    [-50, 900],
    tailor.shade('M-110,790 L20,790 L20,850 L-110,850Z', 0.35, 10),
  );
  // Slightly thinner than the near leg, and its ankle ends at 1266 instead of 1284, to match the
  // higher far foot.
  const farLeg = leg(
    [
      [78, 700, 46],
      [86, 860, 38],
      [100, 1010, 42],
      [110, 1150, 30],
      [114, 1266, 24],
    ],
    [88, 900],
    tailor.shade('M40,780 L140,780 L140,842 L40,850Z', 0.35, 10),
  );
  // Painted from back to front: the far leg, the near leg, the feet with their pumps, and then the
  // skirt, which hides the tops of the legs.
  return `${farLeg}${nearLeg}${drawPumps(tailor, legColour, footwear.shoeColour ?? '#2c2838')}
    ${tailor.cloth(
      skirt,
      colour,
      tailor.shade('M-136,300 C-150,500 -130,700 -120,830 L-84,830 C-96,700 -100,560 -92,420Z', 0.5, 14) +
        tailor.shade('M-130,300 L130,300 L128,352 C60,366 -60,366 -130,352Z', 0.3, 10) +
        tailor.folds(
          colour,
          clothCrease([-118, 470], [-30, 500], [60, 470], 9),
          clothCrease([122, 470], [60, 520], [0, 530], 8),
          clothCrease([-60, 560], [-40, 680], [-44, 800], 8),
          clothCrease([70, 540], [64, 680], [72, 790], 9),
        ) +
        tailor.shine(colour, clothCrease([20, 540], [24, 660], [20, 780], 16)),
    )}`;
};

/**
 * The buckle is drawn around 0,0 and put in place by the tailor, so its shape is independent of
 * the belt's path. It has no fill, so the belt shows through the frame. Call this after the
 * trousers, whose waist it covers.
 */
export const drawBelt = (tailor: Tailor, colour: string, buckle: string): string =>
  tailor.cloth('M-92,302 C-40,318 50,322 98,312 L102,334 C50,346 -44,342 -98,324Z', colour) +
  tailor.place(
    [14, 329],
    2,
    drawOutlinedShape('M-13,-11 L13,-11 L13,11 L-13,11Z', 'none', darker(buckle, 0.4), 6) +
      drawLine('M-13,-11 L13,-11 L13,11 L-13,11Z', buckle, 3.6),
  );
