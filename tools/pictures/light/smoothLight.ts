/** Removes the grain from traced light: each point is mixed with its neighbours on the same surface. */

interface Guides {
  readonly width: number;
  readonly height: number;
  readonly positions: Float32Array;
  readonly normals: Float32Array;
  readonly distances: Float32Array;
}

/**
 * Smooths light in several passes, each of which mixes in points that are farther away. The smaller `tolerance` is, the sharper
 * the edges of light stay.
 */
export const smoothLight = (
  values: Float32Array,
  channels: number,
  guides: Guides,
  passes: number,
  tolerance: number,
): Float32Array => {
  let from = withoutSparks(values, channels, guides);
  for (let pass = 0; pass < passes; pass++) from = smoothOnce(from, channels, guides, 1 << pass, tolerance);
  return from;
};

const smoothOnce = (from: Float32Array, channels: number, guides: Guides, step: number, tolerance: number): Float32Array => {
  const { width, height, positions, normals, distances } = guides;
  const to = new Float32Array(from.length);
  const brightness = averageAround(sumChannels(from, channels), width, height);
  const nearby = new Int32Array(9);
  const weights = new Float64Array(9);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const pixel = y * width + x;
      const px = positions[pixel * 3] as number;
      const py = positions[pixel * 3 + 1] as number;
      const pz = positions[pixel * 3 + 2] as number;
      const nx = normals[pixel * 3] as number;
      const ny = normals[pixel * 3 + 1] as number;
      const nz = normals[pixel * 3 + 2] as number;
      // A point in the sky has no normal, and no light arrives there.
      if (nx === 0 && ny === 0 && nz === 0) continue;
      const own = brightness[pixel] as number;
      const reach = (distances[pixel] as number) * 0.004 * (1 + step * 0.3);
      let count = 0;
      let total = 0;
      for (let down = -step; down <= step; down += step) {
        const line = y + down;
        if (line < 0 || line >= height) continue;
        for (let across = -step; across <= step; across += step) {
          const column = x + across;
          if (column < 0 || column >= width) continue;
          const other = line * width + column;
          let weight = (down === 0 ? 2 : 1) * (across === 0 ? 2 : 1);
          if (other !== pixel) {
            const at = other * 3;
            const alike = nx * (normals[at] as number) + ny * (normals[at + 1] as number) + nz * (normals[at + 2] as number);
            if (alike < 0.8) continue;
            const apart =
              nx * ((positions[at] as number) - px) +
              ny * ((positions[at + 1] as number) - py) +
              nz * ((positions[at + 2] as number) - pz);
            if (apart > reach || apart < -reach) continue;
            const there = brightness[other] as number;
            const difference = Math.abs(there - own) / ((own + there) * tolerance + 1e-5);
            // The weight falls off like a bell curve, but is quicker to compute.
            weight *= (alike * alike * alike) / (1 + difference * difference * difference * difference);
          }
          total += weight;
          nearby[count] = other * channels;
          weights[count++] = weight;
        }
      }
      const at = pixel * channels;
      for (let place = 0; place < count; place++) {
        const first = nearby[place] as number;
        const weight = (weights[place] as number) / total;
        for (let channel = 0; channel < channels; channel++)
          to[at + channel] = (to[at + channel] as number) + (from[first + channel] as number) * weight;
      }
    }
  return to;
};

/** Darkens single points that are far brighter than those around them. Smoothing would turn each into a large spot. */
const withoutSparks = (values: Float32Array, channels: number, { width, height }: Guides): Float32Array => {
  const brightness = sumChannels(values, channels);
  const around = averageAround(brightness, width, height);
  const calm = Float32Array.from(values);
  for (let pixel = 0; pixel < brightness.length; pixel++) {
    const own = brightness[pixel] as number;
    const most = (((around[pixel] as number) * 9 - own) / 8) * 2.5;
    if (own <= most) continue;
    for (let at = pixel * channels; at < (pixel + 1) * channels; at++) calm[at] = (calm[at] as number) * (most / own);
  }
  return calm;
};

/**
 * Mixes each value with its neighbours, so that grain isn't taken for an edge of light. At the picture's edge, the outermost
 * points count twice.
 */
const averageAround = (values: Float32Array, width: number, height: number): Float32Array => {
  const averages = new Float32Array(values.length);
  for (let y = 0; y < height; y++) {
    const above = Math.max(0, y - 1) * width;
    const below = Math.min(height - 1, y + 1) * width;
    for (let x = 0; x < width; x++) {
      let sum = 0;
      for (let column = x - 1; column <= x + 1; column++) {
        const within = Math.max(0, Math.min(width - 1, column));
        sum += (values[above + within] as number) + (values[y * width + within] as number) + (values[below + within] as number);
      }
      averages[y * width + x] = sum / 9;
    }
  }
  return averages;
};

const sumChannels = (values: Float32Array, channels: number): Float32Array => {
  const sums = new Float32Array(values.length / channels);
  for (let pixel = 0; pixel < sums.length; pixel++) {
    let sum = 0;
    for (let channel = 0; channel < channels; channel++) sum += values[pixel * channels + channel] as number;
    sums[pixel] = sum;
  }
  return sums;
};
