/** Reads chords by their names, and chooses their notes so that a musician's hand moves little from one chord to the next. */

/** For each kind of chord: the notes that are played, then the notes on which a melody can rest, in semitones above the root. */
const kinds: Record<string, string> = {
  maj9: '4 7 11 14 | 0 2 4 7 9 11',
  'maj7#11': '4 6 11 14 | 0 2 4 6 7 9 11',
  '69': '4 7 9 14 | 0 2 4 7 9 11',
  add9: '0 4 7 14 | 0 2 4 7 9 11',
  m9: '3 7 10 14 | 0 2 3 5 7 10',
  m7: '0 3 7 10 | 0 3 5 7 10',
  m6: '3 7 9 14 | 0 2 3 5 7 9 11',
  m7b5: '0 3 6 10 | 0 3 5 6 8 10',
  dim7: '0 3 6 9 | 0 2 3 5 6 8 9 11',
  '9': '4 7 10 14 | 0 2 4 7 9 10',
  '13': '4 10 14 21 | 0 2 4 7 9 10',
  '7b9': '4 7 10 13 | 0 1 3 4 7 10',
  '7alt': '4 10 15 20 | 0 1 3 4 8 10',
  '9sus': '5 7 10 14 | 0 2 5 7 9 10',
};

export interface Chord {
  readonly name: string;
  readonly root: number;
  readonly bass: number;
  /** The notes without their octaves, from 0 for C to 11 for B. */
  readonly tones: readonly number[];
  readonly rests: readonly number[];
}

const letters: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
export const pitchClassOf = (letter: string): number => {
  const base = letters[letter.charAt(0)];
  if (base === undefined) throw new Error(`No note: ${letter}`);
  return (base + (letter.includes('#') ? 1 : 0) - (letter.slice(1).includes('b') ? 1 : 0) + 12) % 12;
};

/** Reads the name of a chord, such as `Dm9`, `G13` or `C69/E`, and moves the chord up by `shift` semitones. */
export const readChord = (name: string, shift: number): Chord => {
  const [, letter = '', kind = '', under] = /^([A-G][b#]?)([^/]*)(?:\/([A-G][b#]?))?$/.exec(name) ?? [];
  const found = kinds[kind];
  if (!found) throw new Error(`No chord: ${name}`);
  const root = (pitchClassOf(letter) + shift + 12) % 12;
  const [tones = [], rests = []] = found.split(' | ').map((steps) => steps.split(' ').map((step) => (root + Number(step)) % 12));
  return { name, root, bass: under ? (pitchClassOf(under) + shift + 12) % 12 : root, tones, rests };
};

/** Returns the pitch of the note `tone` in the octave in which it is nearest to the pitch `to`. */
export const moveToNearestOctave = (tone: number, to: number): number => to + ((((tone - to) % 12) + 18) % 12) - 6;

const spread = (chord: Chord): number[][] => {
  const places: number[][] = [];
  for (let lowest = 48; lowest <= 63; lowest++) {
    if (!chord.tones.includes(lowest % 12)) continue;
    const close = chord.tones.map((tone) => lowest + ((((tone - lowest) % 12) + 12) % 12)).sort((a, b) => a - b);
    places.push(close);
    // The second note from the top goes down an octave, so that the chord sounds more open.
    const opened = close.map((pitch, index) => (index === close.length - 2 ? pitch - 12 : pitch)).sort((a, b) => a - b);
    if ((opened[0] ?? 0) >= 48) places.push(opened);
  }
  return places;
};

/**
 * Chooses the pitches at which a chord is played: near those of the chord before it, with wide steps at the bottom, and around
 * `middle`, which leaves room for the melody.
 */
export const chooseChordPitches = (
  chord: Chord,
  middle: number,
  last = [-6, -1, 2, 6].map((step) => middle + step),
): readonly number[] => {
  const effort = (pitches: readonly number[]): number => {
    const way = pitches.reduce((sum, pitch, voice) => sum + Math.abs(pitch - (last[voice] ?? pitch)), 0);
    const [lowest = 0, next = 0] = pitches;
    const centre = pitches.reduce((sum, pitch) => sum + pitch, 0) / pitches.length;
    // Two notes a semitone apart sound rough, above all low ones. An octave and a semitone apart, notes always sound harsh.
    const rubs = pitches.flatMap((low) =>
      pitches.map((high) => (high - low === 13 ? 14 : high - low !== 1 ? 0 : low < 62 ? 14 : 8)),
    );
    return (
      way +
      Math.abs(centre - middle) * 0.8 +
      (lowest < 53 && next - lowest < 5 ? 6 : 0) +
      rubs.reduce<number>((sum, rub) => sum + rub, 0)
    );
  };
  return spread(chord).reduce((best, pitches) => (effort(pitches) < effort(best) ? pitches : best));
};
