import { expect, test } from 'vitest';
import { parseServerTimeMs } from '../times.ts';
import { type AircraftFacts, type AvailableAircraftActions, findAircraftActions } from './aircraftActions.ts';

const now = parseServerTimeMs('2026-05-04T12:00:00Z');
const later = '2026-05-04T13:00:00Z';
const earlier = '2026-05-04T11:00:00Z';

/** An aircraft that is parked away from the hub, and to which the player can give any order. */
const parked: AircraftFacts['aircraft'] = {
  status: '대기중',
  ai_status: 'AWAITING_APPROVAL',
  parked_icao: 'RKPC',
  hub_move_eta: null,
  hub_move_reserved: 0,
  wait_after_mission: 0,
  transit_to_icao: null,
  transit_eta: null,
  ferry_eta: null,
  dispatch_countdown_until: null,
  ai_search_json: null,
  lease_due_at: null,
  lease_renewal_pending: 0,
  server_instance_id: 'a',
  remaining_life_hours: 100,
};
const search = (phase: string) =>
  JSON.stringify({ version: 1, id: 's', origin: 'RKPC', context: '', phase, rolls: {}, retryAfterAt: null });

const actionsOf = (columns: Partial<AircraftFacts['aircraft']>, facts: Partial<AircraftFacts> = {}): AvailableAircraftActions =>
  findAircraftActions(
    {
      aircraft: { ...parked, ...columns },
      hubIcao: 'RKSI',
      isPlayers: false,
      isOnAir: false,
      isInWorkshop: false,
      hasCrewMission: false,
      hasCaptain: true,
      hasDispatchCrew: true,
      isOverdue: false,
      ...facts,
    },
    now,
  );

const nothing = { maintenance: null, canCancelWait: false, canCancelSearch: false, ferry: null, hubMove: null };
const approval = { kind: 'dispatch', isApproved: false, isUsable: true, until: null };
const expired = { lease_due_at: earlier } as const;

test.each<[string, Partial<AircraftFacts['aircraft']>, Partial<AircraftFacts>, object]>([
  ['waits for approval', {}, {}, { ...nothing, news: approval, maintenance: 'possible', ferry: 'possible', hubMove: 'possible' }],
  ['waits at the hub', { parked_icao: 'RKSI' }, {}, { news: approval, ferry: 'possible', hubMove: null }],
  ['lacks a first officer', {}, { hasDispatchCrew: false }, { news: { ...approval, isUsable: false } }],
  ['is overdue for maintenance', {}, { isOverdue: true }, { ferry: 'not now', maintenance: 'possible' }],
  [
    'waits for its move to the hub',
    { hub_move_reserved: 1 },
    {},
    { ...nothing, news: { kind: 'awaits hub return' }, ferry: 'not now', hubMove: 'reserved' },
  ],
  [
    'is in its dispatch countdown',
    { ai_status: 'DISPATCH_COUNTDOWN', dispatch_countdown_until: later },
    { hasDispatchCrew: false },
    { ...nothing, news: { kind: 'dispatch', isApproved: true, isUsable: true, until: later } },
  ],
  [
    'is in its dispatch countdown with an expired lease',
    { ai_status: 'DISPATCH_COUNTDOWN', dispatch_countdown_until: later, ...expired },
    {},
    { news: { kind: 'dispatch', isApproved: false, isUsable: true, until: later } },
  ],
  [
    'looks for a mission',
    { ai_status: 'IDLE', ai_search_json: search('waiting') },
    {},
    {
      ...nothing,
      news: { kind: 'search', phase: 'waiting' },
      maintenance: 'possible',
      canCancelSearch: true,
      hubMove: 'possible',
    },
  ],
  ['looks for a mission with an expired lease', { ai_status: 'IDLE', ...expired }, {}, { news: approval }],
  [
    'flies a mission',
    { ai_status: 'ON_MISSION_AI', wait_after_mission: 1 },
    { isOnAir: true, hasCrewMission: true },
    { ...nothing, news: { kind: 'in flight' }, canCancelWait: true, hubMove: 'possible' },
  ],
  [
    'flies its last mission before it moves to the hub',
    { ai_status: 'ON_MISSION_AI', hub_move_reserved: 1 },
    { isOnAir: true, hasCrewMission: true },
    { ...nothing, news: { kind: 'in flight' }, hubMove: 'reserved' },
  ],
  [
    'moves to the hub',
    { ai_status: 'TRANSIT', hub_move_eta: later, transit_to_icao: 'RKSI' },
    { isOnAir: true },
    { ...nothing, news: { kind: 'hub move', until: later } },
  ],
  [
    'moves to the hub after a cancelled mission',
    { ai_status: 'TRANSIT', transit_eta: later, transit_to_icao: 'RKSI' },
    { isOnAir: true },
    { ...nothing, news: { kind: 'hub move', until: later } },
  ],
  [
    'is being ferried',
    { ai_status: 'TRANSIT', status: 'FERRY', transit_to_icao: 'RKPU', ferry_eta: later },
    { isOnAir: true },
    { ...nothing, news: { kind: 'ferry', to: 'RKPU', until: later } },
  ],
  [
    'is being delivered',
    { ai_status: 'TRANSIT', status: 'DELIVERY', ferry_eta: later },
    { isOnAir: true },
    { ...nothing, news: { kind: 'delivery', until: later } },
  ],
  [
    'is in the workshop',
    { ai_status: 'MAINTENANCE', status: '정비중' },
    { isInWorkshop: true },
    { ...nothing, news: { kind: 'status', status: '정비중' }, maintenance: 'running' },
  ],
  ['is worn out', { ai_status: 'GROUNDED' }, {}, { ...nothing, news: null }],
  [
    'the player flies with an expired lease',
    { ai_status: 'IDLE', ...expired },
    { isPlayers: true },
    { ...nothing, news: { kind: 'lease over' }, maintenance: 'possible' },
  ],
  [
    'the player flies, and whose lease renewal is requested early',
    { ai_status: 'IDLE', lease_due_at: later, lease_renewal_pending: 1 },
    { isPlayers: true },
    { news: null },
  ],
])('the hangar shows the state and the possible actions of an aircraft that %s', (_, columns, facts, expected) => {
  expect(actionsOf(columns, facts)).toMatchObject(expected);
});
