/** Makes a short sound: notes and noises, and their echo in a room. */
import type { Instrument } from '../instruments/note.ts';
import { highPass } from './filters.ts';
import { addEcho, cafeEcho, type Room } from './room.ts';
import {
  changeBothChannels,
  createRandomNumberSource,
  createSilence,
  fadeEnds,
  mixInSamples,
  mixInSound,
  type RandomNumberSource,
  type Stereo,
} from './signal.ts';

interface Stroke {
  readonly by: Instrument;
  readonly pitch: number;
  readonly at?: number;
  readonly strength?: number;
  readonly seconds?: number;
  readonly place?: number;
  readonly level?: number;
}

export const addNotes = (into: Stereo, chance: RandomNumberSource, strokes: readonly Stroke[]): void => {
  for (const { by, pitch, at = 0, strength = 0.5, seconds = 1, place = 0, level = 1 } of strokes)
    mixInSamples(into, by({ pitch, strength, seconds }, chance), at, level, place);
};

interface SoundOptions {
  readonly seconds: number;
  readonly room?: Room;
  /** Level of the echo. */
  readonly wet?: number;
  /** How long the sound fades out at its end, in seconds. */
  readonly fade?: number;
}

export const createSoundWithEcho = (
  { seconds, room = cafeEcho, wet = 0.3, fade = 0.3 }: SoundOptions,
  fill: (dry: Stereo, chance: RandomNumberSource) => void,
): Stereo => {
  const dry = createSilence(seconds);
  fill(dry, createRandomNumberSource(Math.round(seconds * 1000)));
  const sound = createSilence(seconds);
  mixInSound(sound, dry);
  addEcho(dry, room, sound, wet);
  return fadeEnds(changeBothChannels(sound, highPass(40)), 0.001, fade);
};
