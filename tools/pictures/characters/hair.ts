/** Draws hair from its outline and from the curves along which it is combed. */
import { darker, drawOutlinedShape, lighter, lineColourOf, type SvgDefinitions } from './coloursAndSvgShapes.ts';

/** A cubic Bézier curve: its start, two control points, and its end. */
type Curve = readonly [number, number, number, number, number, number, number, number];
/** Strands of hair that fill the space between two curves. */
export type CombedStrands = readonly [from: Curve, to: Curve, strands: number];

/** Straight or wavy hair. */
interface Mass {
  readonly outline: string;
  readonly combs?: readonly CombedStrands[];
  /** False for hair in the shade of the head, which has no gloss. */
  readonly gloss?: false;
}
/** Curly hair, which is drawn as many balls. */
interface Cloud {
  readonly curls: readonly (readonly [x: number, y: number, radius: number])[];
}
export type HairPiece = Mass | Cloud;

const at = (from: number, to: number, part: number): number => from + (to - from) * part;
const between = (from: Curve, to: Curve, part: number): Curve =>
  from.map((value, index) => at(value, to[index] ?? 0, part)) as unknown as Curve;

/** Returns the part of a curve from `start` to `end`, which are shares of its length. */
const stretch = (curve: Curve, start: number, end: number): Curve => {
  const cut = ([ax, ay, bx, by, cx, cy, dx, dy]: Curve, part: number): [Curve, Curve] => {
    const ab = [at(ax, bx, part), at(ay, by, part)] as const;
    const bc = [at(bx, cx, part), at(by, cy, part)] as const;
    const cd = [at(cx, dx, part), at(cy, dy, part)] as const;
    const abc = [at(ab[0], bc[0], part), at(ab[1], bc[1], part)] as const;
    const bcd = [at(bc[0], cd[0], part), at(bc[1], cd[1], part)] as const;
    const middle = [at(abc[0], bcd[0], part), at(abc[1], bcd[1], part)] as const;
    return [
      [ax, ay, ...ab, ...abc, ...middle],
      [...middle, ...bcd, ...cd, dx, dy],
    ];
  };
  return cut(cut(curve, end)[0], start / end)[1];
};

/** Returns a number from 0 to 1 that looks random, but is always the same for the same seed. */
const scatter = (seed: number): number => {
  const wave = Math.sin(seed * 127.1 + 31.7) * 43758.5453;
  return wave - Math.floor(wave);
};

/** Returns a strand of hair that is pointed at both ends. */
const strand = ([from, to]: CombedStrands, part: number, breadth: number, start: number, end: number): string => {
  const curve = (place: number) => stretch(between(from, to, place), start, end).map(Math.round);
  const [x, y, , , , , endX, endY] = curve(part);
  const left = curve(part - breadth / 2);
  const right = curve(part + breadth / 2);
  return `M${x},${y}C${left.slice(2, 6)},${endX},${endY}C${right[4]},${right[5]},${right[2]},${right[3]},${x},${y}Z`;
};

const strandsOf = (comb: CombedStrands, colour: string, gloss: boolean): string => {
  const many = (count: number) => Array.from({ length: Math.round(count) }, (_, index) => (index + 0.5) / count);
  const count = comb[2];
  const dark = many(count).map((part, index) => {
    const place = part + (scatter(index) - 0.5) / count;
    return strand(
      comb,
      place,
      (0.5 + scatter(index + 9)) / count,
      scatter(index + count) * 0.35,
      0.75 + scatter(index + 5) * 0.25,
    );
  });
  const bright = many(gloss ? count * 1.6 : 0).map((part, index) => {
    const middle = 0.3 + (scatter(index + 3) - 0.5) * 0.1;
    const half = 0.07 + scatter(index + 7) * 0.12;
    return strand(comb, part, 0.7 / count, middle - half, middle + half);
  });
  return `<path d="${dark.join('')}" fill="${darker(colour, 0.5)}" opacity="0.42"/>
    <path d="${bright.join('')}" fill="${lighter(colour, 0.5)}" opacity="0.38"/>`;
};

const drawCloud = (paint: SvgDefinitions, { curls }: Cloud, colour: string, depth: number): string => {
  const balls = (fill: string, more: number) =>
    curls.map(([x, y, radius]) => `<circle cx="${x}" cy="${y}" r="${radius + more}" fill="${fill}"/>`).join('');
  const arcs = (turn: number) =>
    curls
      .map(([x, y, radius], index) => {
        const angle = scatter(index) * 1.4 + turn;
        const [dx, dy] = [Math.cos(angle) * radius * 0.62, Math.sin(angle) * radius * 0.62].map(Math.round) as [number, number];
        const bend = Math.round(radius * 0.66);
        return `M${x - dy},${y + dx}A${bend},${bend} 0 0 1 ${x + dx},${y + dy}`;
      })
      .join('');
  return paint.round(
    depth,
    `${balls(lineColourOf(colour), 1.4)}${balls(colour, -1)}
     <path d="${arcs(0.4)}" fill="none" stroke="${darker(colour, 0.55)}" stroke-width="3.4" stroke-linecap="round" opacity="0.6"/>
     <path d="${arcs(-1.9)}" fill="none" stroke="${lighter(colour, 0.45)}" stroke-width="3" stroke-linecap="round" opacity="0.3"/>`,
  );
};

export const drawHair = (paint: SvgDefinitions, pieces: readonly HairPiece[], colour: string, depth = 14): string =>
  pieces
    .map((piece) => {
      if ('curls' in piece) return drawCloud(paint, piece, colour, depth);
      const { outline, combs = [], gloss = true } = piece;
      const fill = paint.gradient([0.1, 1, 0.7, 0], [0, darker(colour, 0.3)], [0.55, colour], [1, lighter(colour, 0.16)]);
      const strands = combs.map((comb) => strandsOf(comb, colour, gloss)).join('');
      return paint.round(depth, drawOutlinedShape(outline, fill, lineColourOf(colour)) + paint.inside(outline, strands));
    })
    .join('');

/** Returns the outline of the hair, from which the shadow of the hair on the face is drawn. */
export const hairOutlineOf = (pieces: readonly HairPiece[]): string =>
  pieces
    .map((piece) =>
      'outline' in piece
        ? piece.outline
        : piece.curls.map(([x, y, r]) => `M${x - r},${y}a${r},${r} 0 1 0 ${2 * r},0a${r},${r} 0 1 0 ${-2 * r},0Z`).join(''),
    )
    .join('');
