/**
 * The rooms in which all recordings sound. An echo begins with reflections from the walls, then fades and loses its high tones.
 */
import { convolve } from './convolve.ts';
import { highPass, lowPassWithMovingCutoff } from './filters.ts';
import {
  bellCurveRandom,
  createRandomNumberSource,
  type RandomNumberSource,
  type Stereo,
  secondsToSamples,
  shapeLoudness,
} from './signal.ts';

export interface Room {
  /** How long the echo takes to become 60 dB softer: at most 3 s. */
  readonly seconds: number;
  /** How far the first echoes travel, in metres. */
  readonly size: number;
  /** The highest frequency at the beginning and at the end of the echo, in hertz. */
  readonly bright: number;
  readonly dark: number;
}

export const cafeEcho: Room = { seconds: 0.9, size: 5, bright: 6500, dark: 1800 };
export const lobbyEcho: Room = { seconds: 1.7, size: 11, bright: 6000, dark: 1500 };
export const hallEcho: Room = { seconds: 2.4, size: 17, bright: 5500, dark: 1300 };

const impulse = (room: Room, chance: RandomNumberSource): Float32Array => {
  const length = room.seconds;
  const samples = new Float32Array(secondsToSamples(length)).map(() => bellCurveRandom(chance));
  const first = room.size / 343;
  shapeLoudness(
    samples,
    (now) => 10 ** ((-3 * now) / room.seconds) * Math.min(1, now / (first * 3)) ** 2 * Math.min(1, (length - now) / 0.25),
  );
  for (let wall = 0; wall < 9; wall++) {
    const way = first * (1 + chance() * 3.5);
    const at = secondsToSamples(way);
    samples[at] = (samples[at] ?? 0) + (14 * first * (chance() < 0.8 ? 1 : -1)) / way;
  }
  lowPassWithMovingCutoff(samples, (now) => room.dark + (room.bright - room.dark) * Math.exp((-4 * now) / room.seconds));
  highPass(170)(samples);
  const energy = Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0));
  return samples.map((sample) => sample / energy);
};

/** Adds the echo of `sound` to `into`. Left and right get different echoes, which makes the room sound wide. */
export const addEcho = (sound: Stereo, room: Room, into: Stereo, level = 1): void => {
  const chance = createRandomNumberSource(Math.round(room.seconds * 100));
  const wall = (): Float32Array => impulse(room, chance).map((sample) => sample * level);
  convolve(sound, { left: wall(), right: wall() }, into);
};
