/** A slow waltz for a felt piano, late in the evening. */

import { feltPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { strings } from '../../instruments/stringsAndWinds.ts';
import { vibraphone } from '../../instruments/struckBars.ts';
import { cafeEcho } from '../../studio/room.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Builds a piece of 73 bars from four tunes: four bars of chords, the main tune twice, a
 * contrasting tune, the main tune again and a short ending. With 3 beats, the lengths in a melody
 * bar add up to 6 half beats, as in G4*2 E5*3 D5. The form gives the parts to players by their
 * band keys, and the main tune gains players as it returns.
 */
const cup = {
  chords: 'Cmaj9 | Am9 | Dm9 | G13 | Em7 | A7b9 | Dm9 | G13 | Cmaj9 | Gm9 C13 | Fmaj9 | Bb13 | Em7 | A7b9 | Dm9 G13 | C69',
  melody: `G4*2 E5*3 D5 | C5*4 B4*2 | A4*2 F5*3 E5 | D5*4 B4*2 | B4*2 G5*3 E5 | G5*2 E5*2 C#5*2 | D5*2 F5*2 A5*2 | G5*3 E5 D5*2
    | G4*2 E5*3 D5 | D5*3 E5*3 | A5*4 G5*2 | G5*3 F5*3 | E5*3 D5*3 | C#5*2 E5*2 Bb4*2 | A4*2 F5 E5*3 | D5*2 C5*4`,
};
/**
 * The melody follows the changes of the chords: Ab5 sounds over Fm6, and F#5 over the first D9. A
 * changed chord therefore needs a look at the melody of the same bar.
 */
const moon = {
  chords: 'Fmaj9 | Bb13 | Em7 | A7b9 | Dm9 | G13 | Cmaj9 | C13 | Fmaj9 | Fm6 | Em7 | Am9 | D9 | D9 | Dm9 | G13',
  melody: `C6*4 A5*2 | C6*2 G5*4 | B5*4 G5*2 | Bb5*3 G5*3 | A5*4 F5*2 | E5*2 F5*2 A5*2 | G5*4 E5*2 | D5*2 E5*2 G5*2
    | A5*4 C6*2 | Ab5*4 C6*2 | G5*4 B5*2 | C6*2 B5*2 E5*2 | F#5*3 E5*3 | A5*2 C6*2 E6*2 | C6*3 A5*3 | E5*3 B4*3`,
};
/**
 * The first four chords of cup without a melody, so that the accompaniment can open the piece
 * before the lead enters.
 */
const sip = { chords: 'Cmaj9 | Am9 | Dm9 | G13' };
/**
 * Takes bars 3 and 4 of cup first and its opening bar after them, then comes to rest on E5 for all
 * 6 half beats.
 */
const last = { chords: 'Dm9 | G13 | Cmaj9 | Fm6 | C69', melody: 'A4*2 F5*3 E5 | D5*4 B4*2 | G4*2 E5*3 D5 | C5*4 D5*2 | E5*6' };

/**
 * Both piano and left are felt pianos, kept as two players so that melody and accompaniment have
 * their own level and place. The drums are in the band, but the first two sections and the last
 * one name no groove.
 */
export const moonlightInACup = definePiece({
  path: 'sounds/bgm/Moonlight in a Cup.mp3',
  tempo: 98,
  beats: 3,
  swing: 0.54,
  shift: 0,
  room: cafeEcho,
  band: {
    piano: { by: feltPiano, level: 0, place: -0.05, wet: 0.28, late: 0.01 },
    left: { by: feltPiano, level: -7, place: -0.15, wet: 0.28, rolls: 0.014 },
    vibes: { by: vibraphone, level: -2, place: 0.3, wet: 0.4 },
    strings: { by: strings, level: -9, place: 0.1, wet: 0.5 },
    bass: { by: uprightBass, level: -4, place: 0.05, wet: 0.08 },
    drums: { ...drummerSettings, level: -13 },
  },
  form: [
    { tune: sip, comp: { left: 'brokenWaltz' }, more: 0.05 },
    { tune: cup, lead: 'piano', comp: { left: 'waltzHeld' }, bass: 'waltz' },
    { tune: cup, lead: 'piano', answer: 'vibes', comp: { left: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    { tune: moon, lead: 'vibes', inner: 'strings', comp: { left: 'waltz' }, bass: 'waltz', groove: 'waltz' },
    {
      tune: cup,
      lead: 'piano',
      second: 'vibes',
      inner: 'strings',
      comp: { left: 'waltz' },
      bass: 'waltz',
      groove: 'waltz',
      more: 0.04,
    },
    { tune: last, lead: 'piano', comp: { left: 'waltzHeld' }, bass: 'long', more: -0.05 },
  ],
});
