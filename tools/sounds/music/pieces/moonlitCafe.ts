/** A relaxed jazz waltz for guitar and vibraphone. */

import { electricPiano } from '../../instruments/pianos.ts';
import { nylonGuitar, uprightBass } from '../../instruments/pluckedStrings.ts';
import { vibraphone } from '../../instruments/struckBars.ts';
import { cafeEcho } from '../../studio/room.ts';
import { swayBetweenSides } from '../createSoundOfPiece.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Forms a waltz of 107 bars by letting two tunes of 16 bars take turns between a short opening and
 * a closing. Chords and melody have the same number of bars, and the lengths in a melody bar add
 * up to 6 half beats. In bars 13 and 14 two chords share a bar, and the melody also divides in the
 * middle, 3 + 3. The last bar has no melody note, over a G9sus that leads back to C.
 */
const table = {
  chords:
    'Cmaj9 | Cmaj9 | Fmaj9 | Fmaj9 | Em7 | A7b9 | Dm9 | G13 | Cmaj9 | Cmaj9 | Fmaj9 | Bb13 | Em7 A7b9 | Dm9 G13 | C69 | G9sus',
  melody: `E5*3 G5*3 | B5*4 A5*2 | G5*3 E5*3 | C5*6 | D5*3 G5*3 | Bb5*4 A5*2 | F5*3 A5*3 | E5*4 F5*2
    | E5*3 G5*3 | B5*4 C6*2 | A5*3 G5*3 | F5*3 D5*3 | G5*3 C#5*3 | F5*3 B4*3 | D5 C5*5 | -*6`,
};
/**
 * Starts away from the home chord, on Dm9, and ends with G9sus and G13. These lead into the Cmaj9
 * of table, which follows this tune both times in the form.
 */
const guests = {
  chords: 'Dm9 | G13 | Cmaj9 | Am9 | Dm9 | G13 | Cmaj9 | C13 | Fmaj9 | Fm6 | Em7 | A7b9 | D9 | Dm9 | G9sus | G13',
  melody: `A5*2 C6*2 E6*2 | D6*4 B5*2 | G5*2 B5*2 D6*2 | C6*6 | F5*2 A5*2 C6*2 | B5*4 A5*2 | G5*3 E5*3 | Bb5*3 A5*3
    | A5*2 G5*2 C6*2 | Ab5*4 F5*2 | G5*2 D5*2 B5*2 | G5*4 E5*2 | F#5*3 A5*3 | F5*3 A5*3 | C6*3 A5*3 | B5*3 -*3`,
};
const cups = { chords: 'Cmaj9 | Cmaj9 | Fmaj9 | G9sus' };
/**
 * Plays bars 13 and 14 of table twice before it lets the music settle on C69. If those bars change
 * in table, these four should be changed with them.
 */
const closing = {
  chords: 'Em7 A7b9 | Dm9 G13 | Em7 A7b9 | Dm9 G13 | Cmaj9 | Fm6 | C69',
  melody: 'G5*3 C#5*3 | F5*3 B4*3 | G5*3 C#5*3 | F5*3 B4*3 | E5*3 G5*3 | Ab5*4 F5*2 | E5*6',
};

/**
 * The word waltz stands in three separate fields, for the accompaniment, the bass and the drums,
 * so one can be changed without the others. The fifth section has solo in place of lead, but still
 * takes its chords from table.
 */
export const moonlitCafe = definePiece({
  path: 'sounds/bgm/BGM_02_Moonlit Café.mp3',
  tempo: 132,
  beats: 3,
  swing: 0.6,
  shift: -7,
  room: cafeEcho,
  band: {
    guitar: { by: nylonGuitar, level: 0, place: 0.1, wet: 0.25 },
    keys: { by: electricPiano, level: -6, place: -0.3, wet: 0.2, effect: swayBetweenSides },
    vibes: { by: vibraphone, level: -1, place: 0.35, wet: 0.35 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.06 },
    drums: { ...drummerSettings, level: -12 },
  },
  form: [
    { tune: cups, comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz', more: 0.05 },
    { tune: table, lead: 'guitar', comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    { tune: table, lead: 'guitar', answer: 'vibes', comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    { tune: guests, lead: 'vibes', comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    { tune: table, solo: 'guitar', comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    { tune: guests, lead: 'vibes', second: 'guitar', comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    { tune: table, lead: 'guitar', second: 'vibes', comp: { keys: 'waltz' }, bass: 'waltz', groove: 'waltz', more: 0.03 },
    { tune: closing, lead: 'guitar', comp: { keys: 'waltzHeld' }, bass: 'waltz', groove: 'waltz', more: -0.04 },
  ],
});
