/** Fast convolution: how a whole piece sounds in a room within seconds. */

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

/** What `samples` sound like through the two impulses, added to `into`. The impulses may last 3 s. */
export const convolve = (
  samples: Float32Array,
  impulse: { readonly left: Float32Array; readonly right: Float32Array },
  into: { readonly left: Float32Array; readonly right: Float32Array },
): void => {
  // One impulse is the real part and one the imaginary part, so both come out of one transform.
  const [responseRe, responseIm] = [new Float64Array(block), new Float64Array(block)];
  responseRe.set(impulse.left);
  responseIm.set(impulse.right);
  transform(responseRe, responseIm, false);
  const piece = block - impulse.left.length;
  for (let start = 0; start < samples.length; start += piece) {
    const [re, im] = [new Float64Array(block), new Float64Array(block)];
    re.set(samples.subarray(start, start + piece));
    transform(re, im, false);
    for (let i = 0; i < block; i++) {
      const [a, b, c, d] = [re[i] ?? 0, im[i] ?? 0, responseRe[i] ?? 0, responseIm[i] ?? 0];
      re[i] = (a * c - b * d) / block;
      im[i] = (a * d + b * c) / block;
    }
    transform(re, im, true);
    for (let i = 0; i < block && start + i < into.left.length; i++) {
      into.left[start + i] = (into.left[start + i] ?? 0) + (re[i] ?? 0);
      into.right[start + i] = (into.right[start + i] ?? 0) + (im[i] ?? 0);
    }
  }
};
