/** A bossa nova in minor for a nylon guitar and a flute. */
import { electricPiano } from '../../instruments/pianos.ts';
import { nylonGuitar, uprightBass } from '../../instruments/pluckedStrings.ts';
import { flute } from '../../instruments/stringsAndWinds.ts';
import { cafeEcho } from '../../studio/room.ts';
import { swayBetweenSides } from '../createSoundOfPiece.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Gives 74 bars to a main tune of 16 bars, heard three times, and to a brighter one between its
 * first two hearings. Many bars of the melody start with a single -, which makes the first note
 * enter half a beat late: - E5*2 C5 E5*3 D5 is 1 + 2 + 1 + 3 + 1 = 8. Without that sign the bar
 * would be one half beat short. Sections name players by their band keys.
 */
const corner = {
  chords: 'Am9 | Am9 | Bm7b5 | E7b9 | Am9 | Am9 | Gm9 | C13 | Fmaj9 | Fmaj9 | Bm7b5 | E7b9 | Am9 | F9 | Bm7b5 E7b9 | Am6',
  melody: `- E5*2 C5 E5*3 D5 | C5*3 B4*5 | - D5*2 B4 D5*3 C5 | B4*3 G#4*5 | - E5*2 C5 E5*3 G5 | E5*3 C5 B4*4 | - D5*2 Bb4 D5*3 F5 | E5*3 D5 A5*4
    | G5*3 E5*5 | - C5*2 E5 G5*2 A5*2 | A5*3 F5*5 | - D5*2 F5 E5*2 D5*2 | C5*3 E5*5 | - C5*2 Eb5 G5*4 | F5*3 D5 G#4*2 B4*2 | A4*6 -*2`,
};
/**
 * Many bars are divided 3 + 2 + 3, which sets the notes against the four even beats. The last bar
 * has E7alt with G#4 and so leads into the Am9 of corner, the next tune in the form.
 */
const sun = {
  chords: 'Dm9 | G13 | Cmaj9 | Cmaj9 | Dm9 | G13 | Em7 | A7b9 | Dm9 | G13 | Cmaj9 | Fmaj9 | Bm7b5 | E7b9 | Am9 | E7alt',
  melody: `F5*3 E5*2 F5*3 | E5*6 D5*2 | E5*3 D5*2 E5*3 | B4*6 -*2 | F5*3 E5*2 A5*3 | G5*3 E5*5 | G5*3 D5*5 | - C#5*2 E5 G5*2 Bb5*2
    | A5*3 F5*2 C6*3 | B5*3 A5 E5*4 | G5*3 E5*2 B5*3 | A5*3 G5 E5*4 | F5*3 D5*2 A5*3 | G#5*3 F5 D5*4 | C5*3 B4*5 | -*2 D5*2 C5*2 G#4*2`,
};
const street = { chords: 'Am9 | D13 | Am9 | D13' };
/**
 * Plays the first two bars of corner twice, with D13 in place of the second Am9, as in street. Bar
 * 5 is bar 15 of corner, where G#4 falls exactly in the middle of the bar.
 */
const leaving = {
  chords: 'Am9 | D13 | Am9 | D13 | Bm7b5 E7b9 | Am6',
  melody: '- E5*2 C5 E5*3 D5 | C5*3 B4*5 | - E5*2 C5 E5*3 D5 | C5*3 B4*5 | F5*3 D5 G#4*2 B4*2 | E5*8',
};

/**
 * The player called melody is a second nylon guitar and has nothing to do with the melody field of
 * a tune. It leads or solos, while guitar keeps the bossa pattern throughout. The first section
 * has a groove but no bass, so the bass enters with corner.
 */
export const ruaDoCafe = definePiece({
  path: 'sounds/bgm/Rua do Café.mp3',
  tempo: 122,
  beats: 4,
  swing: 0.5,
  shift: -2,
  room: cafeEcho,
  band: {
    guitar: { by: nylonGuitar, level: -5, place: -0.25, wet: 0.2, rolls: 0.006 },
    melody: { by: nylonGuitar, level: 0, place: 0.1, wet: 0.3 },
    flute: { by: flute, level: -1, place: 0.2, wet: 0.42 },
    keys: { by: electricPiano, level: -9, place: 0.35, wet: 0.3, effect: swayBetweenSides },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.06 },
    drums: { ...drummerSettings, level: -13 },
  },
  form: [
    { tune: street, comp: { guitar: 'bossa' }, groove: 'bossa', more: 0.05 },
    { tune: corner, lead: 'melody', comp: { guitar: 'bossa' }, bass: 'bossa', groove: 'bossa' },
    { tune: sun, lead: 'flute', comp: { guitar: 'bossa', keys: 'held' }, bass: 'bossa', groove: 'bossa' },
    { tune: corner, solo: 'melody', comp: { guitar: 'bossa', keys: 'held' }, bass: 'bossa', groove: 'bossa' },
    { tune: corner, lead: 'flute', second: 'melody', comp: { guitar: 'bossa' }, bass: 'bossa', groove: 'bossa', more: 0.03 },
    { tune: leaving, lead: 'melody', comp: { guitar: 'bossa' }, bass: 'bossa', groove: 'bossa', more: -0.04 },
  ],
});
