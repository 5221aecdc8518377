/** Builds the model of an airliner from its dimensions in metres. */
import { type Aircraft, drawOutline, drawPolygon, drawRoundedRectangle } from './aircraftShapeAndPaint.ts';
import { grey, livery, white } from './finishes.ts';
import { fanEngine, leg } from './machinery.ts';
import type { Mesh } from './mesh.ts';
import type { PaintScheme } from './paintwork.ts';
import { type BodyCrossSection, body, type WingCrossSection, wing, wings } from './parts.ts';

type Nose = 'round' | 'pointed' | 'smooth';
type Tip = 'fence' | 'sharklet' | 'curved' | 'raked' | 'split' | 'plain';

export interface AirlinerMeasures {
  readonly length: number;
  readonly span: number;
  /** The height of the fin's top above the ground. */
  readonly height: number;
  readonly width: number;
  readonly depth: number;
  /** The height of the body's underside above the ground. */
  readonly belly: number;
  readonly nose: Nose;
  /** How far behind the nose the wing's leading edge meets the body. */
  readonly wingAt: number;
  readonly root: number;
  readonly tip: Tip;
  /** How far the wing's tip is behind its root. */
  readonly sweep: number;
  /**
   * Four lengths for each pair of engines: how far the air intake is ahead of the wing, the engine's radius, its length, and its
   * distance from the aircraft's middle.
   */
  readonly engines: readonly (readonly [ahead: number, radius: number, length: number, z: number])[];
  readonly longNacelles?: boolean;
  readonly noseWheels: number;
  readonly wheels: { readonly at: number; readonly radius: number; readonly count: 2 | 4 | 6; readonly track: number };
  readonly finRoot: number;
  readonly scheme: PaintScheme;
  readonly engineColour?: string;
  /** Whether the airliner is a freighter, which has no cabin windows, but a large door behind the cockpit. */
  readonly cargo?: boolean;
  /** Whether the cockpit windows have a dark frame painted around them. */
  readonly mask?: boolean;
  /** The positions of the passenger doors behind the nose, as shares of the aircraft's length. */
  readonly doors: readonly number[];
  readonly windowsFrom?: number;
  /** Adds parts that only this type of aircraft has, such as an engine in the fin. */
  readonly more?: (mesh: Mesh) => void;
  readonly morePaint?: string;
  /** `body` replaces the usual shape of the body, and `cockpit` the usual cockpit windows. */
  readonly body?: readonly BodyCrossSection[];
  readonly cockpit?: string;
  readonly upperDeck?: readonly [from: number, to: number, height: number];
}

// biome-ignore format: each line is one cross-section
/**
 * Cross-sections of each kind of nose: distance from the tip, lower edge, upper edge and width. The width is a share of the
 * body's width, the others are multiples of the body's height.
 */
const noses: Readonly<Record<Nose, readonly (readonly [number, number, number, number])[]>> = {
  round: [
    [0, 0.4, 0.4, 0],
    [0.3, 0.135, 0.675, 0.56],
    [0.55, 0.06, 0.81, 0.755],
    [0.85, 0.02, 0.935, 0.9],
    [1.15, 0.004, 0.985, 0.975],
    [1.5, 0, 1, 1],
  ],
  pointed: [
    [0, 0.34, 0.34, 0],
    [0.3, 0.125, 0.585, 0.5],
    [0.48, 0.07, 0.69, 0.67],
    [0.72, 0.025, 0.9, 0.83],
    [0.95, 0.006, 0.975, 0.93],
    [1.4, 0, 1, 1],
  ],
  smooth: [
    [0, 0.37, 0.37, 0],
    [0.3, 0.125, 0.64, 0.54],
    [0.6, 0.045, 0.8, 0.78],
    [0.95, 0.01, 0.93, 0.92],
    [1.35, 0, 0.99, 0.99],
    [1.7, 0, 1, 1],
  ],
};
// biome-ignore format: each line is one window pane
const panes: Readonly<Record<Nose, readonly (readonly (readonly [number, number])[])[]>> = {
  round: [
    [[0.3, 0.655], [0.5, 0.785], [0.51, 0.67], [0.37, 0.6]],
    [[0.53, 0.79], [0.71, 0.8], [0.73, 0.665], [0.545, 0.655]],
    [[0.75, 0.8], [0.87, 0.8], [0.91, 0.69], [0.77, 0.665]],
  ],
  pointed: [
    [[0.4, 0.635], [0.56, 0.78], [0.57, 0.65], [0.45, 0.61]],
    [[0.585, 0.79], [0.73, 0.81], [0.74, 0.67], [0.6, 0.645]],
    [[0.755, 0.81], [0.86, 0.79], [0.84, 0.69], [0.76, 0.675]],
  ],
  smooth: [
    [[0.38, 0.66], [0.62, 0.795], [0.64, 0.68], [0.47, 0.61]],
    [[0.65, 0.8], [0.86, 0.82], [0.9, 0.7], [0.67, 0.68]],
  ],
};

const bodyCuts = ({ length, width, depth, belly, nose }: AirlinerMeasures): BodyCrossSection[] => {
  const half = width / 2;
  const front = noses[nose].map(
    ([x, low, high, side]): BodyCrossSection => [
      x * depth,
      belly + low * depth,
      belly + high * depth,
      Math.max(0.01, side * half),
    ],
  );
  const taper = depth * 2.9;
  const back = [
    [0, 0, 1, 1],
    [0.22, 0.07, 1, 0.96],
    [0.5, 0.29, 0.99, 0.74],
    [0.78, 0.58, 0.95, 0.4],
    [0.95, 0.74, 0.9, 0.17],
    [1, 0.8, 0.87, 0.08],
  ].map(
    ([x = 0, low = 0, high = 0, side = 0]): BodyCrossSection => [
      length - taper + x * taper,
      belly + low * depth,
      belly + high * depth,
      side * half,
    ],
  );
  return [...front, ...back];
};

const tipOf = (tip: Tip, [x, y, z, chord]: WingCrossSection, span: number): WingCrossSection[] => {
  const s = span / 36;
  switch (tip) {
    case 'sharklet':
      return [
        [x + 0.35 * s, y + 0.12 * s, z + 0.5 * s, chord * 0.9, 0.09],
        [x + 0.9 * s, y + 0.7 * s, z + 0.95 * s, chord * 0.72, 0.08],
        [x + 2 * s, y + 2.5 * s, z + 1.25 * s, chord * 0.36, 0.07],
      ];
    case 'curved':
      return [
        [x + 0.6 * s, y + 0.2 * s, z + 0.8 * s, chord * 0.85, 0.09],
        [x + 1.5 * s, y + 0.8 * s, z + 1.5 * s, chord * 0.6, 0.08],
        [x + 2.5 * s, y + 1.7 * s, z + 1.95 * s, chord * 0.26, 0.07],
      ];
    case 'raked':
      return [
        [x + 1.3 * s, y + 0.2 * s, z + 1 * s, chord * 0.62, 0.08],
        [x + 2.7 * s, y + 0.45 * s, z + 1.9 * s, chord * 0.2, 0.07],
      ];
    default:
      return [];
  }
};

export const airliner = (given: AirlinerMeasures): Aircraft => {
  const { length, span, height, width, depth, belly, nose, wingAt, root, sweep, engines, wheels, finRoot, cargo } = given;
  const roof = belly + depth;
  const semi = span / 2;
  const wingY = belly + depth * 0.13;
  /**
   * Returns how far the wing's leading edge is behind the nose, and its height above the ground, at the distance `z` from the
   * aircraft's middle.
   */
  const wingAtZ = (z: number): readonly [number, number] => {
    const share = (z - width * 0.35) / (semi - width * 0.35);
    return [wingAt + sweep * share, wingY + depth * 0.08 + (semi * 0.075 * share + semi * 0.03 * share ** 2)];
  };
  const at = (share: number, chord: number, thickness: number): WingCrossSection => {
    const z = width * 0.35 + (semi - width * 0.35) * share;
    const [x, y] = wingAtZ(z);
    return [x, y, z, chord, thickness];
  };
  const end = at(1, root * 0.22, 0.1);
  const winged: WingCrossSection[] = [at(0, root, 0.14), at(0.34, root * 0.58, 0.12), end, ...tipOf(given.tip, end, span)];
  const engineFinish = given.engineColour ? { colour: given.engineColour, gloss: 0.7 } : white;

  const finAt = length - finRoot - depth * 0.36;
  const finSweep = (height - roof) * 0.8;

  const build = (mesh: Mesh): void => {
    body(mesh, livery, given.body ?? bodyCuts(given));
    // The bulge under the body, which holds the wing's roots and the wheels.
    const fairing = root * 1.55;
    const start = wingAt - root * 0.22;
    body(
      mesh,
      livery,
      [
        [start, wingY - 0.05, wingY + 0.05, 0.1],
        [start + fairing * 0.2, belly - depth * 0.045, wingY + depth * 0.16, width * 0.46],
        [start + fairing * 0.5, belly - depth * 0.075, wingY + depth * 0.2, width * 0.515],
        [start + fairing * 0.8, belly - depth * 0.03, wingY + depth * 0.12, width * 0.46],
        [start + fairing, belly + depth * 0.06, wingY + depth * 0.02, width * 0.2],
      ],
      { blunt: false, rings: 40 },
    );
    wings(mesh, grey, winged);
    if (given.tip === 'fence')
      wings(mesh, white, [
        [end[0] + 0.5, end[1] - 0.75, end[2] + 0.04, end[3] * 0.5, 0.05],
        [end[0] + 0.1, end[1], end[2] + 0.04, end[3] * 0.9, 0.05],
        [end[0] + 0.9, end[1] + 0.9, end[2] + 0.04, end[3] * 0.45, 0.05],
      ]);
    if (given.tip === 'split') {
      wings(mesh, grey, [
        end,
        [end[0] + 0.8, end[1] + 0.6, end[2] + 0.45, end[3] * 0.72, 0.08],
        [end[0] + 2.1, end[1] + 2.5, end[2] + 0.8, end[3] * 0.34, 0.07],
      ]);
      wings(mesh, grey, [end, [end[0] + 1.5, end[1] - 0.9, end[2] + 0.75, end[3] * 0.3, 0.07]]);
    }

    const tailHeight = belly + depth * 0.73;
    const tailSpan = span * 0.175;
    const tailAt = length - depth * 1.55;
    wings(mesh, grey, [
      [tailAt, tailHeight, width * 0.12, finRoot * 0.62, 0.1],
      [tailAt + tailSpan * 0.72, tailHeight + tailSpan * 0.1, tailSpan, finRoot * 0.23, 0.09],
    ]);
    wing(mesh, livery, [
      [finAt - finRoot * 0.22, roof - depth * 0.12, 0, finRoot * 1.24, 0.07],
      [finAt, roof + depth * 0.09, 0, finRoot * 0.98, 0.09],
      [finAt + finSweep, height, 0, finRoot * 0.37, 0.08],
    ]);

    for (const [ahead, radius, long, z] of engines)
      for (const side of [1, -1]) {
        const [edge, under] = wingAtZ(z);
        const y = under - radius * 1.12;
        fanEngine(mesh, [edge - ahead, y, z * side], long, radius, { finish: engineFinish, long: given.longNacelles ?? false });
        wing(mesh, white, [
          [edge - ahead * 0.62, y + radius * 0.85, z * side, long * 0.8, 0.07],
          [edge - ahead * 0.12, under + 0.05, z * side, long * 0.75, 0.07],
        ]);
      }
    leg(mesh, given.noseWheels, 0, wheels.radius * 0.78, [given.noseWheels + 0.1, belly + depth * 0.08, 0], { wheels: 2 });
    leg(mesh, wheels.at, wheels.track, wheels.radius, [wheels.at - 0.3, wingY + depth * 0.05, wheels.track * 0.96], {
      wheels: wheels.count,
    });
    given.more?.(mesh);
  };

  const cabin = belly + depth * 0.56;
  const pitch = 0.53;
  const scale = depth / 4.14;
  const doorHeight = 1.95;
  const doors = given.doors
    .map((share) => drawRoundedRectangle(share * length, cabin - 1.15 * Math.min(1.15, scale), 0.95, doorHeight, 0.16))
    .join('');
  const isDoor = (x: number): boolean => given.doors.some((share) => x > share * length - 0.45 && x < share * length + 1.1);
  const rowOf = (from: number, to: number, y: number) =>
    Array.from({ length: Math.floor((to - from) / pitch) }, (_, index) => from + index * pitch)
      .filter((x) => !isDoor(x))
      .map((x) => drawRoundedRectangle(x, y, 0.27, 0.4, 0.13))
      .join('');
  const cockpit =
    given.cockpit ??
    panes[nose].map((corners) => drawPolygon(...corners.map(([x, y]) => [x * depth, belly + y * depth] as const))).join('');
  const cabinGlass = cargo ? '' : rowOf(given.windowsFrom ?? depth * 1.75, length - depth * 1.95, cabin);
  const upper = given.upperDeck && !cargo ? rowOf(given.upperDeck[0], given.upperDeck[1], given.upperDeck[2]) : '';
  const mask = given.mask ? `<g stroke="#1c1e2a" stroke-width="${0.055 * depth}" fill="#1c1e2a">${cockpit}</g>` : '';
  const cargoDoor = cargo ? drawRoundedRectangle(length * 0.17, belly + depth * 0.36, depth * 0.62, depth * 0.5, 0.12) : '';
  return {
    length,
    height,
    build,
    paint:
      given.scheme({ length, belly, roof, fin: height }) +
      mask +
      drawOutline(
        doors +
          cargoDoor +
          drawRoundedRectangle(length * 0.24, belly + depth * 0.1, 1.7, 1.1, 0.1) +
          drawRoundedRectangle(length * 0.66, belly + depth * 0.12, 1.6, 1.05, 0.1),
        0.05,
      ) +
      drawOutline(
        `<path d="M${finAt + finRoot * 0.7},${roof + depth * 0.05} L${finAt + finSweep + finRoot * 0.25},${height + 1}"/>`,
        0.05,
        '#5c6072',
      ) +
      (given.morePaint ?? ''),
    glass: cockpit + cabinGlass + upper,
  };
};
