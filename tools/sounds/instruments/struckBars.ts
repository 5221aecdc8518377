/** Struck bars: vibraphone, celesta, wood. The short sounds of the interface use them too. */
import { lowPass } from '../studio/filters.ts';
import { noise, sampleRate, shapeLoudness } from '../studio/signal.ts';
import { addToStartOfNote, fadeNote, hertzOf, type Instrument, mixDecayingTones } from './note.ts';

export const vibraphone: Instrument = ({ pitch, strength, seconds }, chance) => {
  // The partials above the base are not whole multiples of it, as in a struck bar, and their
  // levels grow with strength, so a soft note is duller as well as quieter.
  const base = hertzOf(pitch);
  // Lower bars ring longer: 7 seconds at pitch 60, halved for every 20 semitones upwards, so 3.5
  // at pitch 80.
  const long = 7 * 2 ** ((60 - pitch) / 20);
  const samples = mixDecayingTones(
    [
      { hertz: base, level: 1, seconds: long },
      { hertz: base * 3.984, level: 0.2 * strength, seconds: long * 0.2 },
      { hertz: base * 9.8, level: 0.04 * strength, seconds: 0.1 },
    ],
    Math.min(seconds + 0.6, long),
  );
  // Turning discs in the pipes below the bars make a vibraphone's tone waver.
  const start = chance() * 7;
  // The factor swings between 0.72 and 1, 3.7 times a second. The result is not used, so this
  // counts on the samples being changed in place. The random start keeps the notes of a chord from
  // wavering in step.
  shapeLoudness(samples, (now) => 0.86 + 0.14 * Math.sin(2 * Math.PI * 3.7 * now + start));
  // The burst rises within about a millisecond and has fallen to e^-6 after its 0.03 seconds, so
  // neither end clicks.
  const mallet = shapeLoudness(noise(0.03, chance), (now) => Math.exp(-now * 200) * Math.min(1, now * 900));
  // The strike is mixed in after the wavering, which therefore leaves it alone.
  addToStartOfNote(samples, lowPass(900)(mallet), 0.1 * strength);
  const level = (0.2 + 0.8 * strength) * 0.42;
  return fadeNote(samples, 0.003, seconds, 0.45).map((sample) => sample * level);
};

/** A small soft bell: steel plates over wooden boxes. */
export const celesta: Instrument = ({ pitch, strength, seconds }, chance) => {
  const base = hertzOf(pitch);
  // This is 3.6 seconds at pitch 72 and half as much 18 semitones higher.
  const long = 3.6 * 2 ** ((72 - pitch) / 18);
  // The second tone lies 0.15 percent above the first, so the two beat slowly against each other:
  // 1.5 times a second at 1000 hertz.
  const samples = mixDecayingTones(
    [
      { hertz: base, level: 1, seconds: long },
      { hertz: base * 1.0015, level: 0.35, seconds: long * 0.8 },
      { hertz: base * 2, level: 0.1, seconds: long * 0.5 },
      { hertz: base * 2.756, level: 0.24 * strength, seconds: long * 0.25 },
      { hertz: base * 5.4, level: 0.12 * strength, seconds: 0.22 },
    ],
    Math.min(seconds + 0.8, long),
  );
  const mallet = shapeLoudness(noise(0.02, chance), (now) => Math.exp(-now * 260) * Math.min(1, now * 1200));
  addToStartOfNote(samples, lowPass(1400)(mallet), 0.07 * strength);
  const level = (0.2 + 0.8 * strength) * 0.4;
  return fadeNote(samples, 0.003, seconds, 0.7).map((sample) => sample * level);
};

/** A bar of rosewood, struck with a soft mallet. */
export const woodBar: Instrument = ({ pitch, strength }, chance) => {
  // The note's own length is not read: the bar rings for a time that depends on pitch alone,
  // however short the written note is.
  const base = hertzOf(pitch);
  const long = 0.75 * 2 ** ((60 - pitch) / 14);
  const samples = mixDecayingTones(
    [
      { hertz: base, level: 1, seconds: long },
      { hertz: base * 3.93, level: 0.16 * strength, seconds: long * 0.3 },
      { hertz: base * 9.2, level: 0.04 * strength, seconds: long * 0.12 },
    ],
    long + 0.05,
  );
  const mallet = shapeLoudness(noise(0.02, chance), (now) => Math.exp(-now * 300) * Math.min(1, now * 1500));
  addToStartOfNote(samples, lowPass(1600)(mallet), 0.16 * strength);
  const level = (0.2 + 0.8 * strength) * 0.5;
  // The fade is given the length of the whole buffer, where the other bars pass the length of the
  // note.
  return fadeNote(samples, 0.002, samples.length / sampleRate, 0.1).map((sample) => sample * level);
};
