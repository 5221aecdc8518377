import { expect, test, vi } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

const user = (columns: Partial<UserStatusRow>) => ({ user: castPartialObject<UserStatusRow>(columns) });
const aircraft = (columns: Partial<OwnedAircraftRow>) =>
  castPartialObject<OwnedAircraftRow>({ id: 1, parked_icao: 'RKSI', ...columns });

test.each([
  [
    null,
    { companyName: '하늘빛 항공', balance: 100_000, level: 1, tutorialStep: 10, hubIcaos: [], careerStats: { totalFlights: 0 } },
  ],
  [
    user({ company_name: '', balance: 0, reputation: 0, level: 7 }),
    { companyName: '하늘빛 항공', balance: 0, reputation: 0, level: 7 },
  ],
  [
    { hubs: ['RKPC', 'RKSI'], visited: ['RKSI'] },
    { hubIcaos: ['RKPC', 'RKSI'], visitedAirports: ['RKSI'], playerName: '기장' },
  ],
  [user({ gacha_pity_count: 7 }), { gachaPityCount: { PILOT: 7, DISPATCHER: 7, MECHANIC: 7, HR: 7 } }],
  [user({ gacha_pity_count: '7' }), { gachaPityCount: { PILOT: 0, DISPATCHER: 0, MECHANIC: 0, HR: 0 } }],
  [user({ gacha_pity_count: '{"PILOT":3}' }), { gachaPityCount: { PILOT: 3, DISPATCHER: 0, MECHANIC: 0, HR: 0 } }],
  [
    user({ check_ride_paid_ratings: '[1,"2",3]', check_ride_status: '{' }),
    { checkRidePaidRatings: [1, 3], checkRideStatus: null },
  ],
  [user({ check_ride_paid_ratings: '{"a":1}' }), { checkRidePaidRatings: [] }],
])('from the save %j the page loads the company values %j', async (saved, shown) => {
  const { usePlayerStore } = await loadPage(saved);
  expect(usePlayerStore.getState()).toMatchObject(shown);
});

test("an aircraft is left out of the fleet if the save doesn't contain its airport", async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const rows = [
    aircraft({ id: 1, parked_icao: '  ' }),
    aircraft({ id: 2, parked_icao: ' RKSI ', image_key: 'c172', range_nm: 640 }),
  ];
  const { usePlayerStore } = await loadPage({ aircraft: rows });
  const [found, ...others] = usePlayerStore.getState().aircraft;
  expect(found).toMatchObject({ id: 2, parked_icao: 'RKSI', image: '/images/aircraft/c172.png', range: 640, ai_status: 'IDLE' });
  expect(others).toEqual([]);
  expect(log).toHaveBeenCalledWith('[playerStore] owned aircraft excluded — authoritative location missing:', 1);
});

test('the page writes only changed values into the save, and none that the server decides', async () => {
  const { usePlayerStore, takeCalls } = await loadPage({ hubs: ['RKSI'], aircraft: [aircraft({})] });
  const store = usePlayerStore.getState();
  store.setSimbriefId(' 123 ');
  store.setHubIcao('RKSI');
  store.setHubIcao('RJTT');
  store.markLevelUpModalShown(3);
  store.markLevelUpModalShown(2);
  store.addCheckRidePaidRating(1);
  store.addCheckRidePaidRating(1);
  store.initAircraftLifeHours(1, 900);
  store.setHubVisited(1, 0);
  expect(takeCalls()).toEqual([
    ['saveUser', { simbrief_id: '123' }],
    ['setHub', 'RJTT'],
    ['saveUser', { level_up_modal_level: 3 }],
    ['saveUser', { check_ride_paid_ratings: '[1]' }],
    ['upsertAircraft', { id: 1, hub_visited: 0 }],
  ]);
  expect(usePlayerStore.getState()).toMatchObject({
    hubIcaos: ['RKSI', 'RJTT'],
    aircraft: [{ max_life_hours: 900, remaining_life_hours: 900, hub_visited: 0 }],
  });
});

test.each([
  [{ level: 4, xp: 0 }, 2086, { level: 6, xp: 0 }, ['Multi']],
  [{ level: 4, xp: 0, pilot_rating_index: 1 }, 2086, { level: 6, xp: 0 }, []],
  [{ level: 9, xp: 0, pilot_rating_index: 1 }, 53_248, { level: 21, xp: 0 }, ['Jet', 'Airliner']],
  [{ level: 49, xp: 0 }, 1_000_000, { level: 50, xp: 0 }, []],
  [{ level: 50, xp: 0 }, 10, { level: 50, xp: 0 }, []],
])(
  'a player with %j who gains %d points of experience reaches %j, and gets mails about these new check rides: %j',
  async (before, amount, after, ratings) => {
    const { usePlayerStore, takeCalls } = await loadPage(user(before));
    usePlayerStore.getState().addUserXp(amount);
    expect(usePlayerStore.getState()).toMatchObject(after);
    const mails = takeCalls() as [string, { subject: string }][];
    expect(mails.map(([, { subject }]) => subject)).toEqual(ratings.map((rating) => expect.stringContaining(` ${rating} `)));
  },
);

test.each([
  [35, 4, {}, 37],
  [35, 4, { flat: true }, 39],
  [99, 10, {}, 100],
  [2, -5, {}, 0],
])('a reputation of %d that is changed by %d with the options %j becomes %d', async (reputation, change, options, after) => {
  const { usePlayerStore } = await loadPage(user({ reputation }));
  usePlayerStore.getState().addReputation(change, options);
  expect(usePlayerStore.getState().reputation).toBe(after);
});

test('each full hour in the air earns the player one mile as a reward, and the remaining seconds count towards the next mile', async () => {
  const { usePlayerStore } = await loadPage(user({ flight_seconds_accumulator: 3000, special_currency: 1 }));
  expect(usePlayerStore.getState().addFlightSeconds(4500)).toBe(2);
  expect(usePlayerStore.getState()).toMatchObject({ flightSecondsAccumulator: 300, specialCurrency: 3 });
});

test('the totals of a career come from the server, but records such as the longest flight are kept by the page', async () => {
  const { usePlayerStore } = await loadPage(user({ total_flights: 9, total_landing_fpm: 100, total_landing_count: 1 }));
  const flown = { flightTime: 60, distanceNm: 200, earnings: 5000, landingFpm: 180 };
  const serverCareer = { total_flights: 3, total_flight_sec: 7200, total_distance_nm: 10, total_earnings: 20 };
  usePlayerStore.getState().updateCareerStats({ ...flown, serverCareer });
  const columns = usePlayerStore.getState().updateCareerStats({ ...flown, earnings: 1, landingFpm: 0 });
  expect(usePlayerStore.getState().careerStats).toEqual({
    totalFlights: 4,
    totalFlightTime: 180,
    totalDistanceNm: 210,
    totalEarnings: 21,
    totalLandingFpm: 280,
    totalLandingCount: 2,
    bestSingleEarnings: 5000,
    bestDistanceNm: 200,
    bestFlightTime: 60,
  });
  expect(columns).toMatchObject({ total_flights: 4, total_landing_count: 2, best_single_earnings: 5000 });
});

test('company figures from the server are ignored if the page already has newer ones', async () => {
  const { usePlayerStore, takeCalls } = await loadPage({});
  const apply = (version: number | undefined, balance: number) => {
    usePlayerStore
      .getState()
      .applyServerEconomy(castPartialObject<ServerEconomy>({ ...(version && { version }), balance, last_settled_at: null }));
    const { balance: shown, economyVersion } = usePlayerStore.getState();
    return [shown, economyVersion, takeCalls().length];
  };
  expect(apply(8, 80)).toEqual([80, 8, 1]);
  expect(apply(7, 70)).toEqual([80, 8, 0]);
  expect(apply(8, 81)).toEqual([81, 8, 1]);
  expect(apply(undefined, 90)).toEqual([90, 8, 1]);
  usePlayerStore.getState().reloadFromDb();
  expect(usePlayerStore.getState()).toMatchObject({ balance: 100_000, economyVersion: 8 });
});

test('the page still shows the company after the save has become unreadable', async () => {
  const { usePlayerStore, useStaffStore, replaceSave } = await loadPage({
    ...user({ company_name: 'Larkspur Air', total_flights: 900, best_distance_nm: 5000 }),
    employees: [castPartialObject({ hired_id: 1, name: 'Nova' })],
  });
  replaceSave(null);
  usePlayerStore.getState().reloadFromDb();
  useStaffStore.getState().reloadFromDb();
  expect(usePlayerStore.getState().companyName).toBe('Larkspur Air');
  expect(useStaffStore.getState().employees).toMatchObject([{ name: 'Nova' }]);
  const career = usePlayerStore.getState().updateCareerStats({ flightTime: 60, distanceNm: 100, earnings: 1 });
  expect(career).toMatchObject({ total_flights: 901, best_distance_nm: 5000 });
});

test("an answer from the server about one aircraft leaves the company's other aircraft unchanged", async () => {
  const { usePlayerStore } = await loadPage({
    aircraft: [aircraft({ id: 1 }), aircraft({ id: 2 })],
    ...user({ gacha_pity_count: 5 }),
  });
  const store = usePlayerStore.getState();
  const [, second] = store.aircraft;
  store.applyAircraftInstanceMap([
    { localId: 1, instanceId: 'a' },
    { localId: 3, instanceId: 'b' },
  ]);
  store.applyServerVisitedAirports([' rksi', 'RKSI', '', 'rjtt']);
  store.applyServerPity({ PILOT: 0 });
  expect(usePlayerStore.getState()).toMatchObject({
    aircraft: [{ id: 1, server_instance_id: 'a', parked_icao: 'RKSI' }, second],
    visitedAirports: ['RKSI', 'RJTT'],
    gachaPityCount: { PILOT: 0, HR: 5 },
  });
  expect(usePlayerStore.getState().aircraft[1]).toBe(second);
});
