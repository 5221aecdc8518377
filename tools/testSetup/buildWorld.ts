/** Before any tests, however they were started: in a fresh clone nothing is built yet. */
import { buildWorld } from '../steps.mjs';

export default async () => {
  if (!(await buildWorld())) throw new Error('WORLD_NOT_BUILT');
};
