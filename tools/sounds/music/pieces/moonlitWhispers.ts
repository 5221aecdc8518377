/** A ballad for a soft horn, with a middle part in another key. */
import { feltPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { flugelhorn, strings } from '../../instruments/stringsAndWinds.ts';
import { lobbyEcho } from '../../studio/room.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Lays out 48 bars: an opening of chords, two tunes that begin alike, a middle part around E flat,
 * both tunes again and a short ending. The two tunes share their first four bars, so a change
 * there belongs in both. This one ends openly on G9sus and G13, while near closes on C69. The form
 * picks players by their band keys.
 */
const low = {
  chords: 'Fmaj9 | Em7 A7b9 | Dm9 | Db9 | Cmaj9 | Am9 | D9 | G9sus G13',
  melody: `-*2 C5 E5 A5*4 | G5*3 E5 C#5*2 E5*2 | -*2 A4 C5 F5*4 | Eb5*3 F5 Ab5*4
    | G5*3 E5 D5*4 | -*2 C5 E5 B5*4 | A5*3 F#5 E5*4 | D5*4 B4*4`,
};
/**
 * The last bar is a rest of 8 half beats. Both sections with this tune name right as the answer.
 */
const near = {
  chords: 'Fmaj9 | Em7 A7b9 | Dm9 | Db9 | Em7 A7b9 | Dm9 G13 | C69 | C69',
  melody: `-*2 C5 E5 A5*4 | G5*3 E5 C#5*2 E5*2 | -*2 A4 C5 F5*4 | Eb5*3 F5 Ab5*4
    | G5*2 D5*2 C#5*2 Bb4*2 | A4*2 F5*2 E5*2 B4*2 | D5*2 G4*6 | -*8`,
};
/**
 * The C13 at the end is the way back: it leads to Fmaj9, the first chord of low, which comes next
 * in the form. Without it the return from the other key would be abrupt.
 */
const elsewhere = {
  chords: 'Abmaj9 | Fm9 | Bb13 | Ebmaj9 | Am7b5 | D7b9 | Gm9 | C13',
  melody: `C5*2 Eb5*2 G5*4 | F5*3 Eb5 C5*4 | D5*2 F5*2 G5*4 | F5*3 D5 Bb4*4
    | C5*2 Eb5*2 G5*4 | F#5*3 Eb5 C5*4 | Bb4*2 D5*2 A5*4 | A5*3 G5 E5*4`,
};
const hush = { chords: 'Fmaj9 | Fm6 | Em7 | A7b9' };
/**
 * Opens like low, then lowers A5 to Ab5 as Fmaj9 turns into Fm6, and ends on a whole bar of E5.
 */
const lamp = { chords: 'Fmaj9 | Fm6 | Cmaj9 | C69', melody: '-*2 C5 E5 A5*4 | Ab5*3 G5 F5*4 | E5*2 D5*2 G4*4 | E5*8' };

/**
 * Two players share the felt piano: piano has the chords, and right has melodies, answers and the
 * solo. Strings appear only as inner, in elsewhere and in the second near.
 */
export const moonlitWhispers = definePiece({
  path: 'sounds/bgm/Moonlit Whispers.mp3',
  tempo: 74,
  beats: 4,
  swing: 0.6,
  shift: -5,
  room: lobbyEcho,
  band: {
    horn: { by: flugelhorn, level: 0, place: 0.08, wet: 0.38, late: 0.015 },
    piano: { by: feltPiano, level: -5, place: -0.2, wet: 0.28, rolls: 0.016 },
    right: { by: feltPiano, level: -1, place: 0, wet: 0.3 },
    strings: { by: strings, level: -9, place: 0.1, wet: 0.5 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.08 },
    drums: { ...drummerSettings, level: -13 },
  },
  form: [
    { tune: hush, comp: { piano: 'held' }, bass: 'long', more: 0.05 },
    { tune: low, lead: 'horn', comp: { piano: 'held' }, bass: 'two', groove: 'brushes' },
    { tune: near, lead: 'horn', answer: 'right', comp: { piano: 'late' }, bass: 'two', groove: 'brushes' },
    { tune: elsewhere, lead: 'right', inner: 'strings', comp: { piano: 'held' }, bass: 'two', groove: 'brushes' },
    { tune: low, solo: 'right', comp: { piano: 'late' }, bass: 'two', groove: 'brushes' },
    {
      tune: near,
      lead: 'horn',
      answer: 'right',
      inner: 'strings',
      comp: { piano: 'late' },
      bass: 'two',
      groove: 'brushes',
      more: 0.03,
    },
    { tune: lamp, lead: 'horn', comp: { piano: 'held' }, bass: 'long', more: -0.05 },
  ],
});
