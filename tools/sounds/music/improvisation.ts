/** Writes the lines that musicians improvise: a second voice, answers in the pauses, an inner voice, a solo. */
import type { RandomNumberSource } from '../studio/signal.ts';
import { type Chord, moveToNearestOctave } from './harmony.ts';
import { chordAt, type PlayedNote, type TimedChord, type TimedNote } from './musicalNotation.ts';

/** Returns a second voice for the longer notes of the melody, usually a third or a sixth below it. */
export const secondVoice = (melody: readonly TimedNote[], harmony: readonly TimedChord[]): TimedNote[] =>
  melody.flatMap((tone) => {
    if (tone.length < 1.5) return [];
    const { chord } = chordAt(harmony, tone.at);
    const below = [3, 4, 8, 9, 5, 7]
      .map((step) => tone.pitch - step)
      .find((pitch) => chord.tones.includes(((pitch % 12) + 12) % 12));
    return below ? [{ ...tone, pitch: below }] : [];
  });

/** Returns a line of long notes that moves from chord to chord in small steps. */
export const innerVoice = (harmony: readonly TimedChord[], from: number): TimedNote[] => {
  const line: TimedNote[] = [];
  let last = from;
  for (const { at, length, chord } of harmony) {
    // The line avoids repeating a note. The farther it moves from the pitch where it began, the more it is drawn back.
    const effort = (pitch: number): number => (pitch === last ? 4.5 : Math.abs(pitch - last)) + Math.abs(pitch - from) * 0.3;
    const pitch = chord.tones
      .flatMap((tone) => [moveToNearestOctave(tone, last), moveToNearestOctave(tone, from)])
      .reduce((a, b) => (effort(b) < effort(a) ? b : a));
    const previous = line.at(-1);
    if (previous && previous.pitch === pitch && previous.length + length <= 16)
      line[line.length - 1] = { ...previous, length: previous.length + length };
    else line.push({ at, length, pitch });
    last = pitch;
  }
  return line;
};

/**
 * Repeats a melody as somebody would play it from memory: some notes come early, some long ones begin with a short note above
 * them.
 */
export const varyMelody = (
  melody: readonly TimedNote[],
  harmony: readonly TimedChord[],
  chance: RandomNumberSource,
): TimedNote[] => {
  const played: TimedNote[] = [];
  for (const tone of melody) {
    const last = played.at(-1);
    const isReady = last !== undefined && Math.abs(last.at + last.length - tone.at) < 0.01 && last.length >= 2;
    if (isReady && tone.at % 4 === 0 && tone.length >= 2 && chance() < 0.4) {
      played[played.length - 1] = { ...last, length: last.length - 1 };
      played.push({ ...tone, at: tone.at - 1, length: tone.length + 1 });
    } else if (tone.length >= 4 && chance() < 0.4) {
      const { chord } = chordAt(harmony, tone.at);
      const above = [1, 2, 3].map((step) => tone.pitch + step).find((pitch) => chord.rests.includes(((pitch % 12) + 12) % 12));
      if (above)
        played.push({ at: tone.at, length: 0.4, pitch: above }, { ...tone, at: tone.at + 0.4, length: tone.length - 0.4 });
      else played.push(tone);
    } else played.push(tone);
  }
  return played;
};

/** Returns a few notes of the chord for each pause of the melody, as an answer to it. */
export const fillMelodyPauses = (
  melody: readonly TimedNote[],
  harmony: readonly TimedChord[],
  end: number,
  chance: RandomNumberSource,
): TimedNote[] => {
  const found: TimedNote[] = [];
  for (const [index, tone] of melody.entries()) {
    const next = melody[index + 1]?.at ?? end;
    const room = next - tone.at;
    if (room < 4.5) continue;
    const start = tone.at + Math.min(3, Math.ceil(room / 2));
    const count = Math.min(3, Math.floor(next - start - 0.5));
    const rises = chance() < 0.6;
    let pitch = moveToNearestOctave(tone.pitch % 12, 76);
    for (let step = 0; step < count; step++) {
      const { chord } = chordAt(harmony, start + step);
      const steps = chord.tones
        .map((note) => moveToNearestOctave(note, pitch + (rises ? 4 : -4)))
        .filter((note) => note !== pitch);
      pitch = steps.reduce(
        (a, b) => (Math.abs(b - pitch - (rises ? 4 : -4)) < Math.abs(a - pitch - (rises ? 4 : -4)) ? b : a),
        steps[0] ?? pitch,
      );
      found.push({ at: start + step, pitch, length: step === count - 1 ? Math.max(1, next - start - step) : 1.2 });
    }
  }
  return found;
};

/** Rhythms of two bars: the lengths of notes in eighth notes, and those of rests as negative numbers. */
const phrases = {
  8: [
    [-1, 1, 1, 1, 2, 1, 1, 3, 1, 2, -2],
    [2, 1, 1, 1, 1, 2, 1, 1, 4, -2],
    [-2, 1, 1, 2, 1, 1, 1, 1, 1, 3, -2],
    [3, 1, 3, 1, 2, 1, 1, 2, -2],
  ],
  6: [
    [2, 1, 1, 1, 1, 4, -2],
    [-1, 1, 1, 1, 1, 1, 3, 1, -2],
    [3, 1, 2, 2, 3, -1],
  ],
} as const;

export const improviseSolo = (
  harmony: readonly TimedChord[],
  bar: 6 | 8,
  chance: RandomNumberSource,
  low = 67,
  high = 84,
): TimedNote[] => {
  const line: TimedNote[] = [];
  const end = harmony.reduce((latest, { at, length }) => Math.max(latest, at + length), 0);
  let pitch = 74;
  let before = 0;
  const choice = phrases[bar];
  const allowed = (tones: readonly number[], near: number): number[] =>
    tones
      .flatMap((tone) => [
        moveToNearestOctave(tone, near),
        moveToNearestOctave(tone, near) + 12,
        moveToNearestOctave(tone, near) - 12,
      ])
      .filter((note) => note >= low && note <= high);
  let rhythm: readonly number[] = [];
  for (let start = 0; start < end; start += 2 * bar) {
    // Every second phrase repeats the rhythm of the one before it.
    if ((start / (2 * bar)) % 2 === 0) rhythm = choice[Math.floor(chance() * choice.length)] ?? [];
    let at = start;
    for (const length of rhythm) {
      if (length > 0 && at < end) {
        const { chord }: { chord: Chord } = chordAt(harmony, at);
        const share = (at - start) / (2 * bar);
        const wish = pitch + (share < 0.45 ? 2.6 : -2.4) + (chance() - 0.5) * 2;
        const isStrong = at % 2 === 0 || length > 1;
        const steps = allowed(isStrong ? chord.tones : chord.rests, Math.round(wish)).filter(
          (note) => note !== pitch && note !== before,
        );
        const next = steps.reduce((a, b) => (Math.abs(b - wish) < Math.abs(a - wish) ? b : a), steps[0] ?? pitch);
        before = pitch;
        pitch = next;
        line.push({ at, length, pitch });
      }
      at += Math.abs(length);
    }
  }
  return line;
};

/**
 * Adds how strongly each note is played. Higher notes and first beats are stronger, and the strength rises and falls every four
 * bars.
 */
export const addDynamics = (line: readonly TimedNote[], bar: number, base: number): PlayedNote[] =>
  line.map((tone) => ({
    ...tone,
    strength:
      base +
      (tone.pitch - 74) * 0.006 +
      (tone.at % bar === 0 ? 0.05 : tone.at % 2 ? -0.05 : 0) +
      0.05 * Math.sin((Math.PI * (tone.at % (4 * bar))) / (4 * bar)) +
      (tone.length > 2 ? 0.03 : 0),
  }));
