/** Music for a good landing: a wide, flowing waltz for piano, flute and strings. */

import { feltPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { flute, strings } from '../../instruments/stringsAndWinds.ts';
import { celesta } from '../../instruments/struckBars.ts';
import { hallEcho } from '../../studio/room.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Spreads 90 bars over two long tunes that alternate, after four bars of chords and before a short
 * ending. Many chords last two bars, so the harmony moves slowly although the bars are short. Bar
 * 9 begins like bar 1, but goes on to D6 instead of D5, which lifts the second half by an octave
 * at that point. A melody bar holds 6 half beats, and its number of bars must equal that of the
 * chords.
 */
const lights = {
  chords:
    'Cadd9 | Cadd9 | Am9 | Am9 | Fmaj9 | Fmaj9 | G9sus | G13 | Cadd9/E | Cadd9/E | Fmaj9 | Fmaj9 | Dm9 | G9sus | Cadd9 | Cadd9',
  melody: `E5*4 G5*2 | D5*6 | C5*4 E5*2 | B4*6 | A4*2 C5*2 E5*2 | G5*4 A5*2 | F5*4 D5*2 | E5*3 D5*3
    | E5*4 G5*2 | D6*6 | C6*4 A5*2 | G5*6 | F5*2 A5*2 C6*2 | D6*4 A5*2 | G5*6 | -*6`,
};
/**
 * Lies higher than lights and reaches E6, a note to keep in mind when a player is changed, since
 * the flute leads it both times. It ends on G13, which leads back to the Cadd9 of lights.
 */
const ways = {
  chords: 'Am9 | Am9 | Em7 | Em7 | Fmaj9 | Fmaj9 | Cadd9 | Cadd9 | Am9 | Am9 | Em7 | Em7 | Fmaj9 | Fm6 | G9sus | G13',
  melody: `E6*4 C6*2 | B5*6 | D6*4 B5*2 | G5*6 | C6*4 A5*2 | E5*2 G5*2 A5*2 | G5*4 E5*2 | D5*6
    | E6*4 C6*2 | B5*4 C6*2 | D6*4 B5*2 | G5*2 B5*2 D6*2 | C6*4 E6*2 | D6*4 C6*2 | A5*3 C6*3 | B5*6`,
};
const far = { chords: 'Cadd9 | Cadd9 | Fmaj9 | Fmaj9' };
/**
 * Moves from A5 to Ab5 as Fmaj9 becomes Fm6, then recalls the opening bar of lights, E5*4 G5*2,
 * over Cadd9.
 */
const park = {
  chords: 'Fmaj9 | Fm6 | Cadd9 | Fmaj9 | Cadd9 | Cadd9',
  melody: 'C6*4 A5*2 | Ab5*4 F5*2 | E5*4 G5*2 | A5*4 G5*2 | E5*4 D5*2 | E5*6',
};

/**
 * The piano keeps one broken pattern in all the sections, and the rest of the band changes around
 * it. The strings start as inner and from the third section on hold chords in comp. Both sections
 * with ways have the highest value of more, 0.08. In the drums, level has to stand after the
 * spread, or a level among the shared settings would replace it.
 */
export const skywaysOfLight = definePiece({
  path: 'sounds/landing/Skyways of Light.mp3',
  tempo: 144,
  beats: 3,
  swing: 0.5,
  shift: -1,
  room: hallEcho,
  band: {
    piano: { by: feltPiano, level: -4, place: -0.15, wet: 0.3 },
    right: { by: feltPiano, level: 0, place: 0.05, wet: 0.32 },
    flute: { by: flute, level: 0, place: 0.12, wet: 0.5 },
    strings: { by: strings, level: -4, place: 0, wet: 0.42, rolls: 0.015 },
    bells: { by: celesta, level: -7, place: 0.3, wet: 0.5 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.1 },
    drums: { ...drummerSettings, level: -12 },
  },
  form: [
    { tune: far, comp: { piano: 'brokenWaltz' }, more: 0.05 },
    { tune: lights, lead: 'right', comp: { piano: 'brokenWaltz' }, inner: 'strings', bass: 'long' },
    {
      tune: lights,
      lead: 'flute',
      answer: 'bells',
      comp: { piano: 'brokenWaltz', strings: 'waltzHeld' },
      bass: 'waltz',
      groove: 'waltz',
      more: 0.03,
    },
    {
      tune: ways,
      lead: 'flute',
      second: 'right',
      comp: { piano: 'brokenWaltz', strings: 'waltzHeld' },
      bass: 'waltz',
      groove: 'waltz',
      more: 0.08,
    },
    {
      tune: lights,
      lead: 'right',
      second: 'flute',
      answer: 'bells',
      comp: { piano: 'brokenWaltz', strings: 'waltzHeld' },
      bass: 'waltz',
      groove: 'waltz',
    },
    {
      tune: ways,
      lead: 'flute',
      second: 'right',
      answer: 'bells',
      comp: { piano: 'brokenWaltz', strings: 'waltzHeld' },
      bass: 'waltz',
      groove: 'waltz',
      more: 0.08,
    },
    { tune: park, lead: 'right', comp: { piano: 'brokenWaltz', strings: 'waltzHeld' }, bass: 'long', more: -0.02 },
  ],
});
