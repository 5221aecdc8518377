/** Audio filters of second order. Each changes the samples that it gets, and returns them. */
import { sampleRate } from './signal.ts';

type Filter = (samples: Float32Array) => Float32Array;

const filter =
  (a0: number, b0: number, b1: number, b2: number, a1: number, a2: number): Filter =>
  (samples) => {
    const [c0, c1, c2, d1, d2] = [b0 / a0, b1 / a0, b2 / a0, a1 / a0, a2 / a0];
    let [x1, x2, y1, y2] = [0, 0, 0, 0];
    for (let i = 0; i < samples.length; i++) {
      const x = samples[i] ?? 0;
      const y = c0 * x + c1 * x1 + c2 * x2 - d1 * y1 - d2 * y2;
      x2 = x1;
      x1 = x;
      y2 = y1;
      y1 = y;
      samples[i] = y;
    }
    return samples;
  };

const angleOf = (hertz: number): { cos: number; sin: number } => {
  const angle = (2 * Math.PI * Math.min(hertz, sampleRate * 0.45)) / sampleRate;
  return { cos: Math.cos(angle), sin: Math.sin(angle) };
};

export const lowPass = (hertz: number, sharpness = Math.SQRT1_2): Filter => {
  const { cos, sin } = angleOf(hertz);
  const alpha = sin / (2 * sharpness);
  return filter(1 + alpha, (1 - cos) / 2, 1 - cos, (1 - cos) / 2, -2 * cos, 1 - alpha);
};
export const highPass = (hertz: number, sharpness = Math.SQRT1_2): Filter => {
  const { cos, sin } = angleOf(hertz);
  const alpha = sin / (2 * sharpness);
  return filter(1 + alpha, (1 + cos) / 2, -1 - cos, (1 + cos) / 2, -2 * cos, 1 - alpha);
};
export const bandPass = (hertz: number, sharpness = Math.SQRT1_2): Filter => {
  const { cos, sin } = angleOf(hertz);
  const alpha = sin / (2 * sharpness);
  return filter(1 + alpha, alpha, 0, -alpha, -2 * cos, 1 - alpha);
};
/** Makes the tones around a frequency louder or softer. */
export const peakFilter = (hertz: number, decibels: number, sharpness = 0.9): Filter => {
  const { cos, sin } = angleOf(hertz);
  const alpha = sin / (2 * sharpness);
  const gain = 10 ** (decibels / 40);
  return filter(1 + alpha / gain, 1 + alpha * gain, -2 * cos, 1 - alpha * gain, -2 * cos, 1 - alpha / gain);
};
/** Makes all tones above a frequency louder or softer. */
export const highShelf = (hertz: number, decibels: number): Filter => {
  const { cos, sin } = angleOf(hertz);
  const gain = 10 ** (decibels / 40);
  const root = 2 * Math.sqrt(gain) * (sin / Math.SQRT2);
  return filter(
    gain + 1 - (gain - 1) * cos + root,
    gain * (gain + 1 + (gain - 1) * cos + root),
    -2 * gain * (gain - 1 + (gain + 1) * cos),
    gain * (gain + 1 + (gain - 1) * cos - root),
    2 * (gain - 1 - (gain + 1) * cos),
    gain + 1 - (gain - 1) * cos - root,
  );
};

/** A low-pass filter whose frequency changes: `hertz` gets the seconds since the beginning, and returns the frequency. */
export const lowPassWithMovingCutoff = (samples: Float32Array, hertz: (now: number) => number): Float32Array => {
  let [first, second, share] = [0, 0, 0];
  for (let i = 0; i < samples.length; i++) {
    if (i % 32 === 0) share = 1 - Math.exp((-2 * Math.PI * Math.min(hertz(i / sampleRate), sampleRate * 0.45)) / sampleRate);
    first += share * ((samples[i] ?? 0) - first);
    second += share * (first - second);
    samples[i] = second;
  }
  return samples;
};

/** Returns a copy in which tones are as loud as the ear hears them, by the weighting of ITU-R BS.1770. */
export const applyHearingCurve = (samples: Float32Array): Float32Array => {
  const shelf = Math.tan((Math.PI * 1681.974450955533) / sampleRate);
  const [shelfQ, high] = [0.7071752369554196, 10 ** (3.999843853973347 / 20)];
  const middle = high ** 0.4996667741545416;
  const low = Math.tan((Math.PI * 38.13547087602444) / sampleRate);
  const lowQ = 0.5003270373238773;
  const raise = filter(
    1 + shelf / shelfQ + shelf ** 2,
    high + (middle * shelf) / shelfQ + shelf ** 2,
    2 * (shelf ** 2 - high),
    high - (middle * shelf) / shelfQ + shelf ** 2,
    2 * (shelf ** 2 - 1),
    1 - shelf / shelfQ + shelf ** 2,
  );
  const open = 1 + low / lowQ + low ** 2;
  const cut = filter(open, open, -2 * open, open, 2 * (low ** 2 - 1), 1 - low / lowQ + low ** 2);
  return cut(raise(Float32Array.from(samples)));
};
