/** Easy music for an electric piano, with a short tune that returns again and again. */

import { electricPiano } from '../../instruments/pianos.ts';
import { nylonGuitar, uprightBass } from '../../instruments/pluckedStrings.ts';
import { vibraphone } from '../../instruments/struckBars.ts';
import { cafeEcho } from '../../studio/room.ts';
import { swayBetweenSides } from '../createSoundOfPiece.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Makes 56 bars out of a short figure that opens two tunes, with a contrasting tune and a solo
 * between its returns. In the figure, E5 G5 - E5*2 D5 C5*2 fills 8 half beats as 1 + 1 + 1 + 2 + 1
 * + 2, so the rest is needed to keep the bar full. The long rests in bars 4 and 8 leave space, and
 * the section that leads with this tune names the guitar as answer.
 */
const dial = {
  chords: 'C69 | Em7 A7b9 | Dm9 | G13 | C69 | C13 | Fmaj9 | Bb13',
  melody: `E5 G5 - E5*2 D5 C5*2 | D5 B4*3 C#5*2 E5*2 | F5 A5 - F5*2 E5 D5*2 | E5*4 -*4
    | E5 G5 - E5*2 D5 C5*2 | D5 E5*3 G5*2 Bb5*2 | A5*3 G5 E5*2 C5*2 | D5*4 -*4`,
};
/**
 * Bars 1 to 3 repeat dial note for note, so the two must be changed together. The second half goes
 * home to C69 and leaves the last bar empty.
 */
const answered = {
  chords: 'C69 | Em7 A7b9 | Dm9 | G13 | Em7 A7b9 | Dm9 G13 | C69 | C69',
  melody: `E5 G5 - E5*2 D5 C5*2 | D5 B4*3 C#5*2 E5*2 | F5 A5 - F5*2 E5 D5*2 | E5*3 D5 B4*2 G4*2
    | B4 D5 G5*2 E5 C#5*3 | F5 A5 C6*2 B5 G5 E5*2 | E5*2 D5 C5*5 | -*8`,
};
/**
 * Inside this module the name hides any global window. The first three bars keep the rhythm 3 + 1
 * + 2 + 2 while their first note falls A5, Ab5, G5.
 */
const window = {
  chords: 'Fmaj9 | Fm6 | Em7 | A7b9 | D9 | D9 | Dm9 | G13',
  melody: `A5*3 C6 A5*2 G5*2 | Ab5*3 C6 Ab5*2 F5*2 | G5*3 B5 G5*2 E5*2 | C#5*2 E5*2 G5*4
    | F#5*3 E5 F#5 A5*3 | -*2 E5*2 F#5*2 A5*2 | C6*3 A5 F5*4 | E5*2 D5 B4*3 -*2`,
};
const paper = { chords: 'C69 | Em7 A7b9 | Dm9 | G13' };
/**
 * Uses the figure of dial in reverse order, bar 3 before bar 2, and then slows to a last G4 of 8
 * half beats.
 */
const evening = {
  chords: 'Dm9 G13 | Em7 A7b9 | Dm9 G13 | C69',
  melody: 'F5 A5 - F5*2 E5 D5*2 | D5 B4*3 C#5*2 E5*2 | F5*2 E5*2 D5*2 B4*2 | G4*8',
};

/**
 * Two electric pianos are needed because keys has the tune while comping plays the chords beneath
 * it. In the fifth section the guitar joins the chords, so the vibes take over its answer.
 */
export const paperDialAfternoon = definePiece({
  path: 'sounds/bgm/Paper Dial Afternoon.mp3',
  tempo: 84,
  beats: 4,
  swing: 0.59,
  shift: -2,
  room: cafeEcho,
  band: {
    keys: { by: electricPiano, level: 0, place: -0.1, wet: 0.22, effect: swayBetweenSides },
    comping: { by: electricPiano, level: -7, place: -0.2, wet: 0.2, effect: swayBetweenSides, late: 0.008 },
    vibes: { by: vibraphone, level: -1, place: 0.25, wet: 0.35 },
    guitar: { by: nylonGuitar, level: -6, place: 0.4, wet: 0.3 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.06 },
    drums: { ...drummerSettings, level: -12 },
  },
  form: [
    { tune: paper, comp: { comping: 'charleston' }, bass: 'two', more: 0.05 },
    { tune: dial, lead: 'keys', answer: 'guitar', comp: { comping: 'held' }, bass: 'two', groove: 'brushes' },
    { tune: answered, lead: 'keys', answer: 'guitar', comp: { comping: 'charleston' }, bass: 'two', groove: 'brushes' },
    { tune: window, lead: 'vibes', comp: { comping: 'charleston' }, bass: 'two', groove: 'brushes' },
    {
      tune: answered,
      lead: 'keys',
      answer: 'vibes',
      comp: { comping: 'charleston', guitar: 'held' },
      bass: 'two',
      groove: 'brushes',
    },
    { tune: dial, solo: 'vibes', comp: { comping: 'charleston' }, bass: 'walking', groove: 'swing' },
    {
      tune: answered,
      lead: 'keys',
      second: 'vibes',
      answer: 'guitar',
      comp: { comping: 'charleston' },
      bass: 'two',
      groove: 'brushes',
    },
    { tune: evening, lead: 'keys', comp: { comping: 'held' }, bass: 'long', more: -0.05 },
  ],
});
