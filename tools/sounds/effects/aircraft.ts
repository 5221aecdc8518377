/**
 * The sounds of aircraft that pass the airport. Their position and speed decide how high, loud and bright they sound, and how
 * late they are heard.
 */
import type { Recording } from '../recordingDefinition.ts';
import { bandPass, highPass, lowPass } from '../studio/filters.ts';
import {
  changeBothChannels,
  createRandomNumberSource,
  createSilence,
  easeBetween,
  fadeEnds,
  noise,
  type RandomNumberSource,
  type Stereo,
  sampleRate,
  shapeLoudness,
} from '../studio/signal.ts';

/**
 * Returns the aircraft's position at a time in seconds. The three numbers are metres to the right of the listener, ahead and up.
 */
type Way = (now: number) => readonly [number, number, number];

interface Voice {
  readonly samples: Float32Array;
  /** How loud this sound is ahead of the aircraft and behind it. */
  readonly ahead: number;
  readonly behind: number;
}

const speedOfSound = 343;

/** Adds an aircraft's sound to `into`, as both ears hear it: directly, and reflected by the ground. */
const hear = (into: Stereo, { samples, ahead, behind }: Voice, way: Way): void => {
  const length = into.left.length / sampleRate;
  for (const [side, ear] of [
    ['left', -0.15],
    ['right', 0.15],
  ] as const)
    for (const [height, share] of [
      [1.7, 1],
      [-1.7, 0.45],
    ] as const) {
      const step = 64;
      const distanceAt = (now: number): { metres: number; level: number; hertz: number } => {
        const [x, y, z] = way(now);
        const metres = Math.hypot(x - ear, y, z - height);
        const [x2, y2, z2] = way(now + 0.05);
        const toEar = (Math.hypot(x2 - ear, y2, z2 - height) - metres) / Math.max(0.01, Math.hypot(x2 - x, y2 - y, z2 - z));
        const facing = (1 - toEar) / 2;
        const turned = 0.5 + (Math.sign(ear) * 0.38 * x) / (Math.abs(x) + Math.abs(y) + z + 30);
        // Air weakens high tones. Sound that the grass reflects has lost even more of them.
        const hertz = (11_000 / (1 + metres / 170)) * (height < 0 ? 0.5 : 1);
        return {
          metres,
          hertz,
          level: ((ahead * facing + behind * (1 - facing)) * share * Math.sqrt(2 * turned) * 100) / (metres + 25),
        };
      };
      let sent = -distanceAt(0).metres / speedOfSound;
      let [first, second] = [0, 0];
      for (let start = 0; start < into.left.length; start += step) {
        const now = (start + step) / sampleRate;
        let next = sent + step / sampleRate;
        for (let turn = 0; turn < 3; turn++) next = now - distanceAt(next).metres / speedOfSound;
        const { level, hertz } = distanceAt(next);
        const pass = 1 - Math.exp((-2 * Math.PI * hertz) / sampleRate);
        for (let i = 0; i < step && start + i < into.left.length; i++) {
          // The samples begin before the recording does, because their sound needs time to reach the ears.
          const place = (sent + ((next - sent) * i) / step + samples.length / sampleRate - length) * sampleRate;
          const whole = Math.floor(place);
          const part = place - whole;
          const sample = (samples[whole] ?? 0) * (1 - part) + (samples[whole + 1] ?? 0) * part;
          first += pass * (sample - first);
          second += pass * (first - second);
          into[side][start + i] = (into[side][start + i] ?? 0) + second * level;
        }
        sent = next;
      }
    }
};

/** How long the sound needs at most from the aircraft to the ears, in seconds. */
const before = 12;

/** The jet of air behind an engine: a deep roar that is never quite even. */
const roar = (seconds: number, chance: RandomNumberSource, hertz: number): Float32Array => {
  const wander = lowPass(3)(noise(seconds, chance));
  const samples = lowPass(hertz, 0.5)(lowPass(hertz * 3, 0.5)(highPass(55)(noise(seconds, chance))));
  return samples.map((sample, i) => sample * (1 + 14 * (wander[i] ?? 0)) * 1.6);
};

/** The fan of a jet engine: soft tones that are heard mostly ahead of the aircraft. */
const fan = (seconds: number, chance: RandomNumberSource, hertz: number): Float32Array => {
  const tones = [1, 1.006, 0.5, 1.5].map((ratio, index) => ({
    turn: 0,
    hertz: hertz * ratio,
    level: [0.17, 0.15, 0.14, 0.04][index] ?? 0,
  }));
  // The tones waver, because pure ones would whistle.
  const wander = lowPass(30)(noise(seconds, chance));
  const hiss = bandPass(hertz, 1.2)(noise(seconds, chance));
  return hiss.map((air, i) => {
    let sum = air * 0.8;
    for (const tone of tones) {
      tone.turn += (2 * Math.PI * tone.hertz * (1 + 0.5 * (wander[i] ?? 0))) / sampleRate;
      sum += tone.level * Math.sin(tone.turn);
    }
    return sum * 0.5;
  });
};

/** An engine with six slightly different cylinders, and a propeller with three blades that turns `turns` times a second. */
const propeller = (seconds: number, chance: RandomNumberSource, turns: number): Float32Array => {
  const swing = new Float32Array(4097);
  for (let n = 1; n <= 44; n++) {
    const level = (n % 3 === 0 ? 1 : 0.09) * n ** -0.55 * Math.exp(-(n * turns) / 900);
    const start = chance() * 6.28;
    for (let i = 0; i <= 4096; i++) swing[i] = (swing[i] ?? 0) + level * Math.sin((2 * Math.PI * n * i) / 4096 + start);
  }
  const wander = lowPass(1.5)(noise(seconds, chance));
  const flutter = lowPass(20)(noise(seconds, chance));
  let place = 0;
  return lowPass(1400)(noise(seconds, chance)).map((air, i) => {
    place = (place + ((turns * 4096) / sampleRate) * (1 + 0.25 * (wander[i] ?? 0))) % 4096;
    return (swing[Math.floor(place)] ?? 0) * 0.5 * (1 + 5 * (flutter[i] ?? 0)) + air * 0.35;
  });
};

interface Passage {
  readonly seconds: number;
  readonly lufs: number;
  readonly fade: number;
  readonly voices: (seconds: number, chance: RandomNumberSource) => readonly Voice[];
  readonly way: Way;
}

const passage = (path: string, { seconds, lufs, fade, voices, way }: Passage): Recording => ({
  path: `sounds/environ/airplane/${path}`,
  loudness: ['loudest', lufs],
  thrift: 5,
  make: () => {
    const sound = createSilence(seconds);
    for (const voice of voices(seconds + before, createRandomNumberSource(path.length))) hear(sound, voice, way);
    return fadeEnds(changeBothChannels(sound, highPass(45)), fade, fade);
  },
});

/** When the landing aircraft touches the ground, in seconds. */
const touchdown = 11;
const inTime = (samples: Float32Array, level: (now: number) => number): Float32Array =>
  shapeLoudness(samples, (now) => level(now - before));

export const aircraftSounds: readonly Recording[] = [
  passage('large_airport_landing_aircraft.mp3', {
    seconds: 30,
    lufs: -21,
    fade: 6,
    // The engines idle until the tyres touch the ground. Then the thrust is reversed while the aircraft rolls out to the right.
    way: (now) => {
      const rolled = Math.max(0, now - touchdown);
      const along = now < touchdown ? (now - touchdown) * 70 : 70 * rolled - Math.min(rolled, 18) ** 2 * 1.7;
      return [along - 60, 260, Math.max(3, 3 + (touchdown - now) * 3.7)];
    },
    voices: (seconds, chance) => [
      {
        samples: inTime(fan(seconds, chance, 1150), (now) => 0.5 * (1 - 0.7 * easeBetween(touchdown + 1, touchdown + 3, now))),
        ahead: 0.8,
        behind: 0.15,
      },
      {
        samples: inTime(
          roar(seconds, chance, 330),
          (now) =>
            0.55 + 1.5 * easeBetween(touchdown + 1.5, touchdown + 4, now) * (1 - easeBetween(touchdown + 7, touchdown + 12, now)),
        ),
        ahead: 0.8,
        behind: 1,
      },
      {
        samples: inTime(
          bandPass(820, 2.5)(noise(seconds, chance)),
          (now) =>
            0.6 * easeBetween(touchdown, touchdown + 0.04, now) * (1 - easeBetween(touchdown + 0.08, touchdown + 0.4, now)),
        ),
        ahead: 1,
        behind: 1,
      },
    ],
  }),
  passage('medium_large_aircraft-take-off-and-passing-above.mp3', {
    seconds: 32,
    lufs: -20,
    fade: 7,
    way: (now) => [(now - 15) * 62, 45, 30 + Math.max(0, now - 4) * 13],
    voices: (seconds, chance) => [
      { samples: fan(seconds, chance, 1450), ahead: 0.55, behind: 0.05 },
      { samples: roar(seconds, chance, 420), ahead: 0.35, behind: 1.5 },
    ],
  }),
  passage('medium_large_airplane-overhead.mp3', {
    seconds: 34,
    lufs: -22,
    fade: 8,
    way: (now) => [(17 - now) * 105, (now - 17) * 40, 900],
    voices: (seconds, chance) => [
      { samples: fan(seconds, chance, 980), ahead: 0.3, behind: 0.05 },
      { samples: roar(seconds, chance, 300), ahead: 0.6, behind: 1.3 },
    ],
  }),
  passage('small_airport_cirrus-sr22-flyby.mp3', {
    seconds: 24,
    lufs: -21,
    fade: 5,
    way: (now) => [(now - 12) * 72, 90, 70],
    voices: (seconds, chance) => [{ samples: propeller(seconds, chance, 44), ahead: 1.2, behind: 0.8 }],
  }),
  passage('small_medium_far-away-airplane-ambiance-at-track-r-to-l.mp3', {
    seconds: 36,
    lufs: -26,
    fade: 9,
    way: (now) => [(18 - now) * 55, 820, 350],
    voices: (seconds, chance) => [{ samples: propeller(seconds, chance, 38), ahead: 1.1, behind: 0.9 }],
  }),
];
