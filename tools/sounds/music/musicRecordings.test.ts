/*
 * Arranges each piece in full and expects no clashes; a failure shows the bar, pitch and chord of
 * each one.
 */
import { expect, test } from 'vitest';
import { pieces } from './musicRecordings.ts';
import { arrangePieceIntoScore, findClashes } from './piece.ts';

test.each(pieces.map((piece) => [piece.path, piece] as const))(
  'no note of the melody clashes with its chord, except passing notes (piece: %s)',
  (_, piece) => {
    expect(findClashes(arrangePieceIntoScore(piece))).toEqual([]);
  },
);
