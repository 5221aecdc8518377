/** A nylon guitar and an upright bass: plucked strings, and the wooden box that sounds with them. */
import { lowPass } from '../studio/filters.ts';
import { noise, shapeLoudness } from '../studio/signal.ts';
import { addToStartOfNote, type DecayingTone, fadeNote, hertzOf, type Instrument, mixDecayingTones } from './note.ts';

interface Pluck {
  /** Where the finger plucks the string, as a share of its length. */
  readonly at: number;
  /** How bright the string sounds, in hertz. A soft fingertip gives a lower value than a hard one. */
  readonly hertz: number;
  /** `seconds` is how long the lowest partial rings. Partials above `bright`, in hertz, die away sooner. */
  readonly seconds: number;
  readonly bright: number;
}

const string = (base: number, { at, hertz: round, seconds, bright }: Pluck): DecayingTone[] => {
  const tones: DecayingTone[] = [];
  for (let n = 1; n <= 20 && n * base < 6000; n++) {
    const hertz = n * base * Math.sqrt(1 + 0.00006 * n * n);
    const level = (Math.sin(n * Math.PI * at) / n ** 0.75) * Math.exp((base - hertz) / round);
    const decay = seconds / (1 + (hertz / bright) ** 1.2);
    // A string swings in two directions. Less of the second one reaches the bridge, so it is softer and rings longer.
    tones.push({ hertz, level: level * 0.7, seconds: decay * 0.6 });
    tones.push({ hertz: hertz + 0.25, level: level * 0.3, seconds: decay * 1.3 });
  }
  return tones;
};

export const nylonGuitar: Instrument = ({ pitch, strength, seconds }, chance) => {
  const base = hertzOf(pitch + (chance() - 0.5) * 0.03);
  const at = 0.17 + chance() * 0.05;
  const tones = string(base, { at, hertz: 1000 + 1800 * strength, seconds: 6 * 2 ** ((50 - pitch) / 26), bright: 1100 });
  const length = Math.min(seconds + 0.5, 4.5);
  const samples = mixDecayingTones(tones, length);
  const box = [
    { hertz: 104, level: 0.12, seconds: 0.22 },
    { hertz: 206, level: 0.1, seconds: 0.16 },
    { hertz: 395, level: 0.05, seconds: 0.1 },
  ];
  addToStartOfNote(samples, mixDecayingTones(box, 0.25), 0.4 + strength * 0.6);
  const skin = shapeLoudness(noise(0.03, chance), (now) => Math.exp(-now * 220) * Math.min(1, now * 900));
  addToStartOfNote(samples, lowPass(1800)(skin), 0.05 * strength);
  const level = (0.25 + 0.75 * strength) * 0.55 * 2 ** ((pitch - 60) / 48);
  return fadeNote(samples, 0.0025, seconds, 0.4).map((sample) => sample * level);
};

export const uprightBass: Instrument = ({ pitch, strength, seconds }, chance) => {
  const base = hertzOf(pitch + (chance() - 0.5) * 0.04);
  const tones = string(base, { at: 0.21, hertz: 230 + 260 * strength, seconds: 4.2 * 2 ** ((33 - pitch) / 30), bright: 330 });
  const samples = mixDecayingTones(tones, Math.min(seconds + 0.25, 3.6));
  const box = [
    { hertz: 62, level: 0.2, seconds: 0.2 },
    { hertz: 98, level: 0.2, seconds: 0.18 },
    { hertz: 190, level: 0.06, seconds: 0.09 },
  ];
  addToStartOfNote(samples, mixDecayingTones(box, 0.25), 0.5 * strength);
  const finger = shapeLoudness(noise(0.05, chance), (now) => Math.exp(-now * 90) * Math.min(1, now * 500));
  addToStartOfNote(samples, lowPass(700)(finger), 0.16 * strength);
  const level = (0.35 + 0.65 * strength) * 0.8;
  return fadeNote(samples, 0.006, seconds, 0.16).map((sample) => sample * level);
};
