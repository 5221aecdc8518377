/** Builds the game before the tests that open its window. */
import { runBuildSteps } from '../buildSteps.mjs';

export default async () => {
  if (!(await runBuildSteps('test'))) throw new Error('GAME_NOT_BUILT');
};
