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
])(
  "an arrival is announced by mail only if the aircraft is new to the company (server's cause of the flight: %s, new according to the arrival report: %s, new according to the save: %s, mail: %s)",
  (cause, persisted, local, isAnnounced) => {
    expect(shouldSendAircraftAcquisitionEmail(cause, persisted, local)).toBe(isAnnounced);
  },
);

test.each<[AircraftStatus, string | null, boolean]>([
  ['DELIVERY', null, true],
  ['FERRY', 'RKSS', true],
  ['FERRY', null, false],
  ['대기중', 'RKSS', false],
])(
  "an aircraft is on its delivery flight if its status is DELIVERY, or FERRY with a dealer's airport (status: %s, dealer's airport: %s, delivery flight: %s)",
  (status, dealer_icao, isDelivery) => {
    expect(isAircraftPurchaseDelivery({ status, dealer_icao })).toBe(isDelivery);
  },
);
