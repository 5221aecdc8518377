/** Drums: soft patterns of two bars. */
import { kick, ride, rim, shaker, sweep, tap } from '../instruments/brushes.ts';
import type { Instrument } from '../instruments/note.ts';
import type { Played } from './tune.ts';

type Stroke = readonly [by: Instrument, at: number, strength: number, length?: number];

/** Two bars each. */
const grooves = {
  brushes: [
    [sweep, 0, 0.5, 3.4],
    [sweep, 4, 0.5, 3.4],
    [sweep, 8, 0.5, 3.4],
    [sweep, 12, 0.5, 3.4],
    [tap, 2, 0.46],
    [tap, 6, 0.5],
    [tap, 10, 0.46],
    [tap, 14, 0.5],
    [tap, 15, 0.2],
    [kick, 0, 0.4],
    [kick, 8, 0.36],
  ],
  swing: [
    [ride, 0, 0.3],
    [ride, 2, 0.4],
    [ride, 3, 0.22],
    [ride, 4, 0.3],
    [ride, 6, 0.4],
    [ride, 7, 0.22],
    [ride, 8, 0.3],
    [ride, 10, 0.4],
    [ride, 11, 0.22],
    [ride, 12, 0.3],
    [ride, 14, 0.4],
    [ride, 15, 0.22],
    [tap, 2, 0.3],
    [tap, 6, 0.32],
    [tap, 10, 0.3],
    [tap, 14, 0.34],
    [kick, 0, 0.34],
    [kick, 8, 0.32],
    [sweep, 0, 0.35, 3.6],
    [sweep, 8, 0.35, 3.6],
  ],
  bossa: [
    ...Array.from({ length: 16 }, (_, at): Stroke => [shaker, at, at % 4 === 2 ? 0.5 : at % 2 ? 0.24 : 0.36]),
    [rim, 0, 0.4],
    [rim, 3, 0.42],
    [rim, 6, 0.4],
    [rim, 10, 0.42],
    [rim, 13, 0.4],
    [kick, 0, 0.42],
    [kick, 3, 0.24],
    [kick, 4, 0.4],
    [kick, 7, 0.24],
    [kick, 8, 0.42],
    [kick, 11, 0.24],
    [kick, 12, 0.4],
    [kick, 15, 0.24],
  ],
  lazy: [
    [kick, 0, 0.6],
    [kick, 5, 0.42],
    [kick, 8, 0.58],
    [kick, 11, 0.36],
    [kick, 13, 0.4],
    [tap, 2, 0.62],
    [tap, 6, 0.66],
    [tap, 10, 0.62],
    [tap, 14, 0.66],
    ...Array.from({ length: 16 }, (_, at): Stroke => [shaker, at, at % 2 ? 0.26 : 0.38]),
  ],
  waltz: [
    [sweep, 0, 0.5, 5],
    [sweep, 6, 0.5, 5],
    [tap, 2, 0.34],
    [tap, 4, 0.4],
    [tap, 8, 0.34],
    [tap, 10, 0.4],
    [tap, 11, 0.18],
    [kick, 0, 0.38],
    [kick, 6, 0.34],
  ],
  lift: [
    [kick, 0, 0.62],
    [kick, 6, 0.36],
    [kick, 8, 0.6],
    [kick, 11, 0.4],
    [tap, 4, 0.55],
    [tap, 12, 0.58],
    ...Array.from({ length: 16 }, (_, at): Stroke => [shaker, at, at % 4 === 0 ? 0.44 : at % 2 ? 0.3 : 0.36]),
  ],
} as const satisfies Record<string, readonly Stroke[]>;
export type Groove = keyof typeof grooves;

export const drumming = (end: number, bar: number, groove: Groove): (Played & { by: Instrument })[] => {
  const played: (Played & { by: Instrument })[] = [];
  const strokes: readonly Stroke[] = grooves[groove];
  for (let start = 0; start < end; start += 2 * bar)
    for (const [by, at, strength, length = 1] of strokes)
      if (start + at < end) played.push({ by, at: start + at, length, strength, pitch: 0 });
  return played;
};
