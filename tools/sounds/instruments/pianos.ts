/** A felt piano and an electric piano. */
import { lowPass } from '../studio/filters.ts';
import { noise, sampleRate, secondsToSamples, shapeLoudness } from '../studio/signal.ts';
import { addToStartOfNote, type DecayingTone, fadeNote, hertzOf, type Instrument, mixDecayingTones } from './note.ts';

/** A piano with a strip of felt between hammers and strings. */
export const feltPiano: Instrument = ({ pitch, strength, seconds }, chance) => {
  const base = hertzOf(pitch + (chance() - 0.5) * 0.02);
  const stiff = 0.00012 * 2 ** ((pitch - 48) / 12);
  // Harder strokes press the felt together, so that more of the high partials are heard.
  const soft = 900 + 1900 * strength ** 1.5;
  const long = 17 * 2 ** ((48 - pitch) / 17);
  const tones: DecayingTone[] = [];
  for (let n = 1; n <= 16 && n * base < 5500; n++) {
    const hertz = n * base * Math.sqrt(1 + stiff * n * n);
    const level = ((Math.abs(Math.sin((n * Math.PI) / 7.6)) + 0.15) * Math.exp((base - hertz) / soft)) / n;
    const decay = long / (1 + (hertz / 1400) ** 1.1);
    // Each key has two strings with a tiny difference in pitch, and one of them rings longer.
    tones.push({ hertz: hertz * (1 - 0.00012), level: level * 0.7, seconds: decay * 0.6 });
    tones.push({ hertz: hertz * (1 + 0.00018) + 0.07, level: level * 0.36, seconds: decay });
  }
  const length = Math.min(seconds + 0.9, long * 0.9);
  const samples = fadeNote(mixDecayingTones(tones, length), 0.004, seconds, 0.75);
  const felt = shapeLoudness(noise(0.07, chance), (now) => Math.exp(-now * 70) * Math.min(1, now * 700));
  addToStartOfNote(samples, lowPass(500)(felt), 0.12 + 0.12 * strength);
  // High strings ring only for a short time. They are made louder here, or they would hardly be heard among the others.
  const level = (0.16 + 0.84 * strength ** 1.3) * 0.5 * 2 ** ((pitch - 60) / 30);
  return samples.map((sample) => sample * level);
};

/** A hammer strikes a thin metal bar in front of a magnet. */
export const electricPiano: Instrument = ({ pitch, strength, seconds }, chance) => {
  const base = hertzOf(pitch + (chance() - 0.5) * 0.03);
  const long = 9 * 2 ** ((52 - pitch) / 20);
  const length = Math.min(seconds + 0.35, long);
  const samples = new Float32Array(secondsToSamples(length));
  const angle = (2 * Math.PI * base) / sampleRate;
  const swing = (0.28 + 0.5 * strength) * Math.min(1, 1.25 - (pitch - 48) / 70);
  const loss = 10 ** (-3 / (long * sampleRate));
  // The bar swings a little off the middle of the magnet, which adds the even partials. Wide swings sound rougher.
  const beside = 0.5;
  for (let i = 0, size = swing; i < samples.length; i++, size *= loss) {
    const away = size * (1 + 0.35 * Math.exp(-i / (0.18 * sampleRate))) * Math.sin(angle * i) + beside;
    const speed = size * Math.cos(angle * i);
    samples[i] = (-2 * away * speed) / (1 + away * away) ** 2;
  }
  const tine = mixDecayingTones(
    [
      { hertz: base * 6.27, level: 0.1 * strength, seconds: 0.45 },
      { hertz: base * 2.01, level: 0.04, seconds: 1.4 },
      { hertz: 180 + base * 0.3, level: 0.05, seconds: 0.09 },
    ],
    Math.min(length, 1.4),
  );
  addToStartOfNote(samples, tine, 1);
  lowPass(2800 + 2400 * strength, 0.6)(samples);
  const level = (0.45 + 0.35 * strength) * 2 ** ((pitch - 60) / 48);
  return fadeNote(samples, 0.003, seconds, 0.22).map((sample) => sample * level);
};
