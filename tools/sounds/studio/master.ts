/** The last steps for every recording: a balance of low and high tones, an even loudness, and room for the peaks. */
import { applyHearingCurve, highPass, lowPass, peakFilter } from './filters.ts';
import { changeBothChannels, type Stereo, secondsToSamples } from './signal.ts';

/** What is measured, in LUFS: the whole without its pauses, the loudest 0.4 s, or the loudest 0.4 s of the first second. */
export type MeasuredPartOfSound = 'whole' | 'loudest' | 'opening';

/** Loudness as in ITU-R BS.1770. */
export const measureLoudness = (sound: Stereo): Record<MeasuredPartOfSound, number> => {
  const [left, right] = [applyHearingCurve(sound.left), applyHearingCurve(sound.right)];
  const step = secondsToSamples(0.1);
  const powers = Array.from({ length: Math.max(1, Math.floor(left.length / step) - 3) }, (_, index) => {
    let sum = 0;
    for (let i = index * step; i < Math.min(left.length, (index + 4) * step); i++)
      sum += (left[i] ?? 0) ** 2 + (right[i] ?? 0) ** 2;
    return sum / (4 * step);
  });
  const decibels = (power: number): number => -0.691 + 10 * Math.log10(power + 1e-12);
  const mean = (values: readonly number[]): number => values.reduce((sum, value) => sum + value, 0) / Math.max(1, values.length);
  const audible = powers.filter((power) => decibels(power) > -70);
  const threshold = decibels(mean(audible)) - 10;
  return {
    whole: decibels(mean(audible.filter((power) => decibels(power) > threshold))),
    loudest: decibels(Math.max(...powers)),
    opening: decibels(Math.max(...powers.slice(0, 7))),
  };
};

const highest = (sound: Stereo): number => {
  let top = 0;
  for (const samples of [sound.left, sound.right]) for (const sample of samples) top = Math.max(top, Math.abs(sample));
  return top;
};

/** Softens loud peaks, as magnetic tape does, and hardly changes quiet passages. `drive` is the strength of the effect. */
export const saturateLikeTape = (sound: Stereo, drive: number): Stereo => {
  const strength = drive / Math.max(1e-6, highest(sound));
  return changeBothChannels(sound, (samples) => {
    for (let i = 0; i < samples.length; i++) samples[i] = Math.tanh((samples[i] ?? 0) * strength);
  });
};

/** How loud a warm, clear recording is in each range of frequencies, compared with the whole, in dB. */
const balance = [
  { from: 120, to: 400, level: -7 },
  { from: 400, to: 1200, level: -5 },
  { from: 1200, to: 3000, level: -13 },
  { from: 3000, to: 8000, level: -22 },
] as const;

/** Brings every piece nearer to the same balance of low and high tones, whatever instruments it has. */
export const balanceFrequencies = (sound: Stereo): Stereo => {
  const power = (samples: Float32Array): number => samples.reduce((sum, sample) => sum + sample * sample, 1e-9);
  const middle = sound.left.map((sample, i) => (sample + (sound.right[i] ?? 0)) / 2);
  const whole = power(middle);
  const changes = balance.map(({ from, to, level: wanted }) => {
    const found =
      10 * Math.log10(power(lowPass(to)(lowPass(to)(highPass(from)(highPass(from)(Float32Array.from(middle)))))) / whole);
    return peakFilter(Math.sqrt(from * to), Math.max(-4, Math.min(7, (wanted - found) * 0.7)), 0.8);
  });
  return changeBothChannels(sound, (samples) => {
    for (const change of changes) change(samples);
  });
};

/** Brings loud and soft passages nearer together, slowly enough to leave every phrase as it was played. */
export const evenLoudness = (sound: Stereo, share: number): Stereo => {
  const [left, right] = [applyHearingCurve(sound.left), applyHearingCurve(sound.right)];
  const step = secondsToSamples(0.1);
  const powers = Array.from({ length: Math.ceil(left.length / step) + 1 }, (_, index) => {
    let sum = 0;
    for (let i = index * step; i < Math.min(left.length, (index + 1) * step); i++)
      sum += (left[i] ?? 0) ** 2 + (right[i] ?? 0) ** 2;
    return sum / step;
  });
  const mean = powers.reduce((sum, power) => sum + power, 0) / powers.length;
  const gains = powers.map((_, index) => {
    const around = powers.slice(Math.max(0, index - 20), index + 21);
    const power = around.reduce((sum, value) => sum + value, 0) / around.length;
    return (mean / Math.max(power, mean / 12)) ** (share / 2);
  });
  return changeBothChannels(sound, (samples) => {
    for (let i = 0; i < samples.length; i++) {
      const [place, part] = [Math.floor(i / step), (i % step) / step];
      samples[i] = (samples[i] ?? 0) * ((gains[place] ?? 1) * (1 - part) + (gains[place + 1] ?? 1) * part);
    }
  });
};

export const adjustToLoudness = (sound: Stereo, measure: MeasuredPartOfSound, lufs: number): Stereo => {
  // Leaves room below the highest possible level, because encoding can raise the peaks by up to 1 dB.
  const gain = Math.min(10 ** ((lufs - measureLoudness(sound)[measure]) / 20), 10 ** (-2.2 / 20) / highest(sound));
  return changeBothChannels(sound, (samples) => {
    for (let i = 0; i < samples.length; i++) samples[i] = (samples[i] ?? 0) * gain;
  });
};
