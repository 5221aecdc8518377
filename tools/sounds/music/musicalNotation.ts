/** Reads the chords, melodies and rhythms of tunes, which are written as strings. All lengths are in eighth notes. */
import { type Chord, pitchClassOf, readChord } from './harmony.ts';

export interface TimedNote {
  readonly at: number;
  readonly length: number;
  readonly pitch: number;
}
/** A note with the strength that it is played with, from 0 to 1. */
export interface PlayedNote extends TimedNote {
  readonly strength: number;
}
export interface TimedChord {
  readonly at: number;
  readonly length: number;
  readonly chord: Chord;
}

/** Reads chords such as `Dm9 G13 | Cmaj9`. The chords of one bar have equal lengths. */
export const readChords = (text: string, barLength: number, shift: number): TimedChord[] =>
  text.split('|').flatMap((bar, index) => {
    const names = bar.trim().split(/\s+/);
    const length = barLength / names.length;
    return names.map((name, place) => ({ at: index * barLength + place * length, length, chord: readChord(name, shift) }));
  });

/**
 * Reads a melody such as `E5*3 D5 -*4`: an E of three eighth notes, a D of one, and a rest of four. `~*2` makes the note before
 * it two eighth notes longer.
 */
export const readMelody = (text: string, barLength: number, shift: number): TimedNote[] => {
  const tones: TimedNote[] = [];
  if (!text) return tones;
  for (const [index, bar] of text.split('|').entries()) {
    let at = index * barLength;
    for (const [, name = '', times] of bar.matchAll(/(\S+?)(?:\*([\d.]+))?(?=\s|$)/g)) {
      const length = Number(times ?? 1);
      const last = tones.at(-1);
      if (name === '~' && last) tones[tones.length - 1] = { ...last, length: last.length + length };
      else if (name !== '-') tones.push({ at, length, pitch: pitchClassOf(name) + 12 * (Number(name.slice(-1)) + 1) + shift });
      at += length;
    }
    if (Math.abs(at - (index + 1) * barLength) > 0.001)
      throw new Error(`Bar ${index + 1} has ${at - index * barLength} eighths: ${bar}`);
  }
  return tones;
};

export const chordAt = (harmony: readonly TimedChord[], at: number): TimedChord => {
  const found = harmony.findLast((change) => change.at <= at + 0.001) ?? harmony[0];
  if (!found) throw new Error('NO_CHORDS');
  return found;
};

/**
 * Reads a rhythm such as `5--4..`: a digit is a stroke and its strength, dashes hold it, dots are rests. Each character lasts an
 * eighth note.
 */
export const readRhythm = (text: string): { at: number; length: number; strength: number }[] =>
  [...text.matchAll(/(\d)-*/g)].map((found) => ({ at: found.index, length: found[0].length, strength: Number(found[1]) / 10 }));
