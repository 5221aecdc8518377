/** What a piece of music is: a band, tunes, and the order in which they are played and by whom. */
import { kick } from '../instruments/brushes.ts';
import type { Instrument } from '../instruments/note.ts';
import type { Room } from '../studio/room.ts';
import { type Chance, chanceFrom, type Stereo } from '../studio/signal.ts';
import { type BassManner, bassLine } from './bassLine.ts';
import { type Comping, comp, givingWay } from './comping.ts';
import { drumming, type Groove } from './drumming.ts';
import { answers, fromMemory, innerLine, secondVoice, solo, sung } from './lines.ts';
import { type Harmony, type Played, readChords, readMelody, type Tone } from './tune.ts';

interface Player {
  readonly by: Instrument;
  /** Loudness against the melody, in dB. */
  readonly level: number;
  /** From -1, left, to 1, right. */
  readonly place: number;
  /** How much of it the room hears. */
  readonly wet: number;
  /** Seconds between the notes of a chord, and behind the beat. */
  readonly rolls?: number;
  readonly late?: number;
  readonly effect?: (sound: Stereo) => void;
}

/** The strokes bring their instruments along; `kick` only stands in. */
export const drumSet = { by: kick, place: 0.05, wet: 0.14 };

interface Tune {
  readonly chords: string;
  readonly melody?: string;
}

/** One time through a tune. Whoever isn't named is silent. */
interface Chorus<Name extends string> {
  readonly tune: Tune;
  readonly lead?: Name;
  /** Octaves that the lead plays higher or lower. */
  readonly octave?: number;
  readonly second?: Name;
  readonly solo?: Name;
  readonly answer?: Name;
  readonly inner?: Name;
  readonly comp?: { readonly [player in Name]?: Comping };
  readonly bass?: BassManner;
  readonly groove?: Groove;
  /** Stronger or softer than usual. */
  readonly more?: number;
}

export interface Piece<Name extends string = string> {
  readonly path: string;
  /** Quarters a minute, and in a bar. */
  readonly tempo: number;
  readonly beats: 3 | 4;
  /** Where the second eighth of a quarter falls: 0.5 is even. */
  readonly swing: number;
  /** Semitones from the key in which it is written down. */
  readonly shift: number;
  readonly room: Room;
  readonly band: { readonly [player in Name]: Player };
  readonly form: readonly Chorus<NoInfer<Name>>[];
  /** It begins again after a breath, so it doesn't slow down. */
  readonly loops?: boolean;
}
/** Lets the compiler find the names of the band. */
export const piece = <const Name extends string>(score: Piece<Name>): Piece => score as Piece;

interface Event extends Played {
  readonly player: string;
  /** A drum set has many instruments. */
  readonly by?: Instrument;
}
export interface Score {
  readonly events: readonly Event[];
  readonly harmony: readonly Harmony[];
  /** What was written, not found by the players. */
  readonly melody: readonly Tone[];
  /** In eighths. */
  readonly length: number;
  readonly bar: 6 | 8;
}

export const arrange = (score: Piece): Score => {
  const bar = score.beats === 3 ? 6 : 8;
  const chance: Chance = chanceFrom([...score.path].reduce((sum, letter) => sum + letter.charCodeAt(0), 0));
  const events: Event[] = [];
  const harmony: Harmony[] = [];
  const written: Tone[] = [];
  const heard = new Set<Tune>();
  let start = 0;
  for (const chorus of score.form) {
    const chords = readChords(chorus.tune.chords, bar, score.shift);
    const end = chorus.tune.chords.split('|').length * bar;
    const octave = (chorus.octave ?? 0) * 12;
    const melody = readMelody(chorus.tune.melody ?? '', bar, score.shift + octave);
    const more = chorus.more ?? 0;
    // The chords stay below the melody.
    const lowest = [...melody].sort((a, b) => a.pitch - b.pitch)[Math.floor(melody.length / 5)]?.pitch ?? 72;
    const middle = chorus.lead ? Math.min(58.5, Math.max(54.5, lowest - 8)) : 58.5;
    const add = (player: string | undefined, notes: readonly (Played & { by?: Instrument })[]): void => {
      if (player)
        for (const note of notes)
          events.push({ ...note, at: note.at + start, strength: Math.min(1, Math.max(0.05, note.strength + more)), player });
    };
    const above: Tone[] = [];
    const sing = (player: string | undefined, line: () => readonly Tone[], strength: number): void => {
      if (!player) return;
      const tones = line();
      above.push(...tones);
      add(player, sung(tones, bar, strength));
    };
    const isKnown = heard.has(chorus.tune) && !chorus.second;
    if (chorus.lead) {
      heard.add(chorus.tune);
      written.push(...melody.map((tone) => ({ ...tone, at: tone.at + start })));
    }
    sing(chorus.lead, () => (isKnown ? fromMemory(melody, chords, chance) : melody), 0.56);
    sing(chorus.second, () => secondVoice(melody, chords), 0.36);
    sing(chorus.solo, () => solo(chords, bar, chance), 0.5);
    sing(chorus.answer, () => answers(melody, chords, end, chance), 0.36);
    sing(chorus.inner, () => innerLine(chords, 62), 0.45);
    for (const [player, manner] of Object.entries(chorus.comp ?? {}))
      if (manner) add(player, givingWay(comp(chords, bar, manner, middle, chance), above));
    if (chorus.bass) add('bass', bassLine(chords, chorus.bass, chance));
    if (chorus.groove) add('drums', drumming(end, bar, chorus.groove, chance));
    harmony.push(...chords.map((change) => ({ ...change, at: change.at + start })));
    start += end;
  }
  return { events: events.sort((a, b) => a.at - b.at || a.pitch - b.pitch), harmony, melody: written, length: start, bar };
};

/** Written notes that rub against their chord, other than in passing. */
export const rubbing = ({ melody, harmony, bar }: Score): readonly string[] =>
  melody.flatMap((tone, index) => {
    const next = melody[index + 1];
    const isPassing = tone.length <= 1 && tone.at % 2 === 1 && next !== undefined && Math.abs(next.pitch - tone.pitch) <= 2;
    // A long note is held into the next chord.
    return harmony.flatMap(({ at, length, chord }) => {
      const shared = Math.min(at + length, tone.at + tone.length) - Math.max(at, tone.at);
      if (shared <= 0.5 || isPassing || chord.rests.includes(((tone.pitch % 12) + 12) % 12)) return [];
      return [`bar ${Math.floor(tone.at / bar) + 1}: ${tone.pitch} over ${chord.name}`];
    });
  });
