import { expect, test } from 'vitest';
import { previewMissionReward } from '../../rules/missions/rewardPreview.ts';
import { exampleAircraftType, exampleAirliner, exampleOwnedAircraft } from '../../rules/missions/testAircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { makeBoardRows } from './boardRows.ts';
import { describeOffer } from './computeOfferDetails.ts';
import { canTypeFlyOffer } from './useSimulatorAircraftFit.ts';

const airport = (icao: string, lat: number) =>
  castPartialObject<AirportWithRunways>({ icao, lat, lon: 0, type: 'large_airport', iso_country: 'XX', runways: [] });
const [dep, arr] = [airport('HERE', 0), airport('FARR', 10)];

/** The player has boarded a four-seater, the only aircraft of the company. */
const player = {
  aircraft: [castPartialObject<OwnedAircraft>({ ...exampleOwnedAircraft(), parked_icao: 'RKSI' })],
  assignedAircraftId: 1,
  currentAirportIcao: 'HERE',
  level: 1,
};
const catalogue = [exampleAircraftType(), exampleAirliner];
const world = { player, catalogue, employees: [], dispatcher: null, loadedType: null };

test('an offer that no aircraft of the company can fly has the same pay and duration in its details as on the board', () => {
  const now = parseServerTimeMs(new Date().toISOString());
  const candidate = {
    id: 'o',
    departure: 'HERE',
    arrival: 'FARR',
    missionType: 'PAX' as const,
    loadFactor: 1,
    variation: 1,
  } as const;
  const company = { catalogue, fleet: player.aircraft, assignedAircraftId: 1 };
  const [row] = makeBoardRows([{ ...candidate, aircraftCategory: 'Airliner' }], { HERE: dep, FARR: arr }, company, now);
  const { preview, minutes } = describeOffer(row?.offer as MissionOffer, { dep, arr }, world);
  expect(previewMissionReward(preview, { now }).base).toBe(row?.offer.listedReward);
  expect(minutes).toBe(Math.round((600 / (exampleAirliner.cruise_speed_kts ?? 0)) * 60 + 25));
});

const twin = exampleAircraftType({ aircraft_id: 'MP001', category: 'Multi Piston', engine_count: 2, range_nm: 1200, max_pax: 8 });

test.each([
  ['a four-seater', 'an aircraft', exampleAircraftType(), player, false],
  ['a four-seater', 'no aircraft', exampleAircraftType(), { ...player, assignedAircraftId: null }, false],
  ['a twin', 'no aircraft', twin, { ...player, assignedAircraftId: null }, true],
])(
  'an offer for twin-engined aircraft can be flown only if the simulator’s aircraft has two engines (in the simulator: %s, boarded: %s)',
  (_, __, type, onBoard, isFit) => {
    const offer = castPartialObject<MissionOffer>({ missionType: 'PAX', aircraftCategory: 'Multi', maxPax: 8, loadFactor: 0.3 });
    const details = describeOffer(offer, { dep, arr }, { ...world, player: onBoard });
    expect(canTypeFlyOffer(offer, type, details, catalogue)).toBe(isFit);
  },
);

test('the details of a check ride don’t depend on the aircraft that the player has boarded', () => {
  const offer = castPartialObject<MissionOffer>({ missionType: 'Training', aircraftCategory: 'Multi', isCheckRide: true });
  const { assigned, minutes } = describeOffer(offer, { dep, arr }, world);
  expect(assigned).toBeUndefined();
  // At the 200 knots of this class, 600 NM take 180 minutes. Taxi, climb and approach add 25.
  expect(minutes).toBe(205);
});
