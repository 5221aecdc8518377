/** Before the tests that open a window: they run the game as it is built. */
import { setUp } from '../steps.mjs';

export default async () => {
  if (!(await setUp('test'))) throw new Error('GAME_NOT_BUILT');
};
