/** Computes how a whole piece sounds in a room. With fast convolution this takes only seconds. */

const block = 2 ** 18;

const cosines = Float64Array.from({ length: block / 2 }, (_, i) => Math.cos((2 * Math.PI * i) / block));
const sines = Float64Array.from({ length: block / 2 }, (_, i) => Math.sin((2 * Math.PI * i) / block));
const bits = Math.log2(block);
const mirrored = Uint32Array.from({ length: block }, (_, i) => {
  let turned = 0;
  for (let bit = 0; bit < bits; bit++) turned |= ((i >> bit) & 1) << (bits - 1 - bit);
  return turned >>> 0;
});

/** Fourier transform of `block` complex numbers in place; with `back` its inverse, not yet divided by the length. */
const transform = (real: Float64Array, imaginary: Float64Array, back: boolean): void => {
  for (let i = 0; i < block; i++) {
    const j = mirrored[i] ?? 0;
    if (j <= i) continue;
    const [re, im] = [real[i] ?? 0, imaginary[i] ?? 0];
    real[i] = real[j] ?? 0;
    imaginary[i] = imaginary[j] ?? 0;
    real[j] = re;
    imaginary[j] = im;
  }
  for (let half = 1; half < block; half *= 2) {
    const step = block / (2 * half);
    for (let start = 0; start < block; start += 2 * half)
      for (let k = 0; k < half; k++) {
        const cos = cosines[k * step] ?? 0;
        const sin = back ? (sines[k * step] ?? 0) : -(sines[k * step] ?? 0);
        const [a, b] = [start + k, start + k + half];
        const [bRe, bIm] = [real[b] ?? 0, imaginary[b] ?? 0];
        const re = bRe * cos - bIm * sin;
        const im = bRe * sin + bIm * cos;
        const [aRe, aIm] = [real[a] ?? 0, imaginary[a] ?? 0];
        real[b] = aRe - re;
        imaginary[b] = aIm - im;
        real[a] = aRe + re;
        imaginary[a] = aIm + im;
      }
  }
};

interface Sides {
  readonly left: Float32Array;
  readonly right: Float32Array;
}

/** Returns the spectra of both sides. One transform computes both: left is its real input, right its imaginary input. */
const spectraOf = ({ left, right }: Sides): readonly [Float64Array, Float64Array, Float64Array, Float64Array] => {
  const [re, im] = [new Float64Array(block), new Float64Array(block)];
  re.set(left);
  im.set(right);
  transform(re, im, false);
  const spectra = [0, 1, 2, 3].map(() => new Float64Array(block));
  const [leftRe = re, leftIm = re, rightRe = re, rightIm = re] = spectra;
  for (let k = 0; k < block; k++) {
    const mirror = (block - k) % block;
    const [a, b, c, d] = [re[k] ?? 0, im[k] ?? 0, re[mirror] ?? 0, im[mirror] ?? 0];
    leftRe[k] = (a + c) / 2;
    leftIm[k] = (b - d) / 2;
    rightRe[k] = (b + d) / 2;
    rightIm[k] = (c - a) / 2;
  }
  return [leftRe, leftIm, rightRe, rightIm];
};

/** Adds the sound to `into` as it echoes in a room. `impulse` is the room's impulse response on each side, up to 3 s long. */
export const convolve = (sound: Sides, impulse: Sides, into: Sides): void => {
  const [toLeftRe, toLeftIm, toRightRe, toRightIm] = spectraOf(impulse);
  const piece = block - impulse.left.length;
  for (let start = 0; start < sound.left.length; start += piece) {
    const part = { left: sound.left.subarray(start, start + piece), right: sound.right.subarray(start, start + piece) };
    const [leftRe, leftIm, rightRe, rightIm] = spectraOf(part);
    const [re, im] = [new Float64Array(block), new Float64Array(block)];
    for (let k = 0; k < block; k++) {
      const [a, b, c, d] = [leftRe[k] ?? 0, leftIm[k] ?? 0, toLeftRe[k] ?? 0, toLeftIm[k] ?? 0];
      const [e, f, g, h] = [rightRe[k] ?? 0, rightIm[k] ?? 0, toRightRe[k] ?? 0, toRightIm[k] ?? 0];
      re[k] = (a * c - b * d - (e * h + f * g)) / block;
      im[k] = (a * d + b * c + (e * g - f * h)) / block;
    }
    transform(re, im, true);
    for (let i = 0; i < block && start + i < into.left.length; i++) {
      into.left[start + i] = (into.left[start + i] ?? 0) + (re[i] ?? 0);
      into.right[start + i] = (into.right[start + i] ?? 0) + (im[i] ?? 0);
    }
  }
};
