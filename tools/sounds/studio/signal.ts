/** Sounds as lists of samples, and functions to make, place and join them. All times are in seconds. */
import { createRandomNumberGenerator } from '../../../gameServer/clockAndRandomNumbers.ts';

export const sampleRate = 44_100;

export interface Stereo {
  readonly left: Float32Array;
  readonly right: Float32Array;
}

export const secondsToSamples = (seconds: number): number => Math.round(seconds * sampleRate);
export const createSilence = (seconds: number): Stereo => ({
  left: new Float32Array(secondsToSamples(seconds)),
  right: new Float32Array(secondsToSamples(seconds)),
});
export const changeBothChannels = (sound: Stereo, change: (samples: Float32Array) => void): Stereo => {
  change(sound.left);
  change(sound.right);
  return sound;
};

/** Returns a random number from 0 to 1. Every build gets the same numbers. */
export type RandomNumberSource = () => number;
export const createRandomNumberSource = (seed: number): RandomNumberSource => createRandomNumberGenerator(seed * 7919 + 17).next;
/** Returns a random number that is mostly near 0, and hardly ever beyond 3 or -3. */
export const bellCurveRandom = (chance: RandomNumberSource): number =>
  (chance() + chance() + chance() + chance() - 2) * Math.sqrt(3);

export const noise = (seconds: number, chance: RandomNumberSource): Float32Array =>
  new Float32Array(secondsToSamples(seconds)).map(() => chance() * 2 - 1);

/** Changes how loud a sound is over time: `level` gets the seconds since the beginning, and returns the factor. */
export const shapeLoudness = (samples: Float32Array, level: (now: number) => number): Float32Array => {
  for (let i = 0; i < samples.length; i++) samples[i] = (samples[i] ?? 0) * level(i / sampleRate);
  return samples;
};

/** Adds samples to a sound. `place` goes from -1, left, to 1, right, with the same loudness everywhere. */
export const mixInSamples = (into: Stereo, samples: Float32Array, at: number, level = 1, place = 0): void => {
  const start = secondsToSamples(at);
  const angle = ((place + 1) * Math.PI) / 4;
  const [toLeft, toRight] = [Math.cos(angle) * level, Math.sin(angle) * level];
  for (let i = Math.max(0, -start), to = start + i; i < samples.length && to < into.left.length; i++, to++) {
    const sample = samples[i] ?? 0;
    into.left[to] = (into.left[to] ?? 0) + sample * toLeft;
    into.right[to] = (into.right[to] ?? 0) + sample * toRight;
  }
};

export const mixInSound = (into: Stereo, sound: Stereo, level = 1, at = 0): void => {
  const start = secondsToSamples(at);
  for (const side of ['left', 'right'] as const)
    for (let i = 0; i < sound[side].length && start + i < into[side].length; i++)
      into[side][start + i] = (into[side][start + i] ?? 0) + (sound[side][i] ?? 0) * level;
};

/** Rises from 0 to 1 between two moments, slowly at both ends. */
export const easeBetween = (from: number, to: number, now: number): number => {
  const share = Math.min(1, Math.max(0, (now - from) / (to - from)));
  return share * share * (3 - 2 * share);
};

/** Fades a sound in and out, because it would click if it began or ended abruptly. */
export const fadeEnds = (sound: Stereo, fadeIn: number, fadeOut: number): Stereo => {
  const end = sound.left.length / sampleRate;
  return changeBothChannels(sound, (samples) =>
    shapeLoudness(
      samples,
      (now) => easeBetween(0, fadeIn, now + 1 / sampleRate) * (1 - easeBetween(end - fadeOut, end - 1 / sampleRate, now)),
    ),
  );
};

/**
 * Makes a sound that can be repeated without a gap: mixes its last `overlap` seconds into its first ones. Noise is cross-faded
 * there, but notes that ring out are simply added.
 */
export const makeLoop = (sound: Stereo, overlap: number, ends: 'crossfaded' | 'ringing'): Stereo => {
  const length = sound.left.length - secondsToSamples(overlap);
  const fade = (i: number): number => (ends === 'ringing' ? 1 : Math.sin((Math.PI / 2) * (i / (sound.left.length - length))));
  const join = (samples: Float32Array): Float32Array => {
    const joined = samples.slice(0, length);
    for (let i = 0; length + i < samples.length; i++)
      joined[i] =
        (joined[i] ?? 0) * fade(i) + (samples[length + i] ?? 0) * (ends === 'ringing' ? 1 : fade(samples.length - length - i));
    return joined;
  };
  return { left: join(sound.left), right: join(sound.right) };
};
