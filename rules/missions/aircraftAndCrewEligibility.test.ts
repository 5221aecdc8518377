import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../times.ts';
import { canAssignEmployee, checkAcceptance, getEligibleAircraft } from './aircraftAndCrewEligibility.ts';
import { exampleAircraftType, exampleAirliner, exampleOwnedAircraft } from './testAircraft.ts';

const context = { activeMission: null, missionPhase: 'IDLE', aiMissions: [], distanceNm: 163, balance: 82 } as const;

test.each([
  ['RKSI', {}, {}, { allowed: true }],
  [null, {}, {}, { allowed: true }],
  ['RKPC', {}, {}, { allowed: true, relocationCost: 82 }],
  ['RKPC', {}, { balance: 81 }, { allowed: false, reason: 'INSUFFICIENT_FUNDS', relocationCost: 82 }],
  ['RKPC', {}, { distanceNm: null }, { allowed: false, reason: 'LOCATION_MISMATCH' }],
  ['RKSI', {}, { aiMissions: [{ aircraft_own_id: 1, status: 'ACTIVE' }] }, { allowed: false, reason: 'ON_AIR' }],
  ['RKSI', {}, { aiMissions: [{ aircraft_own_id: 1, status: 'DONE' }] }, { allowed: true }],
  ['RKSI', {}, { activeMission: { selectedAircraftId: 1 } }, { allowed: false, reason: 'ON_AIR' }],
  ['RKSI', { ai_status: 'DISPATCH_COUNTDOWN' }, {}, { allowed: false, reason: 'ON_AIR' }],
  ['RKSI', { ai_status: 'TRANSIT' }, {}, { allowed: false, reason: 'NOT_ARRIVED' }],
  ['RKSI', { ai_status: 'GROUNDED' }, {}, { allowed: false, reason: 'GROUNDED' }],
] as const)(
  "a pilot can't be assigned to an aircraft that is busy or out of reach (pilot at %s, aircraft: %o, situation: %o, result: %o)",
  (personIcao, aircraft, change, result) => {
    expect(canAssignEmployee(personIcao, exampleOwnedAircraft(aircraft), { ...context, ...change })).toEqual(result);
  },
);

const now = parseServerTimeMs('2026-05-01T10:00:00Z');
const offer = {
  missionClass: 'Single',
  missionType: 'PAX',
  distanceNm: 300,
  departure: 'RKSI',
  currentAirport: 'RKSI',
  assignedAircraftId: 1,
  madeForId: 1,
  assignment: { allowed: true },
} as const;
const refused = (reason: 'ON_AIR' | 'GROUNDED' | 'NOT_ARRIVED') => ({ assignment: { allowed: false, reason } }) as const;

test.each([
  [{}, {}, {}, null],
  [{ departure: 'UTFN' }, {}, {}, { textKey: 'miss_err_not_at_departure', values: { icao: 'UZFN' } }],
  [{ assignedAircraftId: null }, {}, {}, { textKey: 'miss_err_no_aircraft_detail' }],
  [{ assignedAircraftId: 2 }, {}, {}, { textKey: 'miss_err_aircraft_nf' }],
  [{}, { lease_due_at: '2026-05-01T10:00:00Z' }, {}, { textKey: 'mkt_lease_expired' }],
  [{}, { lease_due_at: '2026-05-01T10:00:01Z' }, {}, null],
  [{ missionClass: 'Jet' }, {}, {}, { textKey: 'miss_err_category', values: { a: 'Single', b: 'Jet' } }],
  [{ assignment: null }, {}, {}, { textKey: 'miss_err_checking' }],
  [refused('ON_AIR'), {}, {}, { textKey: 'miss_err_on_air' }],
  [refused('GROUNDED'), {}, {}, { textKey: 'miss_err_grounded' }],
  [refused('NOT_ARRIVED'), { parked_icao: null }, {}, { textKey: 'miss_err_not_here', values: { icao: '—' } }],
  [
    { assignment: { allowed: true, relocationCost: 0 } },
    { parked_icao: 'RKSS' },
    {},
    { textKey: 'miss_err_not_here', values: { icao: 'RKSS' } },
  ],
  [{}, { status: '정비중' }, {}, { textKey: 'miss_err_maintenance' }],
  [{}, { crew_required: 2 }, {}, { textKey: 'miss_err_no_copilot' }],
  [{ assignedAircraftId: 9, madeForId: 9 }, { id: 9, crew_required: 2 }, {}, null],
  [{ madeForId: 9 }, {}, {}, { textKey: 'mds_err_ac_ineligible' }],
  [{ distanceNm: 30 }, {}, {}, { textKey: 'miss_err_min_distance', values: { dist: 30, min: 40 } }],
  // The shortest mission is the 40 NM of `withGeneralMissionPolicy`, not the 350 NM of the catalogue.
  [{}, {}, { mission_dist_min_nm: 350 }, null],
  [{}, {}, { range_nm: 200 }, { textKey: 'miss_err_range', values: { dist: 300, max: 170 } }],
  [{}, {}, { range_nm: null }, { textKey: 'cmp_reason_range' }],
  [{}, {}, { pax_capable: 0 }, { textKey: 'miss_err_no_pax' }],
  [{ missionType: 'Cargo' }, {}, { cargo_capacity_kg: 0 }, { textKey: 'miss_err_no_cargo' }],
] as const)(
  "a player who can't accept an offer is told why (offer: %o, aircraft: %o, type: %o, reason: %o)",
  (change, aircraft, type, refusal) => {
    const employees = [
      { role: 'PILOT', pilot_slot: 'CAPTAIN', assigned_aircraft_id: 1 },
      { role: 'PILOT', pilot_slot: 'COPILOT', assigned_aircraft_id: 9 },
    ] as const;
    expect(
      checkAcceptance({ ...offer, ...change }, [exampleOwnedAircraft(aircraft)], [exampleAircraftType(type)], employees, { now }),
    ).toEqual(refusal);
  },
);

test("an offer lists the company's aircraft that can fly it, those at the player's airport first", () => {
  const catalogue = [exampleAircraftType(), exampleAircraftType({ aircraft_id: 'E1', engine_type: 'electric' }), exampleAirliner];
  const fleet = [
    exampleOwnedAircraft({ id: 1, parked_icao: 'RKSS' }),
    exampleOwnedAircraft({ id: 2 }),
    exampleOwnedAircraft({ id: 3, aircraft_id: 'E1' }),
    exampleOwnedAircraft({ id: 4, aircraft_id: 'AL002' }),
  ];
  const needs = {
    distanceNm: 300,
    missionClass: 'Single',
    missionType: 'PAX',
    referenceAircraftId: null,
    requiredCargoKg: 999,
    requiredPax: 3,
  } as const;
  const ids = (change: object) =>
    getEligibleAircraft({ ...needs, ...change }, catalogue, fleet, 'RKSI').map(({ ownedId }) => ownedId);

  expect(ids({})).toEqual([2, 3, 1]);
  expect(ids({ referenceAircraftId: 'SP002' })).toEqual([2, 1]);
  expect(ids({ requiredPax: 4 })).toEqual([]);
  expect(ids({ missionType: 'Cargo' })).toEqual([]);
  expect(ids({ missionType: 'Cargo', requiredCargoKg: 100 })).toEqual([2, 3, 1]);
  expect(ids({ distanceNm: null })).toEqual([]);
});
