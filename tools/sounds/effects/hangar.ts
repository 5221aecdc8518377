/** The sounds of a hangar: tools at work, and the air of a large hall. */

import { type DecayingTone, mixDecayingTones } from '../instruments/note.ts';
import { woodBar } from '../instruments/struckBars.ts';
import type { Recording } from '../recordingDefinition.ts';
import { bandPass, highPass, lowPass } from '../studio/filters.ts';
import { addEcho, hallEcho } from '../studio/room.ts';
import {
  changeBothChannels,
  createRandomNumberSource,
  createSilence,
  easeBetween,
  fadeEnds,
  makeLoop,
  mixInSamples,
  mixInSound,
  noise,
  type RandomNumberSource,
  type Stereo,
  sampleRate,
  shapeLoudness,
} from '../studio/signal.ts';
import { addNotes, createSoundWithEcho } from '../studio/soundWithEcho.ts';

/** A struck piece of steel. A large one sounds lower and longer than a small one. */
const steel = (hertz: number, seconds: number, chance: RandomNumberSource): Float32Array => {
  const tones: DecayingTone[] = [1, 1.58, 2.24, 2.92, 3.7, 4.9].map((ratio, index) => ({
    hertz: hertz * ratio * (0.98 + chance() * 0.04),
    level: 0.5 / (index + 1.2),
    seconds: seconds / (1 + index * 0.5),
  }));
  const samples = mixDecayingTones(tones, seconds);
  const touch = shapeLoudness(bandPass(1500, 0.6)(noise(0.02, chance)), (now) => Math.min(1, now * 1500) * Math.exp(-now * 260));
  for (let i = 0; i < touch.length && i < samples.length; i++) samples[i] = (samples[i] ?? 0) + (touch[i] ?? 0) * 0.7;
  return lowPass(4200)(shapeLoudness(samples, (now) => Math.min(1, now * 1500)));
};

/** Adds the sound of a ratchet wrench: quick clicks that slow down. */
const ratchet = (into: Stereo, chance: RandomNumberSource, at: number, clicks: number, level: number, place = 0): void => {
  for (let click = 0, now = at; click < clicks; click++, now += 0.052 + 0.022 * (click / clicks) ** 2 + chance() * 0.004)
    mixInSamples(into, steel(980 + chance() * 60, 0.045, chance), now, level * (0.75 + chance() * 0.25), place);
};

const clunk = (into: Stereo, chance: RandomNumberSource, at: number, level: number, place = 0): void => {
  mixInSamples(into, steel(330, 0.16, chance), at, level, place);
  mixInSamples(
    into,
    lowPass(500)(shapeLoudness(noise(0.09, chance), (now) => Math.min(1, now * 400) * Math.exp(-now * 60))),
    at,
    level * 0.9,
    place,
  );
};

/** Adds the sound of a cordless screwdriver: its motor comes up to speed, then the clutch slips. */
const driver = (into: Stereo, chance: RandomNumberSource, at: number, seconds: number, level: number, place: number): void => {
  let turned = 0;
  const samples = noise(seconds, chance).map((air, i) => {
    const now = i / sampleRate;
    const speed = 70 + 190 * easeBetween(0, 0.35, now) - 60 * easeBetween(seconds - 0.25, seconds, now);
    turned += (2 * Math.PI * speed) / sampleRate;
    const motor = Math.sin(turned) + 0.5 * Math.sin(2 * turned) + 0.35 * Math.sin(3 * turned) + 0.25 * Math.sin(5 * turned);
    return (motor * 0.3 + air * 0.25) * easeBetween(0, 0.12, now) * (1 - easeBetween(seconds - 0.2, seconds, now));
  });
  mixInSamples(into, lowPass(1500)(samples), at, level, place);
};

/** When somebody in the hall works, with what, and where between left (-1) and right (1). */
type Job = readonly [at: number, work: 'ratchet' | 'clunk' | 'driver' | 'hammer', place: number];

const work = (path: string, seconds: number, jobs: readonly Job[]): Recording => ({
  path: `sounds/hangar/${path}`,
  loudness: ['loudest', -18],
  thrift: 6,
  make: () => {
    const chance = createRandomNumberSource(seconds);
    const near = createSilence(seconds);
    for (const [at, kind, place] of jobs) {
      if (kind === 'ratchet') ratchet(near, chance, at, 7 + Math.floor(chance() * 6), 0.4, place);
      if (kind === 'clunk') clunk(near, chance, at, 0.5, place);
      if (kind === 'driver') driver(near, chance, at, 0.9 + chance() * 0.8, 0.5, place);
      if (kind === 'hammer')
        for (let blow = 0; blow < 4; blow++)
          mixInSamples(near, steel(420, 0.22, chance), at + blow * (0.42 + chance() * 0.04), 0.3 + chance() * 0.1, place);
    }
    const sound = createSilence(seconds);
    mixInSound(sound, near, 0.55);
    addEcho(near, hallEcho, sound, 0.75);
    return fadeEnds(changeBothChannels(changeBothChannels(sound, lowPass(3800)), highPass(90)), 0.4, 2);
  },
});

const loopLength = 96;

const air = (): Stereo => {
  const chance = createRandomNumberSource(96);
  const overlap = 5;
  const bed = createSilence(loopLength + overlap);
  // The ventilation under the roof gets louder and softer. The loop ends where it is softest, because the browser pauses there
  // for a moment before it repeats the sound.
  const stream = (): Float32Array => lowPass(330, 0.5)(lowPass(700, 0.5)(highPass(70)(noise(loopLength + overlap, chance))));
  for (const [place, level] of [
    [-1, 0.7],
    [1, 0.7],
    [0, 1],
  ] as const)
    mixInSamples(bed, stream(), 0, level, place);
  const sound = makeLoop(bed, overlap, 'crossfaded');
  changeBothChannels(sound, (samples) =>
    shapeLoudness(samples, (now) => 0.25 * (0.35 + 0.65 * Math.abs(Math.sin((Math.PI * 8 * now) / loopLength)) ** 0.7)),
  );
  // Every few seconds somebody works far away in the hall.
  const ringing = 6;
  const far = createSilence(loopLength + ringing);
  const events = 24;
  for (let event = 0; event < events; event++) {
    const at = ((event + 0.15 + chance() * 0.6) * loopLength) / events;
    const place = chance() * 1.4 - 0.7;
    const kind = event % 4;
    if (kind === 0) ratchet(far, chance, at, 5 + Math.floor(chance() * 5), 0.3, place);
    if (kind === 1) clunk(far, chance, at, 0.4, place);
    if (kind === 2) mixInSamples(far, steel(500 + chance() * 300, 0.3, chance), at, 0.2, place);
    if (kind === 3) driver(far, chance, at, 0.8, 0.3, place);
  }
  const heard = createSilence(loopLength + ringing);
  addEcho(far, hallEcho, heard, 0.09);
  mixInSound(sound, makeLoop(changeBothChannels(heard, lowPass(1900)), ringing, 'ringing'));
  return fadeEnds(sound, 0.006, 0.006);
};

export const hangarSounds: readonly Recording[] = [
  {
    path: 'sounds/hangar/click.mp3',
    loudness: ['loudest', -21],
    thrift: 4,
    make: () =>
      createSoundWithEcho({ seconds: 1.95, wet: 0.35, fade: 0.5 }, (dry, chance) => {
        // The tool box is opened, and the first nut comes loose.
        clunk(dry, chance, 0, 0.6, -0.15);
        clunk(dry, chance, 0.11, 0.35, 0.15);
        ratchet(dry, chance, 0.42, 7, 0.42, 0.1);
        ratchet(dry, chance, 1.18, 5, 0.36, -0.1);
      }),
  },
  {
    path: 'sounds/hangar/click02.mp3',
    loudness: ['loudest', -23],
    thrift: 4,
    make: () =>
      createSoundWithEcho({ seconds: 0.5, wet: 0.3, fade: 0.25 }, (dry, chance) => {
        clunk(dry, chance, 0, 0.45);
        mixInSamples(dry, steel(1150, 0.12, chance), 0.035, 0.4);
        addNotes(dry, chance, [{ by: woodBar, pitch: 62, strength: 0.2 }]);
      }),
  },
  work('hangar_ambience01.mp3', 26, [
    [0.8, 'ratchet', -0.12],
    [2.3, 'ratchet', -0.12],
    [4.1, 'clunk', -0.08],
    [6, 'driver', -0.3],
    [8.4, 'driver', -0.3],
    [10.9, 'ratchet', -0.12],
    [12.2, 'ratchet', -0.12],
    [14, 'hammer', 0.04],
    [17.2, 'clunk', 0.12],
    [18.6, 'ratchet', -0.04],
    [20.6, 'driver', -0.3],
    [22.6, 'clunk', -0.12],
  ]),
  work('hangar_ambience02.mp3', 28, [
    [0.6, 'driver', -0.3],
    [2.9, 'driver', -0.3],
    [5.2, 'clunk', 0.04],
    [6.6, 'hammer', -0.16],
    [9.6, 'hammer', -0.16],
    [12.4, 'ratchet', 0.08],
    [14, 'ratchet', 0.08],
    [15.6, 'ratchet', 0.08],
    [18, 'clunk', -0.08],
    [19.4, 'driver', -0.3],
    [22, 'hammer', -0.16],
    [24.6, 'ratchet', 0.04],
  ]),
  { path: 'sounds/hangar/hangar_ambience_random.mp3', loudness: ['whole', -23], thrift: 6, make: air },
];
