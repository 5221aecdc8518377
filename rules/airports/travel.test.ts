import { expect, test } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import { parseServerTimeMs } from '../times.ts';
import { findObstacleThere, quoteTravel } from './travel.ts';

const here = { lat: 37, lon: 127 };
/** 250 miles north. */
const there = { lat: 37 + 250 / 60.0405, lon: 127 };
const jet: Parameters<typeof quoteTravel>[0]['assigned'] = {
  parked_icao: 'AAAA',
  category: 'Jet',
  ai_status: 'IDLE',
  lease_due_at: null,
  lease_renewal_pending: 0,
};
const parked = { ...jet, parked_icao: 'BBBB', ai_status: 'MAINTENANCE' } as const;
const leaving = { ...parked, ai_status: 'TRANSIT' } as const;
const seatless = { assigned: undefined, fleet: [jet, parked] };

const wish = {
  currentIcao: 'AAAA',
  icao: 'BBBB',
  from: here,
  to: there,
  fleet: [],
  assigned: jet,
  isWithAircraft: false,
  balance: 125,
  now: parseServerTimeMs('2026-05-01T10:00:00Z'),
};

test.each([
  ['alone half a dollar a mile', {}, 125, true, null],
  ['with an aircraft its fuel', { isWithAircraft: true, balance: 939 }, 940, false, jet],
  [
    'alone when the aircraft stands elsewhere',
    { isWithAircraft: true, assigned: { ...jet, parked_icao: 'CCCC' } },
    125,
    true,
    null,
  ],
  [
    'alone while the aircraft is in the workshop',
    { isWithAircraft: true, assigned: { ...jet, ai_status: 'MAINTENANCE' as const } },
    125,
    true,
    null,
  ],
  [
    'alone once its lease is over',
    { isWithAircraft: true, assigned: { ...jet, lease_due_at: '2026-05-01T10:00:00Z' } },
    125,
    true,
    null,
  ],
  ['alone without an aircraft', { isWithAircraft: true, assigned: undefined }, 125, true, null],
  ['what he owes on the way back to his aircraft', { assigned: parked, balance: -50_000 }, 125, true, null],
  ['what he owes on the way to any aircraft when he has no seat', { ...seatless, balance: 0 }, 125, true, null],
  ['money that he must have elsewhere', { balance: 124 }, 125, false, null],
  ['money that he must have when his aircraft is on its way', { assigned: leaving, balance: 0 }, 125, false, null],
  ['nothing that can be told from an unknown place', { from: null, balance: 0 }, 0, true, null],
])('travel costs %s', (_rule, part, cost, isAffordable, aircraft) => {
  expect(quoteTravel({ ...wish, ...part })).toMatchObject({ cost, isAffordable, aircraft, isHere: false });
});

const contract = {
  departure: 'BBBB',
  selectedAircraftId: 7,
  competitiveClaimedAircraftInstanceId: 'seven',
  isCompetitive: true,
} as ActiveMission;
const claimed = {
  id: 7,
  server_instance_id: 'seven',
  parked_icao: 'AAAA',
  transit_to_icao: null,
  ai_status: 'IDLE',
  remaining_life_hours: null,
} as const;
const other = { ...claimed, id: 8 };

test.each([
  ['the aircraft that he leaves behind', {}, {}, 'BBBB', null, 'AAAA'],
  ['it also with another one', {}, {}, 'BBBB', other, 'AAAA'],
  ['nothing with the right one', {}, {}, 'BBBB', claimed, undefined],
  ['nothing while it comes by itself', {}, { ai_status: 'TRANSIT', transit_to_icao: 'BBBB' }, 'BBBB', null, undefined],
  ['nothing elsewhere', {}, {}, 'CCCC', null, undefined],
  ['nothing once it has begun', { competitiveStartedAt: 'now' }, {}, 'BBBB', null, undefined],
] as const)('at the departure of his contract he lacks %s', (_what, mission, change, icao, companion, leftAt) => {
  const fleet = [companion === claimed ? claimed : { ...claimed, ...change }, other];
  expect(findObstacleThere({ ...contract, ...mission }, icao, fleet, companion)?.values?.icao).toBe(leftAt);
});
