/** Checks with random offers that a player who boards another aircraft can accept only what can be flown in it. */
import { expect, test, vi } from 'vitest';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { checkAcceptance } from '../../rules/missions/aircraftAndCrewEligibility.ts';
import { aircraftSpecMismatchReason } from '../../rules/missions/aircraftFit.ts';
import { missionCargoKg, missionPassengerCount } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { createBoardOffers, planDestinationSearch } from '../../rules/missions/missionBoardOffers.ts';
import { withGeneralMissionPolicy } from '../../rules/missions/missionDistanceRulesByAircraft.ts';
import { cargoMissionTypes, passengerMissionTypes } from '../../rules/missions/passengerAndCargoCapacity.ts';
import { exampleOwnedAircraft } from '../../rules/missions/testAircraft.ts';
import type { ServerMs } from '../../rules/times.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { makeBoardRows } from './boardRows.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

const { airports, aircraft } = createReferenceQueries('DB');
const catalogue = aircraft.getAll().map(withGeneralMissionPolicy);
const pick = <Entry>(entries: readonly Entry[]): Entry => entries[Math.floor(Math.random() * entries.length)] as Entry;
const now = Date.now();

test('a player who has boarded another aircraft can accept only offers that this aircraft can fly', () => {
  let accepted = 0;
  for (let round = 0; round < 300; round += 1) {
    const fleet = [1, 2].map((id) => {
      const { aircraft_id, category } = pick(catalogue);
      return castPartialObject<OwnedAircraft>({
        ...exampleOwnedAircraft({ id, aircraft_id, type: category }),
        parked_icao: 'RKSI',
      });
    });
    const airport = airports.getByIcao(pick(['RKSI', 'RKPU', 'RKPC', 'EGLL', 'KBOS', 'EGLC']));
    if (!airport) throw new Error('NO_AIRPORT');
    const input = {
      airport,
      hubIcaos: [airport.icao],
      hub: airport,
      fleet,
      assignedAircraftId: pick([null, 1]),
      catalogue,
      slotBonus: 0,
      exclusions: new Set<string>(),
      isMerge: false,
      dispatcher: { d05CargoBonus: 0, d06PaxBonus: 0, d09LoadFactorFloor: 0 },
    };
    const { bounds, zoom } = planDestinationSearch(input);
    const sources = { now, rng: Math.random, pickCargoLabel: () => '' };
    const drawn = createBoardOffers(input, airports.queryBounds({ ...bounds, zoom }), sources) ?? [];
    const known = Object.fromEntries(
      [airport.icao, ...drawn.map(({ arrival }) => arrival)].map((icao) => [icao, airports.getByIcao(icao)]),
    );

    const boarded = fleet[1] as OwnedAircraft;
    const type = catalogue.find(({ aircraft_id }) => aircraft_id === boarded.aircraft_id) ?? null;
    const company = { catalogue, fleet, assignedAircraftId: boarded.id };
    for (const { offer, arr, distNm } of makeBoardRows(drawn, known, company, now as ServerMs)) {
      const { missionType, departure, loadFactor = 0, maxPax, cargoCapKg } = offer;
      const wish = {
        missionClass: offer.resolvedCategory,
        missionType,
        distanceNm: distNm,
        departure,
        currentAirport: departure,
        assignedAircraftId: boarded.id,
        madeForId: offer.assignedAircraft?.id ?? null,
        assignment: { allowed: true },
      } as const;
      if (checkAcceptance(wish, fleet, catalogue, [], { now: now as ServerMs })) continue;
      accepted += 1;
      const demand = {
        isGeneralMission: true,
        cargoMission: cargoMissionTypes.includes(missionType),
        paxMission: passengerMissionTypes.includes(missionType),
        requiredCargoKg: missionCargoKg(cargoCapKg, loadFactor),
        requiredPax: missionPassengerCount(maxPax, loadFactor),
        distanceNm: Math.round(haversineNm(airport.lat, airport.lon, arr.lat, arr.lon)),
      };
      expect([type?.short_name, missionType, aircraftSpecMismatchReason(type, type, demand)]).toEqual([
        type?.short_name,
        missionType,
        null,
      ]);
    }
  }
  expect(accepted).toBeGreaterThan(50);
});
