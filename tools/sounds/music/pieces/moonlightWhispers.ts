/** Slow music for a felt piano, which a few strings join later. */

import { feltPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { strings } from '../../instruments/stringsAndWinds.ts';
import { celesta } from '../../instruments/struckBars.ts';
import { lobbyEcho } from '../../studio/room.ts';
import { definePiece } from '../piece.ts';

/**
 * Sets out 46 bars in which two related tunes are heard twice, with another between them, framed
 * by two bars of chords and a short farewell. The names after the slashes are bass notes, so the
 * bass steps down C, B, A, G, F through the first five bars. Sections refer to players by their
 * band keys. There are no drums in this band, and so no section asks for a groove.
 */
const alone = {
  chords: 'Cadd9 | Em7/B | Am9 | Am9/G | Fmaj9 | Em7 | Dm9 | G9sus',
  melody: `E5*4 G5*2 D5*2 | ~*4 B4*2 G4*2 | C5*4 E5*2 B4*2 | ~*4 A4*2 G4*2
    | A4*2 C5*2 G5*4 | ~*2 E5*2 D5*4 | F5*3 E5 C5*4 | D5*6 -*2`,
};
/**
 * Shares its first five bars with alone, in chords and melody alike. From bar 6 it turns to Fm6
 * instead of Em7. A change to the common bars has to be made in both tunes.
 */
const heard = {
  chords: 'Cadd9 | Em7/B | Am9 | Am9/G | Fmaj9 | Fm6 | C69/G | G9sus',
  melody: `E5*4 G5*2 D5*2 | ~*4 B4*2 G4*2 | C5*4 E5*2 B4*2 | ~*4 A4*2 G4*2
    | A4*2 C5*2 G5*4 | F5*3 D5 C5*4 | E5*3 D5 G4*4 | A4*2 C5*2 D5*4`,
};
const farther = {
  chords: 'Am9 | Em7 | Fmaj9 | Cadd9/E | Dm9 | Am9 | Bbmaj7#11 | G9sus',
  melody: `E5*2 A5*2 B5*4 | G5*4 D5*4 | C5*2 A5*2 G5*4 | E5*4 D5*4
    | F5*2 A5*2 C6*4 | B5*3 G5 E5*4 | D5*2 F5*2 A5*4 | G5*3 F5 D5*4`,
};
const first = { chords: 'Cadd9 | Fmaj9' };
/**
 * Bars 1 and 2 are bars 5 and 6 of heard, and bar 3 is the opening bar of alone. The last bar
 * holds E5 for its full 8 half beats.
 */
const goodNight = { chords: 'Fmaj9 | Fm6 | Cadd9 | Cadd9', melody: 'A4*2 C5*2 G5*4 | F5*3 D5 C5*4 | E5*4 G5*2 D5*2 | E5*8' };

/**
 * The strings have one task at a time: inner in the sections with heard and alone, or held chords
 * in comp, but not both in one section. The bass is left out of the first two sections and the
 * last.
 */
export const moonlightWhispers = definePiece({
  path: 'sounds/bgm/BGM_01_Moonlight Whispers.mp3',
  tempo: 66,
  beats: 4,
  swing: 0.5,
  shift: 3,
  room: lobbyEcho,
  band: {
    piano: { by: feltPiano, level: 0, place: 0.05, wet: 0.32 },
    left: { by: feltPiano, level: -6, place: -0.1, wet: 0.32, rolls: 0.02 },
    strings: { by: strings, level: -7, place: 0, wet: 0.5, rolls: 0.03 },
    bells: { by: celesta, level: -9, place: 0.3, wet: 0.5 },
    bass: { by: uprightBass, level: -7, place: 0, wet: 0.1 },
  },
  form: [
    { tune: first, comp: { left: 'broken' }, more: 0.05 },
    { tune: alone, lead: 'piano', comp: { left: 'broken' }, more: -0.02 },
    { tune: heard, lead: 'piano', inner: 'strings', comp: { left: 'broken' }, bass: 'long' },
    { tune: farther, lead: 'piano', comp: { left: 'rising', strings: 'held' }, bass: 'long', more: 0.05 },
    { tune: alone, lead: 'piano', answer: 'bells', inner: 'strings', comp: { left: 'broken' }, bass: 'long' },
    { tune: heard, lead: 'piano', answer: 'bells', comp: { left: 'broken', strings: 'held' }, bass: 'long', more: 0.02 },
    { tune: goodNight, lead: 'piano', comp: { left: 'broken' }, more: -0.07 },
  ],
});
