/** A small drum set, played with brushes, and the percussion for a bossa nova. These instruments ignore the pitch of a note. */
import { bandPass, highPass, lowPass } from '../studio/filters.ts';
import { createRandomNumberSource, noise, shapeLoudness } from '../studio/signal.ts';
import { type Instrument, mixDecayingTones } from './note.ts';

/** A brush sweeps across the skin of a drum. */
export const brushSweep: Instrument = ({ strength, seconds }, chance) => {
  const samples = lowPass(3600)(bandPass(1700, 0.6)(noise(seconds + 0.06, chance)));
  shapeLoudness(
    samples,
    (now) => Math.sin(Math.PI * Math.min(1, now / (seconds + 0.06))) ** 1.4 * (0.8 + 0.2 * Math.sin(now * 61)),
  );
  return lowPass(4200)(samples).map((sample) => sample * strength * 0.07);
};
/** A brush taps the skin of a drum. */
export const brushTap: Instrument = ({ strength }, chance) => {
  const samples = bandPass(1900, 0.45)(noise(0.2, chance));
  shapeLoudness(samples, (now) => Math.min(1, now * 400) * (Math.exp(-now * 38) + 0.25 * Math.exp(-now * 16)));
  const skin = mixDecayingTones(
    [
      { hertz: 192, level: 0.32, seconds: 0.16 },
      { hertz: 318, level: 0.12, seconds: 0.1 },
    ],
    0.2,
  );
  return lowPass(5600)(samples.map((sample, i) => sample * 0.5 + (skin[i] ?? 0))).map((sample) => sample * strength * 0.5);
};
export const kickDrum: Instrument = ({ strength }) => {
  const samples = mixDecayingTones(
    [
      { hertz: 54, level: 1, seconds: 0.3 },
      { hertz: 83, level: 0.4, seconds: 0.12 },
    ],
    0.34,
  );
  return shapeLoudness(samples, (now) => Math.min(1, now * 180)).map((sample) => sample * strength * 0.6);
};
/** A stick that lies on the skin of a drum strikes the rim. */
export const rimClick: Instrument = ({ strength }, chance) => {
  const wood = [
    { hertz: 760 + chance() * 12, level: 0.5, seconds: 0.07 },
    { hertz: 1540, level: 0.25, seconds: 0.045 },
    { hertz: 430, level: 0.3, seconds: 0.07 },
  ];
  return shapeLoudness(mixDecayingTones(wood, 0.12), (now) => Math.min(1, now * 1200)).map((sample) => sample * strength * 0.34);
};
export const shaker: Instrument = ({ strength }, chance) => {
  const samples = highPass(2600)(lowPass(6200)(noise(0.11, chance)));
  return shapeLoudness(samples, (now) => Math.min(1, now / 0.025) ** 2 * Math.exp(-Math.max(0, now - 0.025) * 48)).map(
    (sample) => sample * strength * 0.16,
  );
};
const cymbalChance = createRandomNumberSource(11);
/** A softly struck cymbal has no clear pitch, because it has so many tones that none of them stands out. */
const cymbalTones = Array.from({ length: 70 }, () => {
  const hertz = 700 + 6000 * cymbalChance() ** 1.4;
  return { hertz, level: 0.03 * (cymbalChance() < 0.5 ? -1 : 1) * Math.exp(-hertz / 4500), seconds: 0.4 + 1000 / hertz };
});
export const rideCymbal: Instrument = ({ strength }) =>
  shapeLoudness(mixDecayingTones(cymbalTones, 1.1), (now) => Math.min(1, now * 300) * Math.min(1, (1.1 - now) * 4)).map(
    (sample) => sample * strength * 0.5,
  );
