/** Slow jazz for a clarinet, as in the lobby of a hotel. */

import { electricPiano } from '../../instruments/pianos.ts';
import { uprightBass } from '../../instruments/pluckedStrings.ts';
import { clarinet } from '../../instruments/stringsAndWinds.ts';
import { vibraphone } from '../../instruments/struckBars.ts';
import { lobbyEcho } from '../../studio/room.ts';
import { swayBetweenSides } from '../createSoundOfPiece.ts';
import { definePiece, drummerSettings } from '../piece.ts';

/**
 * Puts together 48 bars from two tunes that share six bars, a contrasting tune, a short opening
 * and an ending. The chords move by half steps: C, C#, D on the way up, and E, Eb, D on the way
 * down, so the diminished chords are links that cannot be swapped freely. The final G7alt stays
 * open and leads to the Cmaj9 of glow, which follows this tune both times.
 */
const velvet = {
  chords: 'Cmaj9 | C#dim7 | Dm9 | G13 | Em7 | Ebdim7 | Dm9 | G7alt',
  melody: `- G4 B4 D5 E5*4 | ~*2 G5 E5 C#5*4 | - A4 C5 E5 F5*4 | ~*2 E5 D5 B4*4
    | - B4 D5 G5 B5*4 | A5*3 F#5 C5*4 | F5*3 E5 C5 A4*3 | Bb4*2 B4*2 Eb5*4`,
};
/**
 * Differs from velvet only in its last two bars, where Dm9 and G13 share one bar so that C69 can
 * close the tune. Edit the first six bars in both.
 */
const glow = {
  chords: 'Cmaj9 | C#dim7 | Dm9 | G13 | Em7 | Ebdim7 | Dm9 G13 | C69',
  melody: `- G4 B4 D5 E5*4 | ~*2 G5 E5 C#5*4 | - A4 C5 E5 F5*4 | ~*2 E5 D5 B4*4
    | - B4 D5 G5 B5*4 | A5*3 F#5 C5*4 | F5*2 E5*2 B4*2 D5*2 | E5*6 -*2`,
};
/**
 * F#5 belongs to D9, and the melody returns to F5 when the chord becomes Dm9. The closing G13
 * leads back to the Cmaj9 of velvet.
 */
const stairs = {
  chords: 'Fmaj9 | Bb13 | Cmaj9 | Am9 | D9 | D9 | Dm9 | G13',
  melody: `A5*3 G5 E5 C5*3 | D5*3 F5 G5*4 | E5*3 D5 B4 G4*3 | C5*3 E5 B5*4
    | A5*3 F#5 E5*4 | -*2 C5*2 E5*2 F#5*2 | F5*3 E5 A4*4 | -*2 B4*2 D5*2 E5*2`,
};
const door = { chords: 'Dm9 | G13 | Cmaj9 | A7alt' };
/**
 * Takes bars 3 and 4 of velvet, then its first bar with C5 in place of the long E5, which is saved
 * for the last bar.
 */
const lights = { chords: 'Dm9 | G13 | Cmaj9 Fm6 | C69', melody: '- A4 C5 E5 F5*4 | ~*2 E5 D5 B4*4 | - G4 B4 D5 C5*4 | E5*8' };

/**
 * The solo section changes bass and groove together, to walking and swing, and the next one
 * returns to two and brushes. The opening has a bass but no groove, so the drums have no pattern
 * there.
 */
export const velvetLobbyGlow = definePiece({
  path: 'sounds/bgm/Velvet Lobby Glow.mp3',
  tempo: 72,
  beats: 4,
  swing: 0.64,
  shift: -4,
  room: lobbyEcho,
  band: {
    clarinet: { by: clarinet, level: 0, place: 0.1, wet: 0.32, late: 0.015 },
    keys: { by: electricPiano, level: -6, place: -0.25, wet: 0.22, effect: swayBetweenSides, rolls: 0.012 },
    vibes: { by: vibraphone, level: -2, place: 0.35, wet: 0.35 },
    bass: { by: uprightBass, level: -4, place: 0, wet: 0.07 },
    drums: { ...drummerSettings, level: -12 },
  },
  form: [
    { tune: door, comp: { keys: 'late' }, bass: 'two', more: 0.05 },
    { tune: velvet, lead: 'clarinet', comp: { keys: 'held' }, bass: 'two', groove: 'brushes' },
    { tune: glow, lead: 'clarinet', answer: 'vibes', comp: { keys: 'charleston' }, bass: 'two', groove: 'brushes' },
    { tune: stairs, lead: 'vibes', comp: { keys: 'late' }, bass: 'two', groove: 'brushes' },
    { tune: velvet, solo: 'vibes', comp: { keys: 'charleston' }, bass: 'walking', groove: 'swing' },
    { tune: glow, lead: 'clarinet', second: 'vibes', comp: { keys: 'charleston' }, bass: 'two', groove: 'brushes', more: 0.03 },
    { tune: lights, lead: 'clarinet', comp: { keys: 'held' }, bass: 'long', more: -0.05 },
  ],
});
