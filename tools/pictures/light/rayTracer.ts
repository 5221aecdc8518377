/**
 * Finds what a ray of light meets first. Triangles lie in a tree of boxes, and a ray looks only into the boxes that
 * it passes through.
 */

const maxInLeaf = 3;
const bins = 12;

export class RayTracer {
  /**
   * The latest hit: its distance, how near it is to the triangle's second and third corner, and 1 on the front or -1 on the back.
   */
  readonly hit = new Float64Array(4);

  /**
   * A tree of boxes. Each box has eight numbers: six bounds, and two integers, which are read through `places`. If the box isn't
   * divided, the integers are its first triangle and its number of triangles. If it is divided, they are the index of its second
   * half, and the axis of the cut as 0, -1 or -2. The first half is the next box.
   */
  private readonly bounds: Float32Array;
  private readonly places: Int32Array;
  /** One corner and two edges for each triangle, in the order of the tree. */
  private readonly sides: Float32Array;
  private readonly order: Uint32Array;
  private readonly stack = new Int32Array(128);
  private boxes = 0;
  private last = -1;

  /**
   * `triangles` holds the three corners of each triangle, as nine numbers. Triangles for which `isLeftOut` is true are ignored.
   */
  constructor(triangles: Float32Array, isLeftOut?: (triangle: number) => boolean) {
    const all = triangles.length / 9;
    this.order = Uint32Array.from({ length: all }, (_, index) => index);
    if (isLeftOut) this.order = this.order.filter((index) => !isLeftOut(index));
    const count = this.order.length;
    this.bounds = new Float32Array((count * 2 + 1) * 8);
    this.places = new Int32Array(this.bounds.buffer);
    const extents = new Float32Array(all * 6);
    for (let at = 0; at < all; at++)
      for (let axis = 0; axis < 3; axis++) {
        const a = triangles[at * 9 + axis] as number;
        const b = triangles[at * 9 + 3 + axis] as number;
        const c = triangles[at * 9 + 6 + axis] as number;
        extents[at * 6 + axis] = Math.min(a, b, c);
        extents[at * 6 + 3 + axis] = Math.max(a, b, c);
      }
    if (count > 0) this.divide(extents, 0, count);
    this.sides = new Float32Array(count * 9);
    for (const [place, index] of this.order.entries())
      for (let axis = 0; axis < 3; axis++) {
        const corner = triangles[index * 9 + axis] as number;
        this.sides[place * 9 + axis] = corner;
        this.sides[place * 9 + 3 + axis] = (triangles[index * 9 + 3 + axis] as number) - corner;
        this.sides[place * 9 + 6 + axis] = (triangles[index * 9 + 6 + axis] as number) - corner;
      }
  }

  /**
   * Adds a box for a range of triangles, and splits it where searching is cheapest: where surface times number of triangles,
   * summed over both halves, is smallest.
   */
  private divide(extents: Float32Array, from: number, to: number): void {
    const { order } = this;
    const place = this.boxes++;
    const low = [Infinity, Infinity, Infinity];
    const high = [-Infinity, -Infinity, -Infinity];
    const lowCentre = [Infinity, Infinity, Infinity];
    const highCentre = [-Infinity, -Infinity, -Infinity];
    for (let at = from; at < to; at++) {
      const extent = (order[at] as number) * 6;
      for (let axis = 0; axis < 3; axis++) {
        const least = extents[extent + axis] as number;
        const most = extents[extent + 3 + axis] as number;
        low[axis] = Math.min(low[axis] as number, least);
        high[axis] = Math.max(high[axis] as number, most);
        lowCentre[axis] = Math.min(lowCentre[axis] as number, least + most);
        highCentre[axis] = Math.max(highCentre[axis] as number, least + most);
      }
    }
    this.bounds.set([...low, ...high], place * 8);

    const split = to - from > maxInLeaf ? findSplit(extents, order.subarray(from, to), lowCentre, highCentre) : undefined;
    if (!split) {
      this.places[place * 8 + 6] = from;
      this.places[place * 8 + 7] = to - from;
      return;
    }
    const { axis, limit } = split;
    let middle = from;
    for (let at = from; at < to; at++) {
      const index = order[at] as number;
      if ((extents[index * 6 + axis] as number) + (extents[index * 6 + 3 + axis] as number) >= limit) continue;
      order[at] = order[middle] as number;
      order[middle++] = index;
    }
    this.divide(extents, from, middle);
    this.places[place * 8 + 6] = this.boxes;
    this.places[place * 8 + 7] = -axis;
    this.divide(extents, middle, to);
  }

  /**
   * Returns the first triangle that the ray meets, or -1. With `any`, it returns any triangle in the ray's way, which is faster
   * and enough for shadows.
   */
  trace(ox: number, oy: number, oz: number, dx: number, dy: number, dz: number, reach: number, any: boolean): number {
    const { bounds, places, sides, stack, hit } = this;
    const ix = 1 / dx;
    const iy = 1 / dy;
    const iz = 1 / dz;
    // Which of a box's bounds the ray meets first on each axis.
    const sx = ix < 0 ? 3 : 0;
    const sy = iy < 0 ? 4 : 1;
    const sz = iz < 0 ? 5 : 2;
    let nearest = reach;
    let found = -1;
    let depth = 0;
    let box = 0;
    if (this.boxes === 0) return -1;
    for (;;) {
      const at = box * 8;
      const nearX = ((bounds[at + sx] as number) - ox) * ix;
      const nearY = ((bounds[at + sy] as number) - oy) * iy;
      const nearZ = ((bounds[at + sz] as number) - oz) * iz;
      const farX = ((bounds[at + 3 - sx] as number) - ox) * ix;
      const farY = ((bounds[at + 5 - sy] as number) - oy) * iy;
      const farZ = ((bounds[at + 7 - sz] as number) - oz) * iz;
      const enter = Math.max(nearX, nearY, nearZ);
      const leave = Math.min(farX, farY, farZ);
      if (enter <= leave && leave > 0 && enter < nearest) {
        const count = places[at + 7] as number;
        const first = places[at + 6] as number;
        if (count <= 0) {
          const backward = (count === 0 ? dx : count === -1 ? dy : dz) < 0;
          stack[depth++] = backward ? box + 1 : first;
          box = backward ? first : box + 1;
          continue;
        }
        for (let place = first; place < first + count; place++) {
          const side = place * 9;
          const ax = sides[side + 3] as number;
          const ay = sides[side + 4] as number;
          const az = sides[side + 5] as number;
          const bx = sides[side + 6] as number;
          const by = sides[side + 7] as number;
          const bz = sides[side + 8] as number;
          const px = dy * bz - dz * by;
          const py = dz * bx - dx * bz;
          const pz = dx * by - dy * bx;
          const scale = 1 / (ax * px + ay * py + az * pz);
          const tx = ox - (sides[side] as number);
          const ty = oy - (sides[side + 1] as number);
          const tz = oz - (sides[side + 2] as number);
          const second = (tx * px + ty * py + tz * pz) * scale;
          if (!(second >= 0 && second <= 1)) continue;
          const qx = ty * az - tz * ay;
          const qy = tz * ax - tx * az;
          const qz = tx * ay - ty * ax;
          const third = (dx * qx + dy * qy + dz * qz) * scale;
          if (!(third >= 0 && second + third <= 1)) continue;
          const distance = (bx * qx + by * qy + bz * qz) * scale;
          if (!(distance > 0 && distance < nearest)) continue;
          if (any) return place;
          nearest = distance;
          found = place;
          hit[1] = second;
          hit[2] = third;
          hit[3] = scale > 0 ? 1 : -1;
        }
      }
      if (depth === 0) break;
      box = stack[--depth] as number;
    }
    hit[0] = nearest;
    this.last = found;
    return found < 0 ? -1 : (this.order[found] as number);
  }

  /** Whether the ray meets the triangle that was found last. Other triangles might be in front of it. */
  meetsAgain(ox: number, oy: number, oz: number, dx: number, dy: number, dz: number): boolean {
    const { sides, hit } = this;
    const side = this.last * 9;
    const ax = sides[side + 3] as number;
    const ay = sides[side + 4] as number;
    const az = sides[side + 5] as number;
    const bx = sides[side + 6] as number;
    const by = sides[side + 7] as number;
    const bz = sides[side + 8] as number;
    const px = dy * bz - dz * by;
    const py = dz * bx - dx * bz;
    const pz = dx * by - dy * bx;
    const scale = 1 / (ax * px + ay * py + az * pz);
    const tx = ox - (sides[side] as number);
    const ty = oy - (sides[side + 1] as number);
    const tz = oz - (sides[side + 2] as number);
    const second = (tx * px + ty * py + tz * pz) * scale;
    const qx = ty * az - tz * ay;
    const qy = tz * ax - tx * az;
    const qz = tx * ay - ty * ax;
    const third = (dx * qx + dy * qy + dz * qz) * scale;
    if (!(second >= 0 && third >= 0 && second + third <= 1)) return false;
    hit[0] = (bx * qx + by * qy + bz * qz) * scale;
    hit[1] = second;
    hit[2] = third;
    hit[3] = scale > 0 ? 1 : -1;
    return true;
  }
}

// These arrays are used again for every box, because creating new ones for thousands of boxes would be slow.
const binCounts = new Uint32Array(bins);
const binBoxes = new Float64Array(bins * 6);
const below = new Float64Array(bins);
const nothing = Float64Array.of(Infinity, Infinity, Infinity, -Infinity, -Infinity, -Infinity);
const box = Float64Array.from(nothing);

const findSplit = (extents: Float32Array, indices: Uint32Array, low: readonly number[], high: readonly number[]) => {
  let best: { axis: number; limit: number } | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const axis of [0, 1, 2]) {
    const start = low[axis] as number;
    const length = (high[axis] as number) - start;
    if (!(length > 1e-6)) continue;
    binCounts.fill(0);
    for (let bin = 0; bin < bins; bin++) binBoxes.set(nothing, bin * 6);
    for (let at = 0; at < indices.length; at++) {
      const extent = (indices[at] as number) * 6;
      const centre = (extents[extent + axis] as number) + (extents[extent + 3 + axis] as number);
      const bin = Math.min(bins - 1, Math.floor(((centre - start) / length) * bins));
      binCounts[bin] = (binCounts[bin] as number) + 1;
      grow(binBoxes, bin * 6, extents, extent);
    }
    box.set(nothing);
    for (let bin = 0, count = 0; bin < bins; bin++) {
      count += binCounts[bin] as number;
      grow(box, 0, binBoxes, bin * 6);
      below[bin] = surface(box) * count;
    }
    box.set(nothing);
    for (let bin = bins - 1, count = 0; bin > 0; bin--) {
      count += binCounts[bin] as number;
      grow(box, 0, binBoxes, bin * 6);
      const cost = surface(box) * count + (below[bin - 1] as number);
      if (count === 0 || count === indices.length || cost >= least) continue;
      least = cost;
      best = { axis, limit: start + (length * bin) / bins };
    }
  }
  return best;
};

const grow = (into: Float64Array, at: number, other: Float32Array | Float64Array, from: number): void => {
  for (let axis = 0; axis < 3; axis++) {
    into[at + axis] = Math.min(into[at + axis] as number, other[from + axis] as number);
    into[at + axis + 3] = Math.max(into[at + axis + 3] as number, other[from + axis + 3] as number);
  }
};

const surface = (bounds: Float64Array): number => {
  const x = (bounds[3] as number) - (bounds[0] as number);
  const y = (bounds[4] as number) - (bounds[1] as number);
  const z = (bounds[5] as number) - (bounds[2] as number);
  return x < 0 ? 0 : x * y + y * z + z * x;
};
