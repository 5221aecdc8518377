/** The shapes that aircraft are built from: bodies, wings, round parts and rods. */
import { crossProduct, type Mesh, type SurfaceFinish, toUnitLength, type Vector, vectorDifference } from './mesh.ts';

/** A cross-section of a body. With `roundness` 2 it is an ellipse, with 4 nearly a box. */
export type BodyCrossSection = readonly [x: number, bottom: number, top: number, halfWidth: number, roundness?: number];
/** A cross-section of a wing or fin: its leading edge, its depth (`chord`), and its thickness as a share of the depth. */
export type WingCrossSection = readonly [x: number, y: number, z: number, chord: number, thickness?: number];

/** Returns a smooth curve through all points, which doesn't overshoot between them. */
const curve = (points: readonly (readonly [number, number])[]): ((x: number) => number) => {
  const slope = (index: number): number => {
    const [a, b] = [points[index], points[index + 1]];
    return a && b ? (b[1] - a[1]) / (b[0] - a[0] || 1) : 0;
  };
  const tangents = points.map((_, index) => {
    const [before, after] = [slope(Math.max(0, index - 1)), slope(Math.min(points.length - 2, index))];
    return before * after <= 0 ? 0 : (2 * before * after) / (before + after);
  });
  return (x) => {
    const next = points.findIndex(([place]) => place >= x);
    const index = next < 0 ? points.length - 2 : Math.max(0, next - 1);
    const [from, to] = [points[index], points[index + 1]];
    if (!from || !to) return from?.[1] ?? 0;
    const span = to[0] - from[0] || 1;
    const t = Math.min(1, Math.max(0, (x - from[0]) / span));
    const [a = 0, b = 0] = [tangents[index], tangents[index + 1]].map((tangent = 0) => tangent * span);
    return from[1] * (1 - t) ** 2 * (1 + 2 * t) + a * t * (1 - t) ** 2 + to[1] * t * t * (3 - 2 * t) - b * t * t * (1 - t);
  };
};

/** Adds to each point the direction in which the surface faces there. */
const withNormals = (rows: readonly (readonly Vector[])[]): (readonly [Vector, Vector])[][] =>
  rows.map((row, index) => {
    const before = rows[Math.max(0, index - 1)] ?? row;
    const after = rows[Math.min(rows.length - 1, index + 1)] ?? row;
    const last = row.length - 1;
    const closed = Math.hypot(...vectorDifference(row[0] as Vector, row[last] as Vector)) < 1e-6;
    return row.map((point, column) => {
      const previous = row[column === 0 ? (closed ? last - 1 : 0) : column - 1] as Vector;
      const next = row[column === last ? (closed ? 1 : last) : column + 1] as Vector;
      return [
        point,
        toUnitLength(
          crossProduct(vectorDifference(after[column] as Vector, before[column] as Vector), vectorDifference(next, previous)),
        ),
      ] as const;
    });
  });

/** Adds cross-sections between the first two, so that the body begins blunt like an egg. */
const rounded = (cuts: readonly BodyCrossSection[]): readonly BodyCrossSection[] => {
  const [tip, first] = cuts;
  if (!tip || !first) return cuts;
  const between = [0.015, 0.06, 0.14, 0.28, 0.5, 0.75].map((part): BodyCrossSection => {
    const size = Math.sqrt(1 - (1 - part) ** 2) * (0.86 + 0.14 * part);
    const value = (axis: 0 | 1 | 2 | 3, share: number) => tip[axis] + (first[axis] - tip[axis]) * share;
    return [value(0, part), value(1, size), value(2, size), value(3, size), first[4] ?? 2];
  });
  return [tip, ...between, ...cuts.slice(1)];
};

interface BodyOptions {
  /** The distance from the aircraft's middle, for a body such as the casing of an engine. */
  readonly z?: number;
  readonly blunt?: boolean;
  readonly rings?: number;
}

export const body = (
  mesh: Mesh,
  finish: SurfaceFinish,
  given: readonly BodyCrossSection[],
  { z = 0, blunt = true, rings = 90 }: BodyOptions = {},
): void => {
  const cuts = blunt ? rounded(given) : given;
  const sides = 40;
  const line = (value: (cut: BodyCrossSection) => number) => curve(cuts.map((cut) => [cut[0], value(cut)]));
  const [bottom, top, half, round] = [
    line((cut) => cut[1]),
    line((cut) => cut[2]),
    line((cut) => cut[3]),
    line((cut) => cut[4] ?? 2),
  ];
  const start = cuts[0]?.[0] ?? 0;
  const length = (cuts.at(-1)?.[0] ?? 0) - start;
  const rows = Array.from({ length: rings + 1 }, (_, ring) => {
    // The rings are closer together at the nose, where the body bends most.
    const x = start + length * (ring / rings) ** (blunt ? 1.9 : 1.2);
    const [low, high, width, power] = [bottom(x), top(x), half(x), 2 / round(x)];
    return Array.from({ length: sides + 1 }, (_, side): Vector => {
      const angle = (side / sides) * Math.PI * 2;
      const bent = (value: number): number => Math.sign(value) * Math.abs(value) ** power;
      return [x, (low + high) / 2 - (bent(Math.cos(angle)) * (high - low)) / 2, z + bent(Math.sin(angle)) * width];
    });
  });
  mesh.sheet(finish, withNormals(rows));
};

/** Adds a round part, such as the hub of a propeller. `outline` lists its radius at several distances behind the given point. */
export const lathedPart = (
  mesh: Mesh,
  finish: SurfaceFinish,
  [x, y, z]: Vector,
  outline: readonly (readonly [behind: number, radius: number])[],
): void =>
  mesh.sheet(
    finish,
    withNormals(
      outline.map(([behind, radius]) =>
        Array.from({ length: 33 }, (_, side): Vector => {
          const angle = (side / 32) * Math.PI * 2;
          return [x + behind, y - Math.cos(angle) * radius, z + Math.sin(angle) * radius];
        }),
      ),
    ),
  );

const profile = [
  [1, 0],
  [0.75, 0.28],
  [0.5, 0.46],
  [0.28, 0.52],
  [0.12, 0.42],
  [0.04, 0.26],
  [0.01, 0.12],
  [0, 0],
  [0.01, -0.1],
  [0.04, -0.2],
  [0.12, -0.3],
  [0.28, -0.36],
  [0.5, -0.3],
  [0.75, -0.16],
  [1, 0],
] as const;

/** Adds a wing, fin or strut. `sections` are its cross-sections from the root to the tip. */
export const wing = (mesh: Mesh, finish: SurfaceFinish, sections: readonly WingCrossSection[]): void => {
  const last = sections.at(-1);
  if (!last) return;
  const tip: WingCrossSection = [last[0] + last[3] * 0.05, last[1], last[2], last[3] * 0.92, 0.01];
  const all = [...sections, tip];
  const rows = all.map(([x, y, z, chord, thickness = 0.11], index) => {
    const [from, to] = [
      all[Math.max(0, index - 1)] as WingCrossSection,
      all[Math.min(sections.length - 1, index + 1)] as WingCrossSection,
    ];
    const across = toUnitLength(crossProduct([1, 0, 0], toUnitLength([0, to[1] - from[1], to[2] - from[2]])));
    // The upper side of a wing is curved more than the lower side. Without `side`, one of the two wings would be upside down.
    const side = across[1] < -0.01 ? -1 : 1;
    return profile.map(([along, up]): Vector => {
      const lift = up * thickness * chord * side;
      return [x + along * chord, y + across[1] * lift, z + across[2] * lift];
    });
  });
  mesh.sheet(finish, withNormals(rows));
};

/** Adds sections that round off the end of a wing or fin. The rounding reaches to the point `ey`, `ez`. */
export const roundOffTip = (
  sections: readonly WingCrossSection[],
  [ey, ez]: readonly [y: number, z: number],
): WingCrossSection[] => {
  const [x, y, z, chord, thickness = 0.11] = sections.at(-1) ?? [0, 0, 0, 0];
  const tip = [0.35, 0.6, 0.78, 0.9, 0.97, 0.995].map((part): WingCrossSection => {
    const depth = chord * Math.sqrt(1 - part ** 2);
    return [x + (chord - depth) * 0.58, y + (ey - y) * part, z + (ez - z) * part, depth, thickness];
  });
  return [...sections, ...tip];
};

/** Adds the same wing on both sides of the aircraft. */
export const wings = (mesh: Mesh, finish: SurfaceFinish, sections: readonly WingCrossSection[]): void => {
  wing(mesh, finish, sections);
  wing(
    mesh,
    finish,
    sections.map(([x, y, z, chord, thickness = 0.11]) => [x, y, -z, chord, thickness]),
  );
};

/** Adds a rod. With `end`, it has another radius at its end than at its beginning. */
export const rod = (mesh: Mesh, finish: SurfaceFinish, from: Vector, to: Vector, radius: number, end = radius): void => {
  const along = toUnitLength(vectorDifference(to, from));
  const side = toUnitLength(crossProduct(along, Math.abs(along[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0]));
  const other = crossProduct(along, side);
  const ring = (at: Vector, size: number): Vector[] =>
    Array.from({ length: 13 }, (_, step) => {
      const angle = (step / 12) * Math.PI * 2;
      const [a, b] = [Math.cos(angle) * size, Math.sin(angle) * size];
      return [at[0] + side[0] * a + other[0] * b, at[1] + side[1] * a + other[1] * b, at[2] + side[2] * a + other[2] * b];
    });
  mesh.sheet(finish, withNormals([ring(from, radius), ring(to, end)]));
};
