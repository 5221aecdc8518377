/** Music with a lazy beat, for vibraphone, guitar and electric piano. */

import { electricPiano } from '../../instruments/pianos.ts';
import { nylonGuitar, uprightBass } from '../../instruments/pluckedStrings.ts';
import { vibraphone } from '../../instruments/struckBars.ts';
import { cafeEcho } from '../../studio/room.ts';
import { swayBetweenSides } from '../createSoundOfPiece.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Arranges four tunes into 56 bars, in which a main tune of 8 bars returns around a second one.
 * Bars 1, 3 and 5 of this melody begin with -*2, so the phrase enters one beat after the bar does.
 * The closing A7alt pulls towards Dm9, the chord on which the tune begins.
 */
const milk = {
  chords: 'Dm9 | G13 | Em7 | Am9 | Dm9 | G13 | Cmaj9 | A7alt',
  melody: `-*2 A4 C5 E5*2 F5*2 | E5*3 D5 B4*4 | -*2 B4 D5 G5*2 D5*2 | E5*3 C5 B4*4
    | -*2 A4 C5 E5*2 A5*2 | G5*3 E5 F5*4 | E5*3 D5 G4*4 | -*4 F5*2 C#5*2`,
};
/**
 * The first three bars share one rhythm, 2 + 2 + 1 + 3 half beats, while their first note sinks by
 * half steps, A5, Ab5, G5, along with the chords. Changing one of these bars alone would break the
 * pattern.
 */
const foam = {
  chords: 'Fmaj9 | Fm6 | Em7 | A7b9 | Dm9 | Dm9 | G9sus | G13',
  melody: `A5*2 G5*2 E5 C5*3 | Ab5*2 G5*2 F5 C5*3 | G5*2 E5*2 D5 B4*3 | -*2 C#5*2 E5*2 Bb5*2
    | A5*4 F5*2 E5*2 | C5*6 -*2 | -*2 A4*2 C5*2 D5*2 | F5*2 E5*2 B4*4`,
};
const steam = { chords: 'Dm9 | G13 | Cmaj9 | A7alt' };
/**
 * Begins with the first two bars of milk, but then goes through Fm6 to C69. It so comes to rest,
 * where milk would lead on.
 */
const empty = { chords: 'Dm9 | G13 | Fm6 | C69', melody: '-*2 A4 C5 E5*2 F5*2 | E5*3 D5 B4*4 | C5*2 D5*2 F5*4 | E5*8' };

/**
 * Here late has two meanings: a number in the band belongs to a player, while 'late' in comp names
 * a pattern of accompaniment. The keys use both. The first section with foam has its own
 * accompaniment, bass and groove, and the second one goes back to those of milk.
 */
export const moonlitLatte = definePiece({
  path: 'sounds/bgm/Moonlit Latte.mp3',
  tempo: 78,
  beats: 4,
  swing: 0.57,
  shift: -3,
  room: cafeEcho,
  band: {
    keys: { by: electricPiano, level: -4, place: -0.15, wet: 0.22, effect: swayBetweenSides, late: 0.012, rolls: 0.01 },
    vibes: { by: vibraphone, level: 0, place: 0.15, wet: 0.35 },
    guitar: { by: nylonGuitar, level: -1, place: 0.3, wet: 0.28 },
    bass: { by: uprightBass, level: -3, place: 0, wet: 0.05 },
    drums: { ...drummerSettings, level: -10 },
  },
  form: [
    { tune: steam, comp: { keys: 'late' }, more: 0.05 },
    { tune: milk, lead: 'vibes', comp: { keys: 'late' }, bass: 'pulse', groove: 'lazy' },
    { tune: milk, lead: 'guitar', answer: 'vibes', comp: { keys: 'late' }, bass: 'pulse', groove: 'lazy' },
    { tune: foam, lead: 'guitar', comp: { keys: 'quarters' }, bass: 'two', groove: 'brushes' },
    { tune: milk, solo: 'vibes', comp: { keys: 'late' }, bass: 'pulse', groove: 'lazy' },
    { tune: foam, lead: 'vibes', second: 'guitar', comp: { keys: 'late' }, bass: 'pulse', groove: 'lazy' },
    { tune: milk, lead: 'vibes', second: 'guitar', comp: { keys: 'late' }, bass: 'pulse', groove: 'lazy', more: 0.03 },
    { tune: empty, lead: 'vibes', comp: { keys: 'held' }, bass: 'long', more: -0.05 },
  ],
});
