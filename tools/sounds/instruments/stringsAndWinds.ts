/**
 * Instruments that hold a note: strings, clarinet, flute and horn. One wave of each is computed from its partials, then repeated.
 */
import { bandPass } from '../studio/filters.ts';
import { noise, type RandomNumberSource, sampleRate, secondsToSamples } from '../studio/signal.ts';
import { hertzOf, type Instrument } from './note.ts';

interface Colour {
  /** Returns how loud the `n`th partial is. `hertz` is the frequency of this partial. */
  readonly partial: (n: number, hertz: number, strength: number) => number;
  readonly players: number;
  /** How far the musicians' pitches are apart, in semitones. */
  readonly apart: number;
  readonly attack: number;
  readonly release: number;
  readonly vibrato: number;
  readonly breath: number;
  readonly level: number;
}

const tableLength = 2048;

const swingOf = (hertz: number, strength: number, partial: Colour['partial']): Float32Array => {
  const table = new Float32Array(tableLength + 1);
  for (let n = 1; n <= 30 && n * hertz < 7000; n++) {
    const level = partial(n, n * hertz, strength);
    if (level > 1e-4)
      for (let i = 0; i <= tableLength; i++) table[i] = (table[i] ?? 0) + level * Math.sin((2 * Math.PI * n * i) / tableLength);
  }
  return table;
};

const play =
  (colour: Colour): Instrument =>
  ({ pitch, strength, seconds }, chance: RandomNumberSource) => {
    const base = hertzOf(pitch);
    const table = swingOf(base, strength, colour.partial);
    // A softer and duller wave, with which every note begins and ends.
    const dull = swingOf(base, strength * 0.4, (n, hertz, now) => colour.partial(n, hertz, now) / n ** 0.7);
    const samples = new Float32Array(secondsToSamples(seconds + colour.release));
    const attack = Math.min(colour.attack, seconds * 0.5);
    // A single musician finds the pitch from just below, is never quite steady, and runs out of breath.
    const isAlone = colour.players === 1;
    const sizeAt = (now: number, late: number): number => {
      const rise = now < 0 ? 0 : now < attack ? Math.sin((Math.PI / 2) * (now / attack)) ** 2 : 1;
      const breath = isAlone && now > attack ? 0.25 + 0.75 * Math.exp((attack - now) / 5) : 1;
      const fall = now > seconds ? Math.cos((Math.PI / 2) * Math.min(1, (now - seconds) / (colour.release - late))) ** 2 : 1;
      return rise * breath * fall;
    };
    for (let player = 0; player < colour.players; player++) {
      const tuned = base * 2 ** (((chance() - 0.5) * colour.apart) / 12);
      const [waves, wander] = [4.6 + chance() * 0.8, chance() * 6.28];
      const late = colour.players > 1 ? chance() * 0.05 : 0;
      let place = chance() * tableLength;
      let [speed, size, sizeStep] = [0, 0, 0];
      for (let i = 0; i < samples.length; i++) {
        // Pitch and loudness move slowly: every 32nd sample is enough to steer them.
        if (i % 32 === 0) {
          const now = i / sampleRate - late;
          // The vibrato begins only after the note has settled.
          const depth = colour.vibrato * Math.min(1, Math.max(0, (now - 0.35) / 0.8));
          const vibrato = depth * Math.sin(2 * Math.PI * waves * now + wander);
          const unsteady = isAlone ? Math.sin(7.1 * now + 3 * wander) + Math.sin(11.7 * now + 5 * wander) : 0;
          const scoop = isAlone ? 0.009 * Math.exp(-now / 0.045) : 0;
          speed = ((tuned * tableLength) / sampleRate) * (1 + vibrato - scoop + 0.0005 * unsteady);
          sizeStep = (sizeAt(now + 32 / sampleRate, late) * (1 + 0.035 * unsteady + 8 * vibrato) - size) / 32;
        }
        size += sizeStep;
        const whole = Math.floor(place);
        const part = place - whole;
        const clear = (table[whole] ?? 0) * (1 - part) + (table[whole + 1] ?? 0) * part;
        const veiled = (dull[whole] ?? 0) * (1 - part) + (dull[whole + 1] ?? 0) * part;
        samples[i] = (samples[i] ?? 0) + size * (clear * size + veiled * (1 - size));
        place += speed;
        if (place >= tableLength) place -= tableLength;
      }
    }
    if (colour.breath > 0) {
      const air = bandPass(Math.min(4000, base * 2.5), 0.8)(noise(samples.length / sampleRate, chance));
      for (let i = 0; i < samples.length; i++) {
        const now = i / sampleRate;
        const size =
          Math.min(1, now / 0.04) * Math.max(0, Math.min(1, (seconds + 0.05 - now) / 0.06)) * (0.6 + 0.9 * Math.exp(-now * 9));
        samples[i] = (samples[i] ?? 0) + (air[i] ?? 0) * colour.breath * size;
      }
    }
    const level = (colour.level * (0.35 + 0.65 * strength)) / Math.sqrt(colour.players);
    return samples.map((sample) => sample * level);
  };

const below = (hertz: number, limit: number): number => 1 / (1 + (hertz / limit) ** 3);

export const strings = play({
  partial: (n, hertz, strength) => (0.9 / n) * below(hertz, 900 + 900 * strength),
  players: 5,
  apart: 0.13,
  attack: 0.45,
  release: 0.9,
  vibrato: 0.0022,
  breath: 0.004,
  level: 0.24,
});
export const clarinet = play({
  partial: (n, hertz, strength) => (n % 2 ? 1 / n ** 1.1 : 0.05) * below(hertz, 1000 + 1200 * strength),
  players: 1,
  apart: 0.02,
  attack: 0.07,
  release: 0.13,
  vibrato: 0.0012,
  breath: 0.012,
  level: 0.34,
});
export const flute = play({
  partial: (n, hertz, strength) => ([1, 0.34 * strength + 0.08, 0.1 * strength, 0.03][n - 1] ?? 0) * below(hertz, 3200),
  players: 1,
  apart: 0.02,
  attack: 0.08,
  release: 0.16,
  vibrato: 0.0034,
  breath: 0.035,
  level: 0.36,
});
/** A horn with a wide bell, played softly. */
export const flugelhorn = play({
  partial: (n, hertz, strength) => n ** -0.7 * below(hertz, 620 + 700 * strength),
  players: 1,
  apart: 0.02,
  attack: 0.09,
  release: 0.17,
  vibrato: 0.0024,
  breath: 0.014,
  level: 0.32,
});
