/** Writes the bass of a piece: the root of each chord on its first beat, and notes that lead to the next root. */
import type { RandomNumberSource } from '../studio/signal.ts';
import { moveToNearestOctave } from './harmony.ts';
import type { PlayedNote, TimedChord } from './musicalNotation.ts';

export type BassManner = 'long' | 'two' | 'bossa' | 'walking' | 'waltz' | 'pulse';

export const bassLine = (harmony: readonly TimedChord[], manner: BassManner, chance: RandomNumberSource): PlayedNote[] => {
  const played: PlayedNote[] = [];
  let last = 36;
  const low = (tone: number, near: number): number => {
    const pitch = moveToNearestOctave(tone, near);
    return pitch < 28 ? pitch + 12 : pitch > 45 ? pitch - 12 : pitch;
  };
  for (const [index, { at, length, chord }] of harmony.entries()) {
    const root = low(chord.bass, (last + 36) / 2);
    const next = harmony[index + 1];
    const target = low(next?.chord.bass ?? chord.bass, root);
    const perfect = chord.rests.includes((chord.root + 7) % 12) ? 7 : 6;
    const fifth = low((chord.root + perfect) % 12, root + 3);
    // A note that leads to the next root, usually from one or two semitones above or below it.
    const leading =
      target === root ? (manner === 'walking' ? root - 1 : fifth) : target + (target > root ? -1 : 1) * (chance() < 0.6 ? 1 : 2);
    const add = (after: number, pitch: number, lasting: number, strength: number): void => {
      if (after < length) played.push({ at: at + after, pitch, length: Math.min(lasting, length - after + 0.1), strength });
    };
    add(
      0,
      root,
      manner === 'walking' ? 2 : manner === 'bossa' ? 2.7 : manner === 'long' || manner === 'waltz' ? length : 3.6,
      0.62,
    );
    if (manner === 'two') {
      if (length > 4) add(4, fifth, chance() < 0.35 ? 2.8 : 3.6, 0.52);
      if (length > 4 && chance() < 0.35) add(7, leading, 0.9, 0.4);
    }
    if (manner === 'bossa') {
      add(3, length > 4 ? fifth : leading, 0.9, 0.42);
      add(4, fifth, 2.7, 0.54);
      add(7, chance() < 0.5 ? fifth : leading, 0.9, 0.42);
    }
    if (manner === 'pulse') {
      add(3, root, 1, 0.4);
      if (length > 4) add(5, chance() < 0.5 ? fifth : root, 2.6, 0.48);
    }
    if (manner === 'walking') {
      const third = low((chord.root + (chord.rests.includes((chord.root + 4) % 12) ? 4 : 3)) % 12, root + 3);
      const steps = length > 4 ? [third, fifth, leading] : [leading];
      for (const [step, pitch] of steps.entries()) add(2 + 2 * step, pitch, 1.95, step === 1 ? 0.56 : 0.5);
    }
    if (manner === 'waltz' && length > 3 && chance() < 0.4) add(4, chance() < 0.5 ? fifth : leading, 1.9, 0.44);
    last = played.at(-1)?.pitch ?? root;
  }
  // A bass plays only one note at a time, so each note ends when the next one begins.
  return played.map((note, index) => ({ ...note, length: Math.min(note.length, (played[index + 1]?.at ?? Infinity) - note.at) }));
};
