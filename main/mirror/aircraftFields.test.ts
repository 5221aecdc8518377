import { expect, test } from 'vitest';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import { aircraftMovementFields, type StoredAircraft } from './aircraftFields.ts';

const parked: ServerAircraft = {
  instance_id: 'a',
  local_id: null,
  aircraft_type_id: 'SP002',
  registration: 'HL1000',
  reg_country: 'KR',
  status: 'OWNED',
  maintenance_status: 'NONE',
  location_icao: 'RKSI',
  transit_to_icao: null,
  transit_arrives_at: null,
  transit_cause: null,
  hobbs_hours: 20,
  remaining_life_hours: 100,
  max_life_hours: 250,
  last_maintenance_hobbs: 12.5,
  craft_grade: null,
  hub_visited_ever: 1,
  lease: null,
};
const arrivesAt = '2026-01-01T02:00:00.000Z';
const shownEta = '2026-01-01T02:00:07.000Z';
const onItsWay = { transit_to_icao: 'RKPC', transit_arrives_at: arrivesAt } as const;
const delivery = { ...onItsWay, transit_cause: 'DELIVERY_COMPLETE' } as const;
const hubMove = { ...onItsWay, transit_cause: 'HUB_TRANSFER' } as const;

const stored = { status: '대기중', ai_status: 'IDLE', transit_to_icao: null, transit_server_arrives_at: null } as StoredAircraft;
const underWay: Partial<StoredAircraft> = {
  ai_status: 'TRANSIT',
  transit_to_icao: 'RKPC',
  transit_server_arrives_at: arrivesAt,
  transit_eta: shownEta,
  transit_started_at: '2026-01-01T01:00:00.000Z',
};

test.each<[string, Partial<ServerAircraft>, Partial<StoredAircraft>, object]>([
  ['the hours at the last maintenance are stored as text', {}, {}, { last_maintenance_at: '12.50', parked_icao: 'RKSI' }],
  ["the stored location stays when the server doesn't know it", { location_icao: null }, {}, { parked_icao: undefined }],
  [
    "a transit stays as it was when the server doesn't mention it",
    { transit_to_icao: undefined },
    underWay,
    { transit_to_icao: undefined, status: undefined },
  ],
  [
    'a transit ends when the server names no destination',
    {},
    underWay,
    { transit_to_icao: null, transit_eta: null, ai_status: 'AWAITING_APPROVAL' },
  ],
  ['an aircraft that was parked keeps its state', {}, {}, { transit_to_icao: null, ai_status: undefined, status: undefined }],
  [
    'a bought aircraft comes from its dealer',
    delivery,
    {},
    {
      status: 'DELIVERY',
      ai_status: 'TRANSIT',
      dealer_icao: 'RKSI',
      transit_eta: arrivesAt,
      ferry_eta: arrivesAt,
      hub_move_eta: null,
    },
  ],
  [
    "a return to the hub isn't stored as a ferry",
    hubMove,
    {},
    { status: '대기중', hub_move_eta: arrivesAt, ferry_eta: null, dealer_icao: null },
  ],
  ['the arrival time that the player has been shown stays', hubMove, underWay, { transit_eta: shownEta, hub_move_eta: shownEta }],
  [
    'another flight to the same airport gets its own arrival time',
    { ...hubMove, transit_arrives_at: '2026-01-01T09:00:00.000Z' },
    underWay,
    { transit_eta: '2026-01-01T09:00:00.000Z', transit_started_at: null },
  ],
  [
    'an aircraft in the workshop is in maintenance',
    { maintenance_status: 'IN_MAINTENANCE' },
    {},
    { status: '정비중', ai_status: 'MAINTENANCE' },
  ],
  [
    "after its maintenance, an aircraft waits for the player's approval",
    {},
    { ai_status: 'MAINTENANCE' },
    { status: '대기중', ai_status: 'AWAITING_APPROVAL' },
  ],
  [
    'after its maintenance, the aircraft that the player flies is idle',
    {},
    { ai_status: 'MAINTENANCE', user_assigned: true },
    { ai_status: 'IDLE' },
  ],
  ['a worn-out aircraft is grounded', { remaining_life_hours: 0 }, {}, { ai_status: 'GROUNDED', hub_move_reserved: 0 }],
  [
    "a worn-out aircraft isn't grounded before its crew has landed",
    { remaining_life_hours: 0 },
    { ai_status: 'ON_MISSION_AI' },
    { ai_status: undefined },
  ],
  [
    "a worn-out aircraft isn't grounded before it has arrived",
    { ...hubMove, remaining_life_hours: 0 },
    {},
    { ai_status: 'TRANSIT' },
  ],
])("the server's data about an aircraft is stored in the columns of the save: %s", (_, server, local, expected) => {
  const fields: object = aircraftMovementFields({ ...parked, ...server }, { ...stored, ...local });
  // A field that is undefined isn't written, so it counts the same as a missing one.
  expect(Object.fromEntries(Object.keys(expected).map((column) => [column, Reflect.get(fields, column)]))).toEqual(expected);
});
