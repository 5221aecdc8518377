/** All music of the game. */
import type { Recording } from '../recordingDefinition.ts';
import { createSoundOfPiece } from './createSoundOfPiece.ts';
import type { Piece } from './piece.ts';
import { cloudlinesDeparting } from './pieces/cloudlinesDeparting.ts';
import { landing } from './pieces/landing.ts';
import { mainTitle } from './pieces/mainTitle.ts';
import { moonlightInACup } from './pieces/moonlightInACup.ts';
import { moonlightWhispers } from './pieces/moonlightWhispers.ts';
import { moonlitCafe } from './pieces/moonlitCafe.ts';
import { moonlitLatte } from './pieces/moonlitLatte.ts';
import { moonlitWhispers } from './pieces/moonlitWhispers.ts';
import { moonlitWhispersGuitar } from './pieces/moonlitWhispersGuitar.ts';
import { paperDialAfternoon } from './pieces/paperDialAfternoon.ts';
import { ruaDoCafe } from './pieces/ruaDoCafe.ts';
import { skywaysOfLight } from './pieces/skywaysOfLight.ts';
import { velvetLobbyGlow } from './pieces/velvetLobbyGlow.ts';

/**
 * A piece has to be listed here to become a recording and to be checked for clashes. The order
 * doesn't change how a piece sounds, since each one seeds its own random numbers from its path.
 * Changing a path can therefore change the improvised notes, too.
 */
export const pieces: readonly Piece[] = [
  mainTitle,
  moonlightInACup,
  paperDialAfternoon,
  ruaDoCafe,
  velvetLobbyGlow,
  moonlitWhispersGuitar,
  moonlitCafe,
  moonlightWhispers,
  moonlitLatte,
  moonlitWhispers,
  landing,
  skywaysOfLight,
  cloudlinesDeparting,
];

/**
 * Every piece gets the same loudness and thrift, so pieces differ here in their path and sound
 * alone.
 */
export const musicRecordings: readonly Recording[] = pieces.map((piece) => ({
  path: piece.path,
  loudness: ['whole', -18],
  thrift: 4,
  // A function, so that loading this list doesn't yet create any sound; that work starts when
  // `make` is called.
  make: () => createSoundOfPiece(piece),
}));
