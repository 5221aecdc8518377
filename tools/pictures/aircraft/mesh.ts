/**
 * The surface of an aircraft as triangles. Lengths are metres: x runs from the nose to the tail, y up from the ground, and z from
 * the aircraft's middle toward the tip of its left wing. Pictures show the left side.
 */
export type Vector = readonly [x: number, y: number, z: number];

export interface SurfaceFinish {
  /** A colour such as `#f0f0f3`, or the word `livery`, which makes the surface show the drawing of the aircraft's left side. */
  readonly colour: string;
  /** From 0, dull, to 1, a mirror. */
  readonly gloss?: number;
  /** How metallic the surface is, from 0 to 1. Metal tints what it mirrors with its own colour. */
  readonly metal?: number;
}

export class Mesh {
  /** Six numbers for each corner of a triangle: the corner's position, and the direction in which the surface faces there. */
  readonly corners: number[] = [];
  readonly finishes: SurfaceFinish[] = [];
  readonly finishOf: number[] = [];

  /** Adds a bent surface through rows of points. Each point comes with the direction in which the surface faces there. */
  sheet(finish: SurfaceFinish, rows: readonly (readonly (readonly [Vector, Vector])[])[]): void {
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

  private placeOf(finish: SurfaceFinish): number {
    const known = this.finishes.indexOf(finish);
    return known >= 0 ? known : this.finishes.push(finish) - 1;
  }
}

export const vectorDifference = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const crossProduct = (a: Vector, b: Vector): Vector => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const toUnitLength = (a: Vector): Vector => {
  const length = Math.hypot(...a) || 1;
  return [a[0] / length, a[1] / length, a[2] / length];
};
