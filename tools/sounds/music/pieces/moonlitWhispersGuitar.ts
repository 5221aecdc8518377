/** Quiet music in minor: a guitar that never stops, and a flute above it. */
import { feltPiano } from '../../instruments/pianos.ts';
import { nylonGuitar, uprightBass } from '../../instruments/pluckedStrings.ts';
import { flute, strings } from '../../instruments/stringsAndWinds.ts';
import { lobbyEcho } from '../../studio/room.ts';
import { definePiece } from '../piece.ts';

/**
 * Joins five tunes into 46 bars, with the guitar as accompaniment in every section and the lead
 * passing in turn between flute and piano. This tune stops on E7b9 with G#4, which asks for A
 * minor. The form follows it both times with reply, which gives that answer. There are no drums in
 * the band, and no section has a groove.
 */
const whisper = {
  chords: 'Am9 | Fmaj9 | Cadd9 | G9sus | Dm9 | Am9 | Fmaj9 | E7b9',
  melody: `E5*3 C5 B4*4 | C5*3 E5 G5*4 | G5*3 E5 D5*4 | D5*2 C5*2 A4*4
    | F5*3 E5 A5*4 | G5*3 E5 C5*4 | A4*2 C5*2 E5*4 | D5*3 B4 G#4*4`,
};
/**
 * The melody is that of whisper for five bars. Bar 6 then brings E7b9 two bars sooner, which
 * leaves room for two bars of Am9 at the end.
 */
const reply = {
  chords: 'Am9 | Fmaj9 | Cadd9 | G9sus | Dm9 | E7b9 | Am9 | Am9',
  melody: `E5*3 C5 B4*4 | C5*3 E5 G5*4 | G5*3 E5 D5*4 | D5*2 C5*2 A4*4
    | F5*3 E5 A5*4 | G#5*3 F5 D5*4 | C5*3 B4 E5*4 | ~*4 -*4`,
};
/**
 * Turns to the major chords for most of its length. The E7b9 in the last bar prepares the Am9 with
 * which whisper returns.
 */
const clearing = {
  chords: 'Fmaj9 | G13 | Em7 | Am9 | Fmaj9 | G13 | C69 | E7b9',
  melody: `A5*3 G5 C6*4 | B5*3 A5 E5*4 | G5*3 D5 B4*4 | C5*2 E5*2 B5*4
    | A5*3 E5 G5*4 | F5*3 E5 B4*4 | D5*3 E5 G5*4 | F5*3 D5 B4*4`,
};
const night = { chords: 'Am9 | Fmaj9' };
/**
 * Bars 1 and 2 are bars 5 and 6 of reply, but Fmaj9 comes where reply has Am9. That puts off the
 * home chord by one bar.
 */
const gone = { chords: 'Dm9 | E7b9 | Fmaj9 | Am9', melody: 'F5*3 E5 A5*4 | G#5*3 F5 D5*4 | E5*3 C5 A4*4 | B4*8' };

/**
 * The strings alternate between inner and held chords in comp, and are not given both in one
 * section.
 */
export const moonlitWhispersGuitar = definePiece({
  path: 'sounds/bgm/BGM_03_Moonlit Whispers (1).mp3',
  tempo: 70,
  beats: 4,
  swing: 0.5,
  shift: 0,
  room: lobbyEcho,
  band: {
    guitar: { by: nylonGuitar, level: -4, place: -0.2, wet: 0.28 },
    flute: { by: flute, level: 0, place: 0.12, wet: 0.5, late: 0.01 },
    piano: { by: feltPiano, level: -1, place: 0.2, wet: 0.35 },
    strings: { by: strings, level: -8, place: 0, wet: 0.5 },
    bass: { by: uprightBass, level: -5, place: 0, wet: 0.08 },
  },
  form: [
    { tune: night, comp: { guitar: 'broken' }, more: 0.05 },
    { tune: whisper, lead: 'flute', comp: { guitar: 'broken' }, bass: 'long' },
    { tune: reply, lead: 'piano', inner: 'strings', comp: { guitar: 'rising' }, bass: 'long' },
    { tune: clearing, lead: 'flute', answer: 'piano', comp: { guitar: 'broken', strings: 'held' }, bass: 'two' },
    { tune: whisper, lead: 'piano', answer: 'flute', inner: 'strings', comp: { guitar: 'rising' }, bass: 'two' },
    { tune: reply, lead: 'flute', second: 'piano', comp: { guitar: 'broken', strings: 'held' }, bass: 'two', more: 0.03 },
    { tune: gone, lead: 'piano', comp: { guitar: 'broken' }, bass: 'long', more: -0.06 },
  ],
});
