import { expect, test, vi } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { AircraftChangeInSave } from '../../bridge/v1/syncWithServer.ts';
import { CRAFT_DEFS } from '../../rules/fleet/aircraftCrafting.ts';
import { computeAircraftColumnsAfterEvent } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import { findCurrentAircraftFlight } from '../../rules/fleet/currentAircraftFlight.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import type { Coupon } from '../market/items/useOwnedCoupons.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

vi.mock('./hangarSounds.ts', () => ({ playMaintenanceStart: () => undefined }));
const lastWeek = '2026-01-01T00:00:00Z';

const standing = {
  id: 1,
  server_instance_id: 'a1',
  parked_icao: 'RKPC',
  status: '대기중',
  ai_status: 'IDLE',
  name: '',
  short_name: 'C172',
  category: 'Single Piston',
  hobbs_hours: 5,
  last_maintenance_at: null,
  crew_required: 1,
  ai_search_json: null,
  hub_move_reserved: 0,
  wait_after_mission: 0,
  hub_move_eta: null,
  transit_to_icao: null,
  transit_eta: null,
  dispatch_countdown_until: null,
  lease_due_at: null,
  lease_renewal_pending: 0,
  registration: 'HL1',
} as const satisfies Partial<OwnedAircraftRow>;
const captain = castPartialObject<LoadSyncSnapshot['employees'][number]>({
  hired_id: 7,
  role: 'PILOT',
  status: 'ASSIGNED',
  assigned_aircraft_id: 1,
  pilot_slot: 'CAPTAIN',
});

/** Opens the page with one aircraft. A mock of the main process changes the aircraft by the game's real rules. */
const openHangar = async (columns: Partial<OwnedAircraftRow> = {}, answers: Parameters<typeof loadPage>[1] = {}) => {
  let aircraft = castPartialObject<OwnedAircraftRow>({ ...standing, ...columns });
  let sequence = 0;
  const projection = () => ({ epoch: 'A', sequence: ++sequence, aircraft: [aircraft], employees: [captain], aiMissions: [] });
  const page = await loadPage(
    { aircraft: [aircraft], employees: [captain], hubs: ['RKSI'] },
    {
      getMovementProjection: projection,
      applyLocalAircraftIntent: (intent) => {
        const { event } = intent as AircraftChangeInSave;
        aircraft = { ...aircraft, ...computeAircraftColumnsAfterEvent(aircraft, event, { now: 0, aiCheckAnchorAt: null }) };
        return { ok: true, projection: projection() };
      },
      writeProgressSync: () => ({ ok: true }),
      ...answers,
    },
  );
  const storage = await import('../state/gameProgressStorage.ts');
  storage.hydrateGameProgressStorage({}, 'epoch');
  const change = (next: Partial<OwnedAircraftRow>) => {
    aircraft = { ...aircraft, ...next };
  };
  return { ...page, ...storage, change, ...(await import('./hangarStore.ts')) };
};

const economy = { ok: true, data: { economy: {} } };
const relocated = {
  ok: true,
  data: { aircraft: { location_icao: 'RKPC' }, relocation: { instance_id: 'a1', to_icao: 'RKPU' }, economy: { balance: 3 } },
};

test('an aircraft with an expired lease is sent on missions only after the lease has been renewed', async () => {
  const page = await openHangar(
    { ai_status: 'DISPATCH_COUNTDOWN', lease_due_at: lastWeek },
    {
      aircraftRenewLease: async (_, __, next) => {
        page.change({ lease_due_at: '2999-01-01T00:00:00Z' });
        return { ...economy, requestId: 'renewal', next };
      },
    },
  );
  const { setAutonomousFlightsAllowed, renewLeaseInHangar } = await import('./crewFlightsAndLeaseRenewal.ts');
  setAutonomousFlightsAllowed(1, true);
  expect(page.useHangar.getState().dialog).toMatchObject({ kind: 'lease', dueAt: lastWeek, forDispatch: true });
  const readState = () => page.usePlayerStore.getState().aircraft[0]?.ai_status;
  expect(readState()).toBe('AWAITING_APPROVAL');
  expect(await renewLeaseInHangar(1, '2025-12-24T00:00:00Z', true)).not.toBeNull();
  expect(await renewLeaseInHangar(1, lastWeek, true)).toBeNull();
  expect(readState()).toBe('DISPATCH_COUNTDOWN');
  expect(await renewLeaseInHangar(1, lastWeek, true)).not.toBeNull();
  expect(page.takeCalls().filter(([member]) => member === 'aircraftRenewLease')).toEqual([
    ['aircraftRenewLease', 'a1', lastWeek, { kind: 'DISPATCH', aircraft: 'a1' }],
  ]);
});

test('an aircraft that needs maintenance isn’t sent on missions, and the player reads why', async () => {
  const page = await openHangar({ ai_status: 'AWAITING_APPROVAL', hobbs_hours: 13, lease_due_at: lastWeek });
  const { setAutonomousFlightsAllowed, approveFlightsAfterLeaseRenewal } = await import('./crewFlightsAndLeaseRenewal.ts');
  setAutonomousFlightsAllowed(1, true);
  const { toast, dialog } = page.useHangar.getState();
  expect(toast?.text).toContain('HL1');
  expect(dialog).toBeNull();
  // Simulates that the server's late answer has renewed the lease.
  page.change({ lease_due_at: '2999-01-01T00:00:00Z' });
  page.refreshMovementProjection();
  expect(await approveFlightsAfterLeaseRenewal('a1')).toBe(toast?.text);
  expect(page.usePlayerStore.getState().aircraft[0]?.ai_status).toBe('AWAITING_APPROVAL');
});

test.each<[string, number, object, boolean, string]>([
  ['the server refuses', 9000, { ok: false, retryable: false }, false, ''],
  ['the server can’t be reached', 9000, { ok: false, retryable: true }, true, '⏳'],
  ['the request can’t be stored', 9000, { ok: false, code: 'NETWORK_ERROR', retryable: true }, false, ''],
  ['too little money', 5, { ok: true }, false, '💸'],
])('maintenance begins only with enough money and the server’s consent (%s)', async (_, balance, answer, isTaken, icon) => {
  const page = await openHangar({}, { maintenanceStart: async () => answer });
  page.usePlayerStore.setState({ balance });
  const { startMaintenance } = await import('./maintenanceStart.ts');
  const [aircraft] = page.usePlayerStore.getState().aircraft;
  if (!aircraft) throw new Error('NO_AIRCRAFT');
  expect(await startMaintenance(aircraft, { cost: null, time: null })).toBe(isTaken);
  expect(page.useHangar.getState().toast?.icon ?? '').toBe(icon);
  expect(page.takeCalls().some(([member]) => member === 'maintenanceStart')).toBe(balance > 900);
});

test('a company in debt can still start maintenance that is free of charge', async () => {
  const page = await openHangar({ parked_icao: 'RKSI' }, { maintenanceStart: async () => ({ ok: false, retryable: false }) });
  const mechanic = { role: 'MECHANIC', status: 'ASSIGNED', assigned_icao: 'RKSI', grade: 'SSR', skills: [] } as const;
  const { useStaffStore } = await import('../state/staffStore.ts');
  useStaffStore.setState({ employees: [1, 2, 3].map((hired_id) => castPartialObject({ ...mechanic, hired_id })) });
  page.usePlayerStore.setState({ balance: -100 });
  const { startMaintenance } = await import('./maintenanceStart.ts');
  const [aircraft] = page.usePlayerStore.getState().aircraft;
  if (!aircraft) throw new Error('NO_AIRCRAFT');
  const [cost, time] = ['cheaper', 'sooner'].map((itemId) => castPartialObject<Coupon>({ itemId, effect: 0.1 }));
  await startMaintenance(aircraft, { cost: cost ?? null, time: time ?? null });
  const coupons = { costItemId: 'cheaper', timeItemId: 'sooner' };
  expect(page.takeCalls()).toContainEqual(['maintenanceStart', aircraft.id, coupons]);
});

test('an aircraft that has already left can’t be sent away again', async () => {
  const page = await openHangar({ ai_status: 'AWAITING_APPROVAL' }, { aircraftRelocate: async () => relocated });
  const { moveToHubNow, startFerry } = await import('./fleetMoves.ts');
  const [shown] = page.usePlayerStore.getState().aircraft;
  if (!shown) throw new Error('NO_AIRCRAFT');
  expect(await startFerry(shown, 'RKPU')).toBeNull();
  page.change({ ai_status: 'TRANSIT', transit_to_icao: 'RKPU', status: 'FERRY' });
  page.refreshMovementProjection();
  expect(await startFerry(shown, 'RKPU')).toBe('hgr_ferry_state_changed');
  expect(await moveToHubNow({ aircraftId: 1, fromIcao: 'RKPC', hubIcao: 'RKSI', missionId: null })).toBe(false);
  expect(page.takeCalls().filter(([member]) => member === 'aircraftRelocate')).toHaveLength(1);
});

test('an aircraft moves to the hub even if the page can’t read its new state', async () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const getMovementProjection = () => {
    throw new Error('MAIN_PROCESS_REFUSED:500');
  };
  await openHangar({ ai_status: 'AWAITING_APPROVAL' }, { aircraftRelocate: async () => relocated, getMovementProjection });
  const { moveToHubNow } = await import('./fleetMoves.ts');
  expect(await moveToHubNow({ aircraftId: 1, fromIcao: 'RKPC', hubIcao: 'RKSI', missionId: null })).toBe(true);
});

test('a crew’s mission that exists only in the save is cancelled before its aircraft moves to the hub', async () => {
  const page = await openHangar({ ai_status: 'ON_MISSION_AI' }, { aircraftRelocate: async () => relocated });
  const mission = castPartialObject<AiMissionRow>({
    id: 4,
    aircraft_own_id: 1,
    pilot_hired_id: 7,
    server_session_id: null,
    elapsed_sec: 5,
  });
  page.usePlayerStore.setState({ aiActiveMissions: [mission] });
  const { moveToHubNow } = await import('./fleetMoves.ts');
  page.takeCalls();
  const asked = { aircraftId: 1, fromIcao: 'RKPC', hubIcao: 'RKSI', missionId: 4 };
  expect(await moveToHubNow({ ...asked, missionId: 3 })).toBe(false);
  page.usePlayerStore.setState({ aiActiveMissions: [mission] });
  expect(await moveToHubNow(asked)).toBe(true);
  expect(page.takeCalls().filter(([member]) => member === 'cancelPilot' || member === 'aircraftRelocate')).toEqual([
    ['cancelPilot', 7],
    ['aircraftRelocate', 1, 'RKSI', 'HUB_MOVE'],
  ]);
  expect(page.usePlayerStore.getState().balance).toBe(3);
});

test('if the first attempt to finish building an aircraft fails, the second attempt keeps the aircraft’s grade and registration', async () => {
  const grades: unknown[] = [];
  const page = await openHangar(
    { registration: null },
    {
      getByIcao: async () => ({ iso_country: 'JP' }),
      getById: async () => ({ display_name: 'Skyhawk', engine_count: 1 }),
      getAircraft: async () => [],
      aircraftCraftGrade: async (_, grade) => ({ ok: grades.push(grade) > 1 }),
    },
  );
  const { finishCraftingJob } = await import('./aircraftBuiltFromBlueprints.ts');
  const [plan] = CRAFT_DEFS;
  if (!plan) throw new Error('NO_PLAN');
  const readJob = () => JSON.parse(page.gameProgressStorage.getItem('wl_craft_C172') ?? 'null');
  const job = { startMs: 0, totalMs: 1, mechanicName: 'Aira', instanceId: 'a1', registration: 'XX-ABC' };
  await expect(finishCraftingJob(plan, job)).rejects.toThrow();
  const { registration, grade } = readJob();
  expect(registration).not.toBe(job.registration);
  await finishCraftingJob(plan, readJob());
  expect(grades).toEqual([grade, grade]);
  const calls = page.takeCalls();
  expect(calls).toContainEqual(['upsertAircraft', expect.objectContaining({ id: 1, registration, prev_owner: 'CRAFTED' })]);
  expect(calls.filter(([member]) => member === 'add')).toHaveLength(1);
  expect(readJob()).toBeNull();
});

test('an aircraft that an old save lists as being built joins the fleet only once, even if the mail about it can’t be stored', async () => {
  const inserted: Partial<OwnedAircraftRow>[] = [];
  const page = await openHangar(
    {},
    {
      getByIcao: async () => ({ iso_country: 'JP' }),
      getById: async () => ({ display_name: 'Skyhawk', category: 'Single Piston' }),
      getAircraft: async () => inserted,
      upsertAircraft: async (row) => ({ id: inserted.push(Object(row)) }),
      add: () => (inserted.length > 1 ? Promise.resolve(true) : Promise.reject(new Error('NO_ANSWER'))),
    },
  );
  const { finishCraftingJob } = await import('./aircraftBuiltFromBlueprints.ts');
  const [plan] = CRAFT_DEFS;
  if (!plan) throw new Error('NO_PLAN');
  await expect(finishCraftingJob(plan, { startMs: 0, totalMs: 1, mechanicName: 'Aira' })).rejects.toThrow('NO_ANSWER');
  await expect(finishCraftingJob(plan, JSON.parse(page.gameProgressStorage.getItem('wl_craft_C172') ?? ''))).rejects.toThrow(
    'NO_ANSWER',
  );
  expect(inserted).toEqual([
    expect.objectContaining({ aircraft_id: 'SP002', name: 'Skyhawk', parked_icao: 'RKSI', ai_status: 'AWAITING_APPROVAL' }),
  ]);
});

test('an aircraft’s arrival is reported to the server when it is due, and reported again if no answer comes', async () => {
  vi.useFakeTimers({ now: parseServerTimeMs('2026-01-05T12:00:00Z') });
  const eta = '2026-01-05T12:20:00Z';
  const page = await openHangar(
    {},
    { transitArrive: async () => ({ ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true }) },
  );
  const { reportDueArrivals } = await import('./useArrivalReportsToServer.ts');
  const end = reportDueArrivals();
  page.change({ transit_to_icao: 'RKPU', transit_eta: eta });
  page.applyMovementProjection(window.v1API.getMovementProjection());
  const asksIn = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return page.takeCalls().filter(([member]) => member === 'transitArrive');
  };
  // The page reports the arrival a second late, because the server's clock might be a little behind.
  expect(await asksIn(1200)).toEqual([]);
  expect(await asksIn(1)).toEqual([['transitArrive', 1, 'RKPU', eta]]);
  expect(await asksIn(9)).toEqual([]);
  expect(await asksIn(1)).toHaveLength(1);
  end();
  expect(await asksIn(60)).toEqual([]);
  vi.useRealTimers();
});

test.each([
  ['finished', 'doesn’t know the company', '', true],
  ['left unfinished', 'knows the company and would remove the aircraft', '2026-01-05T00:00:00.000Z', false],
])(
  'an aircraft that an old save lists as being built is %s if the server %s',
  async (_done, _whose, nextSettlementAt, isBuilt) => {
    const answers = { getByIcao: async () => ({ iso_country: 'JP' }), getById: async () => null, getAircraft: async () => [] };
    const page = await openHangar({}, answers);
    page.usePlayerStore.setState({ nextSettlementAt });
    page.gameProgressStorage.setItem('wl_craft_C172', JSON.stringify({ startMs: 0, totalMs: 1, mechanicName: 'Aira' }));
    const { finishDueCraftingJobs } = await import('./aircraftBuiltFromBlueprints.ts');
    finishDueCraftingJobs()();
    expect(page.takeCalls().some(([member]) => member === 'getAircraft')).toBe(isBuilt);
    await vi.waitFor(() => expect(page.gameProgressStorage.getItem('wl_craft_C172') === null).toBe(isBuilt));
  },
);

test('an aircraft that exists only in the save moves to the hub without any request to the server', async () => {
  const page = await openHangar(
    { server_instance_id: null, ai_status: 'AWAITING_APPROVAL' },
    {
      getByIcao: async (icao) => ({ icao, lat: icao === 'RKSI' ? 37 : 33, lon: 126 }),
      getById: async () => ({ cruise_speed_kts: 120 }),
      upsertAircraft: async (row) => page.change(Object(row)),
    },
  );
  const { moveToHubNow } = await import('./fleetMoves.ts');
  expect(await moveToHubNow({ aircraftId: 1, fromIcao: 'RKPC', hubIcao: 'RKSI', missionId: null })).toBe(true);
  const read = () => page.usePlayerStore.getState().aircraft[0];
  expect(read()).toMatchObject({ ai_status: 'TRANSIT', transit_from_icao: 'RKPC', transit_to_icao: 'RKSI' });
  expect(parseServerTimeMs(read()?.hub_move_eta ?? '')).toBeGreaterThan(Date.now());

  const { confirmTransitArrival } = await import('./fleetActions.ts');
  expect(await confirmTransitArrival(1, 'RKSI', read()?.transit_eta ?? null)).toBe(true);
  const landed = { ai_status: 'AWAITING_APPROVAL', parked_icao: 'RKSI', transit_to_icao: null, hub_move_eta: null };
  expect(read()).toMatchObject(landed);
  page.applyMovementProjection(window.v1API.getMovementProjection());
  expect(read()).toMatchObject(landed);
  const asked = page.takeCalls().map(([member]) => member);
  expect(asked).not.toContain('transitArrive');
  expect(asked).not.toContain('aircraftRelocate');
});

test.each([
  [0, 0.59, 'R'],
  [0, 0.61, 'SR'],
  [0, 0.95, 'SSR'],
  [0.3, 0, 'SR'],
])(
  'with a mechanic’s skill of %f and the random number %f, a newly built aircraft has the grade %s',
  async (val_r, roll, grade) => {
    const { pickCraftedAircraftGrade } = await import('./aircraftBuiltFromBlueprints.ts');
    expect(
      pickCraftedAircraftGrade(
        [castPartialObject<HiredEmployee>({ skills: [castPartialObject({ skill_id: 'M05', val_r })] })],
        roll,
      ),
    ).toBe(grade);
  },
);

test.each<[string, Partial<OwnedAircraftRow>, string]>([
  ['is parked', {}, 'RKPC · 대한민국'],
  ['flies to an unknown airport', { ai_status: 'TRANSIT' }, '마지막 확인 위치 RKPC · 이동 정보 확인 실패'],
  [
    'is on its way',
    { transit_from_icao: 'RKPC', transit_to_icao: 'RKSI', transit_started_at: '2025-12-31T00:00:00Z', transit_eta: lastWeek },
    '한반도 상공 · RKPC → RKSI · 50%',
  ],
])('the hangar shows the location of an aircraft that %s', async (_, columns, expected) => {
  const page = await openHangar(columns);
  const { useAirports } = await import('../state/referenceData.ts');
  const airport = castPartialObject<AirportWithRunways>({ lat: 35, lon: 127, iso_country: 'KR' });
  useAirports.setState({ RKPC: airport, RKSI: airport });
  const { getAircraftLocationLabel } = await import('./aircraftLocation.ts');
  const [aircraft] = page.usePlayerStore.getState().aircraft;
  if (!aircraft) throw new Error('NO_AIRCRAFT');
  const journey = findCurrentAircraftFlight(
    aircraft,
    { mission: null, crewMissions: [], hubIcao: 'RKSI' },
    parseServerTimeMs('2025-12-31T12:00:00Z'),
  );
  expect(getAircraftLocationLabel(aircraft, journey, useAirports.getState())).toContain(expected);
});
