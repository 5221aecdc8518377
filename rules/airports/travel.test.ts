import { expect, test } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import { parseServerTimeMs } from '../times.ts';
import { predictContractStartObstacle, quoteTravel } from './travel.ts';

const here = { lat: 37, lon: 127 };
/** 250 nautical miles north of `here`. */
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
  ['a player who travels alone pays half a dollar for each nautical mile', {}, 125, true, null],
  ['a player who takes an aircraft along pays for its fuel', { isWithAircraft: true, balance: 939 }, 940, false, jet],
  [
    'the player travels alone when the aircraft is parked elsewhere',
    { isWithAircraft: true, assigned: { ...jet, parked_icao: 'CCCC' } },
    125,
    true,
    null,
  ],
  [
    'the player travels alone while the aircraft is in maintenance',
    { isWithAircraft: true, assigned: { ...jet, ai_status: 'MAINTENANCE' as const } },
    125,
    true,
    null,
  ],
  [
    'the player travels alone once the lease of the aircraft is over',
    { isWithAircraft: true, assigned: { ...jet, lease_due_at: '2026-05-01T10:00:00Z' } },
    125,
    true,
    null,
  ],
  ['a player without an assigned aircraft travels alone', { isWithAircraft: true, assigned: undefined }, 125, true, null],
  [
    'the player can go into debt to get to any aircraft of the company',
    { fleet: [jet, parked], balance: -50_000 },
    125,
    true,
    null,
  ],
  ['the player needs enough money to go anywhere else', { balance: 124 }, 125, false, null],
  [
    'the player needs enough money if the aircraft is leaving the destination',
    { fleet: [leaving], balance: 0 },
    125,
    false,
    null,
  ],
  ['a journey from an unknown place costs nothing', { from: null, balance: 0 }, 0, true, null],
])(
  "before the player travels to another airport, the game calculates the price and checks the player's money: %s",
  (_rule, part, cost, isAffordable, aircraft) => {
    expect(quoteTravel({ ...wish, ...part })).toMatchObject({ cost, isAffordable, aircraft, isHere: false });
  },
);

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
  ['a warning, because the player travels alone', {}, {}, 'BBBB', null, 'AAAA'],
  ['a warning, because the player takes another aircraft', {}, {}, 'BBBB', other, 'AAAA'],
  ["no warning, because the player takes the contract's aircraft", {}, {}, 'BBBB', claimed, undefined],
  [
    'no warning, because the aircraft is already on its way there',
    {},
    { ai_status: 'TRANSIT', transit_to_icao: 'BBBB' },
    'BBBB',
    null,
    undefined,
  ],
  ['no warning, because the player travels elsewhere', {}, {}, 'CCCC', null, undefined],
  ['no warning, because the contract has already started', { competitiveStartedAt: 'now' }, {}, 'BBBB', null, undefined],
] as const)(
  "the player is warned before travelling to a contract's departure airport without the contract's aircraft: %s",
  (_what, mission, change, icao, companion, leftAt) => {
    const fleet = [companion === claimed ? claimed : { ...claimed, ...change }, other];
    expect(predictContractStartObstacle({ ...contract, ...mission }, icao, fleet, companion)?.values?.icao).toBe(leftAt);
  },
);
