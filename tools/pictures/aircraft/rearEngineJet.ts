/** Builds the models of jets with their engines at the tail, from their dimensions in metres. */
import { type Aircraft, drawOutline, drawPolygon, drawRoundedRectangle, drawWindowRow } from './aircraftShapeAndPaint.ts';
import { grey, livery, steel, white } from './finishes.ts';
import { fanEngine, leg } from './machinery.ts';
import type { Mesh, SurfaceFinish } from './mesh.ts';
import type { PaintScheme } from './paintwork.ts';
import { type BodyCrossSection, body, type WingCrossSection, wing, wings } from './parts.ts';

/**
 * Distances along the aircraft count from the nose backwards, and heights count from the ground.
 */
export interface RearEngineJetMeasures {
  readonly length: number;
  readonly span: number;
  readonly height: number;
  readonly width: number;
  readonly depth: number;
  readonly belly: number;
  readonly wingAt: number;
  readonly root: number;
  /**
   * How far the wing's front edge at the end lies behind its front edge at the root: a distance,
   * not an angle.
   */
  readonly sweep: number;
  readonly tip?: 'plain' | 'winglet';
  /** The air intake's distance behind the nose and above the ground, then the engine's length and radius. */
  readonly engine?: readonly [x: number, y: number, length: number, radius: number];
  readonly engineColour?: string;
  readonly noseWheel: number;
  /**
   * `track` is the distance of a main leg from the middle. `radius` is for the main wheels; the
   * nose wheel gets 0.82 of it.
   */
  readonly wheels: { readonly at: number; readonly radius: number; readonly track: number; readonly count: 1 | 2 };
  readonly finRoot: number;
  /** How far the top of the fin lies behind its foot. */
  readonly finSweep: number;
  /** How high on the fin the tailplane is: 1 for the top, as in a T-tail. */
  readonly tailplane?: number;
  readonly tailSpan: number;
  /** How long the nose is compared with the usual one, which is 1. */
  readonly nose?: number;
  readonly door: number;
  /** The row of cabin windows. `apart` is the distance from one window to the next. */
  readonly windows: readonly [from: number, to: number, apart: number, width: number, height: number];
  readonly windowHeight?: number;
  readonly scheme: PaintScheme;
  readonly more?: (mesh: Mesh) => void;
}

export const rearEngineJet = (given: RearEngineJetMeasures): Aircraft => {
  const { length, span, height, width, depth, belly, wingAt, root, sweep, engine, wheels, finRoot, finSweep, nose = 1 } = given;
  const roof = belly + depth;
  const half = width / 2;
  const taper = depth * 2.7;
  // The numbers are shares of `depth` and `half`, so one nose and one tail fit each size. With
  // `depth` 2, `belly` 1 and `nose` 1, the second row gives x 0.8, bottom 1.34 and top 2.1. The
  // places must rise, because `curve` looks for the first one that isn't before x. So `length` has
  // to exceed about 4.72 times `depth` when `nose` is 1.
  const cuts: BodyCrossSection[] = [
    ...[
      [0, 0.36, 0.36, 0.01],
      [0.4, 0.17, 0.55, 0.45],
      [0.8, 0.075, 0.665, 0.67],
      [1.1, 0.03, 0.83, 0.82],
      [1.4, 0.008, 0.95, 0.93],
      [1.95, 0, 1, 1],
    ].map(
      ([x = 0, low = 0, high = 0, side = 0]): BodyCrossSection => [
        x * depth * nose,
        belly + low * depth,
        belly + high * depth,
        side * half,
      ],
    ),
    ...[
      [0, 0, 1, 1],
      [0.25, 0.08, 1, 0.93],
      [0.55, 0.32, 0.98, 0.68],
      [0.82, 0.58, 0.94, 0.36],
      [1, 0.74, 0.86, 0.1],
    ].map(
      ([x = 0, low = 0, high = 0, side = 0]): BodyCrossSection => [
        length * 0.985 - taper + x * taper,
        belly + low * depth,
        belly + high * depth,
        side * half,
      ],
    ),
  ];
  const wingY = belly + depth * 0.08;
  const semi = span / 2;
  const end: WingCrossSection = [wingAt + sweep, wingY + semi * 0.06, semi, root * 0.3, 0.1];
  // The winglet's measures suit a span of 22, and `s` scales them to others. The winglet reaches
  // half a metre beyond `semi` at that span.
  const s = span / 22;
  const winglet: WingCrossSection[] =
    given.tip === 'winglet'
      ? [
          [end[0] + 0.3 * s, end[1] + 0.1 * s, semi + 0.2 * s, end[3] * 0.85, 0.08],
          [end[0] + 1.3 * s, end[1] + 1.25 * s, semi + 0.5 * s, end[3] * 0.42, 0.07],
        ]
      : [];
  // With `length` 30, `finRoot` 4 and `finSweep` 3, the foot begins at 24.5. The top then begins
  // at 27.5 and is 2.48 deep, so it ends at 29.98, close to `length`.
  const finAt = length - finRoot - finSweep * 0.5;
  const nacelle: SurfaceFinish = given.engineColour ? { colour: given.engineColour, gloss: 0.7 } : white;

  const build = (mesh: Mesh): void => {
    body(mesh, livery, cuts);
    // This casing covers the joint between wing and body. Its first cross-section is already thin,
    // so it needs no blunt beginning.
    body(
      mesh,
      livery,
      [
        [wingAt - root * 0.25, wingY - 0.02, wingY + 0.02, 0.05],
        [wingAt + root * 0.1, belly - depth * 0.07, wingY + depth * 0.2, half * 0.94],
        [wingAt + root * 0.7, belly - depth * 0.08, wingY + depth * 0.2, half * 0.96],
        [wingAt + root * 1.3, belly + depth * 0.06, wingY + depth * 0.05, half * 0.3],
      ],
      { blunt: false, rings: 30 },
    );
    // The root lies at half of the body's half width, so that the body hides the wing's open end.
    wings(mesh, grey, [
      [wingAt, wingY, half * 0.5, root, 0.13],
      [wingAt + sweep * 0.4, wingY + semi * 0.022, semi * 0.4, root * 0.62, 0.12],
      end,
      ...winglet,
    ]);
    // The lowest section is sunk into the roof, which leaves no gap where the body curves away.
    wing(mesh, livery, [
      [finAt - finRoot * 0.25, roof - depth * 0.14, 0, finRoot * 1.28, 0.07],
      [finAt, roof + depth * 0.06, 0, finRoot, 0.1],
      [finAt + finSweep, height - 0.04, 0, finRoot * 0.62, 0.1],
    ]);
    const share = given.tailplane ?? 1;
    const tailY = roof + (height - roof) * share;
    // Only a share of exactly 1 counts as a T-tail, which moves the tailplane slightly forward.
    // With 0.99 it would move back and turn grey.
    const tailX = finAt + finSweep * share + (share === 1 ? -finRoot * 0.04 : finRoot * 0.16);
    wings(mesh, share === 1 ? white : grey, [
      [tailX, tailY, 0, finRoot * 0.62, 0.1],
      [tailX + given.tailSpan * 0.27, tailY + 0.02, given.tailSpan / 2, finRoot * 0.32, 0.09],
    ]);
    if (engine) {
      const [x, y, long, radius] = engine;
      // The casing's inner side is at 0.88 of `half` plus a quarter of `radius`.
      const z = half * 0.88 + radius * 1.25;
      for (const side of [1, -1]) {
        fanEngine(mesh, [x, y, z * side], long, radius, { finish: nacelle, long: true });
        // The pylon begins inside the body and ends inside the casing. It uses `wing` and not
        // `wings`, because `side` already mirrors it.
        wing(mesh, white, [
          [x + long * 0.2, y - radius * 0.1, half * 0.5 * side, long * 0.7, 0.12],
          [x + long * 0.2, y, (z - radius * 0.8) * side, long * 0.66, 0.12],
        ]);
      }
    }
    leg(mesh, given.noseWheel, 0, wheels.radius * 0.82, [given.noseWheel + 0.1, belly + depth * 0.1, 0], {
      wheels: wheels.count,
      finish: steel,
    });
    leg(mesh, wheels.at, wheels.track, wheels.radius, [wheels.at - 0.2, wingY + 0.06, wheels.track * 0.94], {
      wheels: wheels.count,
      finish: steel,
    });
    given.more?.(mesh);
  };

  const [from, to, apart, paneWidth, paneHeight] = given.windows;
  const y = belly + depth * (given.windowHeight ?? 0.56);
  // The corners are shares of `depth`, and x is also stretched by `nose`, just as in `cuts`.
  // Without that, the panes would slide off a longer nose.
  const cockpit = [
    [
      [0.82, 0.64],
      [1.1, 0.825],
      [1.13, 0.66],
      [0.93, 0.61],
    ],
    [
      [1.17, 0.83],
      [1.42, 0.85],
      [1.5, 0.68],
      [1.18, 0.655],
    ],
  ]
    .map((corners) => drawPolygon(...corners.map(([px = 0, py = 0]) => [px * depth * nose, belly + py * depth] as const)))
    .join('');
  // The outlines come after the scheme, because later SVG shapes cover earlier ones. The slanted
  // line marks the rudder, at about 0.71 of the fin's depth at both ends.
  return {
    length,
    height,
    build,
    paint:
      given.scheme({ length, belly, roof, fin: height }) +
      drawOutline(
        drawRoundedRectangle(given.door, belly + depth * 0.2, depth * 0.34, depth * 0.68, depth * 0.07),
        0.012 * depth + 0.008,
      ) +
      drawOutline(
        `<path d="M${finAt + finRoot * 0.72},${roof + depth * 0.05} L${finAt + finSweep + finRoot * 0.44},${height}"/>`,
        0.03,
        '#5c6072',
      ),
    glass: cockpit + drawWindowRow(from, to, y, apart, paneWidth, paneHeight),
  };
};
