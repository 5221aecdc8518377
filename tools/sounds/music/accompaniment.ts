/** Turns chords into notes for keys, guitars and strings, in the manner that a piece asks for. */
import type { RandomNumberSource } from '../studio/signal.ts';
import { type Chord, chooseChordPitches } from './harmony.ts';
import { chordAt, type PlayedNote, readRhythm, type TimedChord, type TimedNote } from './musicalNotation.ts';

/** Rhythms of two bars, written as `readRhythm` expects them. Where a list has several, one is chosen at random. */
const rhythms = {
  held: ['5-------5-------'],
  charleston: ['5--4---.5--4-.3.', '5--4--...4-..4--', '5----.3.5--4---.'],
  bossa: ['5--4--5--.4--4--', '5--4--.4--4--4--'],
  quarters: ['4-3-4-3-4-3-4-3-'],
  late: ['5------4-------.', '.4-----.5----4--'],
  waltz: ['5-----..4-3-', '..4-3-5-----', '5--4--..4---'],
  waltzHeld: ['5-----4-----'],
} as const satisfies Record<string, readonly string[]>;
/** The order in which the notes of a chord are played one by one. */
const brokenOrders = {
  broken: [0, 1, 2, 3, 2, 1, 2, 3],
  rising: [0, 2, 1, 3, 2, 3, 1, 2],
  brokenWaltz: [0, 1, 2, 3, 2, 1],
} as const;

export type AccompanimentStyle = keyof typeof rhythms | keyof typeof brokenOrders;

interface AccompanimentNote extends PlayedNote {
  readonly chord: Chord;
}

export const accompany = (
  harmony: readonly TimedChord[],
  bar: number,
  manner: AccompanimentStyle,
  middle: number,
  chance: RandomNumberSource,
): AccompanimentNote[] => {
  const end = harmony.reduce((latest, { at, length }) => Math.max(latest, at + length), 0);
  const chordPitches = new Map<TimedChord, readonly number[]>();
  let last: number[] | undefined;
  for (const change of harmony) {
    last = [...chooseChordPitches(change.chord, middle, last)];
    chordPitches.set(change, last);
  }
  const played: AccompanimentNote[] = [];
  if (manner === 'broken' || manner === 'rising' || manner === 'brokenWaltz') {
    const order = brokenOrders[manner];
    for (let at = 0; at < end; at++) {
      const change = chordAt(harmony, at);
      const pitch = chordPitches.get(change)?.[order[(at % bar) % order.length] ?? 0] ?? 60;
      const left = change.at + change.length - at;
      played.push({
        at,
        pitch,
        chord: change.chord,
        length: Math.min(left + 0.5, 5),
        strength: (at % bar === 0 ? 0.42 : 0.3) + (at % 2 ? -0.04 : 0.02),
      });
    }
    return played;
  }
  const choice = rhythms[manner];
  for (let start = 0; start < end; start += 2 * bar) {
    const hits = readRhythm(choice[Math.floor(chance() * choice.length)] ?? '');
    const starts = new Set<number>();
    for (const { at: beat, length, strength } of hits) {
      const at = start + beat;
      if (at >= end) continue;
      // A stroke just before a change of chords already plays the next chord.
      const change = chordAt(harmony, Math.min(end - 0.5, at + Math.min(length, 2) * 0.6));
      starts.add(change.at);
      const until = Math.max(0.9, Math.min(length > 4 ? length : length * 0.9, change.at + change.length - at));
      for (const pitch of chordPitches.get(change) ?? [])
        played.push({ at, pitch, length: until, strength, chord: change.chord });
    }
    // If no stroke of the rhythm falls on a chord, the chord is played when it begins.
    for (const [change, pitches] of chordPitches)
      if (change.at >= start && change.at < start + 2 * bar && !starts.has(change.at))
        for (const pitch of pitches)
          played.push({ at: change.at, pitch, length: change.length, strength: 0.38, chord: change.chord });
  }
  return played.sort((a, b) => a.at - b.at || a.pitch - b.pitch);
};

/**
 * Keeps chords from clashing with the melody above them. A note that is a semitone below a note of the melody, even octaves
 * apart, is replaced with a slightly lower one that fits, or left out.
 */
export const avoidClashes = (chords: readonly AccompanimentNote[], above: readonly TimedNote[]): PlayedNote[] => {
  const moved = chords.flatMap((note) => {
    const heard = above.filter(
      (tone) => Math.min(tone.at + tone.length, note.at + note.length) - Math.max(tone.at, note.at) > 1.1,
    );
    const isInTheWay = (pitch: number): boolean => heard.some((tone) => tone.pitch > pitch && (tone.pitch - pitch) % 12 === 1);
    if (!isInTheWay(note.pitch)) return [note];
    const pitch = [2, 1, 3]
      .map((step) => note.pitch - step)
      .find((lower) => note.chord.rests.includes(lower % 12) && !isInTheWay(lower));
    return pitch ? [{ ...note, pitch }] : [];
  });
  return moved.filter((note, index) => !moved.slice(0, index).some(({ at, pitch }) => at === note.at && pitch === note.pitch));
};
