/** Drums: soft patterns of two bars. */

import type { Instrument } from '../instruments/note.ts';
import { brushSweep, brushTap, kickDrum, rideCymbal, rimClick, shaker } from '../instruments/percussion.ts';
import type { RandomNumberSource } from '../studio/signal.ts';
import { type PlayedNote, readRhythm } from './musicalNotation.ts';

/** Patterns of two bars, written as `readRhythm` expects them. */
const grooves = {
  brushes: [
    [brushSweep, '5---5---5---5---'],
    [brushTap, '..5...5...5...52'],
    [kickDrum, '4.......4.......'],
  ],
  swing: [
    [rideCymbal, '3.423.423.423.42'],
    [brushSweep, '4---....4---....'],
    [brushTap, '..3...3...3...3.'],
    [kickDrum, '3.......3.......'],
  ],
  bossa: [
    [shaker, '4252425242524252'],
    [rimClick, '4..4..4...4..4..'],
    [kickDrum, '4..24..24..24..2'],
  ],
  lazy: [
    [shaker, '4343434343434343'],
    [brushTap, '..6...6...6...6.'],
    [kickDrum, '6....4..6..4.4..'],
  ],
  waltz: [
    [brushSweep, '5-----5-----'],
    [brushTap, '..3.4...3.42'],
    [kickDrum, '4.....3.....'],
  ],
  lift: [
    [shaker, '4343434343434343'],
    [brushTap, '....6.......6...'],
    [kickDrum, '6.....4.6..4....'],
  ],
} as const satisfies Record<string, readonly (readonly [by: Instrument, rhythm: string])[]>;
/**
 * The keys of `grooves` are the type, so a new pattern can be named in a chorus as soon as it is
 * added. `satisfies` checks the table without widening its keys to `string`.
 */
export type Groove = keyof typeof grooves;

/**
 * A stroke that names its own instrument, because one drummer plays many; `arrangePieceIntoScore`
 * copies `by` into the event.
 */
interface Drummed extends PlayedNote {
  readonly by: Instrument;
}

/**
 * `end` and `bar` are in eighth notes. Rhythms repeat every two bars, so their text must be `2 *
 * bar` characters long: 12 for `waltz` in bars of 6, 16 for the others in bars of 8. Longer text
 * would overlap its own repeat. The musicians share `chance`, so adding or removing a soft stroke
 * also changes what is improvised in later choruses.
 */
export const drumming = (end: number, bar: number, groove: Groove, chance: RandomNumberSource): Drummed[] => {
  const played: Drummed[] = [];
  for (const [by, rhythm] of grooves[groove]) {
    const strokes = readRhythm(rhythm);
    for (let start = 0; start < end; start += 2 * bar)
      for (const { at, length, strength } of strokes) {
        // Leaves out some of the softest strokes at random, as a drummer does.
        const isLeftOut = strength < 0.3 && chance() < 0.3;
        // The check against `end` cuts the pattern short when the number of bars is odd. A stroke
        // written `5---` lasts 4 * 0.85 = 3.4 eighths, which leaves a gap before the next.
        if (start + at < end && !isLeftOut) played.push({ by, at: start + at, length: length * 0.85, strength, pitch: 0 });
      }
  }
  // A few light taps lead into the next eight bars.
  for (let next = 8 * bar; next <= end; next += 8 * bar)
    for (const [before, strength] of [
      [1.5, 0.2],
      [1, 0.3],
      [0.5, 0.24],
    ] as const)
      played.push({ by: brushTap, at: next - before, length: 0.5, strength, pitch: 0 });
  // Strokes are still grouped by instrument here, with the light taps last;
  // `arrangePieceIntoScore` sorts them by time.
  return played;
};
