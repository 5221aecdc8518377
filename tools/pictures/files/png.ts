/** Writes pixels as a PNG file. */
import { crc32, deflateSync } from 'node:zlib';
import type { Pixels } from '../drawing.ts';

const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);

export const encodePng = ({ width, height, rgba }: Pixels): Buffer => {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 6], 8); // 8 bits a channel, colour with opacity.
  const lines = deflateSync(filterLines(width, height, rgba), { level: 5 });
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

/** Stores each line as differences from neighbouring pixels, with whichever of the five filters leaves the smallest numbers. */
const filterLines = (width: number, height: number, rgba: Uint8Array): Buffer => {
  const bytes = width * 4;
  const lines = Buffer.alloc((bytes + 1) * height);
  // The pixel before each line, and the line above the first one, count as zeros.
  let above = new Uint8Array(bytes + 4);
  let line = new Uint8Array(bytes + 4);
  const tried = Array.from({ length: 5 }, () => new Uint8Array(bytes));
  const [plain, fromLeft, fromAbove, fromMean, fromNearest] = tried as [
    Uint8Array,
    Uint8Array,
    Uint8Array,
    Uint8Array,
    Uint8Array,
  ];
  for (let y = 0; y < height; y++) {
    line.set(rgba.subarray(y * bytes, (y + 1) * bytes), 4);
    for (let x = 0; x < bytes; x++) {
      const value = line[x + 4] as number;
      const left = line[x] as number;
      const up = above[x + 4] as number;
      const corner = above[x] as number;
      const toLeft = Math.abs(up - corner);
      const toUp = Math.abs(left - corner);
      const toCorner = Math.abs(left + up - 2 * corner);
      plain[x] = value;
      fromLeft[x] = value - left;
      fromAbove[x] = value - up;
      fromMean[x] = value - ((left + up) >> 1);
      fromNearest[x] = value - (toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner);
    }
    const sizes = tried.map(sizeOf);
    // The index in `tried` is also the filter's number in the PNG format.
    const best = sizes.indexOf(Math.min(...sizes));
    lines[y * (bytes + 1)] = best;
    lines.set(tried[best] as Uint8Array, y * (bytes + 1) + 1);
    [above, line] = [line, above];
  }
  return lines;
};

const sizeOf = (line: Uint8Array): number => {
  let sum = 0;
  for (let x = 0; x < line.length; x++) sum += Math.abs(((line[x] as number) << 24) >> 24);
  return sum;
};
