import Sqlite from 'better-sqlite3';
import { expect, test, vi } from 'vitest';
import { createAirportExclusionCache, normalizeSnapshot, withMasterRunwayExclusions } from './airportExclusions.ts';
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
])('the list %j is read as %j', (given, snapshot) => {
  expect(normalizeSnapshot(given)).toEqual(snapshot);
});

const known = { version: 4, icaos: ['EDDF'] };

test.each<[string, unknown, () => Promise<unknown>, object]>([
  ['is newer', 5, async () => ({ version: 5, icaos: ['RKSI'] }), { version: 5, icaos: ['RKSI'] }],
  ['is the one that is known', 4, async () => ({ version: 9, icaos: [] }), known],
  ['comes older than announced', 5, async () => ({ version: 4, icaos: ['RKSI'] }), known],
  ['is damaged', 5, async () => ({ version: 5, icaos: [null] }), known],
  ['does not come', 5, () => Promise.reject(new Error('NETWORK_ERROR')), known],
  ['has no version', undefined, async () => ({ version: 5, icaos: [] }), known],
])("the server's list %s", async (_, version, fetch, snapshot) => {
  const storage = createMemoryStorage(JSON.stringify(known));
  const cache = createAirportExclusionCache(storage);
  expect(await cache.syncOnce(version, fetch)).toEqual(snapshot);
  expect(createAirportExclusionCache(storage).current()).toEqual(snapshot);
});

test('the server is asked once in a run; a list that can not be read is asked for again', async () => {
  const cache = createAirportExclusionCache(createMemoryStorage('{"version":'));
  expect(cache.current()).toEqual({ version: 0, icaos: [] });
  const fetch = vi.fn(async () => known);
  await Promise.all([cache.syncOnce(4, fetch), cache.syncOnce(5, fetch)]);
  await cache.syncOnce(6, fetch);
  expect(fetch).toHaveBeenCalledOnce();
});

test('airports where the simulator lets nobody land are excluded too', () => {
  const airports = new Sqlite(':memory:');
  airports.exec(`CREATE TABLE airports (icao, msfs_runway_status); INSERT INTO airports VALUES
    ('eddf', 'ALL_RUNWAY_ENDS_CLOSED'), ('EDDF', 'ALL_RUNWAY_ENDS_CLOSED'), ('AAAA', 'OPEN_END_NO_LANDING_ALLOWED'), ('RKSI', NULL)`);
  expect(withMasterRunwayExclusions({ version: 4, icaos: ['EGLL'] }, airports)).toEqual({
    version: 4,
    icaos: ['AAAA', 'EDDF', 'EGLL'],
  });
});
