import { expect, test, vi } from 'vitest';
import type { LeaseAcceptance } from '../records/mission.ts';
import {
  abandonAcceptedLeaseMission,
  bindAcceptedLeaseMission,
  leaseDepartureErrorText,
  leasePreflightLabel,
} from './leaseBinding.ts';

const mission = { token: 'signed', selectedAircraftId: 7 };
const leaseAcceptance: LeaseAcceptance = {
  offer_id: 'o',
  aircraft_instance_id: 'a',
  request_id: 'r',
  accepted_at: '',
  fuel_item_id: null,
  xp_item_id: null,
};

test('the server is asked only about missions whose lease it has not accepted yet', async () => {
  const refusal = { ok: false, code: 'BUSY', retryable: true };
  const missionLeaseBind = vi.fn(async () => refusal);
  const bind = (changes: object, leased = true) =>
    bindAcceptedLeaseMission({ ...mission, ...changes }, leased, { missionLeaseBind });

  expect(await bind({}, false)).toEqual({ ok: true });
  expect(await bind({ isCheckRide: true })).toEqual({ ok: true });
  expect(await bind({ leaseAcceptance })).toEqual({ ok: true });
  expect(await bind({ selectedAircraftId: null })).toEqual({ ok: false, code: 'MISSING_ACCEPTED_MISSION_TOKEN' });
  expect(missionLeaseBind).not.toHaveBeenCalled();

  expect(await bind({ isCompetitive: true })).toBe(refusal);
  expect(missionLeaseBind).toHaveBeenCalledWith('signed', 7);
});

test('a mission with a leased aircraft ends only when the server has let it go', async () => {
  const missionLeaseAbandon = vi.fn(async () => ({ ok: false }));
  const api = { missionLeaseAbandon };
  expect(await abandonAcceptedLeaseMission(mission, false, api)).toBe(true);
  expect(await abandonAcceptedLeaseMission({ selectedAircraftId: 7 }, true, api)).toBe(false);
  expect(missionLeaseAbandon).not.toHaveBeenCalled();
  expect(await abandonAcceptedLeaseMission(mission, true, api)).toBe(false);
  expect(missionLeaseAbandon).toHaveBeenCalledWith('signed', 7);
});

test.each([
  [{ code: 'X', message: '{"code":"LEASE_START_BLOCKED","reason":"LEASE_RETURNED"}' }, 'mkt_lease_returned'],
  [{ code: 'LEASE_START_BLOCKED' }, 'mas_lease_start_blocked'],
  [{ message: '{"code":"X","message":"OFFER_REFRESH_REQUIRED"}' }, 'mas_lease_acceptance_missing'],
  [{ code: 'X', message: '{"code":5}' }, 'mas_departure_server_failed: X'],
  [{ code: '$&', message: 'no json' }, 'mas_departure_server_failed: $&'],
  [{}, 'mas_departure_server_failed: UNKNOWN'],
])('%j is explained as %s', (answer, text) => {
  const t = (key: string) => (key === 'mas_departure_server_failed' ? `${key}: {code}` : key);
  expect(leaseDepartureErrorText({ ok: false, ...answer }, t)).toBe(text);
});

test('only an older mission with a leased aircraft waits for the server', () => {
  expect(leasePreflightLabel(mission, true)).toBe('mas_lease_acceptance_check');
  for (const known of [{ leaseAcceptance }, { isCompetitive: true }, { isCheckRide: true }]) {
    expect(leasePreflightLabel({ ...mission, ...known }, true)).toBe('mas_accepted_waiting');
  }
  expect(leasePreflightLabel(mission, false)).toBe('mas_accepted_waiting');
});
