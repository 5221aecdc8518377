/** Computes the outlines of limbs, and of creases in cloth, from a few points. */

export type Point = readonly [x: number, y: number];
/** A point on the middle line of a limb, and how far the limb's sides are from it. */
export type LimbPointAndRadius = readonly [x: number, y: number, radius: number];

export const roundToTenth = (value: number): number => Math.round(value * 10) / 10;

/** Returns an SVG path that runs smoothly through all points. */
const through = (points: readonly Point[]): string => {
  const point = (index: number): Point => points[Math.min(points.length - 1, Math.max(0, index))] ?? [0, 0];
  const pieces = Array.from({ length: points.length - 1 }, (_, index) => {
    const [before, from, to, after] = [point(index - 1), point(index), point(index + 1), point(index + 2)];
    const bends = [
      from[0] + (to[0] - before[0]) / 6,
      from[1] + (to[1] - before[1]) / 6,
      to[0] - (after[0] - from[0]) / 6,
      to[1] - (after[1] - from[1]) / 6,
    ];
    return `C${[...bends, ...to].map(roundToTenth).join(',')}`;
  });
  return `M${point(0).map(roundToTenth).join(',')}${pieces.join('')}`;
};

/** Returns points along the middle line of a limb, each with the direction of the limb there. */
const spine = (joints: readonly LimbPointAndRadius[], steps = 6): { at: LimbPointAndRadius; along: Point }[] => {
  const joint = (index: number): LimbPointAndRadius => joints[Math.min(joints.length - 1, Math.max(0, index))] ?? [0, 0, 0];
  const places = Array.from({ length: (joints.length - 1) * steps + 1 }, (_, step) => {
    const index = Math.min(joints.length - 2, Math.floor(step / steps));
    const t = step / steps - index;
    const [a, b, c, d] = [joint(index - 1), joint(index), joint(index + 1), joint(index + 2)];
    const value = (axis: 0 | 1 | 2) =>
      0.5 *
      (2 * b[axis] +
        (c[axis] - a[axis]) * t +
        (2 * a[axis] - 5 * b[axis] + 4 * c[axis] - d[axis]) * t * t +
        (3 * b[axis] - a[axis] - 3 * c[axis] + d[axis]) * t * t * t);
    return [value(0), value(1), value(2)] as const;
  });
  return places.map((at, index) => {
    const from = places[Math.max(0, index - 1)] ?? at;
    const to = places[Math.min(places.length - 1, index + 1)] ?? at;
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]) || 1;
    return { at, along: [(to[0] - from[0]) / length, (to[1] - from[1]) / length] };
  });
};

const sides = (joints: readonly LimbPointAndRadius[]): [left: Point[], right: Point[]] => {
  const places = spine(joints);
  const side = (sign: 1 | -1): Point[] =>
    places.map(({ at: [x, y, radius], along }) => [x - along[1] * radius * sign, y + along[0] * radius * sign]);
  return [side(1), side(-1)];
};

/** Returns the outline of a sleeve or a bare limb. Its first end is round, its last end is cut straight. */
export const limbOutline = (joints: readonly LimbPointAndRadius[]): string => {
  const [left, right] = sides(joints);
  const [x, y, radius] = joints[0] ?? [0, 0, 0];
  const [next = [0, 0, 0]] = joints.slice(1);
  const down = Math.atan2(next[1] - y, next[0] - x);
  const cap = [-135, 180, 135].map((turn): Point => {
    const angle = down + (turn * Math.PI) / 180;
    return [x + Math.cos(angle) * radius, y + Math.sin(angle) * radius];
  });
  return `${through([...right.reverse(), ...cap, ...left])}Z`;
};

/** Returns the lines along both sides of a limb. The line next to the body begins only at the armpit. */
export const limbSideLines = (joints: readonly LimbPointAndRadius[], bodyAtRight: boolean): string => {
  const [left, right] = sides(joints);
  return bodyAtRight ? through(left) + through(right.slice(5)) : through(right) + through(left.slice(5));
};

/** Returns a crease in cloth: a thin shape from one point to another, pointed at both ends and bent toward a third point. */
export const clothCrease = (from: Point, bend: Point, to: Point, breadth: number): string => {
  const across = [to[1] - from[1], from[0] - to[0]] as const;
  const length = Math.hypot(...across) || 1;
  const [x, y] = [(across[0] / length) * breadth, (across[1] / length) * breadth];
  return `M${from.join(',')}Q${roundToTenth(bend[0] + x)},${roundToTenth(bend[1] + y)} ${to.join(',')}Q${roundToTenth(bend[0] - x)},${roundToTenth(bend[1] - y)} ${from.join(',')}Z`;
};
