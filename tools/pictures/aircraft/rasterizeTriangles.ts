/** Finds which triangle is in front of all others at each sample point of a picture. */

interface Layer {
  readonly width: number;
  readonly height: number;
  /** How near the nearest triangle is: larger means nearer, and 0 means that there is none. */
  readonly nearness: Float32Array;
  /** The index of the nearest triangle, or -1. */
  readonly triangles: Int32Array;
}

/** `corners` holds three numbers for each corner: its x and y in the picture, and its nearness, which must be above 0. */
export const rasterizeTriangles = (corners: Float32Array, width: number, height: number): Layer => {
  const nearness = new Float32Array(width * height);
  const triangles = new Int32Array(width * height).fill(-1);
  for (let at = 0, triangle = 0; at < corners.length; at += 9, triangle++) {
    const ax = corners[at] as number;
    const ay = corners[at + 1] as number;
    const an = corners[at + 2] as number;
    const bx = (corners[at + 3] as number) - ax;
    const by = (corners[at + 4] as number) - ay;
    const bn = (corners[at + 5] as number) - an;
    const cx = (corners[at + 6] as number) - ax;
    const cy = (corners[at + 7] as number) - ay;
    const cn = (corners[at + 8] as number) - an;
    const area = bx * cy - by * cx;
    if (area > -1e-9 && area < 1e-9) continue;
    const left = Math.max(0, Math.ceil(ax + Math.min(0, bx, cx) - 0.5));
    const right = Math.min(width - 1, Math.floor(ax + Math.max(0, bx, cx) - 0.5));
    const top = Math.max(0, Math.ceil(ay + Math.min(0, by, cy) - 0.5));
    const bottom = Math.min(height - 1, Math.floor(ay + Math.max(0, by, cy) - 0.5));
    for (let y = top; y <= bottom; y++) {
      const py = y + 0.5 - ay;
      for (let x = left; x <= right; x++) {
        const px = x + 0.5 - ax;
        const second = (px * cy - py * cx) / area;
        const third = (py * bx - px * by) / area;
        if (second < -1e-6 || third < -1e-6 || second + third > 1.000001) continue;
        const near = an + second * bn + third * cn;
        const place = y * width + x;
        if (near <= (nearness[place] as number)) continue;
        nearness[place] = near;
        triangles[place] = triangle;
      }
    }
  }
  return { width, height, nearness, triangles };
};
