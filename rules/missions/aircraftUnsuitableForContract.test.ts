import { expect, test } from 'vitest';
import { competitiveCandidateEligibilityReason } from './aircraftUnsuitableForContract.ts';
import { exampleAircraftType, exampleAirliner, exampleOwnedAircraft } from './testAircraft.ts';

const requirements = {
  requiredClass: 'AIRLINER',
  missionType: 'PAX',
  requiredPax: 150,
  requiredCargoKg: null,
  distanceNm: 650,
  depAirportType: 'large_airport',
  arrAirportType: 'medium_airport',
} as const;
const jet = { ...exampleAirliner, aircraft_id: 'JT002', category: 'Jet', allowed_airport_types: 'small,medium' } as const;
const jetRoute = { requiredClass: 'JET', depAirportType: 'small_airport' } as const;

test.each([
  [{}, {}, exampleAirliner, null],
  [{}, {}, undefined, 'unavailable'],
  [{ status: '정비중' }, {}, exampleAirliner, 'unavailable'],
  [{ server_instance_id: null }, {}, exampleAirliner, 'unavailable'],
  [{ remaining_life_hours: 0 }, {}, exampleAirliner, 'unavailable'],
  [{ remaining_life_hours: null }, {}, exampleAirliner, null],
  [{ id: 99 }, {}, exampleAirliner, 'unavailable'],
  [{}, {}, exampleAircraftType(), 'class'],
  [{}, { distanceNm: 200 }, exampleAirliner, null],
  [{}, { distanceNm: 2551 }, exampleAirliner, 'range'],
  [{}, { requiredPax: 151 }, exampleAirliner, 'capacity'],
  [{}, { missionType: 'VIP', requiredPax: 4 }, exampleAirliner, 'capacity'],
  [{}, { missionType: 'Cargo' }, exampleAirliner, null],
  [{}, { missionType: 'Cargo', requiredCargoKg: 15_000 }, exampleAirliner, null],
  [{}, { missionType: 'Cargo', requiredCargoKg: 15_001 }, exampleAirliner, 'capacity'],
  [{}, { arrAirportType: null }, exampleAirliner, 'airport'],
  [{}, {}, { ...exampleAirliner, aircraft_id: 'AL001' }, 'airport'],
  [{}, { arrAirportType: 'large_airport' }, { ...exampleAirliner, aircraft_id: 'AL001' }, null],
  [{}, jetRoute, jet, 'airport'],
  [{}, { ...jetRoute, requiredClass: 'TURBOPROP' }, { ...jet, category: 'Turboprop' }, null],
  [{}, jetRoute, { ...jet, aircraft_id: 'JT001' }, null],
] as const)(
  'only an available aircraft of a suitable type can fly a contract (aircraft: %o, contract: %o)',
  (owned, change, aircraft, reason) => {
    const activeAiAircraftIds = new Set([99]);
    const ownedAircraft = exampleOwnedAircraft(owned);
    expect(
      competitiveCandidateEligibilityReason({ ...requirements, ...change, ownedAircraft, activeAiAircraftIds, aircraft }),
    ).toBe(reason);
  },
);
