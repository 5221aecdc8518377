/** Writes pixels as a baseline JPEG file, with the tables that the standard suggests, and colours at full resolution. */
import type { Pixels } from '../drawing.ts';

// biome-ignore format: a square of 8 by 8
const brightnessSteps = [
  16, 11, 10, 16, 24, 40, 51, 61,
  12, 12, 14, 19, 26, 58, 60, 55,
  14, 13, 16, 24, 40, 57, 69, 56,
  14, 17, 22, 29, 51, 87, 80, 62,
  18, 22, 37, 56, 68, 109, 103, 77,
  24, 35, 55, 64, 81, 104, 113, 92,
  49, 64, 78, 87, 103, 121, 120, 101,
  72, 92, 95, 98, 112, 100, 103, 99,
];
// biome-ignore format: a square of 8 by 8
const colourSteps = [
  17, 18, 24, 47, 99, 99, 99, 99,
  18, 21, 26, 66, 99, 99, 99, 99,
  24, 26, 56, 99, 99, 99, 99, 99,
  47, 66, 99, 99, 99, 99, 99, 99,
  99, 99, 99, 99, 99, 99, 99, 99,
  99, 99, 99, 99, 99, 99, 99, 99,
  99, 99, 99, 99, 99, 99, 99, 99,
  99, 99, 99, 99, 99, 99, 99, 99,
];
// The order in which the 64 numbers of a block are written: from coarse patterns to fine ones.
// biome-ignore format: a square of 8 by 8
const zigzag = [
  0, 1, 8, 16, 9, 2, 3, 10,
  17, 24, 32, 25, 18, 11, 4, 5,
  12, 19, 26, 33, 40, 48, 41, 34,
  27, 20, 13, 6, 7, 14, 21, 28,
  35, 42, 49, 56, 57, 50, 43, 36,
  29, 22, 15, 23, 30, 37, 44, 51,
  58, 59, 52, 45, 38, 31, 39, 46,
  53, 60, 61, 54, 47, 55, 62, 63,
];

/** A Huffman table: how many codes have 1, 2, ... 16 bits, and the symbols that they stand for, the shortest code first. */
interface CodeTable {
  readonly counts: readonly number[];
  readonly symbols: readonly number[];
}
const sizeTable: CodeTable = {
  counts: [0, 1, 5, 1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0],
  symbols: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11],
};

const bytesOf = (hex: string): number[] => [...Buffer.from(hex, 'hex')];
const runTable: CodeTable = {
  counts: [0, 2, 1, 3, 3, 2, 4, 3, 5, 5, 4, 4, 0, 0, 1, 125],
  symbols: bytesOf(
    '01020300041105122131410613516107227114328191a1082342b1c11552d1f02433627282090a161718191a25262728292a3435363738393a' +
      '434445464748494a535455565758595a636465666768696a737475767778797a838485868788898a92939495969798999aa2a3a4a5a6a7a8a9aa' +
      'b2b3b4b5b6b7b8b9bac2c3c4c5c6c7c8c9cad2d3d4d5d6d7d8d9dae1e2e3e4e5e6e7e8e9eaf1f2f3f4f5f6f7f8f9fa',
  ),
};

/** Returns the code of each symbol, and the code's length in bits. */
const codesOf = ({ counts, symbols }: CodeTable): { bits: Uint16Array; lengths: Uint8Array } => {
  const bits = new Uint16Array(256);
  const lengths = new Uint8Array(256);
  let code = 0;
  let at = 0;
  for (const [index, count] of counts.entries()) {
    for (let n = 0; n < count; n++) {
      const symbol = symbols[at++] ?? 0;
      bits[symbol] = code++;
      lengths[symbol] = index + 1;
    }
    code <<= 1;
  }
  return { bits, lengths };
};
const sizeCodes = codesOf(sizeTable);
const runCodes = codesOf(runTable);

/** The factors by which the results of `transform` are too large, one for each of the eight cosine waves. */
const scales = [1, 1.387039845, 1.306562965, 1.175875602, 1, 0.785694958, 0.5411961, 0.275899379];

/** `quality` goes from 1 to 100, which is the best. */
export const encodeJpeg = (pixels: Pixels, quality: number): Buffer => {
  const { width, height } = pixels;
  const scale = quality < 50 ? 5000 / quality : 200 - quality * 2;
  const scaled = (steps: readonly number[]) =>
    steps.map((step) => Math.min(255, Math.max(1, Math.floor((step * scale + 50) / 100))));
  const steps = [scaled(brightnessSteps), scaled(colourSteps)] as const;

  const frame = [8, height >> 8, height & 255, width >> 8, width & 255, 3, 1, 0x11, 0, 2, 0x11, 1, 3, 0x11, 1];
  return Buffer.concat([
    Buffer.from([0xff, 0xd8]),
    segment(0xe0, [...Buffer.from('JFIF\0'), 1, 1, 0, 0, 1, 0, 1, 0, 0]),
    ...steps.map((table, number) => segment(0xdb, [number, ...zigzag.map((at) => table[at] ?? 1)])),
    segment(0xc0, frame),
    segment(0xc4, [0x00, ...sizeTable.counts, ...sizeTable.symbols]),
    segment(0xc4, [0x10, ...runTable.counts, ...runTable.symbols]),
    segment(0xda, [3, 1, 0, 2, 0, 3, 0, 0, 63, 0]),
    encodeSquares(pixels, steps),
    Buffer.from([0xff, 0xd9]),
  ]);
};

const segment = (marker: number, data: readonly number[]): Buffer =>
  Buffer.from([0xff, marker, (data.length + 2) >> 8, (data.length + 2) & 255, ...data]);

const encodeSquares = ({ width, height, rgba }: Pixels, steps: readonly [number[], number[]]): Buffer => {
  const out = new BitWriter(width * height);
  const channels = [0, 1, 2].map(() => new Float32Array(64));
  const [brightness, blueness, redness] = channels as [Float32Array, Float32Array, Float32Array];
  const divisors = steps.map((table) =>
    Float32Array.from(table, (step, at) => 1 / (step * 8 * (scales[at >> 3] ?? 1) * (scales[at & 7] ?? 1))),
  );
  const last = [0, 0, 0];
  for (let top = 0; top < height; top += 8)
    for (let left = 0; left < width; left += 8) {
      for (let at = 0; at < 64; at++) {
        const x = Math.min(width - 1, left + (at & 7));
        const y = Math.min(height - 1, top + (at >> 3));
        const pixel = (y * width + x) * 4;
        const r = rgba[pixel] as number;
        const g = rgba[pixel + 1] as number;
        const b = rgba[pixel + 2] as number;
        brightness[at] = 0.299 * r + 0.587 * g + 0.114 * b - 128;
        blueness[at] = -0.168736 * r - 0.331264 * g + 0.5 * b;
        redness[at] = 0.5 * r - 0.418688 * g - 0.081312 * b;
      }
      for (const [number, samples] of channels.entries())
        last[number] = encodeSquare(out, samples, divisors[number === 0 ? 0 : 1] as Float32Array, last[number] as number);
    }
  return out.finish();
};

const figures = new Int16Array(64);

/** Writes a block of 8 by 8 samples, and returns its mean. The next block stores only the difference from this mean. */
const encodeSquare = (out: BitWriter, samples: Float32Array, divisors: Float32Array, last: number): number => {
  for (let line = 0; line < 64; line += 8) transform(samples, line, 1);
  for (let column = 0; column < 8; column++) transform(samples, column, 8);
  for (let at = 0; at < 64; at++) {
    const from = zigzag[at] as number;
    figures[at] = Math.round((samples[from] as number) * (divisors[from] as number));
  }
  const mean = figures[0] as number;
  writeFigure(out, sizeCodes, 0, mean - last);
  let zeros = 0;
  for (let at = 1; at < 64; at++) {
    const figure = figures[at] as number;
    if (figure === 0) {
      zeros++;
      continue;
    }
    for (; zeros > 15; zeros -= 16) out.write(runCodes.bits[0xf0] as number, runCodes.lengths[0xf0] as number);
    writeFigure(out, runCodes, zeros << 4, figure);
    zeros = 0;
  }
  if (zeros > 0) out.write(runCodes.bits[0] as number, runCodes.lengths[0] as number);
  return mean;
};

/** Turns eight samples into the strengths of eight waves: the fast cosine transform by Arai, Agui and Nakajima. */
const transform = (values: Float32Array, at: number, step: number): void => {
  const a = values[at] as number;
  const b = values[at + step] as number;
  const c = values[at + step * 2] as number;
  const d = values[at + step * 3] as number;
  const e = values[at + step * 4] as number;
  const f = values[at + step * 5] as number;
  const g = values[at + step * 6] as number;
  const h = values[at + step * 7] as number;
  // Even waves are symmetrical, so they are found from sums of opposite samples. Odd waves follow below, from differences.
  const outer = a + h + d + e;
  const inner = b + g + c + f;
  const apart = a + h - d - e;
  const between = (b + g - c - f + apart) * Math.SQRT1_2;
  values[at] = outer + inner;
  values[at + step * 4] = outer - inner;
  values[at + step * 2] = apart + between;
  values[at + step * 6] = apart - between;

  const low = d - e + c - f;
  const high = b - g + a - h;
  const middle = (c - f + b - g) * Math.SQRT1_2;
  const turn = (low - high) * 0.382683433;
  const lowPart = low * 0.5411961 + turn;
  const highPart = high * 1.306562965 + turn;
  const sum = a - h + middle;
  const rest = a - h - middle;
  values[at + step * 5] = rest + lowPart;
  values[at + step * 3] = rest - lowPart;
  values[at + step] = sum + highPart;
  values[at + step * 7] = sum - highPart;
};

const writeFigure = (out: BitWriter, codes: ReturnType<typeof codesOf>, run: number, figure: number): void => {
  const size = 32 - Math.clz32(Math.abs(figure));
  out.write(codes.bits[run | size] as number, codes.lengths[run | size] as number);
  if (size > 0) out.write(figure < 0 ? figure + (1 << size) - 1 : figure, size);
};

class BitWriter {
  private bytes: Buffer;
  private length = 0;
  private pending = 0;
  private pendingBits = 0;

  constructor(expectedBytes: number) {
    this.bytes = Buffer.alloc(expectedBytes + 1024);
  }

  write(value: number, bits: number): void {
    this.pending = (this.pending << bits) | value;
    this.pendingBits += bits;
    while (this.pendingBits >= 8) {
      this.pendingBits -= 8;
      this.writeByte((this.pending >> this.pendingBits) & 255);
    }
    this.pending &= (1 << this.pendingBits) - 1;
  }

  finish(): Buffer {
    if (this.pendingBits > 0) this.write((1 << (8 - this.pendingBits)) - 1, 8 - this.pendingBits);
    return this.bytes.subarray(0, this.length);
  }

  private writeByte(byte: number): void {
    if (this.length + 2 > this.bytes.length) this.bytes = Buffer.concat([this.bytes, Buffer.alloc(this.bytes.length)]);
    this.bytes[this.length++] = byte;
    if (byte === 0xff) this.bytes[this.length++] = 0; // Without the 0, this byte and the next would be read as a marker.
  }
}
