/** Describes a piece of music by its musicians and tunes, and arranges it: writes the notes that each musician plays. */

import type { Instrument } from '../instruments/note.ts';
import { kickDrum } from '../instruments/percussion.ts';
import type { Room } from '../studio/room.ts';
import { createRandomNumberSource, type RandomNumberSource, type Stereo } from '../studio/signal.ts';
import { type AccompanimentStyle, accompany, avoidClashes } from './accompaniment.ts';
import { type BassManner, bassLine } from './bassLine.ts';
import { drumming, type Groove } from './drumming.ts';
import { addDynamics, fillMelodyPauses, improviseSolo, innerVoice, secondVoice, varyMelody } from './improvisation.ts';
import { type PlayedNote, readChords, readMelody, type TimedChord, type TimedNote } from './musicalNotation.ts';

interface Player {
  readonly by: Instrument;
  /** How loud the musician is compared with the melody, in dB. */
  readonly level: number;
  /** From -1, left, to 1, right. */
  readonly place: number;
  /** How much the musician's sound echoes in the room. */
  readonly wet: number;
  /** Both in seconds: `rolls` is the time between the notes of a chord, `late` is how far the musician is behind the beat. */
  readonly rolls?: number;
  readonly late?: number;
  readonly effect?: (sound: Stereo) => void;
}

/**
 * The musician with a drum set. Each stroke names its own instrument, so `kickDrum` is only there because the type asks for one.
 */
export const drummerSettings = { by: kickDrum, place: 0.05, wet: 0.14 };

interface Tune {
  readonly chords: string;
  readonly melody?: string;
}

/** One time through a tune. Musicians who aren't named are silent. */
interface Chorus<Name extends string> {
  readonly tune: Tune;
  readonly lead?: Name;
  /** How many octaves higher than written the melody is played. Negative numbers make it lower. */
  readonly octave?: number;
  readonly second?: Name;
  readonly solo?: Name;
  readonly answer?: Name;
  readonly inner?: Name;
  readonly comp?: { readonly [player in Name]?: AccompanimentStyle };
  readonly bass?: BassManner;
  readonly groove?: Groove;
  /** How much more strongly than usual everybody plays. Negative numbers are softer. */
  readonly more?: number;
}

export interface Piece<Name extends string = string> {
  readonly path: string;
  /** `tempo` is in quarter notes a minute, `beats` is how many quarter notes a bar has. */
  readonly tempo: number;
  readonly beats: 3 | 4;
  /** When the second eighth note of each quarter note begins, as a share of the quarter note: 0.5 is even. */
  readonly swing: number;
  /** How many semitones higher the piece is played than it is written down. Negative numbers make it lower. */
  readonly shift: number;
  readonly room: Room;
  readonly band: { readonly [player in Name]: Player };
  readonly form: readonly Chorus<NoInfer<Name>>[];
  /** Whether the piece is repeated without end. If so, it doesn't slow down in its last bars. */
  readonly loops?: boolean;
}
/** Lets the compiler check that `form` names only musicians of the band. */
export const definePiece = <const Name extends string>(piece: Piece<Name>): Piece => piece as Piece;

interface Event extends PlayedNote {
  readonly player: string;
  /** The instrument that plays this note. Only drum strokes name one, because a drum set has many instruments. */
  readonly by?: Instrument;
}
export interface Score {
  readonly events: readonly Event[];
  readonly harmony: readonly TimedChord[];
  /** The melody as it was written, without what the musicians add. */
  readonly melody: readonly TimedNote[];
  /** The length in eighth notes. */
  readonly length: number;
  readonly bar: 6 | 8;
}

export const arrangePieceIntoScore = (piece: Piece): Score => {
  const bar = piece.beats === 3 ? 6 : 8;
  const chance: RandomNumberSource = createRandomNumberSource(
    [...piece.path].reduce((sum, letter) => sum + letter.charCodeAt(0), 0),
  );
  const events: Event[] = [];
  const harmony: TimedChord[] = [];
  const written: TimedNote[] = [];
  const heard = new Set<Tune>();
  let start = 0;
  for (const chorus of piece.form) {
    const chords = readChords(chorus.tune.chords, bar, piece.shift);
    const end = chorus.tune.chords.split('|').length * bar;
    const octave = (chorus.octave ?? 0) * 12;
    const melody = readMelody(chorus.tune.melody ?? '', bar, piece.shift + octave);
    const more = chorus.more ?? 0;
    // The chords stay below the melody.
    const lowest = [...melody].sort((a, b) => a.pitch - b.pitch)[Math.floor(melody.length / 5)]?.pitch ?? 72;
    const middle = chorus.lead ? Math.min(58.5, Math.max(54.5, lowest - 8)) : 58.5;
    const add = (player: string | undefined, notes: readonly (PlayedNote & { by?: Instrument })[]): void => {
      if (player)
        for (const note of notes)
          events.push({ ...note, at: note.at + start, strength: Math.min(1, Math.max(0.05, note.strength + more)), player });
    };
    const above: TimedNote[] = [];
    const sing = (player: string | undefined, line: () => readonly TimedNote[], strength: number): void => {
      if (!player) return;
      const tones = line();
      above.push(...tones);
      add(player, addDynamics(tones, bar, strength));
    };
    const isKnown = heard.has(chorus.tune) && !chorus.second;
    if (chorus.lead) {
      heard.add(chorus.tune);
      written.push(...melody.map((tone) => ({ ...tone, at: tone.at + start })));
    }
    sing(chorus.lead, () => (isKnown ? varyMelody(melody, chords, chance) : melody), 0.56);
    sing(chorus.second, () => secondVoice(melody, chords), 0.36);
    sing(chorus.solo, () => improviseSolo(chords, bar, chance), 0.5);
    sing(chorus.answer, () => fillMelodyPauses(melody, chords, end, chance), 0.36);
    sing(chorus.inner, () => innerVoice(chords, 62), 0.45);
    for (const [player, manner] of Object.entries(chorus.comp ?? {}))
      if (manner) add(player, avoidClashes(accompany(chords, bar, manner, middle, chance), above));
    if (chorus.bass) add('bass', bassLine(chords, chorus.bass, chance));
    if (chorus.groove) add('drums', drumming(end, bar, chorus.groove, chance));
    harmony.push(...chords.map((change) => ({ ...change, at: change.at + start })));
    start += end;
  }
  return { events: events.sort((a, b) => a.at - b.at || a.pitch - b.pitch), harmony, melody: written, length: start, bar };
};

/** Returns the written notes that clash with their chord, except passing notes. */
export const findClashes = ({ melody, harmony, bar }: Score): readonly string[] =>
  melody.flatMap((tone, index) => {
    const next = melody[index + 1];
    const isPassing = tone.length <= 1 && tone.at % 2 === 1 && next !== undefined && Math.abs(next.pitch - tone.pitch) <= 2;
    // If a long note lasts into the next chord, it must fit that chord, too.
    return harmony.flatMap(({ at, length, chord }) => {
      const shared = Math.min(at + length, tone.at + tone.length) - Math.max(at, tone.at);
      if (shared <= 0.5 || isPassing || chord.rests.includes(((tone.pitch % 12) + 12) % 12)) return [];
      return [`bar ${Math.floor(tone.at / bar) + 1}: ${tone.pitch} over ${chord.name}`];
    });
  });
