/**
 * Joins WebP pictures into a film that plays once. `sharp` could do so, too, but it stores only what has changed much since the
 * frame before. In a scene that changes slowly, parts of earlier frames would stay visible.
 */

interface Film {
  readonly width: number;
  readonly height: number;
  readonly milliseconds: number;
}

const chunk = (name: string, ...parts: readonly Uint8Array[]): Buffer => {
  const data = Buffer.concat(parts);
  const head = Buffer.alloc(8);
  head.write(name, 'latin1');
  head.writeUInt32LE(data.length, 4);
  // Each chunk must begin at an even offset, so a chunk of odd length is padded with one byte.
  return Buffer.concat([head, data, Buffer.alloc(data.length % 2)]);
};

const threeBytes = (...values: readonly number[]): Buffer => {
  const bytes = Buffer.alloc(values.length * 3);
  for (const [index, value] of values.entries()) bytes.writeUIntLE(value, index * 3, 3);
  return bytes;
};

export const animatedWebp = (stills: readonly Buffer[], { width, height, milliseconds }: Film): Buffer => {
  const size = threeBytes(width - 1, height - 1);
  const startOf = (frame: number): number => Math.round((milliseconds * frame) / stills.length);
  const frames = stills.map((still, frame) => {
    const length = threeBytes(startOf(frame + 1) - startOf(frame));
    // The 2 makes each frame replace the earlier one instead of blending with it. The first 12 bytes of each picture are left
    // out: they are the header of a WebP file, which the film has only once.
    return chunk('ANMF', threeBytes(0, 0), size, length, Buffer.from([2]), still.subarray(12));
  });
  const isAnimated = Buffer.from([2, 0, 0, 0]);
  const playsOnce = Buffer.from([0, 0, 0, 255, 1, 0]);
  return chunk('RIFF', Buffer.from('WEBP'), chunk('VP8X', isAnimated, size), chunk('ANIM', playsOnce), ...frames);
};
