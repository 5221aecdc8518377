/** Writes pixels as a PNG file. */
import { crc32, deflateSync } from 'node:zlib';
import type { Pixels } from '../drawing.ts';

const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);

export const encodePng = ({ width, height, rgba }: Pixels): Buffer => {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 6], 8); // 8 bits a channel, colour with opacity.
  const lines = deflateSync(filterLines(width, height, rgba), { level: 7 });
  return Buffer.concat([signature, chunk('IHDR', header), chunk('IDAT', lines), chunk('IEND', Buffer.alloc(0))]);
};

const chunk = (type: string, data: Buffer): Buffer => {
  const whole = Buffer.alloc(12 + data.length);
  whole.writeUInt32BE(data.length, 0);
  whole.write(type, 4, 'latin1');
  data.copy(whole, 8);
  whole.writeUInt32BE(crc32(whole.subarray(4, 8 + data.length)), 8 + data.length);
  return whole;
};

/** Each line holds the difference from what was expected, by the filter that leaves the least. */
const filterLines = (width: number, height: number, rgba: Uint8Array): Buffer => {
  const bytes = width * 4;
  const lines = Buffer.alloc((bytes + 1) * height);
  const tried = filters.map(() => new Uint8Array(bytes));
  for (let y = 0; y < height; y++) {
    let best = 0;
    let least = Number.POSITIVE_INFINITY;
    for (const [type, expected] of filters.entries()) {
      const line = tried[type] as Uint8Array;
      let sum = 0;
      for (let x = 0; x < bytes; x++) {
        const at = y * bytes + x;
        const left = x < 4 ? 0 : (rgba[at - 4] as number);
        const up = y === 0 ? 0 : (rgba[at - bytes] as number);
        const corner = x < 4 || y === 0 ? 0 : (rgba[at - bytes - 4] as number);
        const rest = ((rgba[at] as number) - expected(left, up, corner)) & 255;
        line[x] = rest;
        sum += rest < 128 ? rest : 256 - rest;
      }
      if (sum < least) {
        least = sum;
        best = type;
      }
    }
    lines[y * (bytes + 1)] = best;
    lines.set(tried[best] as Uint8Array, y * (bytes + 1) + 1);
  }
  return lines;
};

// Their places are the numbers that the format gives them.
const filters: readonly ((left: number, up: number, corner: number) => number)[] = [
  () => 0,
  (left) => left,
  (_left, up) => up,
  (left, up) => (left + up) >> 1,
  (left, up, corner) => {
    const toLeft = Math.abs(up - corner);
    const toUp = Math.abs(left - corner);
    const toCorner = Math.abs(left + up - 2 * corner);
    return toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner;
  },
];
