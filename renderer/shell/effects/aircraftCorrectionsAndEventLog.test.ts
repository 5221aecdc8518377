import { expect, test, vi } from 'vitest';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../../rules/records/autonomousMissions.ts';
import type { UserStatusRow } from '../../../rules/records/player.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

const log = vi.spyOn(console, 'error').mockReturnValue();
const past = '2026-01-01T00:00:00Z';
const future = '2999-01-01T00:00:00Z';

const aircraft = (columns: Partial<OwnedAircraftRow>) =>
  castPartialObject<OwnedAircraftRow>({
    id: 1,
    parked_icao: 'RKSI',
    status: '대기중',
    short_name: 'C172',
    name: '',
    registration: 'HL1',
    ai_status: 'IDLE',
    hub_move_eta: null,
    server_instance_id: null,
    ferry_eta: null,
    transit_eta: null,
    hobbs_hours: 1,
    category: 'Jet',
    ...columns,
  });
const open = (fleet: readonly OwnedAircraftRow[], answers: Parameters<typeof loadPage>[1] = {}) => {
  const user = castPartialObject<UserStatusRow>({ current_airport_icao: 'RJTT' });
  return loadPage({ aircraft: fleet, hubs: ['RKSI'], user }, answers);
};

test.each<[string, Partial<OwnedAircraftRow>, object]>([
  [
    'waits for the approval to depart if it has already arrived at the hub',
    { ai_status: 'TRANSIT', hub_move_eta: past, transit_to_icao: 'RKSI' },
    { ai_status: 'AWAITING_APPROVAL', status: '대기중', hub_move_eta: null, transit_to_icao: null },
  ],
  [
    'keeps its state while it is still on its way',
    { ai_status: 'TRANSIT', hub_move_eta: future },
    { ai_status: 'TRANSIT', hub_move_eta: future },
  ],
  ['loses its old time of arrival if it is parked at the hub', { hub_move_eta: past }, { ai_status: 'IDLE', hub_move_eta: null }],
  [
    'waits for the approval to depart if it travels without a time of arrival',
    { ai_status: 'TRANSIT' },
    { ai_status: 'AWAITING_APPROVAL' },
  ],
  ['keeps its state while it is being delivered', { ai_status: 'TRANSIT', status: 'DELIVERY' }, { ai_status: 'TRANSIT' }],
  ['keeps the state that the server has set', { ai_status: 'TRANSIT', server_instance_id: 'a' }, { ai_status: 'TRANSIT' }],
])('when the page corrects an older save, an aircraft %s', async (_, columns, mended) => {
  const { usePlayerStore } = await open([]);
  const { correctTravellingAircraftStates } = await import('./oldSaveAircraftStateCorrections.ts');
  const stop = correctTravellingAircraftStates();
  const { rowsToFleet } = await import('../../state/ownedAircraft.ts');
  usePlayerStore.setState({ aircraft: rowsToFleet([aircraft(columns)]) });
  stop();
  expect(usePlayerStore.getState().aircraft).toMatchObject([mended]);
});

test('an aircraft is marked as flying if its hired crew has a mission, and otherwise as idle', async () => {
  const fleet = [aircraft({ id: 1 }), aircraft({ id: 2, ai_status: 'ON_MISSION_AI' })];
  const { usePlayerStore, takeCalls } = await open(fleet);
  const { markAircraftFlyingOrIdle } = await import('./oldSaveAircraftStateCorrections.ts');
  markAircraftFlyingOrIdle();
  expect(takeCalls()).toEqual([]);
  usePlayerStore.setState({ aiActiveMissions: [castPartialObject<AiMissionRow>({ aircraft_own_id: 1 })] });
  markAircraftFlyingOrIdle();
  expect(usePlayerStore.getState().aircraft.map(({ ai_status }) => ai_status)).toEqual(['ON_MISSION_AI', 'IDLE']);
});

test('each aircraft from an older save gets a registration of its own and a remaining lifetime', async () => {
  const older = { registration: null, remaining_life_base: null, remaining_life_hours: null, base_life_weeks: 40 };
  const fleet = [
    aircraft({ ...older, id: 1 }),
    aircraft({ ...older, id: 2 }),
    aircraft({ ...older, id: 3, aircraft_id: 'lost' }),
  ];
  const { usePlayerStore } = await open(fleet, {
    getByIcao: async () => ({ iso_country: 'JP' }),
    getById: async (id) => (id === 'lost' ? Promise.reject(new Error('NO_TYPE')) : { engine_count: 1 }),
  });
  const { completeAircraftFromOldSaves } = await import('./completeAircraftFromOldSaves.ts');
  await completeAircraftFromOldSaves();
  const [first, second, third] = usePlayerStore.getState().aircraft;
  expect(first).toMatchObject({ registration: expect.stringMatching(/^JA/), remaining_life_base: 40, remaining_life_hours: 300 });
  expect(second?.registration).toMatch(/^JA/);
  expect(third?.registration).toBeNull();
  expect(log).toHaveBeenCalledOnce();
});

const textsOf = async () => {
  const { useEventLogStore } = await import('../../state/eventLogStore.ts');
  return useEventLogStore.getState().events.map(({ category, message }) => `${category}: ${message}`);
};

test('the event log begins with a single summary of the company, even if no outside service answers', async () => {
  const mission = { id: 5, aircraft_own_id: 1, from_icao: 'RKSI', to_icao: 'RJTT', elapsed_sec: 60, total_sec: 3780 };
  const moving = { id: 2, transit_eta: future, transit_from_icao: 'RKPC', transit_to_icao: 'RKSI' };
  const waiting = { ai_status: 'AWAITING_APPROVAL' } as const;
  const { usePlayerStore, useStaffStore } = await open(
    [
      aircraft({}),
      aircraft(moving),
      aircraft({ ...waiting, id: 3, hobbs_hours: 99 }),
      aircraft({ ...waiting, id: 4 }),
      // This aircraft is overdue, too, but its maintenance has begun.
      aircraft({ id: 5, status: '정비중', hobbs_hours: 99 }),
    ],
    {
      getByIcao: () => Promise.reject(new Error('NO_DATABASE')),
      get: () => Promise.reject(new Error('OFFLINE')),
      getKey: async () => null,
      getStatus: async () => ({ loggedIn: true }),
    },
  );
  usePlayerStore.setState({ aiActiveMissions: [castPartialObject<AiMissionRow>(mission)] });
  // The aircraft with the id 4 has no crew, so its departure can't be approved.
  const captain = { role: 'PILOT', status: 'ASSIGNED', pilot_slot: 'CAPTAIN', assigned_aircraft_id: 3 } as const;
  useStaffStore.setState({ employees: [castPartialObject<StaffRecord>(captain)] });
  const { logSessionSummary } = await import('./logCompanyStateAtStart.ts');
  await Promise.all([logSessionSummary(), logSessionSummary()]);
  expect(await textsOf()).toEqual([
    'system: 현재 위치 RJTT · 허브 RKSI',
    'system: 보유 기체 5대 — 대기 3 · 이동 중 1 · 의뢰 수행 중 1',
    expect.stringMatching(/^ferry: C172 \(HL1\) RKPC → RKSI 이동 중/),
    'aimission: C172 (HL1) RKSI → RJTT 의뢰 수행 중, 도착까지 1:02',
    'alert: C172 (HL1) 정비 주기 초과 — 정비가 필요합니다',
    'alert: 출항 허가 대기 중인 기체 1대',
    'system: 기상정보 서비스에 연결하지 못했습니다',
    'system: 서버에 연결하지 못했습니다',
  ]);
});

test("a hired crew's arrival isn't announced too early if the flight has paused on the way", async () => {
  const listeners: ((arrived: readonly object[]) => void)[] = [];
  const answers: ((answer: object) => void)[] = [];
  const known = { server_instance_id: 'a', ai_status: 'TRANSIT' } as const;
  const delivered = aircraft({ id: 3, ai_status: 'TRANSIT', status: 'DELIVERY', parked_icao: null, dealer_icao: 'RKPC' });
  const { usePlayerStore, takeCalls } = await open([aircraft(known), aircraft({ ...known, id: 2 }), delivered], {
    onTransitCompleted: (listener) => listeners.push(listener as (typeof listeners)[number]),
    transitArrive: () => new Promise((resolve) => answers.push(resolve)),
  });
  const { askServerToConfirmArrivals, announceApproachingAircraft } = await import('./aircraftArrivals.ts');
  // This mission was started long ago, but only the time that the crew has flown counts.
  const mission = { id: 5, aircraft_own_id: 1, to_icao: 'RJTT', started_at: past, elapsed_sec: 0, total_sec: 7200 };
  const flyOn = (elapsed_sec: number) => {
    usePlayerStore.setState({ aiActiveMissions: [castPartialObject<AiMissionRow>({ ...mission, elapsed_sec })] });
    announceApproachingAircraft()();
    return textsOf();
  };
  expect(await flyOn(0)).toEqual([]);
  expect(await flyOn(6000)).toEqual(['aimission: C172 (HL1) RJTT 접근 중입니다.']);

  askServerToConfirmArrivals();
  takeCalls();
  const arrived = (id: number) => ({ id, destIcao: 'RKSI', etaIso: past });
  listeners[0]?.([arrived(1), arrived(2), arrived(3)]);
  expect(takeCalls()).toEqual([['transitArrive', 1, 'RKSI', past]]);
  answers[0]?.({ ok: false });
  await vi.waitFor(() => expect(takeCalls()).toEqual([['transitArrive', 2, 'RKSI', past]]));
  answers[1]?.({ ok: false });
  // The server doesn't know the third aircraft, so the page lands it without asking the server.
  const landed = { ai_status: 'AWAITING_APPROVAL', status: '대기중', parked_icao: 'RKSI', dealer_icao: null };
  await vi.waitFor(() => expect(usePlayerStore.getState().aircraft[2]).toMatchObject(landed));
  expect(takeCalls()).toContainEqual(['upsertAircraft', expect.objectContaining({ id: 3, ...landed })]);
});
