/** Builds the game before the tests that open its window. */
import { setUp } from '../steps.mjs';

export default async () => {
  if (!(await setUp('test'))) throw new Error('GAME_NOT_BUILT');
};
