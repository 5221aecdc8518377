import { type RandomNumberSource, sampleRate, secondsToSamples } from '../studio/signal.ts';

interface Note {
  /** Semitones: 60 is the middle C. */
  readonly pitch: number;
  /** From 0 to 1. */
  readonly strength: number;
  /** How long the finger stays on the key. */
  readonly seconds: number;
}
/** Returns the samples of a single note. The caller mixes them with those of the other notes. */
export type Instrument = (note: Note, chance: RandomNumberSource) => Float32Array;

export const hertzOf = (pitch: number): number => 440 * 2 ** ((pitch - 69) / 12);

/** A tone that dies away. The sound of a bar, a string or a wooden box is the sum of several such tones. */
export interface DecayingTone {
  readonly hertz: number;
  readonly level: number;
  /** How long the tone takes to become 60 dB softer. */
  readonly seconds: number;
}

export const mixDecayingTones = (tones: readonly DecayingTone[], seconds: number): Float32Array => {
  const samples = new Float32Array(secondsToSamples(seconds));
  for (const { hertz, level, seconds: decay } of tones) {
    if (hertz > 12_000 || Math.abs(level) < 1e-5) continue;
    const angle = (2 * Math.PI * hertz) / sampleRate;
    const loss = 10 ** (-3 / (decay * sampleRate));
    const [cos, sin] = [Math.cos(angle) * loss, Math.sin(angle) * loss];
    // Turning a point on a circle is much faster than computing each sine.
    let [x, y] = [level, 0];
    const end = Math.min(samples.length, secondsToSamples(decay * 1.3));
    for (let i = 0; i < end; i++) {
      samples[i] = (samples[i] ?? 0) + y;
      const turned = x * cos - y * sin;
      y = x * sin + y * cos;
      x = turned;
    }
  }
  return samples;
};

/**
 * Fades a note in over `attack` seconds. After `lifted` seconds the finger leaves the key, and the note becomes 60 dB softer in
 * `damper` seconds.
 */
export const fadeNote = (samples: Float32Array, attack: number, lifted: number, damper: number): Float32Array => {
  const soft = secondsToSamples(attack);
  for (let i = 0; i < soft && i < samples.length; i++) samples[i] = (samples[i] ?? 0) * Math.sin((Math.PI / 2) * (i / soft)) ** 2;
  const from = secondsToSamples(lifted);
  const loss = 10 ** (-3 / (damper * sampleRate));
  const last = secondsToSamples(0.01);
  for (let i = from, left = 1; i < samples.length; i++, left *= loss)
    samples[i] = (samples[i] ?? 0) * left * Math.min(1, (samples.length - i) / last);
  return samples;
};

/** Adds a sound to the start of a note, such as the soft knock of a felt hammer or the resonance of a guitar's body. */
export const addToStartOfNote = (samples: Float32Array, sound: Float32Array, level: number): void => {
  for (let i = 0; i < sound.length && i < samples.length; i++) samples[i] = (samples[i] ?? 0) + (sound[i] ?? 0) * level;
};
