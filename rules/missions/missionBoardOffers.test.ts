import { expect, test } from 'vitest';
import { createBoardOffers, type MissionBoardInput, planDestinationSearch } from './missionBoardOffers.ts';
import type { AirportForMissionOffer } from './offerDestinationsByAircraftClass.ts';
import { exampleAircraftType, exampleAirliner, exampleOwnedAircraft } from './testAircraft.ts';

const place = (
  icao: string,
  lat: number,
  lon: number,
  type: AirportForMissionOffer['type'] = 'medium_airport',
  iso_country = 'XX',
) => ({
  icao,
  type,
  lat,
  lon,
  iso_country,
});
/** A grid of airports around the player, 60 NM apart. */
const world = Array.from({ length: 41 * 41 }, (_, index) => {
  const [row, column] = [Math.floor(index / 41) - 20, (index % 41) - 20];
  return place(`${row}:${column}`, row, column, (['small_airport', 'medium_airport', 'large_airport'] as const)[index % 3]);
});

const player: MissionBoardInput = {
  airport: place('HERE', 0, 0.01),
  hubIcaos: [],
  hub: null,
  fleet: [exampleOwnedAircraft()],
  assignedAircraftId: 1,
  catalogue: [
    exampleAircraftType(),
    exampleAircraftType({
      aircraft_id: 'MP001',
      category: 'Multi Piston',
      engine_count: 2,
      range_nm: 1200,
      allowed_airport_types: 'small,medium,large',
    }),
    exampleAirliner,
  ],
  slotBonus: 0,
  dispatcher: { d05CargoBonus: 0, d06PaxBonus: 0, d09LoadFactorFloor: 0 },
  exclusions: new Set(),
  isMerge: false,
};

/** Creates 30 random mission boards, because a fault might show up only in some of them. */
const createBoards = (change: Partial<MissionBoardInput>, airports: readonly AirportForMissionOffer[] = world) => {
  let state = 1;
  const rng = () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
  const sources = { now: Date.parse('2026-11-01T12:00:00Z'), rng, pickCargoLabel: () => 'Mail' };
  return Array.from({ length: 30 }, () => createBoardOffers({ ...player, ...change }, airports, sources) ?? []);
};

test('most offers on the mission board are for the aircraft that the player has boarded', () => {
  for (const offers of createBoards({})) {
    expect(offers.length).toBeGreaterThanOrEqual(5);
    expect(offers.length).toBeLessThanOrEqual(7);
    expect(new Set(offers.map(({ arrival }) => arrival)).size).toBe(offers.length);
    expect(offers.filter(({ aircraftCategory }) => aircraftCategory === 'Single').length).toBeGreaterThanOrEqual(5);
  }
  const atHub = { airport: place('HUBB', 0, 0.01, 'large_airport'), hubIcaos: ['HUBB'], slotBonus: 2 };
  expect(Math.max(...createBoards(atHub).map((offers) => offers.length))).toBe(19);
});

test("the number of offers on the mission board is rounded up if the dispatcher's bonus makes it a fraction", () => {
  const boards = createBoards({ slotBonus: 1.4, catalogue: [exampleAircraftType({ allowed_airport_types: 'small,medium' })] });
  for (const offers of boards) expect(new Set(offers.map(({ arrival }) => arrival)).size).toBe(offers.length);
  expect(Math.max(...boards.map((offers) => offers.length))).toBe(9);
});

test("the mission board offers only loads that the player's aircraft can carry", () => {
  const catalogue = [exampleAircraftType({ max_pax: 0 }), exampleAircraftType({ aircraft_id: 'SP003' })];
  expect(
    new Set(
      createBoards({ catalogue })
        .flat()
        .map(({ missionType }) => missionType),
    ),
  ).toEqual(new Set(['Cargo']));
});

test("offers lead only to airports that the player's aircraft can use", () => {
  const large = new Set(world.filter(({ type }) => type === 'large_airport').map(({ icao }) => icao));
  const offers = createBoards({}).flat();
  expect(offers.filter(({ aircraftCategory, arrival }) => aircraftCategory === 'Single' && large.has(arrival))).toEqual([]);

  const closed = { exclusions: new Set(world.slice(1).map(({ icao }) => icao)) };
  expect(createBoards(closed).flat()).toEqual([]);
  expect(
    createBoards(
      { airport: place('HERE', 0, 0.01, 'medium_airport', 'IL') },
      world.map((one) => ({ ...one, iso_country: 'IR' })),
    ).flat(),
  ).toEqual([]);
  expect(planDestinationSearch(player).maxDistanceNm).toBe(680);
  expect(planDestinationSearch({ ...player, assignedAircraftId: null })).toMatchObject({ maxDistanceNm: 1000, zoom: 8 });
});

test("if the player has boarded no aircraft, most offers are for the highest aircraft class in the company's fleet", () => {
  for (const offers of createBoards({ assignedAircraftId: null })) {
    const classes = offers.map(({ aircraftCategory }) => aircraftCategory).sort();
    expect(classes).toEqual(['Multi', 'Multi', 'Single', 'Single', 'Single', 'Single', 'Single']);
  }
});

test('away from the hub, the first offer on the mission board is a flight back to the hub', () => {
  const hub = place('HUBB', 5, 5, 'large_airport');
  const home = { hubIcaos: ['HUBB'], hub, catalogue: [exampleAircraftType({ allowed_airport_types: 'small,medium,large' })] };
  for (const offers of createBoards(home)) {
    expect(offers[0]).toMatchObject({ arrival: 'HUBB', isHubReturn: true });
    expect(offers.length).toBeLessThanOrEqual(7);
  }
  // 12 degrees are 720 NM. The aircraft can fly that far, but missions use only 85 % of its range.
  expect(
    createBoards({ ...home, hub: place('HUBB', 0, 12, 'large_airport') })
      .flat()
      .some(({ isHubReturn }) => isHubReturn),
  ).toBe(false);
});

test('the offer for a special event is the last one on the mission board', () => {
  const airport = place('ZBAA', 0, 0.01, 'large_airport');
  const airports = [...world, place('ZKPY', 5, 5, 'large_airport')];
  const fleet = [exampleOwnedAircraft({ aircraft_id: 'AL002' })];
  for (const offers of createBoards({ airport, fleet }, airports)) {
    expect(offers.findIndex(({ arrival }) => arrival === 'ZKPY')).toBe(offers.length - 1);
  }
  expect(
    createBoards({ airport }, airports)
      .flat()
      .some(({ arrival }) => arrival === 'ZKPY'),
  ).toBe(false);
});

test('offers that are added to an existing list appear one after the other, not all at once', () => {
  const offers = createBoards({ isMerge: true }).flat();
  for (const offset of offers.map(({ appearOffsetMin = -1 }) => appearOffsetMin)) expect(offset).toBeGreaterThanOrEqual(0);
  expect(Math.max(...offers.map(({ appearOffsetMin = 0 }) => appearOffsetMin))).toBeGreaterThan(15);
  expect(
    new Set(
      createBoards({})
        .flat()
        .map(({ appearOffsetMin }) => appearOffsetMin),
    ),
  ).toEqual(new Set([0]));
});

test("no mission board is created if the type of the player's aircraft is unknown", () => {
  const sources = { now: 0, rng: () => 0, pickCargoLabel: () => '' };
  expect(createBoardOffers({ ...player, catalogue: [] }, world, sources)).toBeNull();
});
