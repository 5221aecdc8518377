import { expect, test } from 'vitest';
import type { AircraftStatus } from '../../rules/records/aircraft.ts';
import { isAircraftPurchaseDelivery, shouldSendAircraftAcquisitionEmail } from './acquisitionMail.ts';

test.each([
  ['DELIVERY_COMPLETE', false, false, true],
  ['FERRY_COMPLETE', true, true, false],
  ['HUB_TRANSFER', true, true, false],
  ['AI_RETURN_HUB', true, true, false],
  [null, false, false, false],
  [null, true, false, true],
  [null, false, true, true],
])('an arrival by %s, noted as a delivery: %s, stored as one: %s', (cause, persisted, local, isAnnounced) => {
  expect(shouldSendAircraftAcquisitionEmail(cause, persisted, local)).toBe(isAnnounced);
});

test.each<[AircraftStatus, string | null, boolean]>([
  ['DELIVERY', null, true],
  ['FERRY', 'RKSS', true],
  ['FERRY', null, false],
  ['대기중', 'RKSS', false],
])('%s from dealer %s', (status, dealer_icao, isDelivery) => {
  expect(isAircraftPurchaseDelivery({ status, dealer_icao })).toBe(isDelivery);
});
