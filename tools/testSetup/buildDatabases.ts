/** Builds the databases in `DB` before any tests, however they are started, because a fresh clone has none. */
import { buildDatabases } from '../buildSteps.mjs';

export default async () => {
  if (!(await buildDatabases())) throw new Error('WORLD_NOT_BUILT');
};
