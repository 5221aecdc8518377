import Sqlite from 'better-sqlite3';
import { expect, test, vi } from 'vitest';
import { createAirportExclusionCache, normalizeSnapshot, withMasterRunwayExclusions } from './airportsWithoutMissions.ts';
import { createMemoryStorage } from './testMemoryStorage.ts';

test.each([
  [
    { version: 2, icaos: [' rksi', 'RKSI', 'EDDF'] },
    { version: 2, icaos: ['EDDF', 'RKSI'] },
  ],
  [{ version: 2, icaos: ['RKSI', 5] }, null],
  [{ version: 2, icaos: ['R'] }, null],
  [{ version: -1, icaos: [] }, null],
  [{ version: 2 }, null],
  ['RKSI', null],
])(
  "the server's list of airports without missions is accepted only if it is valid (received: %j, accepted: %j)",
  (given, snapshot) => {
    expect(normalizeSnapshot(given)).toEqual(snapshot);
  },
);

const known = { version: 4, icaos: ['EDDF'] };

test.each<[string, unknown, () => Promise<unknown>, object]>([
  ['is newer than the stored one', 5, async () => ({ version: 5, icaos: ['RKSI'] }), { version: 5, icaos: ['RKSI'] }],
  ['is the stored one', 4, async () => ({ version: 9, icaos: [] }), known],
  ['is older than announced', 5, async () => ({ version: 4, icaos: ['RKSI'] }), known],
  ['is damaged', 5, async () => ({ version: 5, icaos: [null] }), known],
  ['does not come', 5, () => Promise.reject(new Error('NETWORK_ERROR')), known],
  ['has no version', undefined, async () => ({ version: 5, icaos: [] }), known],
])(
  "the program keeps the newest valid list of airports without missions (the server's list %s)",
  async (_, version, fetch, snapshot) => {
    const storage = createMemoryStorage(JSON.stringify(known));
    const cache = createAirportExclusionCache(storage);
    expect(await cache.syncOnce(version, fetch)).toEqual(snapshot);
    expect(createAirportExclusionCache(storage).current()).toEqual(snapshot);
  },
);

test('the list of airports without missions is fetched only once in each run of the program', async () => {
  const cache = createAirportExclusionCache(createMemoryStorage('{"version":'));
  expect(cache.current()).toEqual({ version: 0, icaos: [] });
  const fetch = vi.fn(async () => known);
  await Promise.all([cache.syncOnce(4, fetch), cache.syncOnce(5, fetch)]);
  await cache.syncOnce(6, fetch);
  expect(fetch).toHaveBeenCalledOnce();
});

test('airports where nobody can land in the simulator get no missions', () => {
  const airports = new Sqlite(':memory:');
  airports.exec(`CREATE TABLE airports (icao, msfs_runway_status); INSERT INTO airports VALUES
    ('eddf', 'ALL_RUNWAY_ENDS_CLOSED'), ('EDDF', 'ALL_RUNWAY_ENDS_CLOSED'), ('AAAA', 'OPEN_END_NO_LANDING_ALLOWED'), ('RKSI', NULL)`);
  expect(withMasterRunwayExclusions({ version: 4, icaos: ['EGLL'] }, airports)).toEqual({
    version: 4,
    icaos: ['AAAA', 'EDDF', 'EGLL'],
  });
});
