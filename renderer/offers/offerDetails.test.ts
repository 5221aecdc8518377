import { expect, test } from 'vitest';
import { exampleOwned, exampleType } from '../../rules/missions/exampleAircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { partly } from '../state/testPage.ts';
import { describeOffer } from './offerDetails.ts';

const airport = (icao: string, lat: number) => partly<AirportWithRunways>({ icao, lat, lon: 0, type: 'small_airport' });

test('a check ride has nothing to do with the aircraft on board of which the player is', () => {
  const offer = partly<MissionOffer>({ missionType: 'Training', aircraftCategory: 'Multi', isCheckRide: true });
  const world = {
    player: { aircraft: [partly<OwnedAircraft>(exampleOwned())], assignedAircraftId: 1, currentAirportIcao: 'HERE', level: 1 },
    ...{ employees: [], catalogue: [exampleType()], dispatcher: null, loadedType: null, fuelDiscount: 0 },
  };
  const { assigned, minutes } = describeOffer(offer, { dep: airport('HERE', 0), arr: airport('NEAR', 2) }, world);
  expect(assigned).toBeUndefined();
  // 120 miles at the 200 knots of its class.
  expect(minutes).toBe(61);
});
