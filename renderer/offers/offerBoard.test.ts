import { beforeEach, expect, test, vi } from 'vitest';
import { exampleAircraftType, exampleOwnedAircraft } from '../../rules/missions/testAircraft.ts';
import type { AirportMissionsRow, AirportWithRunways } from '../../rules/records/airports.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const start = Date.parse('2026-11-01T12:00:00Z');
beforeEach(() => {
  vi.useFakeTimers({ now: start, toFake: ['Date'] });
  let seed = 7;
  vi.spyOn(Math, 'random').mockImplementation(() => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed / 2_147_483_647;
  });
});

/** Thirty airports in a row, each 60 NM from the next. */
const airports = Array.from({ length: 30 }, (_, index) =>
  castPartialObject<AirportWithRunways>({ icao: `A${index}`, type: 'medium_airport', lat: index, lon: 0.01, iso_country: 'XX' }),
);

/** Starts the program with this save, and opens the board of a player at airport A0. */
const openBoard = async (saved: Record<string, AirportMissionsRow> = {}, change: { assignedAircraftId?: number } = {}) => {
  const store = (icao: string, missions: unknown, generated_at: string, generationContext: unknown) => {
    saved[icao] = { icao, generated_at, mission_json: JSON.stringify({ missions, generationContext }) };
    return Promise.resolve(true);
  };
  /** A test replaces these functions to change something while the board searches airports or reads the saved offers. */
  const meanwhile: Record<'searching' | 'reading', () => void> = { searching: () => undefined, reading: () => undefined };
  const answers = {
    getByIcao: (icao: unknown) => Promise.resolve(airports.find((each) => each.icao === icao) ?? null),
    queryBounds: () => {
      meanwhile.searching();
      return Promise.resolve(airports);
    },
    getMissionExclusions: () => Promise.resolve({ icaos: ['a5'] }),
    getAll: () => Promise.resolve([exampleAircraftType()]),
    getAirportMissions: (icao: unknown) => {
      meanwhile.reading();
      return Promise.resolve(saved[String(icao)] ?? null);
    },
    setAirportMissions: store as (...args: unknown[]) => unknown,
  };
  const { usePlayerStore } = await loadPage(null, answers);
  const aircraft = [1, 2].map((id) =>
    castPartialObject<ReturnType<typeof usePlayerStore.getState>['aircraft'][number]>({
      ...exampleOwnedAircraft({ id }),
      parked_icao: 'RKSI',
    }),
  );
  usePlayerStore.setState({ currentAirportIcao: 'A0', hubIcaos: ['A0'], aircraft, assignedAircraftId: 1, ...change });
  await (await import('../state/referenceData.ts')).loadAircraftCatalogue();
  const board = (await import('./offerBoard.ts')).createOfferBoardStore();
  await board.open();
  const offers = () => board.useBoard.getState().list?.missions ?? [];
  return { ...board, usePlayerStore, meanwhile, saved, offers, ids: () => offers().map(({ id }) => id) };
};

const later = (minutes: number) => vi.setSystemTime(start + minutes * 60_000);

test('after a restart the board shows the saved offers again, unless they are too old', async () => {
  const first = await openBoard();
  expect(first.ids().length).toBeGreaterThan(5);
  expect(first.ids().join()).not.toContain('-A5-');
  later(11);
  expect((await openBoard(first.saved)).ids()).toEqual(first.ids());
  expect((await openBoard(first.saved, { assignedAircraftId: 2 })).ids()).not.toEqual(first.ids());
  later(24);
  const second = await openBoard(first.saved);
  expect(second.ids()).not.toEqual(first.ids());
  // The computer's clock is set back, so the saved offers seem to come from the future.
  later(-60);
  expect((await openBoard(first.saved)).ids()).not.toEqual(second.ids());
});

test('when the player boards another aircraft, all offers on the board are replaced', async () => {
  const { follow, ids, usePlayerStore } = await openBoard();
  const before = ids();
  await follow();
  expect(ids()).toEqual(before);
  usePlayerStore.setState({ assignedAircraftId: 2 });
  await follow();
  expect(ids()).not.toEqual(before);
});

test('the board is full at once if another aircraft was boarded while the board was hidden, and new offers were due meanwhile', async () => {
  const { tick, offers, usePlayerStore } = await openBoard();
  usePlayerStore.setState({ assignedAircraftId: 2 });
  later(31);
  await tick();
  expect(offers().length).toBeGreaterThan(5);
  expect(offers().filter(({ appearOffsetMin }) => appearOffsetMin)).toEqual([]);
});

test('if the player leaves an airport while its offers are being created, these offers are never shown', async () => {
  const { renew, open, usePlayerStore, offers, saved } = await openBoard();
  const stored = saved.A0;
  later(1);
  const slow = renew();
  usePlayerStore.setState({ currentAirportIcao: 'A9' });
  await Promise.all([slow, open()]);
  const departures = offers().map(({ departure }) => departure);
  expect(new Set(departures)).toEqual(new Set(['A9']));
  expect(saved.A0).toBe(stored);
});

test('a player who boards another aircraft while offers are being created or loaded gets offers for that aircraft', async () => {
  const { renew, open, usePlayerStore, meanwhile, saved, ids } = await openBoard();
  const board = (assignedAircraftId: number) => () => usePlayerStore.setState({ assignedAircraftId });
  const madeFor = () => JSON.parse(saved.A0?.mission_json ?? '').generationContext.assignedAircraftId;
  meanwhile.searching = board(2);
  await renew();
  expect(madeFor()).toBe(2);
  const before = ids();
  usePlayerStore.setState({ airportMissionCache: {} });
  Object.assign(meanwhile, { searching: board(1), reading: board(1) });
  await open();
  expect(madeFor()).toBe(1);
  expect(ids()).not.toEqual(before);
});

test('new offers replace the expired ones on the board and in the save', async () => {
  // The board is opened after a restart, with the offers of the save.
  const { tick, offers, saved } = await openBoard((await openBoard()).saved);
  const before = offers();
  later(31);
  await tick();
  expect(offers()).toEqual(before);
  // By now all offers for passengers have expired, but none for cargo.
  later(275);
  await tick();
  const missions = offers();
  const standing = before.filter(({ missionType }) => missionType === 'Cargo');
  expect(missions.slice(0, standing.length)).toEqual(standing);
  expect(missions.length).toBe(before.length);
  expect(JSON.parse(saved.A0?.mission_json ?? '').missions).toEqual(missions);
  expect(saved.A0?.generated_at).toBe('2026-11-01T16:35:00.000Z');
});
