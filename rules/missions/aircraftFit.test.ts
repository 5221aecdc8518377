import { expect, test } from 'vitest';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import { aircraftSpecMismatchReason, type MissionRequirements } from './aircraftFit.ts';

const type = (changes: Partial<CatalogueAircraft>): CatalogueAircraft =>
  ({
    aircraft_id: 'AL002',
    category: 'Airliner',
    engine_count: 2,
    engine_type: 'jet',
    mission_dist_min_nm: 200,
    range_nm: 3000,
    pax_capable: 1,
    max_pax: 180,
    cargo_capable: 1,
    cargo_capacity_kg: 20_000,
    ...changes,
  }) as CatalogueAircraft;
const demand: MissionRequirements = {
  isGeneralMission: true,
  cargoMission: false,
  paxMission: true,
  requiredCargoKg: 0,
  requiredPax: 150,
  distanceNm: 900,
};
const freighter = { aircraft_id: 'AL029', pax_capable: 0, max_pax: 0 } as const;

test.each<[string, Partial<CatalogueAircraft>, Partial<CatalogueAircraft>, Partial<MissionRequirements>, string | null]>([
  ['the same type', {}, {}, {}, null],
  ['another category', { category: 'Jet' }, {}, {}, 'category'],
  ['too few seats', { max_pax: 149 }, {}, {}, 'pax'],
  ['a freighter', freighter, {}, {}, 'pax'],
  ['a freighter of the same airframe', freighter, { aircraft_id: 'AL028' }, {}, null],
  ['too small a hold', { cargo_capacity_kg: 900 }, {}, { paxMission: false, cargoMission: true, requiredCargoKg: 1000 }, 'cargo'],
  ['just enough hold', { cargo_capacity_kg: 1000 }, {}, { paxMission: false, cargoMission: true, requiredCargoKg: 1000 }, null],
  ['too short a range', { range_nm: 1000 }, {}, {}, 'range'],
  ['an unknown range', { range_nm: null }, {}, {}, 'range'],
  ['an unknown distance', { range_nm: null }, {}, { distanceNm: null }, null],
  ['a short mission that only the required type flies', { mission_dist_min_nm: 500 }, {}, { distanceNm: 300 }, null],
  [
    'a short contract that only the required type flies',
    { mission_dist_min_nm: 500 },
    {},
    { distanceNm: 300, isGeneralMission: false },
    'range',
  ],
])("an aircraft can fly a mission only if it meets the mission's requirements: %s", (_, flown, required, change, reason) => {
  expect(aircraftSpecMismatchReason(type(flown), type(required), { ...demand, ...change })).toBe(reason);
});
