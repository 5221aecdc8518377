/** Paint schemes for the left side of an aircraft, as SVG in which y goes up. */

/** The dimensions that a paint scheme needs: the body's length, and the heights of its belly, its roof and the fin's top. */
interface Sides {
  readonly length: number;
  readonly belly: number;
  readonly roof: number;
  readonly fin: number;
}
export type PaintScheme = (sides: Sides) => string;

const base = ({ length, fin }: Sides, colour: string): string =>
  `<rect x="-1" y="-1" width="${length + 3}" height="${fin + 3}" fill="${colour}"/>`;

const white = '#f3f3f6';

/** A line that starts along the belly and rises into the fin; all below and behind it is coloured. */
export const wave =
  (colour: string, accent: string, ground = white): PaintScheme =>
  (sides) => {
    const { length: l, belly, roof, fin } = sides;
    const h = roof - belly;
    const rise = (up: number, ahead: number) =>
      `M-1,${belly + h * (0.2 + up)} C${l * 0.3},${belly + h * (0.17 + up)} ${l * 0.55},${belly + h * (0.2 + up)} ${l * (0.72 - ahead)},${belly + h * (0.72 + up)} C${l * (0.8 - ahead)},${roof + h * 0.3} ${l * (0.88 - ahead)},${roof + (fin - roof) * 0.7} ${l * (0.97 - ahead)},${fin + 2} L${l + 3},${fin + 2} L${l + 3},-1 L-1,-1Z`;
    return `${base(sides, ground)}<path d="${rise(0.05, 0.014)}" fill="${accent}"/><path d="${rise(0, 0)}" fill="${colour}"/>`;
  };

/** A ribbon along the windows, and a fin in the same colours. */
export const ribbon =
  (colour: string, accent: string, ground = white, belly = '#b4bac6'): PaintScheme =>
  (sides) => {
    const { length: l, belly: b, roof, fin } = sides;
    const h = roof - b;
    const band = (low: number, high: number, fill: string) =>
      `<path d="M-1,${b + h * low * 0.9} C${l * 0.06},${b + h * low} ${l * 0.1},${b + h * low} ${l * 0.16},${b + h * low} L${l * 0.8},${b + h * low} C${l * 0.9},${b + h * low} ${l * 0.95},${b + h * (low + 0.16)} ${l + 2},${b + h * (low + 0.3)} L${l + 2},${b + h * (high + 0.3)} C${l * 0.95},${b + h * (high + 0.16)} ${l * 0.9},${b + h * high} ${l * 0.8},${b + h * high} L${l * 0.16},${b + h * high} C${l * 0.1},${b + h * high} ${l * 0.05},${b + h * high * 0.96} -1,${b + h * (low + 0.02)}Z" fill="${fill}"/>`;
    const f = fin - roof;
    return `${base(sides, ground)}<rect x="-1" y="-1" width="${l + 3}" height="${b + h * 0.3 + 1}" fill="${belly}"/>
      ${band(0.3, 0.36, accent)}${band(0.39, 0.68, colour)}
      <path d="M${l * 0.7},${roof + f * 0.12} L${l + 3},${roof + f * 0.12} L${l + 3},${fin + 2} L${l * 0.7},${fin + 2}Z" fill="${colour}"/>
      <path d="M${l * 0.7},${roof + f * 0.34} L${l + 3},${roof + f * 0.34} L${l + 3},${roof + f * 0.5} L${l * 0.7},${roof + f * 0.5}Z" fill="${accent}"/>`;
  };

/** A coloured tail, with two slanting stripes in front of it. The rest of the aircraft is white. */
export const colouredTail =
  (colour: string, accent: string, ground = white, second = accent): PaintScheme =>
  (sides) => {
    const { length: l, belly: b, roof, fin } = sides;
    const slant = (roof - b) * 0.9;
    const from = (x: number, fill: string, width = l) =>
      `<path d="M${x},${b - 1} L${x + slant},${roof} L${x + slant + (fin - roof) * 1.05},${fin + 1} L${x + slant + (fin - roof) * 1.05 + width},${fin + 1} L${x + slant + width},${roof} L${x + width},${b - 1}Z" fill="${fill}"/>`;
    return `${base(sides, ground)}${from(l * 0.66, accent, l * 0.016)}${from(l * 0.69, second, l * 0.016)}${from(l * 0.72, colour)}`;
  };

/** Coloured below, pale above, with a thin line between. */
export const colouredBelly =
  (colour: string, accent: string, ground = white): PaintScheme =>
  (sides) => {
    const { length: l, belly: b, roof, fin } = sides;
    const h = roof - b;
    const line = (up: number) =>
      `M-1,${b + h * (0.3 + up)} C${l * 0.2},${b + h * (0.42 + up)} ${l * 0.6},${b + h * (0.34 + up)} ${l + 2},${b + h * (0.86 + up)} L${l + 2},-1 L-1,-1Z`;
    return `${base(sides, ground)}<path d="${line(0.06)}" fill="${accent}"/><path d="${line(0)}" fill="${colour}"/>
      <path d="M${l * 0.7},${roof + (fin - roof) * 0.1} C${l * 0.85},${roof + (fin - roof) * 0.3} ${l * 0.95},${roof + (fin - roof) * 0.6} ${l + 2},${roof + (fin - roof) * 0.7} L${l + 2},${fin + 1} L${l * 0.7},${fin + 1}Z" fill="${colour}"/>`;
  };

/** A stripe that tapers from the nose to the tail, as on many light aircraft. */
export const arrow =
  (colour: string, accent: string, ground = white): PaintScheme =>
  (sides) => {
    const { length: l, belly: b, roof, fin } = sides;
    const h = roof - b;
    return `${base(sides, ground)}
      <path d="M-1,${b + h * 0.26} L${l * 0.3},${b + h * 0.3} C${l * 0.5},${b + h * 0.34} ${l * 0.7},${b + h * 0.5} ${l * 1.02},${b + h * 0.78} L${l * 1.02},${b + h * 0.7} C${l * 0.7},${b + h * 0.4} ${l * 0.5},${b + h * 0.2} ${l * 0.3},${b + h * 0.12} L-1,${b + h * 0.02}Z" fill="${colour}"/>
      <path d="M-1,${b + h * 0.36} L${l * 0.3},${b + h * 0.37} C${l * 0.5},${b + h * 0.4} ${l * 0.7},${b + h * 0.56} ${l * 1.02},${b + h * 0.84} L${l * 1.02},${b + h * 0.81} C${l * 0.7},${b + h * 0.52} ${l * 0.5},${b + h * 0.36} ${l * 0.3},${b + h * 0.32} L-1,${b + h * 0.3}Z" fill="${accent}"/>
      <path d="M${l * 0.78},${roof + (fin - roof) * 0.2} L${l * 1.05},${roof + (fin - roof) * 0.62} L${l * 1.05},${roof + (fin - roof) * 0.92} L${l * 0.78},${roof + (fin - roof) * 0.5}Z" fill="${colour}"/>
      <path d="M${l * 0.78},${roof + (fin - roof) * 0.56} L${l * 1.05},${roof + (fin - roof) * 0.98} L${l * 1.05},${roof + (fin - roof) * 1.06} L${l * 0.78},${roof + (fin - roof) * 0.64}Z" fill="${accent}"/>`;
  };

/** Two colours with a curve between them. The upper colour also covers the fin. */
export const twoTone =
  (upper: string, lower: string, accent: string): PaintScheme =>
  (sides) => {
    const { length: l, belly: b, roof } = sides;
    const h = roof - b;
    const line = (up: number) =>
      `M-1,${b + h * (0.62 + up)} C${l * 0.16},${b + h * (0.6 + up)} ${l * 0.3},${b + h * (0.46 + up)} ${l * 0.5},${b + h * (0.46 + up)} C${l * 0.7},${b + h * (0.46 + up)} ${l * 0.85},${b + h * (0.6 + up)} ${l + 2},${b + h * (0.74 + up)} L${l + 2},-1 L-1,-1Z`;
    return `${base(sides, upper)}<path d="${line(0.05)}" fill="${accent}"/><path d="${line(0)}" fill="${lower}"/>`;
  };

export const plain =
  (colour: string, belly = colour): PaintScheme =>
  (sides) =>
    `${base(sides, colour)}<rect x="-1" y="-1" width="${sides.length + 3}" height="${1 + sides.belly + (sides.roof - sides.belly) * 0.26}" fill="${belly}"/>`;
