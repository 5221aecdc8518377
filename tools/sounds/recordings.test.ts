import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { allRecordings } from './allRecordings.ts';

/** The shortest and the longest useful length of a recording in seconds, by the beginning of its path. */
const lengths: Record<string, readonly [number, number]> = {
  'sound/maintitle/maintitle.mp3': [60, 240],
  'sounds/bgm/': [120, 200],
  'sounds/landing/': [60, 180],
  'sounds/ui/': [0.3, 3],
  'sounds/TOD/': [1, 4],
  'sounds/levelup/': [1, 6],
  // The game stops this sound after 2 s.
  'sounds/hangar/click.mp3': [1, 2],
  // The game plays this sound twice, 0.6 s apart.
  'sounds/hangar/click02.mp3': [0.1, 0.6],
  'sounds/hangar/hangar_ambience0': [10, 60],
  'sounds/hangar/hangar_ambience_random.mp3': [60, 300],
  'sounds/recruit/': [0.5, 4],
  // The game shows the result of a promotion after 1 s of this sound, or after 5 s if the sound doesn't play.
  'sounds/upgrade/': [1.5, 5],
  'sounds/environ/rain_': [30, 120],
  'sounds/environ/airplane/': [10, 60],
  'videos/gacha/gacha.ogg': [4.83, 4.84],
};

/** Reads a recording's length from its headers alone, because the computer that runs the tests might have no decoder. */
const secondsOf = (file: string): number => {
  const bytes = readFileSync(file);
  if (file.endsWith('.ogg')) {
    const lastPage = bytes.lastIndexOf('OggS');
    return Number(bytes.readBigUInt64LE(lastPage + 6)) / bytes.readUInt32LE(bytes.indexOf('vorbis') + 11);
  }
  const isLayer3 = bytes[0] === 0xff && ((bytes[1] ?? 0) & 0xfe) === 0xfa;
  const summary = Math.max(bytes.subarray(0, 200).indexOf('Xing'), bytes.subarray(0, 200).indexOf('Info'));
  if (!isLayer3 || summary < 0) throw new Error('NO_MP3');
  // The silence that the encoder adds at both ends doesn't count.
  const added = bytes.readUIntBE(summary + 141, 3);
  return (bytes.readUInt32BE(summary + 8) * 1152 - (added >> 12) - (added & 0xfff)) / 44_100;
};

test('all 36 recordings exist, and none is too short or too long for its purpose', () => {
  expect(allRecordings).toHaveLength(36);
  const wrong = allRecordings.flatMap(({ path: name }) => {
    const file = path.join('renderer', name);
    const [shortest, longest] = Object.entries(lengths).find(([start]) => name.startsWith(start))?.[1] ?? [0, 0];
    const seconds = existsSync(file) ? secondsOf(file) : 0;
    return seconds >= shortest && seconds <= longest ? [] : [`${name}: ${seconds} s`];
  });
  expect(wrong).toEqual([]);
});
