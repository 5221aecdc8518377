/** What a rhythm section makes of chords: comping, bass and drums, each in the manner that it is asked for. */
import { kick, ride, rim, shaker, sweep, tap } from '../instruments/brushes.ts';
import type { Instrument } from '../instruments/note.ts';
import type { Chance } from '../studio/signal.ts';
import { grip, nearest } from './harmony.ts';
import { chordAt, type Harmony, type Tone } from './tune.ts';

/**
 * Times and lengths are in eighths, counted from the start of the harmony.
 */
export interface Played extends Tone {
  readonly strength: number;
}

/**
 * Here `at` counts from the start of a pattern of two bars; `comp` adds the place of the pattern.
 */
type Hit = readonly [at: number, length: number, strength: number];

/** Two bars each, in eighths; several to choose from. */
const rhythms = {
  held: [
    [
      [0, 8, 0.5],
      [8, 8, 0.48],
    ],
  ],
  charleston: [
    [
      [0, 3, 0.5],
      [3, 4, 0.42],
      [8, 3, 0.48],
      [11, 2, 0.4],
      [14, 1.5, 0.3],
    ],
    [
      [0, 3, 0.5],
      [3, 3, 0.42],
      [9, 2, 0.4],
      [13, 2.5, 0.42],
    ],
    [
      [0, 5, 0.5],
      [6, 1.5, 0.34],
      [8, 3, 0.48],
      [11, 4, 0.4],
    ],
  ],
  bossa: [
    [
      [0, 2.6, 0.48],
      [3, 2.6, 0.42],
      [6, 3, 0.45],
      [10, 2.6, 0.42],
      [13, 2.6, 0.44],
    ],
    [
      [0, 2.6, 0.48],
      [3, 2.6, 0.42],
      [7, 2.6, 0.45],
      [10, 2.6, 0.4],
      [13, 2.8, 0.44],
    ],
  ],
  quarters: [
    [
      [0, 1.8, 0.44],
      [2, 1.6, 0.34],
      [4, 1.8, 0.4],
      [6, 1.6, 0.32],
      [8, 1.8, 0.43],
      [10, 1.6, 0.34],
      [12, 1.8, 0.4],
      [14, 1.4, 0.3],
    ],
  ],
  late: [
    [
      [0, 7, 0.48],
      [7, 8, 0.44],
    ],
    [
      [1, 6, 0.42],
      [8, 5, 0.46],
      [13, 3, 0.36],
    ],
  ],
  waltz: [
    [
      [0, 5.5, 0.48],
      [8, 1.8, 0.36],
      [10, 1.8, 0.32],
    ],
    [
      [2, 1.8, 0.38],
      [4, 1.8, 0.34],
      [6, 5.5, 0.46],
    ],
    [
      [0, 3, 0.46],
      [3, 2.8, 0.36],
      [8, 3.8, 0.38],
    ],
  ],
  waltzHeld: [
    [
      [0, 6, 0.46],
      [6, 6, 0.44],
    ],
  ],
} as const satisfies Record<string, readonly (readonly Hit[])[]>;
/** Single notes of the grip, one after the other, left to ring. */
const brokenOrders = {
  broken: [0, 1, 2, 3, 2, 1, 2, 3],
  rising: [0, 2, 1, 3, 2, 3, 1, 2],
  brokenWaltz: [0, 1, 2, 3, 2, 1],
} as const;

/**
 * The two groups of names take different paths in `comp`. A new broken order must also be added to
 * the condition there.
 */
export type Comping = keyof typeof rhythms | keyof typeof brokenOrders;

export const comp = (harmony: readonly Harmony[], bar: number, manner: Comping, middle: number, chance: Chance): Played[] => {
  // Without any harmony this is 0, so no loop below runs and the result is empty.
  const end = harmony.reduce((latest, { at, length }) => Math.max(latest, at + length), 0);
  // The keys are the entries of the harmony themselves, so a lookup succeeds only with the very
  // same object, not with an equal copy.
  const grips = new Map<Harmony, readonly number[]>();
  let last: number[] | undefined;
  for (const change of harmony) {
    // Each grip is chosen with the one before it at hand, so the changes have to be visited in the
    // order of the tune.
    last = [...grip(change.chord, middle, last)];
    grips.set(change, last);
  }
  const played: Played[] = [];
  if (manner === 'broken' || manner === 'rising' || manner === 'brokenWaltz') {
    const order = brokenOrders[manner];
    for (let at = 0; at < end; at++) {
      const change = chordAt(harmony, at);
      // The order restarts with every bar: with a bar of 8, place 13 is step 5, which in `broken`
      // is the second note of the grip. A grip that is too short for the step gives pitch 60.
      const pitch = grips.get(change)?.[order[(at % bar) % order.length] ?? 0] ?? 60;
      const left = change.at + change.length - at;
      // A note rings half an eighth into the next chord, but never longer than 5. With an even
      // bar, the first note has strength 0.44, later even places 0.32 and odd ones 0.26.
      played.push({
        at,
        pitch,
        length: Math.min(left + 0.5, 5),
        strength: (at % bar === 0 ? 0.42 : 0.3) + (at % 2 ? -0.04 : 0.02),
      });
    }
    return played;
  }
  const choice = rhythms[manner];
  // Every two bars draw a pattern anew. The patterns span 16 eighths, or 12 for the waltzes, so
  // `bar` has to be 8 or 6 to match the manner.
  for (let start = 0; start < end; start += 2 * bar) {
    const hits: readonly Hit[] = choice[Math.floor(chance() * choice.length)] ?? [];
    const starts = new Set<number>();
    for (const [beat, length, strength] of hits) {
      const at = start + beat;
      if (at >= end) continue;
      // What begins just before a change already belongs to the next chord.
      const change = chordAt(harmony, Math.min(end - 0.5, at + Math.min(length, 2) * 0.6));
      // The chord is noted as heard even if its stroke came early. In `late`, the stroke at 7
      // looks ahead to 8.2, so a chord that begins at 8 counts as played and is not struck again
      // below.
      starts.add(change.at);
      // A stroke stops where its chord ends, but lasts at least 1. At 6 with length 3, in a chord
      // from 0 to 8, it is cut to 2.
      const until = Math.max(1, Math.min(length, change.at + change.length - at));
      for (const pitch of grips.get(change) ?? []) played.push({ at, pitch, length: until, strength });
    }
    // No chord goes by unheard.
    for (const [change, pitches] of grips)
      if (change.at >= start && change.at < start + 2 * bar && !starts.has(change.at))
        for (const pitch of pitches) played.push({ at: change.at, pitch, length: change.length, strength: 0.38 });
  }
  // Chords that no stroke reached were appended after the strokes of their two bars, so sorting
  // restores the order in time, from low to high within a chord.
  return played.sort((a, b) => a.at - b.at || a.pitch - b.pitch);
};

export type BassManner = 'long' | 'two' | 'bossa' | 'walking' | 'waltz' | 'pulse';

export const bassLine = (harmony: readonly Harmony[], manner: BassManner, chance: Chance): Played[] => {
  const played: Played[] = [];
  let last = 36;
  // Keeps the bass between 28 and 45 by moving a pitch one octave: 27 becomes 39, and 46 becomes
  // 34. Only one octave is corrected, so `near` must not lie far outside that range.
  const low = (tone: number, near: number): number => {
    const pitch = nearest(tone, near);
    return pitch < 28 ? pitch + 12 : pitch > 45 ? pitch - 12 : pitch;
  };
  for (const [index, { at, length, chord }] of harmony.entries()) {
    // Aiming halfway between the last note and 36 draws the line back to the middle of its range:
    // after 44, the root is sought near 40.
    const root = low(chord.bass, (last + 36) / 2);
    const next = harmony[index + 1];
    // The last chord has no successor, so it aims at its own bass note.
    const target = low(next?.chord.bass ?? chord.bass, root);
    // The fifth is 7 semitones above the root if the chord contains that tone, and otherwise 6.
    // For root 2 that means tone 9 or tone 8.
    const perfect = chord.rests.includes((chord.root + 7) % 12) ? 7 : 6;
    const fifth = low((chord.root + perfect) % 12, root + 3);
    // One step above or below where the line goes.
    const leading =
      target === root ? (manner === 'walking' ? root - 1 : fifth) : target + (target > root ? -1 : 1) * (chance() < 0.6 ? 1 : 2);
    // Drops notes that would begin after the chord has ended, so the manners below can list their
    // notes without checking each one. Other notes may reach 0.1 into the next chord: in a chord
    // of length 3, a root meant to last 3.6 gets 3.1.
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
      // In a chord of length 4 or less, `add` drops the notes at 4 and 7, so this one has to lead
      // to the next root.
      add(3, length > 4 ? fifth : leading, 0.9, 0.42);
      add(4, fifth, 2.7, 0.54);
      // The random number is drawn even if the note is then dropped, so the length of the chord
      // does not shift later draws here.
      add(7, chance() < 0.5 ? fifth : leading, 0.9, 0.42);
    }
    if (manner === 'pulse') {
      add(3, root, 1, 0.4);
      if (length > 4) add(5, chance() < 0.5 ? fifth : root, 2.6, 0.48);
    }
    if (manner === 'walking') {
      const third = low((chord.root + (chord.rests.includes((chord.root + 4) % 12) ? 4 : 3)) % 12, root + 3);
      // A chord of length 8 gets root, third, fifth and leading note at 0, 2, 4 and 6; one of
      // length 4 only the root and, at 2, the leading note.
      const steps = length > 4 ? [third, fifth, leading] : [leading];
      for (const [step, pitch] of steps.entries()) add(2 + 2 * step, pitch, 1.95, step === 1 ? 0.56 : 0.5);
    }
    if (manner === 'waltz' && length > 3 && chance() < 0.4) add(4, chance() < 0.5 ? fifth : leading, 1.9, 0.44);
    // The next root is placed from the note actually played last, which is often the fifth or the
    // leading note rather than this root.
    last = played.at(-1)?.pitch ?? root;
  }
  return played;
};

/**
 * A stroke without a length gets 1 in `drumming`.
 */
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

/**
 * Repeats the groove every two bars and leaves out strokes at or after `end`: with an end of 20
 * and a bar of 8, the second round keeps only the strokes before 4. Within a round, strokes follow
 * the order of the table, not time. Drums have no pitch, so it is set to 0.
 */
export const drumming = (end: number, bar: number, groove: Groove): (Played & { by: Instrument })[] => {
  const played: (Played & { by: Instrument })[] = [];
  const strokes: readonly Stroke[] = grooves[groove];
  for (let start = 0; start < end; start += 2 * bar)
    for (const [by, at, strength, length = 1] of strokes)
      if (start + at < end) played.push({ by, at: start + at, length, strength, pitch: 0 });
  return played;
};
