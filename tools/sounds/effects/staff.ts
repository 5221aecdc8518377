/** Sounds of hiring and promoting. */

import { strings } from '../instruments/stringsAndWinds.ts';
import { celesta, vibraphone, woodBar } from '../instruments/struckBars.ts';
import type { Recording } from '../recordingDefinition.ts';
import { bandPass, lowPass } from '../studio/filters.ts';
import { lobbyEcho } from '../studio/room.ts';
import {
  createRandomNumberSource,
  easeBetween,
  mixInSamples,
  noise,
  type RandomNumberSource,
  type Stereo,
  shapeLoudness,
} from '../studio/signal.ts';
import { addNotes, createSoundWithEcho } from '../studio/soundWithEcho.ts';

/** When the screen shows whether a promotion has succeeded, in seconds. Until then both results sound the same. */
const shown = 1;

/**
 * Plays the second before the result: a celesta line that grows louder, a swell of air and a held
 * chord. It takes no `chance`, because it must come out the same for success and failure.
 */
const suspense = (dry: Stereo): void => {
  // The fixed seed gives both recordings the same random details. With the shared source, the
  // openings could differ and give the result away.
  const chance = createRandomNumberSource(5);
  // These notes make neither a major nor a minor chord, so they sound neither bright nor sad.
  [57, 62, 64, 69, 71, 69, 71, 76].forEach((pitch, step) => {
    // Eight notes, 0.125 s apart. The last one falls at 0.875 s, so the result arrives exactly
    // where a ninth would be.
    const at = shown * (step / 8);
    addNotes(dry, chance, [
      { by: celesta, pitch: pitch + 12, at, strength: 0.12 + step * 0.025, seconds: 0.25, place: step % 2 ? 0.35 : -0.35 },
    ]);
  });
  // The air swells until 0.9 s and is gone at 1 s. These times are written out and not derived
  // from `shown`, so they have to be changed together with it.
  const air = shapeLoudness(
    lowPass(2500)(bandPass(900, 0.7)(noise(shown, chance))),
    (now) => 0.09 * easeBetween(0, 0.9, now) * (1 - easeBetween(0.9, 1, now)),
  );
  mixInSamples(dry, air, 0);
  // Held for 0.75 s, the chord is let go before the result enters.
  for (const pitch of [45, 57, 64]) addNotes(dry, chance, [{ by: strings, pitch, strength: 0.35, seconds: 0.75 }]);
};

/**
 * Puts the common opening before a given `result`. Whatever `result` adds must start at `shown` or
 * later, or the two recordings would differ too early.
 */
const promotion = (path: string, result: (dry: Stereo, chance: RandomNumberSource) => void): Recording => ({
  path: `sounds/upgrade/${path}`,
  // Success and failure must begin equally loud, or the player could tell them apart too early.
  loudness: ['opening', -25],
  thrift: 4,
  make: () =>
    createSoundWithEcho({ seconds: 4, room: lobbyEcho, wet: 0.35, fade: 1.4 }, (dry, chance) => {
      // This draws nothing from the shared `chance`, so changes to the opening leave the random
      // details of the result as they are.
      suspense(dry);
      result(dry, chance);
    }),
});

/**
 * Builds a recruiting sound from the notes that `ring` adds. Unlike a promotion it has no opening,
 * so it is measured by its loudest part.
 */
const chime = (
  path: string,
  seconds: number,
  lufs: number,
  ring: (dry: Stereo, chance: RandomNumberSource) => void,
): Recording => ({
  path: `sounds/recruit/${path}`,
  loudness: ['loudest', lufs],
  thrift: 4,
  // The fade grows with the length: 0.72 s for a sound of 1.8 s, and 1.2 s for one of 3 s.
  make: () => createSoundWithEcho({ seconds, room: lobbyEcho, wet: 0.32, fade: seconds * 0.4 }, ring),
});

export const staffSounds: readonly Recording[] = [
  chime('R_C_chime_recruit.mp3', 1.8, -21, (dry, chance) =>
    addNotes(dry, chance, [
      { by: woodBar, pitch: 62, strength: 0.5 },
      { by: vibraphone, pitch: 62, strength: 0.45, seconds: 1 },
      { by: vibraphone, pitch: 69, at: 0.13, strength: 0.5, seconds: 1.2, place: 0.15 },
      { by: celesta, pitch: 74, at: 0.13, strength: 0.2, place: 0.2 },
    ]),
  ),
  chime('SR_SSR_chime_recruit.mp3', 3, -20, (dry, chance) => {
    // Six rising notes, 85 ms apart, the last at 0.425 s. Each is a little softer than the one
    // before, from 0.55 down to 0.4, so the high notes don't stick out.
    [69, 74, 78, 81, 85, 88].forEach((pitch, step) => {
      addNotes(dry, chance, [
        { by: celesta, pitch, at: step * 0.085, strength: 0.55 - step * 0.03, seconds: 2, place: step * 0.14 - 0.35 },
      ]);
    });
    // The second vibraphone note comes at 0.51 s, which is 6 * 0.085, so it continues the rhythm
    // of the run above.
    addNotes(dry, chance, [
      { by: vibraphone, pitch: 62, strength: 0.5, seconds: 2 },
      { by: vibraphone, pitch: 69, at: 0.51, strength: 0.45, seconds: 1.6 },
      { by: strings, pitch: 66, at: 0.1, strength: 0.4, seconds: 1.2, place: -0.3 },
      { by: strings, pitch: 73, at: 0.1, strength: 0.35, seconds: 1.2, place: 0.3 },
    ]);
  }),
  promotion('Upgrade_Success_Mystic_Short.mp3', (dry, chance) => {
    // The run starts at `shown` and is over quickly, with its last note at 1.21 s, so it sounds
    // almost like one spread chord.
    [62, 66, 69, 74, 76, 81, 86].forEach((pitch, step) => {
      addNotes(dry, chance, [
        { by: celesta, pitch, at: shown + step * 0.035, strength: 0.5, seconds: 2, place: step * 0.14 - 0.42 },
      ]);
    });
    // The strings all enter at once, spread evenly from -0.5 to 0.5, with the lowest note at one
    // edge.
    for (const [index, pitch] of [38, 57, 62, 66, 73].entries())
      addNotes(dry, chance, [{ by: strings, pitch, at: shown, strength: 0.5, seconds: 1.3, place: index * 0.25 - 0.5 }]);
    addNotes(dry, chance, [{ by: woodBar, pitch: 62, at: shown, strength: 0.7 }]);
  }),
  promotion('Upgrade_Failure_Mystic_Short.mp3', (dry, chance) => {
    // The notes fall, but gently, since the player can try the promotion again.
    addNotes(dry, chance, [
      { by: woodBar, pitch: 53, at: shown, strength: 0.6 },
      { by: vibraphone, pitch: 65, at: shown, strength: 0.6, seconds: 1, level: 2.2 },
      { by: vibraphone, pitch: 62, at: shown + 0.24, strength: 0.6, seconds: 1.2, level: 2 },
      { by: vibraphone, pitch: 58, at: shown + 0.52, strength: 0.6, seconds: 1.6, level: 2 },
      { by: strings, pitch: 46, at: shown, strength: 0.4, seconds: 1.2 },
      { by: strings, pitch: 53, at: shown, strength: 0.35, seconds: 1.2, place: -0.3 },
      { by: strings, pitch: 57, at: shown + 0.1, strength: 0.3, seconds: 1.2, place: 0.3 },
    ]);
  }),
];
