/** Music for a good landing, quick and bright: a guitar that never rests, a melody above it, and later a horn. */

import { electricPiano } from '../../instruments/pianos.ts';
import { nylonGuitar, uprightBass } from '../../instruments/pluckedStrings.ts';
import { flugelhorn, strings } from '../../instruments/stringsAndWinds.ts';
import { celesta } from '../../instruments/struckBars.ts';
import { lobbyEcho } from '../../studio/room.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Each bar of the melody must add up to eight eighths, or `readMelody` throws: `- G4 C5 D5 E5*4`
 * is 1 + 1 + 1 + 1 + 4. The line break inside the text is harmless, because bars are split at `|`
 * alone.
 */
const clouds = {
  chords: 'Cadd9 | Fmaj9 | Cadd9 | G9sus | Am9 | Fmaj9 | Dm9 | G9sus',
  melody: `- G4 C5 D5 E5*4 | - C5 E5 G5 A5*4 | G5*3 E5 D5 C5*3 | D5*6 -*2
    | - C5 E5 G5 B5*4 | A5*3 G5 E5 C5*3 | F5*3 E5 F5 A5*3 | G5*2 F5*2 D5*4`,
};
/**
 * The first six bars are those of `clouds`, but this ending comes home to C. `Dm9 G13` share a
 * bar, four eighths each, so F and A sound over the first chord, G and E over the second.
 */
const behind = {
  chords: 'Cadd9 | Fmaj9 | Cadd9 | G9sus | Am9 | Fmaj9 | Dm9 G13 | Cadd9',
  melody: `- G4 C5 D5 E5*4 | - C5 E5 G5 A5*4 | G5*3 E5 D5 C5*3 | D5*6 -*2
    | - C5 E5 G5 B5*4 | A5*3 G5 E5 C5*3 | F5*2 A5*2 G5 E5*3 | D5 C5*5 -*2`,
};
/**
 * The silent last bar leaves room for the bells. The last E begins at eighth 53 of 64, so
 * `fillMelodyPauses` starts its answer at 53 + 3 = 56, exactly where that bar begins.
 */
const wind = {
  chords: 'Fmaj9 | G13 | Em7 | Am9 | Fmaj9 | G13 | Cadd9 | G9sus',
  melody: `C6*3 A5 G5 A5*3 | B5*3 G5 E5*4 | G5*3 B5 D6*4 | C6*3 B5 E5*4
    | A5*3 C6 E6*4 | D6*3 B5 A5*4 | G5*3 E5 D5 E5*3 | -*8`,
};
/**
 * Without a melody, the chorus can't have a lead, and its chords are centred on 58.5.
 */
const engines = { chords: 'Cadd9 | Fmaj9 | Cadd9 | G9sus' };
const sky = { chords: 'Fmaj9 | G9sus | Fmaj9 | Cadd9', melody: '- C5 E5 G5 A5*4 | G5*3 F5 D5*4 | - A4 C5 E5 G5*4 | E5*8' };

/**
 * The names `bass` and `drums` must stay, because `arrangePieceIntoScore` uses them literally. A
 * tune that returns may be varied, as `clouds` is for the horn, but `wind` is played as written
 * both times because it has a `second`. Tunes are recognised by object, so `behind` counts as new
 * at first despite the bars it shares with `clouds`.
 */
export const cloudlinesDeparting = definePiece({
  path: 'sounds/landing/Cloudlines Departing.mp3',
  tempo: 104,
  beats: 4,
  swing: 0.5,
  shift: -3,
  room: lobbyEcho,
  band: {
    guitar: { by: nylonGuitar, level: -3, place: -0.25, wet: 0.25 },
    melody: { by: nylonGuitar, level: 0, place: 0.1, wet: 0.3 },
    horn: { by: flugelhorn, level: 0, place: 0.1, wet: 0.4 },
    keys: { by: electricPiano, level: -7, place: 0.3, wet: 0.25 },
    strings: { by: strings, level: -6, place: 0, wet: 0.45 },
    bells: { by: celesta, level: -8, place: 0.35, wet: 0.45 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.07 },
    drums: { ...drummerSettings, level: -10 },
  },
  form: [
    { tune: engines, comp: { guitar: 'rising' }, more: 0.05 },
    { tune: clouds, lead: 'melody', comp: { guitar: 'rising' }, bass: 'long' },
    { tune: behind, lead: 'melody', answer: 'bells', comp: { guitar: 'rising', keys: 'held' }, bass: 'pulse', groove: 'lift' },
    {
      tune: wind,
      lead: 'melody',
      second: 'horn',
      comp: { guitar: 'broken', strings: 'held' },
      bass: 'pulse',
      groove: 'lift',
      more: 0.07,
    },
    { tune: clouds, lead: 'horn', answer: 'bells', comp: { guitar: 'rising', keys: 'held' }, bass: 'pulse', groove: 'lift' },
    {
      tune: wind,
      lead: 'melody',
      second: 'horn',
      answer: 'bells',
      comp: { guitar: 'broken', strings: 'held' },
      bass: 'pulse',
      groove: 'lift',
      more: 0.08,
    },
    { tune: behind, lead: 'melody', inner: 'strings', comp: { guitar: 'rising', keys: 'held' }, bass: 'two', groove: 'brushes' },
    { tune: sky, lead: 'melody', comp: { guitar: 'broken', strings: 'held' }, bass: 'long', more: -0.04 },
  ],
});
