/** The short sounds of the interface, most of them made with wooden bars and small bells. */

import { strings } from '../instruments/stringsAndWinds.ts';
import { celesta, vibraphone, woodBar } from '../instruments/struckBars.ts';
import type { Recording } from '../recordingDefinition.ts';
import { bandPass, lowPassWithMovingCutoff } from '../studio/filters.ts';
import { lobbyEcho } from '../studio/room.ts';
import { easeBetween, mixInSamples, noise, shapeLoudness } from '../studio/signal.ts';
import { addNotes, createSoundWithEcho } from '../studio/soundWithEcho.ts';

/**
 * Defines the short interface sounds as data: for each one a path, a loudness target and a
 * function that renders it on demand. Listing a sound renders nothing; the work happens when
 * `make` is called. It hands the length and echo settings to `createSoundWithEcho`, whose callback
 * mixes notes, and in one case filtered noise, into `dry`. The calls within a callback share one
 * `chance`, so adding or reordering them can change the random details of the notes that follow.
 */
const short = (path: string, lufs: number, make: Recording['make']): Recording => ({
  path,
  loudness: ['loudest', lufs],
  thrift: 4,
  make,
});

/** How long the screen counts up to the player's earnings, in seconds. It counts fast at first, then ever slower. */
const counted = 1.8;
/**
 * Turns a share of the count into the moment when it is reached, from 0 s for 0 to 1.8 s for 1.
 * Half is reached early: 1 - 0.5 ** 0.6 is about 0.34, which gives 0.61 s. The share must not
 * exceed 1, or the power of a negative number gives NaN.
 */
const momentOf = (share: number): number => counted * (1 - (1 - share) ** 0.6);

export const interfaceSounds: readonly Recording[] = [
  short('sounds/ui/intomap.mp3', -21, () =>
    createSoundWithEcho({ seconds: 1.5, wet: 0.28, fade: 0.5 }, (dry, chance) => {
      // The cutoff climbs from 500 to 2700 Hz in the first 0.6 s, so the rush of air grows
      // brighter as it passes.
      const air = lowPassWithMovingCutoff(noise(0.9, chance), (now) => 500 + 2200 * easeBetween(0, 0.6, now));
      // The first factor lets the air swell until 0.35 s, and the second takes it back to silence
      // at 0.9 s, just where the noise ends, so it doesn't break off with a click.
      mixInSamples(
        dry,
        shapeLoudness(bandPass(1100, 0.5)(air), (now) => 0.12 * easeBetween(0, 0.35, now) * (1 - easeBetween(0.35, 0.9, now))),
        0,
      );
      // The four notes rise and all start within the first quarter of a second, while the air is
      // still swelling.
      addNotes(dry, chance, [
        { by: woodBar, pitch: 64, strength: 0.5, place: -0.15 },
        { by: woodBar, pitch: 71, at: 0.075, strength: 0.5, place: 0.1 },
        { by: celesta, pitch: 76, at: 0.15, strength: 0.5, place: 0.1 },
        { by: celesta, pitch: 83, at: 0.235, strength: 0.45, place: 0.3 },
      ]);
    }),
  ),
  short('sounds/ui/click_airport.mp3', -23, () =>
    createSoundWithEcho({ seconds: 0.6, wet: 0.28, fade: 0.25 }, (dry, chance) =>
      addNotes(dry, chance, [
        { by: woodBar, pitch: 69, strength: 0.7 },
        { by: celesta, pitch: 81, at: 0.03, strength: 0.3, seconds: 0.2 },
      ]),
    ),
  ),
  short('sounds/ui/sell_item.mp3', -21, () =>
    createSoundWithEcho({ seconds: 1.3, wet: 0.32, fade: 0.5 }, (dry, chance) =>
      addNotes(dry, chance, [
        { by: woodBar, pitch: 55, strength: 0.8 },
        { by: celesta, pitch: 79, at: 0.07, strength: 0.5, place: -0.15 },
        { by: celesta, pitch: 86, at: 0.15, strength: 0.6, place: 0.15 },
        { by: celesta, pitch: 91, at: 0.15, strength: 0.15, place: 0.25 },
      ]),
    ),
  ),
  short('sounds/ui/rewards.mp3', -21, () =>
    createSoundWithEcho({ seconds: 2.6, wet: 0.3, fade: 0.55 }, (dry, chance) => {
      // Neighbouring notes are two or three semitones apart, never one, so they can ring into each
      // other without a harsh clash.
      const ladder = [50, 52, 55, 57, 59, 62, 64, 67, 69, 71, 74, 76, 79, 81];
      ladder.forEach((pitch, step) => {
        // Dividing by the length and not by the last index keeps the top note off the end of the
        // count. Step 13 of 14 falls at about 1.43 s, which leaves a gap before the closing chord
        // at 1.8 s.
        const at = momentOf(step / ladder.length);
        // The 13 is the last index of the ladder, so the notes wander from -0.5 to 0.5. It has to
        // change with the number of notes.
        addNotes(dry, chance, [{ by: woodBar, pitch, at, strength: 0.4 + step * 0.015, place: step / 13 - 0.5 }]);
        addNotes(dry, chance, [
          { by: celesta, pitch: pitch + 12, at, strength: 0.06 + step * 0.012, seconds: 0.2, place: step / 13 - 0.5 },
        ]);
      });
      // The closing chord starts when the count ends. Its notes follow each other by 12 ms, like a
      // quick strum.
      for (const [index, pitch] of [67, 74, 79, 83].entries())
        addNotes(dry, chance, [{ by: celesta, pitch, at: counted + index * 0.012, strength: 0.4, place: index * 0.2 - 0.3 }]);
    }),
  ),
  short('sounds/TOD/TOD_sound.mp3', -20, () =>
    createSoundWithEcho({ seconds: 2.8, room: lobbyEcho, wet: 0.35, fade: 1.1 }, (dry, chance) =>
      addNotes(dry, chance, [
        { by: vibraphone, pitch: 74, strength: 0.6, seconds: 1.8, place: -0.1 },
        { by: celesta, pitch: 74, strength: 0.3, seconds: 1.2, place: -0.1 },
        { by: vibraphone, pitch: 69, at: 0.55, strength: 0.55, seconds: 1.8, place: 0.1 },
        { by: celesta, pitch: 69, at: 0.55, strength: 0.3, seconds: 1.5, place: 0.1 },
      ]),
    ),
  ),
  short('sounds/levelup/user_level_up.mp3', -19, () =>
    createSoundWithEcho({ seconds: 4.6, room: lobbyEcho, wet: 0.35, fade: 1.6 }, (dry, chance) => {
      // Two chords with a ninth: C, and then G, in which the tune comes to rest.
      const first = [60, 64, 67, 71, 74];
      const second = [62, 67, 71, 74, 79, 81, 86];
      // Raised by an octave, this run ends on 86, the same note that the second run reaches at its
      // top.
      first.forEach((pitch, step) => {
        addNotes(dry, chance, [{ by: celesta, pitch: pitch + 12, at: step * 0.09, strength: 0.4, place: step * 0.15 - 0.3 }]);
      });
      second.forEach((pitch, step) => {
        addNotes(dry, chance, [
          { by: celesta, pitch, at: 0.72 + step * 0.07, strength: 0.5, seconds: 2.5, place: step * 0.12 - 0.36 },
        ]);
      });
      // These strings are held for 0.5 s, so they are let go before the next chord enters at 0.6
      // s.
      for (const pitch of [48, 60, 67]) addNotes(dry, chance, [{ by: strings, pitch, strength: 0.4, seconds: 0.5 }]);
      for (const [index, pitch] of [43, 59, 62, 69, 74].entries())
        addNotes(dry, chance, [{ by: strings, pitch, at: 0.6, strength: 0.5, seconds: 1.6, place: index * 0.25 - 0.5 }]);
      // The wooden bar falls together with the first note of the second run and marks the arrival
      // of the new chord.
      addNotes(dry, chance, [{ by: woodBar, pitch: 55, at: 0.72, strength: 0.7 }]);
    }),
  ),
];
