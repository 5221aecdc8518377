/**
 * The surface of an aircraft as triangles. Lengths are metres: x runs from the nose to the tail, y up from the ground,
 * z from the middle to the left wing, where the viewer stands.
 */
export type Vector = readonly [x: number, y: number, z: number];

export interface Finish {
  /** Or 'livery': painted as the drawing of its left side shows. */
  readonly colour: string;
  /** From 0, dull, to 1, a mirror. */
  readonly gloss?: number;
  /** From 0 to 1: mirrors in its own colour. */
  readonly metal?: number;
  /** Below 1 what lies behind shows through. */
  readonly opacity?: number;
}

export class Mesh {
  /** Position and direction of each corner, three corners for each triangle. */
  readonly corners: number[] = [];
  readonly finishes: Finish[] = [];
  readonly finishOf: number[] = [];

  /** A bent sheet through rows of points, each with the direction that it faces. */
  sheet(finish: Finish, rows: readonly (readonly (readonly [Vector, Vector])[])[]): void {
    const place = this.placeOf(finish);
    for (const [index, row] of rows.slice(1).entries()) {
      const before = rows[index] ?? [];
      for (let column = 1; column < row.length; column++) {
        const [a, b, c, d] = [before[column - 1], before[column], row[column], row[column - 1]];
        if (!a || !b || !c || !d) continue;
        this.triangle(place, a, b, c);
        this.triangle(place, a, c, d);
      }
    }
  }

  private triangle(finish: number, ...corners: readonly (readonly [Vector, Vector])[]): void {
    for (const [position, direction] of corners) this.corners.push(...position, ...direction);
    this.finishOf.push(finish);
  }

  private placeOf(finish: Finish): number {
    const known = this.finishes.indexOf(finish);
    return known >= 0 ? known : this.finishes.push(finish) - 1;
  }
}

export const minus = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const cross = (a: Vector, b: Vector): Vector => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const unit = (a: Vector): Vector => {
  const length = Math.hypot(...a) || 1;
  return [a[0] / length, a[1] / length, a[2] / length];
};
