import { expect, test } from 'vitest';
import type { LeasedAircraftMissionAcceptance } from '../records/mission.ts';
import {
  explainReservationRefusal,
  leasePreflightLabel,
  mustReserveLeasedAircraft,
} from './leasedAircraftReservationBeforeDeparture.ts';

const leaseAcceptance: LeasedAircraftMissionAcceptance = {
  offer_id: 'o',
  aircraft_instance_id: 'a',
  request_id: 'r',
  accepted_at: '',
  fuel_item_id: null,
  xp_item_id: null,
};

test.each<[string, boolean, object, boolean]>([
  ["not needed for the company's own aircraft", false, {}, false],
  ['needed for a leased aircraft', true, {}, true],
  ['needed for a leased aircraft on a competitive contract', true, { isCompetitive: true }, true],
  ['not needed if the server has already recorded the mission', true, { leaseAcceptance }, false],
  ['not needed for a check ride', true, { isCheckRide: true }, false],
])(
  'before departure, the server must reserve a leased aircraft for the mission (whether this is needed: %s, leased: %s)',
  (_, leased, changes, expected) => {
    expect(mustReserveLeasedAircraft(changes, leased)).toBe(expected);
  },
);

test.each<[object, string, string?]>([
  [{ code: 'X', message: '{"code":"LEASE_START_BLOCKED","reason":"LEASE_RETURNED"}' }, 'mkt_lease_returned'],
  [{ code: 'LEASE_START_BLOCKED' }, 'mas_lease_start_blocked'],
  [{ message: '{"code":"X","message":"OFFER_REFRESH_REQUIRED"}' }, 'mas_lease_acceptance_missing'],
  [{ code: 'X', message: '{"code":5}' }, 'mas_departure_server_failed', 'X'],
  [{ code: '$&', message: 'no json' }, 'mas_departure_server_failed', '$&'],
  [{}, 'mas_departure_server_failed', 'UNKNOWN'],
])(
  'if the server refuses to reserve a leased aircraft, the player is told why (answer: %j, text: %s)',
  (answer, textKey, code) => {
    expect(explainReservationRefusal(answer)).toEqual(code === undefined ? { textKey } : { textKey, values: { code } });
  },
);

test('a mission with a leased aircraft is shown as unverified until the server has recorded the mission', () => {
  expect(leasePreflightLabel({}, true)).toBe('mas_lease_acceptance_check');
  for (const known of [{ leaseAcceptance }, { isCompetitive: true }, { isCheckRide: true }]) {
    expect(leasePreflightLabel(known, true)).toBe('mas_accepted_waiting');
  }
  expect(leasePreflightLabel({}, false)).toBe('mas_accepted_waiting');
});
