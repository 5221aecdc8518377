/** What keys, guitars and strings make of chords, each in the manner that it is asked for. */
import type { Chance } from '../studio/signal.ts';
import { grip } from './harmony.ts';
import { chordAt, type Harmony, type Played, type Tone } from './tune.ts';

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

export type Comping = keyof typeof rhythms | keyof typeof brokenOrders;

export const comp = (harmony: readonly Harmony[], bar: number, manner: Comping, middle: number, chance: Chance): Played[] => {
  const end = harmony.reduce((latest, { at, length }) => Math.max(latest, at + length), 0);
  const grips = new Map<Harmony, readonly number[]>();
  let last: number[] | undefined;
  for (const change of harmony) {
    last = [...grip(change.chord, middle, last)];
    grips.set(change, last);
  }
  const played: Played[] = [];
  if (manner === 'broken' || manner === 'rising' || manner === 'brokenWaltz') {
    const order = brokenOrders[manner];
    for (let at = 0; at < end; at++) {
      const change = chordAt(harmony, at);
      const pitch = grips.get(change)?.[order[(at % bar) % order.length] ?? 0] ?? 60;
      const left = change.at + change.length - at;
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
  for (let start = 0; start < end; start += 2 * bar) {
    const hits: readonly Hit[] = choice[Math.floor(chance() * choice.length)] ?? [];
    const starts = new Set<number>();
    for (const [beat, length, strength] of hits) {
      const at = start + beat;
      if (at >= end) continue;
      // What begins just before a change already belongs to the next chord.
      const change = chordAt(harmony, Math.min(end - 0.5, at + Math.min(length, 2) * 0.6));
      starts.add(change.at);
      const until = Math.max(1, Math.min(length, change.at + change.length - at));
      for (const pitch of grips.get(change) ?? []) played.push({ at, pitch, length: until, strength });
    }
    // No chord goes by unheard.
    for (const [change, pitches] of grips)
      if (change.at >= start && change.at < start + 2 * bar && !starts.has(change.at))
        for (const pitch of pitches) played.push({ at: change.at, pitch, length: change.length, strength: 0.38 });
  }
  return played.sort((a, b) => a.at - b.at || a.pitch - b.pitch);
};

/**
 * Chords give way to whoever sings above them: a note that lies a semitone below a held one, in whatever octave, goes to
 * the next tone of the chord. So the ninth makes room for a minor third, and the thirteenth for a seventh.
 */
export const givingWay = (chords: readonly Played[], above: readonly Tone[]): Played[] => {
  const moved = chords.map((note) => {
    const isInTheWay = above.some(({ at, length, pitch }) => {
      const shared = Math.min(at + length, note.at + note.length) - Math.max(at, note.at);
      return shared >= 1 && pitch > note.pitch && (pitch - note.pitch) % 12 === 1;
    });
    return isInTheWay ? { ...note, pitch: note.pitch - 2 } : note;
  });
  return moved.filter((note, index) => !moved.slice(0, index).some(({ at, pitch }) => at === note.at && pitch === note.pitch));
};
