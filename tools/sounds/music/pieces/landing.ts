/** Music for a good landing, calm and proud: piano and strings, and a horn that climbs. */

import { feltPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { flugelhorn, strings } from '../../instruments/stringsAndWinds.ts';
import { celesta } from '../../instruments/struckBars.ts';
import { hallEcho } from '../../studio/room.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * `~*2` at the start of a bar holds the last note of the bar before: the G of bar 1 lasts 4 + 2 =
 * 6 eighths. Such a note must fit both chords, since `findClashes` checks each chord that it
 * sounds over for more than half an eighth.
 */
const arrival = {
  chords: 'Fmaj9 | G9sus | Am9 | Cadd9/E | Fmaj9 | G9sus | Cadd9 | Cadd9',
  melody: `C5*3 E5 G5*4 | ~*2 F5 E5 D5*4 | E5*3 G5 B5*4 | ~*2 A5 G5 E5*4
    | A5*3 G5 C6*4 | ~*2 D6 C6 A5*4 | G5*3 E5 D5 E5*3 | ~*4 -*4`,
};
/**
 * The last bar moves from `G9sus` to `G13` halfway, just as the melody falls from D to B. B would
 * clash with `G9sus`, so the chord change and the note have to stay together.
 */
const proud = {
  chords: 'Am9 | Fmaj9 | Cadd9 | G9sus | Am9 | Fmaj9 | Dm9 | G9sus G13',
  melody: `E6*3 D6 C6*2 B5*2 | C6*3 A5 G5*4 | E5*2 G5*2 D6*4 | C6*3 A5 D5*4
    | E6*3 D6 C6*2 E6*2 | C6*2 A5*2 G5*4 | F5*2 A5*2 C6*2 E6*2 | D6*4 B5*4`,
};
/**
 * Two bars of chords without a melody, as an introduction.
 */
const runway = { chords: 'Fmaj9 | G9sus' };
/**
 * Begins like bars 5 and 6 of `arrival`, then turns to `Fm6`, whose A flat the melody takes up:
 * `Ab5` is read as 9 - 1 + 72 = 80, before the shift.
 */
const stand = { chords: 'Fmaj9 | G9sus | Fm6 | Cadd9', melody: 'A5*3 G5 C6*4 | ~*2 D6 C6 A5*4 | Ab5*2 F5*2 D5*4 | E5*8' };

/**
 * With `octave: -1` the horn plays its tunes lower: a written E6 is 88, and sounds at 88 + 2 - 12
 * = 78. The second voice is derived from that lowered melody, so `right` plays below the horn in
 * `proud`. `arrival` may be varied from its second chorus on.
 */
export const landing = definePiece({
  path: 'sounds/landing/LANDING.mp3',
  tempo: 92,
  beats: 4,
  swing: 0.5,
  shift: 2,
  room: hallEcho,
  band: {
    piano: { by: feltPiano, level: -5, place: -0.15, wet: 0.3 },
    right: { by: feltPiano, level: 0, place: 0.05, wet: 0.32 },
    horn: { by: flugelhorn, level: 0, place: 0.1, wet: 0.42 },
    strings: { by: strings, level: -4, place: 0, wet: 0.42, rolls: 0.015 },
    bells: { by: celesta, level: -7, place: 0.3, wet: 0.5 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.1 },
    drums: { ...drummerSettings, level: -10 },
  },
  form: [
    { tune: runway, comp: { piano: 'broken', strings: 'held' }, more: 0.05 },
    { tune: arrival, lead: 'right', comp: { piano: 'broken', strings: 'held' }, bass: 'long' },
    {
      tune: arrival,
      lead: 'horn',
      octave: -1,
      answer: 'bells',
      comp: { piano: 'rising', strings: 'held' },
      bass: 'pulse',
      groove: 'lift',
      more: 0.03,
    },
    {
      tune: proud,
      lead: 'horn',
      octave: -1,
      second: 'right',
      comp: { piano: 'rising', strings: 'held' },
      bass: 'pulse',
      groove: 'lift',
      more: 0.08,
    },
    {
      tune: arrival,
      lead: 'right',
      answer: 'bells',
      inner: 'horn',
      comp: { piano: 'broken', strings: 'held' },
      bass: 'two',
      groove: 'brushes',
    },
    {
      tune: proud,
      lead: 'horn',
      octave: -1,
      second: 'right',
      comp: { piano: 'rising', strings: 'held' },
      bass: 'pulse',
      groove: 'lift',
      more: 0.1,
    },
    { tune: stand, lead: 'right', comp: { piano: 'broken', strings: 'held' }, bass: 'long' },
  ],
});
