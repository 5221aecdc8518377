/** Measures how long it takes to find all airports in an area, to find one by its code, and to build the databases in `DB`. */
import { spawnSync } from 'node:child_process';
import path from 'node:path';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';

const project = path.resolve(import.meta.dirname, '../..');

/** Returns the milliseconds of each call. */
const timeCalls = (rounds: number, call: (round: number) => unknown): number[] =>
  Array.from({ length: rounds }, (_, round) => {
    const startedAt = performance.now();
    call(round);
    return performance.now() - startedAt;
  });

/** All results are in milliseconds. */
export const timeReferenceDatabases = () => {
  const reference = createReferenceQueries(path.join(project, 'DB'));
  // No other area of this size has as many airports: 2,500 around the Mississippi.
  const crowdedBox = { minLat: 35, maxLat: 45, minLon: -95, maxLon: -85, zoom: 8 };
  const codes = ['RKSI', 'UZSS', 'KDEN', 'NONE'];
  const boxes = timeCalls(100, () => reference.airports.queryBounds(crowdedBox));
  const lookUps = timeCalls(2000, (round) => reference.airports.getByIcao(codes[round % codes.length] ?? ''));
  reference.close();

  const [build = Number.NaN] = timeCalls(1, () => {
    const { status, stderr } = spawnSync(process.execPath, ['tools/data/build.ts'], { cwd: project, encoding: 'utf8' });
    if (status !== 0) throw new Error(stderr);
  });
  return { boxes, lookUps, build };
};
