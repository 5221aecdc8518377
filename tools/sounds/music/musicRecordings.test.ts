import { expect, test } from 'vitest';
import { pieces } from './musicRecordings.ts';
import { arrangePieceIntoScore, findClashes } from './piece.ts';

test.each(pieces.map((score) => [score.path, score] as const))(
  'no note of the melody clashes with its chord, except passing notes (piece: %s)',
  (_, score) => {
    expect(findClashes(arrangePieceIntoScore(score))).toEqual([]);
  },
);
