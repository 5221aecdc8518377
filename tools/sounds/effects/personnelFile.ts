/** The sound of the film `gacha.webp`: a lamp comes on, and a personnel file comes sliding onto the desk. */

import { strings } from '../instruments/stringsAndWinds.ts';
import { celesta, vibraphone, woodBar } from '../instruments/struckBars.ts';
import type { Recording } from '../recordingDefinition.ts';
import { bandPass, highPass, lowPass } from '../studio/filters.ts';
import { easeBetween, mixInSamples, noise, sampleRate, shapeLoudness } from '../studio/signal.ts';
import { addNotes, createSoundWithEcho } from '../studio/soundWithEcho.ts';

/** When things happen in the film, in seconds. */
const seen = { flicker: 0.4, dark: 0.55, lit: 0.72, slides: 1.9, rests: 3.28, near: 4.2, end: 4.834 };

/**
 * Lamp, slide and landing take their times from `seen`, and the sound is as long as the film. The
 * strings and the first two vibraphone notes have times of their own, so they must be moved by
 * hand if the film changes. The strings enter one by one and are all held until 4 to 4.2 s.
 */
export const personnelFileSound: Recording = {
  path: 'videos/gacha/gacha.ogg',
  loudness: ['loudest', -19],
  thrift: 5,
  make: () =>
    createSoundWithEcho({ seconds: seen.end, wet: 0.42, fade: 0.35 }, (dry, chance) => {
      // A click of 30 ms: it reaches full level in less than a millisecond and falls to about a
      // tenth after 12 ms. Each call draws new noise, so two clicks are not quite alike.
      const tick = (at: number, level: number): void =>
        mixInSamples(
          dry,
          lowPass(3200)(shapeLoudness(noise(0.03, chance), (now) => Math.min(1, now * 1500) * Math.exp(-now * 190))),
          at,
          level,
          -0.35,
        );
      tick(seen.flicker - 0.02, 0.35);
      tick(seen.lit - 0.02, 0.28);
      // The lamp's wire hums while it warms up.
      const hum = new Float32Array(Math.round(2.4 * sampleRate)).map((_, i) => {
        // Sample 0 is mixed in at `seen.flicker`, so adding that here gives the time in the film,
        // which the comparisons below need.
        const now = i / sampleRate + seen.flicker;
        const wave = [2, 4, 6, 10].reduce((sum, n) => sum + Math.sin(2 * Math.PI * 60 * n * now) / n, 0);
        // Full at the first flicker, a quarter while the lamp is dark, then rising to 0.75 between
        // 0.72 and 1 s.
        const bright = now < seen.dark ? 1 : 0.25 + 0.5 * easeBetween(seen.lit, 1, now);
        // The short fade at the start avoids a click, and the hum is gone at 2.6 s, before its
        // samples run out at 2.8 s.
        return wave * bright * easeBetween(seen.flicker, seen.flicker + 0.03, now) * (1 - easeBetween(1.2, 2.6, now));
      });
      mixInSamples(dry, lowPass(900)(hum), seen.flicker, 0.05, -0.35);
      // The file slides over the desk: cardboard on wood, which is louder the faster it moves.
      const slide = noise(seen.rests - seen.slides, chance);
      const middle = (seen.rests - seen.slides) / 2;
      // The curve is widest open at 0.9 of the middle and reaches zero at 0.9 + 1.1 = 2 middles,
      // exactly when the file comes to rest. It would not start at zero by itself, hence the
      // easing. `Math.max` keeps rounding from making the base negative, which would give NaN.
      const speed = (now: number): number =>
        easeBetween(0, 0.4, now) * Math.max(0, 1 - ((now - middle * 0.9) / (middle * 1.1)) ** 2) ** 1.3;
      const rough = lowPass(45)(noise(seen.rests - seen.slides, chance));
      // The result is not kept, because the filters and `shapeLoudness` change the samples in
      // place. `slide` itself is different from here on.
      shapeLoudness(lowPass(2600)(highPass(260)(bandPass(850, 0.5)(slide))), speed);
      const halfway = 0.6;
      const sliding = slide.map((sample, i) => sample * (1 + 5 * (rough[i] ?? 0)));
      // The same sound is mixed in twice, at 0.7 and at 0.05, and the two loudness curves add up
      // to 1, so the file seems to move towards the middle. This first one needs a copy, or its
      // fade would also be applied to the samples used for the second.
      mixInSamples(
        dry,
        shapeLoudness(Float32Array.from(sliding), (now) => 1 - easeBetween(0.2, halfway + 0.4, now)),
        seen.slides,
        0.3,
        0.7,
      );
      mixInSamples(
        dry,
        shapeLoudness(sliding, (now) => easeBetween(0.2, halfway + 0.4, now)),
        seen.slides,
        0.3,
        0.05,
      );
      // A rise of about 3 ms and a quick decay make a dull blow, which has almost vanished when
      // the 0.16 s are over.
      const thump = shapeLoudness(lowPass(380)(noise(0.16, chance)), (now) => Math.min(1, now * 300) * Math.exp(-now * 38));
      mixInSamples(dry, thump, seen.rests - 0.03, 1.5);
      addNotes(dry, chance, [
        // The chord is neither major nor minor, because nobody knows yet who is in the file.
        { by: strings, pitch: 38, at: 0.7, strength: 0.35, seconds: 3.3 },
        { by: strings, pitch: 45, at: 0.9, strength: 0.35, seconds: 3.1, place: -0.4 },
        { by: strings, pitch: 57, at: 1.5, strength: 0.35, seconds: 2.5, place: 0.4 },
        { by: strings, pitch: 64, at: 2.1, strength: 0.4, seconds: 2, place: -0.2 },
        { by: strings, pitch: 71, at: 2.8, strength: 0.45, seconds: 1.4, place: 0.2 },
        { by: vibraphone, pitch: 62, at: 1, strength: 0.25, seconds: 1.5, place: -0.3 },
        { by: vibraphone, pitch: 69, at: 1.75, strength: 0.28, seconds: 1.5, place: 0.1 },
        { by: woodBar, pitch: 50, at: seen.rests, strength: 0.7 },
        { by: vibraphone, pitch: 64, at: seen.rests, strength: 0.45, seconds: 1.4, place: -0.1 },
        { by: vibraphone, pitch: 71, at: seen.rests + 0.12, strength: 0.45, seconds: 1.3, place: 0.15 },
        { by: celesta, pitch: 76, at: seen.rests + 0.36, strength: 0.35, seconds: 1, place: -0.2 },
        { by: celesta, pitch: 81, at: seen.rests + 0.6, strength: 0.35, seconds: 1, place: 0.2 },
        { by: celesta, pitch: 88, at: seen.near, strength: 0.3, seconds: 0.6 },
      ]);
    }),
};
