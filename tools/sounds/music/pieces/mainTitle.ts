/** The music of the title screen: a calm piano, joined by strings and a horn. It is repeated without end. */

import { feltPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { flugelhorn, strings } from '../../instruments/stringsAndWinds.ts';
import { celesta } from '../../instruments/struckBars.ts';
import { hallEcho } from '../../studio/room.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Declares five tunes and hands them to definePiece with a band and a form that plays 39 bars. A
 * tune gives chords for its bars, and a melody where a player is to lead it. The form sections
 * name a tune and give parts to players by their keys in the band, so a renamed player must be
 * renamed in the form too. This first tune has chords alone, so its section has no lead.
 */
const air = { chords: 'Cadd9 | Am9 | Fmaj9 | G9sus' };
/**
 * Bars are parted by | in both strings and must match in number, here 8. With 4 beats, the lengths
 * in a bar add up to 8 half beats, a name without *n counting as 1: F5*2 E5 D5*5 is 2 + 1 + 5. The
 * signs ~ and - take up length in the same way.
 */
const rising = {
  chords: 'Cadd9 | Am9 | Fmaj9 | G9sus | Cadd9/E | Am9 | Dm9 | G9sus G13',
  melody: `G4*2 D5*2 E5*4 | ~*2 D5 C5 B4*2 G4*2 | A4*2 E5*2 G5*4 | F5*2 E5 D5*5
    | G4*2 D5*2 E5*4 | ~ G5 A5 G5*2 E5*3 | F5*3 E5 C5*4 | D5*6 -*2`,
};
const home = {
  chords: 'Cadd9 | Em7 | Fmaj9 | Fm6 | Em7 | Am9 | Dm9 G13 | C69',
  melody: `G4*2 D5*2 E5*4 | ~*2 D5 E5 G5*2 D5*2 | A4*2 E5*2 G5*4 | ~*2 F5 D5 C5*4
    | B4*2 D5*2 G5*4 | E5*3 G5 A5*2 B5*2 | A5*3 F5 E5*4 | D5*2 C5*6`,
};
/**
 * Written between B4 and D6. Its section has octave: -1, which brings the line down to B3 to D5
 * for the horn.
 */
const above = {
  chords: 'Fmaj9 | G9 | Em7 | Am9 | Dm9 | Em7 | Fmaj9 | G9sus',
  melody: `C6*3 B5 A5*2 G5*2 | A5*3 G5 F5*2 D5*2 | G5*3 E5 D5*2 B4*2 | C5*2 E5*2 B4*4
    | F5*3 E5 F5*2 A5*2 | G5*3 E5 G5*2 B5*2 | A5*3 G5 A5*2 C6*2 | D6*4 C6*2 A5*2`,
};
/**
 * Ends on Cadd9, the chord on which the first tune begins, so the harmony does not jump when the
 * piece starts again.
 */
const pause = { chords: 'Cadd9 | Fmaj9 | Cadd9', melody: 'G4*2 D5*2 E5*4 | ~*2 D5*2 C5*4 | G4*2 D5*2 E5*4' };

export const mainTitle = definePiece({
  path: 'sound/maintitle/maintitle.mp3',
  tempo: 80,
  beats: 4,
  swing: 0.5,
  shift: 2,
  room: hallEcho,
  loops: true,
  band: {
    piano: { by: feltPiano, level: 0, place: -0.1, wet: 0.3 },
    harp: { by: feltPiano, level: -6, place: 0.2, wet: 0.35 },
    strings: { by: strings, level: -7, place: 0, wet: 0.45, rolls: 0.02 },
    horn: { by: flugelhorn, level: -1, place: 0.15, wet: 0.45 },
    bells: { by: celesta, level: -9, place: 0.3, wet: 0.5 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.08 },
    drums: { ...drummerSettings, level: -14 },
  },
  form: [
    { tune: air, comp: { harp: 'broken' }, more: 0.05 },
    { tune: rising, lead: 'piano', comp: { harp: 'broken' }, bass: 'long', inner: 'strings' },
    { tune: home, lead: 'piano', answer: 'bells', comp: { harp: 'broken', strings: 'held' }, bass: 'two', groove: 'brushes' },
    {
      tune: above,
      lead: 'horn',
      octave: -1,
      answer: 'bells',
      comp: { harp: 'rising', strings: 'held' },
      bass: 'two',
      groove: 'lift',
      more: 0.05,
    },
    {
      tune: home,
      lead: 'piano',
      second: 'horn',
      answer: 'bells',
      comp: { harp: 'broken', strings: 'held' },
      bass: 'two',
      groove: 'brushes',
    },
    { tune: pause, lead: 'piano', comp: { harp: 'held' }, bass: 'long', more: -0.08 },
  ],
});
