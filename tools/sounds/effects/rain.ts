/** Rain that can be repeated without end: thousands of single drops over a soft hiss. */
import { mixDecayingTones } from '../instruments/note.ts';
import type { Recording } from '../recordingDefinition.ts';
import { bandPass, highPass, highShelf, lowPass } from '../studio/filters.ts';
import {
  changeBothChannels,
  createRandomNumberSource,
  createSilence,
  fadeEnds,
  makeLoop,
  mixInSamples,
  mixInSound,
  noise,
  type RandomNumberSource,
  type Stereo,
  shapeLoudness,
} from '../studio/signal.ts';

const length = 64;
const overlap = 4;

/** How strong the rain is. It comes in slow gusts, whose periods fit into the loop, so that nobody hears where it repeats. */
const gusts = (now: number, depth: number): number =>
  1 +
  depth *
    (0.5 * Math.sin((2 * Math.PI * 3 * now) / length - 1.4) +
      0.3 * Math.sin((2 * Math.PI * 7 * now) / length - 1.8) +
      0.2 * Math.sin((2 * Math.PI * 17 * now) / length));

interface Surface {
  readonly perSecond: number;
  /** The lowest and the highest tone of a drop, in hertz. */
  readonly tones: readonly [number, number];
  readonly seconds: number;
  readonly level: number;
}

const drops = (into: Stereo, chance: RandomNumberSource, { perSecond, tones: [low, high], seconds, level }: Surface): void => {
  for (let drop = 0; drop < perSecond * (length + overlap); drop++) {
    const hertz = low * (high / low) ** chance();
    // Most drops fall far away, and a few near the listener.
    const near = (0.12 + chance() ** 6) * level;
    const splash = mixDecayingTones(
      [
        { hertz, level: near, seconds },
        { hertz: hertz * (1.4 + chance()), level: near * 0.6, seconds: seconds * 0.6 },
      ],
      seconds * 1.2,
    );
    mixInSamples(into, splash, chance() * (length + overlap - seconds * 1.2), 1, chance() * 1.6 - 0.8);
  }
};

const hiss = (into: Stereo, chance: RandomNumberSource, colour: (samples: Float32Array) => Float32Array, level: number): void => {
  const side = (): Float32Array => shapeLoudness(colour(noise(length + overlap, chance)), (now) => gusts(now, 0.16) * level);
  // Part of the hiss is the same for both ears.
  const shared = side();
  mixInSound(into, { left: shared, right: shared }, 0.5);
  mixInSound(into, { left: side(), right: side() }, 0.75);
};

const rain = (path: string, tone: number, fall: (into: Stereo, chance: RandomNumberSource) => void): Recording => ({
  path: `sounds/environ/${path}`,
  loudness: ['whole', -27],
  thrift: 5,
  make: () => {
    const sound = createSilence(length + overlap);
    fall(sound, createRandomNumberSource(path.length));
    const loop = fadeEnds(makeLoop(changeBothChannels(sound, highPass(70)), overlap, 'crossfaded'), 0.002, 0.002);
    // The browser pauses for some milliseconds before it repeats the sound. Drops just before and after the pause hide it.
    const drop = mixDecayingTones(
      [
        { hertz: tone, level: 0.5, seconds: 0.03 },
        { hertz: tone * 1.7, level: 0.3, seconds: 0.02 },
      ],
      0.03,
    );
    for (const [at, side] of [
      [length - 0.032, -0.3],
      [0.001, 0.2],
    ] as const)
      mixInSamples(loop, drop, at, 0.4, side);
    return loop;
  },
});

export const rainSounds: readonly Recording[] = [
  rain('rain_outside.mp3', 1500, (into, chance) => {
    hiss(into, chance, (samples) => lowPass(6500, 0.5)(bandPass(1300, 0.35)(samples)), 0.2);
    hiss(into, chance, (samples) => lowPass(420)(highPass(90)(samples)), 0.12);
    drops(into, chance, { perSecond: 420, tones: [700, 4200], seconds: 0.012, level: 0.5 });
    drops(into, chance, { perSecond: 14, tones: [900, 2400], seconds: 0.05, level: 0.12 });
    changeBothChannels(into, highShelf(3200, -5));
  }),
  rain('rain_indoor.mp3', 420, (into, chance) => {
    hiss(into, chance, (samples) => lowPass(900, 0.5)(lowPass(700, 0.5)(highPass(110)(samples))), 0.3);
    // Most drops fall on the roof, and a few on the window sill.
    drops(into, chance, { perSecond: 130, tones: [170, 700], seconds: 0.035, level: 0.28 });
    drops(into, chance, { perSecond: 9, tones: [500, 1300], seconds: 0.03, level: 0.16 });
    changeBothChannels(into, lowPass(2600));
  }),
];
