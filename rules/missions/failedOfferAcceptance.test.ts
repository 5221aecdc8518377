import { expect, test } from 'vitest';
import { explainFailedOfferAcceptance } from './failedOfferAcceptance.ts';

test.each([
  ['{"code":"WRONG_LOCATION","at":"RKSS","departure_icao":"RKSI"}', 'mds_err_wrong_location', { at: 'RKSS', dep: 'RKSI' }],
  ['{"code":"AIRCRAFT_NOT_AT_DEPARTURE","location_icao":"RKPC"}', 'mds_err_ac_not_at_dep', { at: 'RKPC', dep: '-' }],
  ['{"code":"LEASE_START_BLOCKED","reason":"LEASE_EXPIRED"}', 'mkt_lease_expired', undefined],
  ['{"code":"LEASE_START_BLOCKED"}', 'mas_lease_start_blocked', undefined],
  ['{"code":"toString"}', 'mds_accept_server_failed', { code: 'toString' }],
  ['{"code":7}', 'mds_accept_server_failed', { code: 'CONFLICT' }],
  ['<html>', 'mds_accept_server_failed', { code: 'CONFLICT' }],
  ['null', 'mds_accept_server_failed', { code: 'CONFLICT' }],
  [undefined, 'mds_accept_server_failed', { code: 'CONFLICT' }],
])("if the server doesn't let the player accept an offer, the player is told why (answer: %s)", (message, textKey, values) => {
  expect(explainFailedOfferAcceptance('CONFLICT', message)).toEqual({ textKey, values });
});
