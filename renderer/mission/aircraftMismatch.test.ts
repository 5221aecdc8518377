import { afterAll, expect, test } from 'vitest';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { referenceQueriesForTests } from '../flight/testFlight.ts';
import type { UnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

afterAll(() => referenceQueriesForTests.close());
await loadPage(null);
const { aircraftSpecMismatchMessage } = await import('./aircraftMismatch.ts');

const typeOf = (name: string) => referenceQueriesForTests.aircraft.getAll().find(({ short_name }) => short_name === name) ?? null;
const flying = (flownType: CatalogueAircraft | null, requiredType: CatalogueAircraft | null) =>
  castPartialObject<UnsavedFlightState>({
    recognised: castPartialObject({ category: flownType?.category ?? '' }),
    flownType,
    requiredType,
    departure: null,
    arrival: null,
  });
const checkRide = (aircraftCategory: ActiveMission['aircraftCategory'], checkRideRatingIndex: number) =>
  castPartialObject<ActiveMission>({ isCheckRide: true, aircraftCategory, checkRideRatingIndex, missionType: 'Training' });

test.each<[string, string, string | null, Partial<ActiveMission>]>([
  ['현재(Airliner) ≠ 의뢰(Heavy)', 'A320', null, checkRide('Airliner', 4)],
  ['현재(Jet) ≠ 의뢰(Airliner)', 'CJ4', null, checkRide('Airliner', 3)],
  // This check ride accepts only certain airliners, and the CRJ7 isn't one of them.
  ['기종 불일치', 'CRJ7', null, checkRide('Airliner', 3)],
  ['현재(Single Piston) ≠ 의뢰(Turboprop)', 'C172', 'C208', { aircraftCategory: 'Single' }],
  ['기종 불일치', 'DHC6', 'C208', { aircraftCategory: 'Single' }],
])('the player reads the warning "%s" after loading the wrong aircraft (loaded: %s)', (text, flown, required, mission) => {
  const screen = flying(typeOf(flown), required === null ? null : typeOf(required));
  expect(aircraftSpecMismatchMessage(castPartialObject<ActiveMission>({ missionType: 'PAX', ...mission }), screen)).toBe(
    `⚠\uFE0F ${text}`,
  );
});
