import { expect, test } from 'vitest';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject, loadPage, startCompanyUpdatesFromServer } from '../state/testStoresFilledFromSave.ts';

const settlement = castPartialObject<ServerSettlement>({
  time_policy: 'COMPLETE_CLICK_V1',
  txn_id: 'x',
  flight_time_sec: 600,
  drops: ['ITM_1'],
  special_granted: 1,
  base_reward: 100,
  region_bonus: 0,
  continent_bonus: 0,
  weather_bonus: 0,
  is_critical: false,
  fuel_cost: 20,
  landing_fee: 50,
  lighting_fee: 0,
  net_earned: 80,
  reputation_delta: 0.5,
  xp_gained: 10,
});
const paid = {
  ok: true,
  data: {
    settlement,
    economy: { version: 2, balance: 580, level: 3, xp: 0 },
    career: { total_flights: 9, total_flight_sec: 3600, total_distance_nm: 500, total_earnings: 900 },
    visited_airports: ['RKPC'],
  },
};

/** Makes the report of a flight fail before the page has asked the server for anything. */
const breakAtEntry = (mark?: unknown): void => {
  if (mark === 'doCompleteEntry') throw new Error('BROKEN');
};

/** Loads a page with a flight that has landed at its destination airport and already has a price. */
const land = async (answers: Record<string, () => unknown> = {}, mission: Partial<ActiveMission> = {}, isSignedIn = true) => {
  const accepted = {
    id: 'm',
    token: 't',
    departure: 'RKPU',
    arrival: 'RKPC',
    missionType: 'PAX',
    selectedAircraftId: 7,
    ...mission,
  };
  const progress: StoredMissionProgress = {
    settlementPrep: { requested: true, ready: true, settlement, blockedCode: null },
    landingDetection: { touchdownFpm: 150, touchdownValid: true },
  };
  const user = castPartialObject<UserStatusRow>({
    balance: 500,
    level: 2,
    xp: 600,
    reputation: 20,
    pilot_rating_index: 0,
    active_mission_json: JSON.stringify(accepted),
    active_mission_phase: 'APPROACHING_ARRIVAL',
    active_mission_progress_json: JSON.stringify(progress),
    check_ride_status: mission.isCheckRide ? JSON.stringify({ status: 'ACTIVE', mission: { offerToken: 't' } }) : null,
  });
  const page = await loadPage({ user }, {
    missionComplete: () => Promise.resolve(paid),
    getAll: () => Promise.resolve([{ item_id: 'ITM_1', name_en: 'Tea' }]),
    getTransactions: () => Promise.resolve([]),
    ...answers,
  } as never);
  Object.assign(window, { inventoryAPI: window.flightLogAPI });
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  const { useFlightResult } = await import('./completedFlightResult.ts');
  const { handleRealComplete } = await import('./priceAndReportLandedFlight.ts');
  useAuthorityStore.setState(({ status }) => ({ status: { ...status, phase: isSignedIn ? 'READY' : 'OFFLINE' } }));
  const recognised = castPartialObject<NonNullable<ReturnType<typeof useUnsavedFlightState.getState>['recognised']>>({
    matched: true,
    aircraft_id: 'SP002',
  });
  useUnsavedFlightState.setState({ arrivalLandingEligible: true, recognised });
  page.useMissionStore.setState({ canComplete: true, startupRestorePending: false });
  page.takeCalls();
  return {
    ...page,
    report: handleRealComplete,
    screen: useUnsavedFlightState.getState,
    mission: page.useMissionStore.getState,
    player: page.usePlayerStore.getState,
    shown: () => useFlightResult.getState().result,
    timesCalled: (name: string, calls: unknown[][]) => calls.filter(([member]) => member === name).length,
  };
};

type Flight = Awaited<ReturnType<typeof land>>;

test('a flight is paid, logged and booked once, however often it is reported', async () => {
  const flight = await land();
  const fleet = [6, 7].map((id) => castPartialObject<OwnedAircraft>({ id, aircraft_id: 'SP002', category: 'Single Piston' }));
  flight.usePlayerStore.setState({ aircraft: fleet });
  await Promise.all([flight.report(), flight.report()]);
  await flight.report();
  const calls = flight.takeCalls();
  const once = ['missionComplete', 'clearActiveMission', 'addFlight', 'addTransaction', 'addItem'];
  expect(once.map((name) => flight.timesCalled(name, calls))).toEqual([1, 1, 1, 1, 1]);
  const order = calls.map(([member]) => member);
  expect(order.indexOf('saveActiveMission')).toBeLessThan(order.indexOf('missionComplete'));
  expect(calls).toContainEqual([
    'addTransaction',
    expect.objectContaining({ source_key: 'txn:x', amount: 80, balance_after: 580 }),
  ]);
  expect(calls).toContainEqual(['addFlight', expect.objectContaining({ net_earned: 80, flight_time_min: 10, landed_fpm: 150 })]);
  // The call names the completed mission, because the player might already have accepted another one.
  expect(calls).toContainEqual(['clearActiveMission', 'm', expect.anything()]);
  expect(flight.mission().phase).toBe('COMPLETED');
  expect(flight.player().aircraft.map(({ mission_count }) => mission_count)).toEqual([undefined, 1]);
  expect(flight.player()).toMatchObject({ balance: 580, careerStats: { totalFlights: 9 }, currentAirportIcao: 'RKPC' });
  expect(flight.shown()).toMatchObject({ settlement, droppedDefs: [{ item_id: 'ITM_1' }], specialCurrencyGained: 1 });
});

test('a flight is paid even if the server calculates the pay by newer rules than this program knows', async () => {
  const flight = await land({}, { cashPolicyVersion: 'next' as never });
  await flight.report();
  expect(flight.shown()).toMatchObject({ settlement });
});

const fail = (code: string, retryable: boolean) => () => Promise.resolve({ ok: false, code, retryable });

test.each<[string, Record<string, () => unknown>, Partial<ActiveMission>, boolean]>([
  ['COMPLETION_TIME_SAVE_FAILED', { saveActiveMission: () => Promise.resolve(false) }, {}, true],
  ['NETWORK_ERROR', { missionComplete: () => Promise.reject(new Error('gone')) }, {}, true],
  // The server owes this pay. So the page must not settle the flight itself, even though the player is signed out.
  ['ACCOUNT_ID_UNCONFIRMED', { missionComplete: fail('ACCOUNT_ID_UNCONFIRMED', true) }, {}, false],
  ['NO_OFFER', {}, { token: '' }, true],
  ['BROKEN', { diagMark: breakAtEntry }, {}, true],
])('after the error %s nothing is booked, and the flight can be reported again', async (code, answers, mission, isSignedIn) => {
  const flight = await land(answers, mission, isSignedIn);
  await flight.report();
  expect(flight.screen()).toMatchObject({ notice: { code }, isCompleting: false });
  expect(flight.mission()).toMatchObject({ phase: 'APPROACHING_ARRIVAL', canComplete: true });
  expect(flight.player()).toMatchObject({ balance: 500, reputation: 20 });
  expect(flight.timesCalled('addFlight', flight.takeCalls())).toBe(0);
  expect(flight.shown()).toBeNull();
});

test('the result shows the landing that was reported, even if the aircraft has landed again before the server answers', async () => {
  const answers = [fail('NETWORK_ERROR', true)(), Promise.resolve(paid)];
  const saves = [true];
  const flight = await land({
    missionComplete: () => answers.shift(),
    saveActiveMission: () => Promise.resolve(saves.shift() ?? false),
  });
  await flight.report();
  flight.mission().changeProgress('landingDetection', { touchdownFpm: 2250 });
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  useUnsavedFlightState.setState({ landingGrade: 'Crash' });
  await flight.report();
  expect(flight.shown()).toMatchObject({ flight: { landing: { fpm: 150, grade: 'Good' } } });
  expect(flight.takeCalls()).toContainEqual(['addFlight', expect.objectContaining({ landed_fpm: 150 })]);
  expect(flight.screen().notice).toBeNull();
});

test.each([
  ['at once', ({ report }: Flight) => report()],
  ['later', async () => (await import('../flight/flightPricing.ts')).receivePayRefusal('t', 'NO_SESSION')],
])('whether the pay is refused at once or later, the player learns why and can give up the mission (%s)', async (_, ask) => {
  const flight = await land({ missionComplete: fail('NO_SESSION', false) });
  await ask(flight);
  expect(flight.screen().notice).toMatchObject({ code: 'NO_SESSION', lines: ['mas_settle_fail_no_session', 'mas_refused'] });
  expect(flight.mission()).toMatchObject({ canComplete: false, settlementPrep: { ready: false, blockedCode: 'NO_SESSION' } });
  const { handleAbandon } = await import('./abandonCurrentMission.ts');
  await handleAbandon(() => undefined);
  expect(flight.mission().activeMission).toBeNull();
});

test("a flight that the server hasn't priced yet is priced as soon as save and server agree again", async () => {
  const answers = [
    { state: 'BLOCKED', settlement: null, code: 'UNAUTHORIZED' },
    { state: 'READY', settlement, code: null },
  ];
  const flight = await land({ missionPrepareStatus: async () => answers.shift() }, {}, false);
  flight.mission().changeProgress('settlementPrep', { ready: false, settlement: null });
  const { followPricing } = await import('../flight/flightPricing.ts');
  followPricing();
  await expect.poll(() => flight.mission().settlementPrep.blockedCode).toBe('UNAUTHORIZED');
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  useAuthorityStore.setState(({ status }) => ({ status: { ...status, phase: 'READY' } }));
  await expect.poll(flight.mission).toMatchObject({ canComplete: true, settlementPrep: { ready: true } });
});

test('a mission that is unknown to the server can be given up', async () => {
  const flight = await land({}, { token: '' });
  flight.mission().changeProgress('settlementPrep', { ready: false, settlement: null });
  await flight.report();
  const { handleAbandon } = await import('./abandonCurrentMission.ts');
  await handleAbandon(() => undefined);
  expect(flight.mission().activeMission).toBeNull();
});

test('a mission that is unknown to the server can be completed while nobody is signed in, but earns no money', async () => {
  const flight = await land({}, { token: '', selectedAircraftId: undefined }, false);
  // As in old saves, the mission doesn't name its aircraft.
  const flown = { id: 3, aircraft_id: 'SP002', category: 'Single Piston', parked_icao: 'RKPU', hobbs_hours: 5 } as const;
  flight.usePlayerStore.setState({ aircraft: [castPartialObject<OwnedAircraft>(flown)] });
  await flight.report();
  const calls = flight.takeCalls();
  expect(['missionComplete', 'addFlight', 'addTransaction'].map((name) => flight.timesCalled(name, calls))).toEqual([0, 1, 0]);
  expect(flight.player()).toMatchObject({ balance: 500, reputation: 20.5, currentAirportIcao: 'RKPC' });
  expect(flight.player().aircraft).toMatchObject([{ id: 3, parked_icao: 'RKPC' }]);
  expect(flight.shown()).not.toBeNull();
});

test("items from a flight that was already paid aren't added to the inventory again", async () => {
  const flight = await land({ getTransactions: () => Promise.resolve([{ source_key: 'txn:x' }]) });
  const stop = await startCompanyUpdatesFromServer();
  flight.takeCalls();
  await flight.report();
  stop();
  const calls = flight.takeCalls();
  expect(['addItem', 'authoritySync'].map((name) => flight.timesCalled(name, calls))).toEqual([0, 1]);
  expect(flight.shown()).toMatchObject({ droppedDefs: [{ item_id: 'ITM_1' }] });
});

test("the player sees the pay of a flight even if the flight log and the items can't be saved", async () => {
  const fail = () => Promise.reject(new Error('disk full'));
  const flight = await land({ addFlight: fail, addItem: fail });
  await flight.report();
  expect(flight.timesCalled('addTransaction', flight.takeCalls())).toBe(1);
  expect(flight.shown()).toMatchObject({ settlement, droppedDefs: [] });
});

const granted = { economy: {}, pilot_rating_index: 1, special_granted: 2 };

test.each([
  ['at the next report', ({ report }: Flight) => report()],
  [
    'late, when the page already shows the new rating',
    async ({ usePlayerStore }: Flight) => {
      usePlayerStore.setState({ pilotRatingIndex: 1 });
      const { endPassedCheckRide } = await import('./checkRidePass.ts');
      endPassedCheckRide('t', granted as never);
      endPassedCheckRide('t', granted as never);
    },
  ],
])('the result of a check ride is shown and logged only once, whenever the server grants the rating (%s)', async (_, answer) => {
  const grants = [fail('NETWORK_ERROR', true)(), Promise.resolve({ ok: true, data: granted })];
  const flight = await land({ checkRideGrant: () => grants.shift() }, { isCheckRide: true });
  await flight.report();
  expect(flight.player()).toMatchObject({ pilotRatingIndex: 0 });
  expect(flight.screen().openWish).toMatchObject({ kind: 'report' });
  await answer(flight);
  const calls = flight.takeCalls();
  const keysOf = (member: string, field: string) =>
    new Set(calls.flatMap(([name, row]) => (name === member ? [Reflect.get(row as object, field)] : [])));
  // The main process writes only one entry for each key.
  expect(keysOf('addFlight', 'source_key')).toEqual(new Set(['offer:t']));
  expect(keysOf('add', 'delete_trigger')).toEqual(new Set(['check-ride:t']));
  expect(calls).toContainEqual(['add', expect.objectContaining({ body: expect.stringContaining('Single  →  Multi') })]);
  expect(flight.timesCalled('missionComplete', calls)).toBe(0);
  expect(flight.player()).toMatchObject({ pilotRatingIndex: 1, checkRideStatus: null });
  expect(flight.screen()).toMatchObject({ openWish: null, notice: null });
  expect(flight.shown()).toMatchObject({ acquiredRatingIndex: 1, specialCurrencyGained: 2, settlement: null });
});

test('if the server refuses the rating for a check ride, the player learns why and can give up the ride', async () => {
  const answers = { checkRideGrant: fail('RATING_NOT_NEXT', false), failCheckRide: () => Promise.resolve(false) };
  const flight = await land(answers, { isCheckRide: true });
  await flight.report();
  expect(flight.screen()).toMatchObject({ isReportRefused: true, notice: { code: 'RATING_NOT_NEXT' } });
  expect(flight.mission()).toMatchObject({ canComplete: true, phase: 'APPROACHING_ARRIVAL' });
  const { handleAbandon } = await import('./abandonCurrentMission.ts');
  await handleAbandon(() => undefined);
  expect(flight.mission().activeMission).not.toBeNull();
  flight.replaceSave({ user: castPartialObject<UserStatusRow>({ active_mission_json: null }) });
  await handleAbandon(() => undefined);
  expect(flight.mission().activeMission).toBeNull();
});

test("a cheat warning can be closed even if the mission already has a price and can't be given up", async () => {
  const flight = await land();
  const { handleAbandon } = await import('./abandonCurrentMission.ts');
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  useUnsavedFlightState.setState({ cheatWarning: 'slew' });
  await handleAbandon(() => undefined);
  expect(flight.screen().cheatWarning).toBeNull();
  expect(flight.mission().activeMission).not.toBeNull();
  expect(flight.player().reputation).toBe(20);
});

test('the result of a flight stays until the player has closed it, and never appears in the next mission', async () => {
  const flight = await land();
  const next = castPartialObject<ActiveMission>({ id: 'next', token: 'n' });
  await flight.report();
  flight.replaceSave({ user: castPartialObject<UserStatusRow>({ active_mission_json: null }) });
  flight.mission().reconcilePersistedMissionPresence();
  const result = flight.shown();
  if (!result || result === 'COMING') throw new Error('NOTHING_SHOWN');
  flight.takeCalls();
  // The completed mission isn't saved again, not even when the program ends.
  await flight.mission().saveProgressSnapshot(true);
  flight.mission().closeMission();
  flight.mission().activatePersistedMission(next);
  const { showFlightResult } = await import('./completedFlightResult.ts');
  showFlightResult(result);
  expect(flight.shown()).toBeNull();
  expect(flight.mission().activeMission).toEqual(next);
  const calls = flight.takeCalls();
  expect(['clearActiveMission', 'saveActiveMission'].map((name) => flight.timesCalled(name, calls))).toEqual([0, 0]);
});
