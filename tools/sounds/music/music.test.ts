/*
 * Makes one test for each piece, named after its path, which passes if `rubbing` returns an empty
 * list.
 */
import { expect, test } from 'vitest';
import { pieces } from './music.ts';
import { arrange, rubbing } from './piece.ts';

test.each(pieces.map((score) => [score.path, score] as const))('%s: every note of the melody rests on its chord', (_, score) => {
  expect(rubbing(arrange(score))).toEqual([]);
});
