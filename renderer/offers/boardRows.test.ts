import { expect, test, vi } from 'vitest';
import { exampleAircraftType, exampleOwnedAircraft } from '../../rules/missions/testAircraft.ts';
import { exampleOfferCreatedAt as made, exampleOffer as offer } from '../../rules/missions/testOffer.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { MissionCandidate } from '../../rules/records/mission.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { chooseSortKey, filterAndSortRows, noFilter } from './boardFilter.ts';
import { bearingToDir, makeBoardRows, pickVisibleRows } from './boardRows.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

const now = Date.parse(made);

const airport = (icao: string, lat: number) =>
  castPartialObject<AirportWithRunways>({ icao, lat, lon: 0, type: 'small_airport', iso_country: 'XX' });
const airports = Object.fromEntries(
  [airport('HERE', 0), airport('NEAR', 2), airport('FARR', 4)].map((each) => [each.icao, each]),
);

const twin = exampleAircraftType({ aircraft_id: 'MP001', category: 'Multi Piston', engine_count: 2, range_nm: 1200, max_pax: 8 });
const company = {
  catalogue: [exampleAircraftType(), twin],
  fleet: [castPartialObject<OwnedAircraft>({ ...exampleOwnedAircraft(), parked_icao: 'RKSI' })],
  assignedAircraftId: 1,
};
const rowsOf = (...offers: MissionCandidate[]) =>
  pickVisibleRows(makeBoardRows(offers, airports, company, parseServerTimeMs(made)), made, now);

test('an offer shows the pay for the aircraft that it was created for', () => {
  const [row] = rowsOf(offer('NEAR'));
  expect(row).toMatchObject({ distNm: 120, bearing: 0, remainSec: 14_400, offer: { listedReward: 900, title: 'HERE → NEAR' } });
});

test('an offer isn’t shown on the board if its destination is unknown, or if no aircraft type can fly it', () => {
  expect(rowsOf(offer('ELSE'), offer('NEAR', { missionType: 'VIP' }), offer('NEAR', { aircraftCategory: 'Jet' }))).toEqual([]);
});

test('offers are sorted by aircraft class until the player chooses another order or a filter', () => {
  const rows = rowsOf(offer('FARR', { id: 'twin', aircraftCategory: 'Multi' }), offer('FARR'), offer('NEAR'));
  const ids = (filter: typeof noFilter) => filterAndSortRows(rows, filter).map(({ offer }) => offer.id);
  const byDistance = chooseSortKey(noFilter, 'distance');
  expect(ids(noFilter)).toEqual(['FARR', 'NEAR', 'twin']);
  expect(ids(byDistance)).toEqual(['NEAR', 'twin', 'FARR']);
  expect(ids(chooseSortKey(byDistance, 'distance'))).toEqual(['twin', 'FARR', 'NEAR']);
  expect(ids(chooseSortKey(chooseSortKey(byDistance, 'distance'), 'reward'))).toEqual(['NEAR', 'FARR', 'twin']);
  expect(ids({ ...noFilter, categories: ['Multi'] })).toEqual(['twin']);
  expect(ids({ ...noFilter, categories: ['Multi'], types: ['Cargo'] })).toEqual([]);
});

test.each([
  [22.4, 'N'],
  [22.5, 'NE'],
  [337.5, 'N'],
])('a bearing of %d degrees is shown as %s', (degrees, direction) => expect(bearingToDir(degrees)).toBe(direction));
