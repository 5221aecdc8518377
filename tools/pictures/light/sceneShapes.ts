/** The shapes that things are built from. All are visible from both sides, so the order of their corners doesn't matter. */
import {
  addVectors,
  crossProduct,
  type Material,
  type Model,
  type Point,
  scaleVector,
  subtractVectors,
  toUnitLength,
} from './sceneModel.ts';

/**
 * Adds a flat rectangle, with the sides `across` and `up` beginning at `corner`. If the material has a picture, the picture's top
 * is at the end of `up`.
 */
export const rectangle = (model: Model, material: Material, corner: Point, across: Point, up: Point): void => {
  const right = addVectors(corner, across);
  const top = addVectors(corner, up);
  const far = addVectors(right, up);
  const [low, lowRight, high, highRight] = [
    [0, 1],
    [1, 1],
    [0, 0],
    [1, 0],
  ] as const;
  model.triangle(material, [corner, right, far], undefined, [low, lowRight, highRight]);
  model.triangle(material, [corner, far, top], undefined, [low, highRight, high]);
};

/** Adds a box. `at` is the middle of its base, and `round` the radius of its rounded edges in metres. */
export const box = (
  model: Model,
  material: Material,
  at: Point,
  [width, height, depth]: readonly [number, number, number],
  round = 0,
): void => {
  const half: Point = [width / 2, height / 2, depth / 2];
  const middle = addVectors(at, [0, half[1], 0]);
  // Roundings of a few millimetres are left out, because they can't be seen.
  const edge = round < 0.0075 ? 0 : Math.min(round, ...half);
  const steps = edge === 0 ? 0 : edge < 0.04 ? 1 : 3;
  // How much the surface leans at each step of a rounded edge, from 0 to 45 degrees.
  const leanings = Array.from({ length: steps + 1 }, (_, step) => Math.tan((step / Math.max(1, steps)) * (Math.PI / 4)));
  const lines = [...leanings.toReversed().map((lean) => [-1, -lean]), ...leanings.map((lean) => [1, lean])] as [number, number][];
  for (const face of [0, 1, 2])
    for (const side of [-1, 1]) {
      const next = (face + 1) % 3;
      const vertex = (u: number, v: number): { corner: Point; normal: Point } => {
        const [signU, leanU] = lines[u] ?? [1, 0];
        const [signV, leanV] = lines[v] ?? [1, 0];
        const normal = toUnitLength(onAxes((axis) => (axis === face ? side : axis === next ? leanU : leanV)));
        const signs = onAxes((axis) => (axis === face ? side : axis === next ? signU : signV));
        return {
          corner: addVectors(
            middle,
            onAxes((axis) => signs[axis] * (half[axis] - edge) + normal[axis] * edge),
          ),
          normal,
        };
      };
      for (let u = 0; u < lines.length - 1; u++)
        for (let v = 0; v < lines.length - 1; v++) {
          const around = [vertex(u, v), vertex(u + 1, v), vertex(u + 1, v + 1), vertex(u, v + 1)] as const;
          for (const [a, b, c] of [
            [around[0], around[1], around[2]],
            [around[0], around[2], around[3]],
          ] as const)
            model.triangle(material, [a.corner, b.corner, c.corner], [a.normal, b.normal, c.normal]);
        }
    }
};

const onAxes = (value: (axis: 0 | 1 | 2) => number): Point => [value(0), value(1), value(2)];

/** Adds a smooth, bent surface through lines of points. `closed` joins the end of each line to its beginning. */
export const curvedSurface = (model: Model, material: Material, lines: readonly (readonly Point[])[], closed = false): void => {
  const rows = lines.length;
  const columns = lines[0]?.length ?? 0;
  const at = (row: number, column: number): Point => {
    const line = lines[Math.max(0, Math.min(rows - 1, row))] as readonly Point[];
    return line[closed ? (column + columns) % columns : Math.max(0, Math.min(columns - 1, column))] as Point;
  };
  const normals = lines.map((_, row) =>
    Array.from({ length: columns }, (_, column) => {
      const along = subtractVectors(at(row, column + 1), at(row, column - 1));
      const up = subtractVectors(at(row + 1, column), at(row - 1, column));
      return toUnitLength(crossProduct(along, up));
    }),
  );
  const normalAt = (row: number, column: number): Point => normals[row]?.[column % columns] as Point;
  const isSpot = (a: Point, b: Point): boolean => Math.hypot(...subtractVectors(a, b)) < 1e-6;
  for (let row = 0; row < rows - 1; row++)
    for (let column = 0; column < (closed ? columns : columns - 1); column++) {
      const places = [
        [row, column],
        [row, column + 1],
        [row + 1, column + 1],
        [row + 1, column],
      ] as const;
      const [a, b, c, d] = places.map(([r, k]) => at(r, k)) as [Point, Point, Point, Point];
      const [na, nb, nc, nd] = places.map(([r, k]) => normalAt(r, k)) as [Point, Point, Point, Point];
      const [sa, sb, sc, sd] = places.map(([r, k]) => [k / (closed ? columns : columns - 1), 1 - r / (rows - 1)]) as [
        number[],
        number[],
        number[],
        number[],
      ];
      if (!isSpot(a, b)) model.triangle(material, [a, b, c], [na, nb, nc], [sa, sb, sc]);
      if (!isSpot(c, d)) model.triangle(material, [a, c, d], [na, nc, nd], [sa, sc, sd]);
    }
};

/** Adds a round shape, as if turned on a lathe. Its outline begins at the bottom. */
export const lathedShape = (
  model: Model,
  material: Material,
  at: Point,
  outline: readonly (readonly [radius: number, height: number])[],
  sides = 20,
): void => {
  const ring = ([radius, height]: readonly [number, number]): Point[] =>
    Array.from({ length: sides }, (_, side) => {
      const angle = (side / sides) * Math.PI * 2;
      return addVectors(at, [radius * Math.sin(angle), height, radius * Math.cos(angle)]);
    });
  // The surface is divided at sharp bends. Otherwise they would look round.
  let smooth: (readonly [number, number])[] = [];
  for (const [index, point] of outline.entries()) {
    smooth.push(point);
    const before = outline[index - 1];
    const after = outline[index + 1];
    if (!before) continue;
    const turn = after
      ? Math.atan2(after[1] - point[1], after[0] - point[0]) - Math.atan2(point[1] - before[1], point[0] - before[0])
      : Math.PI;
    if (after && Math.cos(turn) > 0.7) continue;
    curvedSurface(model, material, smooth.map(ring), true);
    smooth = [point];
  }
};

/** A post, pipe or disc, standing on `at`. */
export const cylinder = (model: Model, material: Material, at: Point, radius: number, height: number, sides = 20): void => {
  lathedShape(
    model,
    material,
    at,
    [
      [0, 0],
      [radius, 0],
      [radius, height],
      [0, height],
    ],
    sides,
  );
};

/** A ball around `at`. With three different radii, it is stretched or flattened. */
export const ball = (model: Model, material: Material, at: Point, radii: number | Point, rings = 10): void => {
  const [rx, ry, rz] = typeof radii === 'number' ? [radii, radii, radii] : radii;
  const lines = Array.from({ length: rings + 1 }, (_, ring) => {
    const height = (ring / rings - 0.5) * Math.PI;
    return Array.from({ length: rings * 2 }, (_, side) => {
      const angle = (side / rings) * Math.PI;
      return addVectors(at, [
        rx * Math.cos(height) * Math.sin(angle),
        ry * Math.sin(height),
        rz * Math.cos(height) * Math.cos(angle),
      ]);
    });
  });
  curvedSurface(model, material, lines, true);
};

/** A cable, pipe or rail along some points. */
export const tube = (model: Model, material: Material, points: readonly Point[], radius: number, sides = 8): void => {
  let side: Point = [0, 0, 1];
  const rings = points.map((point, index) => {
    const ahead = toUnitLength(
      subtractVectors(points[Math.min(points.length - 1, index + 1)] as Point, points[Math.max(0, index - 1)] as Point),
    );
    const across = crossProduct(ahead, side);
    const right =
      Math.hypot(...across) > 0.1
        ? toUnitLength(across)
        : toUnitLength(crossProduct(ahead, Math.abs(ahead[1]) < 0.9 ? [0, 1, 0] : [1, 0, 0]));
    side = toUnitLength(crossProduct(right, ahead));
    const up = side;
    return Array.from({ length: sides }, (_, place) => {
      const angle = (place / sides) * Math.PI * 2;
      return addVectors(
        point,
        addVectors(scaleVector(right, radius * Math.cos(angle)), scaleVector(up, -radius * Math.sin(angle))),
      );
    });
  });
  curvedSurface(model, material, rings, true);
};

/** Adds a slab that faces the viewer and is `depth` thick. Its outline must be convex. */
export const slabFromOutline = (
  model: Model,
  material: Material,
  at: Point,
  outline: readonly (readonly [x: number, y: number])[],
  depth: number,
): void => {
  const front = outline.map(([x, y]) => addVectors(at, [x, y, 0]));
  const back = front.map((point) => addVectors(point, [0, 0, -depth]));
  const first = front[0] as Point;
  const firstBack = back[0] as Point;
  for (let index = 0; index < front.length; index++) {
    const next = (index + 1) % front.length;
    const [a, b, c, d] = [front[index], front[next], back[next], back[index]] as [Point, Point, Point, Point];
    if (index > 0 && next > 0) {
      model.triangle(material, [first, a, b]);
      model.triangle(material, [firstBack, c, d]);
    }
    model.triangle(material, [a, d, c]);
    model.triangle(material, [a, c, b]);
  }
};
