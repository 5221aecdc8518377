/*
 * Runs the hired crews' work on a fake clock against a simulated main process, and checks payment,
 * receipts, flight log, maintenance mail and cancelled approvals. `fly` builds a small mutable
 * world, loads a page whose bridge reads and changes it, and starts the work. Tests then alter the
 * world, let minutes pass and look at the stores or at the recorded bridge calls. The stop
 * function is kept in the shared variable `end`, so one run has to be ended before the next `fly`
 * replaces it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

/** The summary that `aiReconcile` returns when the save and the server agree. */
const unchanged = {
  progressed: [],
  linked: [],
  reconstructed: [],
  cleaned: [],
  completed: [],
  statusMismatch: [],
  unmappable: [],
  onMissionAircraftIds: [],
};
const minutes = (count: number) => vi.advanceTimersByTimeAsync(count * 60_000);
/**
 * Does nothing until `fly` has started the work, so that afterEach can call it even when loading
 * failed. Tests that call it themselves have it called a second time by afterEach.
 */
let end = (): void => undefined;
beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
});
afterEach(() => {
  // The work is stopped while the fake clock is still installed, because its timers belong to that
  // clock.
  end();
  vi.useRealTimers();
});

/**
 * The inner object travels as JSON in `message`. Both CONFLICT refusals have status 409 and aren't
 * retryable, so only the inner code tells NOT_READY, which is asked again, from MOVEMENT_REJECTED,
 * which isn't.
 */
const refusal = (code: string, inner: object = {}) => ({
  ok: false,
  status: 409,
  retryable: code === 'NETWORK_ERROR',
  code,
  message: JSON.stringify(inner),
});

/**
 * Starts the hired crews' work while the player flies. One crew lands after a minute. `answers` are the server's answers, one
 * after the other, to the requests for this crew's pay.
 */
const fly = async (
  answers: readonly ('paid' | 'paid before' | ReturnType<typeof refusal>)[],
  aircraft: Partial<OwnedAircraftRow> = {},
  flights: unknown[] = [],
) => {
  // 60 seconds are missing from the total, which are two ticks of 30 seconds: 540, 570, 600. The
  // reward of 900 differs from the 950 that is paid, so a receipt shows which of the two was used.
  const row = castPartialObject<AiMissionRow>({
    id: 5,
    status: 'ACTIVE',
    pilot_hired_id: 2,
    copilot_hired_id: null,
    aircraft_own_id: 7,
    aircraft_id: 'SP002',
    from_icao: 'RKPU',
    to_icao: 'RKPC',
    distance_nm: 200,
    cruise_speed_kts: 100,
    reward: 900,
    elapsed_sec: 540,
    total_sec: 600,
    server_session_id: 'session',
  });
  const captain = {
    hired_id: 2,
    name: 'Bo',
    role: 'PILOT',
    pilot_slot: 'CAPTAIN',
    assigned_aircraft_id: 7,
    skills: '[]',
  } as const;
  const craft = { id: 7, name: 'C172', parked_icao: 'RKPC', category: 'Single Piston', ai_status: 'ON_MISSION_AI' } as const;
  /** The state of the simulated main process. The tests change it. */
  const world = { missions: [row], isPaid: false, isTakenBack: false, sequence: 0, claims: [] as unknown[] };
  // Payment removes the mission from the active ones and makes `getDone` and `complete` return it
  // as done.
  const pay = () => Object.assign(world, { missions: [], isPaid: true });
  // Each call raises the sequence, so a later projection always has a higher number than an
  // earlier one. An aircraft that is taken back stays in the fleet until the mission is paid, and
  // is missing from then on.
  const projection = () => ({
    epoch: '',
    sequence: ++world.sequence,
    assignedAircraftId: 1,
    currentAirportIcao: 'RKPU',
    aircraft:
      world.isTakenBack && world.isPaid
        ? []
        : [castPartialObject<OwnedAircraftRow>({ ...craft, remaining_life_hours: 100, hobbs_hours: 1, ...aircraft })],
    employees: [
      castPartialObject<HiredEmployeeRow & { name_jp: string }>({ ...captain, total_flight_hours: 0, mission_count: 0 }),
    ],
    aiMissions: world.missions,
  });
  // Copied because `aiCollect` removes answers from the list, and the caller's array must stay as
  // it is.
  const open = [...answers];
  const done = { ...row, status: 'DONE', reward: 950, completed_at: '2026-01-01 00:00:00' };
  // Pays before the page loads, so the page never sees this mission as active.
  if (open[0] === 'paid before') pay();
  const page = await loadPage(null, {
    getMovementProjection: projection,
    aiCollect: async (_, claimed) => {
      world.claims.push(claimed);
      // Once the listed answers are used up, every further request is paid. A surplus request
      // would therefore show up in `claims`.
      const answer = open.shift() ?? 'paid';
      if (typeof answer === 'object') return answer;
      pay();
      return { ok: true, data: { economy: { balance: 1000 }, drops: [], settlement: { lighting_fee: 0, net_earned: 950 } } };
    },
    upsert: async (progress) => {
      // Saved progress goes back into the world, so that later projections don't set the mission
      // back. The id isn't compared, which is enough for a single mission.
      world.missions = world.missions.map((mission) => ({ ...mission, ...Object(progress) }));
    },
    // Accepts every intent without carrying it out: the aircraft in the returned projection is
    // unchanged.
    applyLocalAircraftIntent: () => ({ ok: true, projection: projection() }),
    aiReconcile: async () => ({ ok: true, summary: unchanged }),
    getActive: async () => world.missions,
    getDone: async () => (world.isPaid ? [done] : []),
    getRecentFlights: async () => flights,
    addFlight: async (flight) => void flights.push(flight),
    getByIcao: async () => null,
    getById: async () => null,
    // Returns null for an aircraft that was taken back, so the page must book that flight without
    // the finished row.
    complete: async () => (world.isPaid && !world.isTakenBack ? done : null),
  });
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');
  const { useReceipts } = await import('../settlement/crewFlightReceipts.ts');
  const { runCrewMissions } = await import('./runCrewMissions.ts');
  page.applyMovementProjection(projection());
  // Without an active mission of the player's own, crews' missions don't advance.
  page.useMissionStore.setState({ activeMission: castPartialObject<ActiveMission>({ id: 'own' }) });
  useSimConnectStore.setState({
    flightData: castPartialObject<ReceivedFlightData>({ latitude: 35, longitude: 129, groundSpeed: 0 }),
  });
  end = runCrewMissions();
  const told = () => page.takeCalls();
  return {
    world,
    pay,
    told,
    useSimConnectStore,
    elapsed: () => page.usePlayerStore.getState().aiActiveMissions[0]?.elapsed_sec,
    receipts: () => useReceipts.getState().queue.map(({ id, reward }) => [id, reward]),
    /** Returns the names of all calls from the page to the main process since `written` or `told` was last called. */
    written: () => told().map(([member]) => member),
    project: () => page.applyMovementProjection(projection()),
  };
};

const receipt = [[5, 950]];

test.each<[string, Parameters<typeof fly>[0], number[], unknown[]]>([
  ['the server pays once', ['paid'], [600], receipt],
  [
    'the request is repeated if it was a little early by the server’s clock',
    [refusal('CONFLICT', { code: 'NOT_READY' }), 'paid'],
    [600, 600],
    receipt,
  ],
  ['the request is repeated if it gets no answer', [refusal('NETWORK_ERROR'), 'paid'], [600, 600], receipt],
  ['nothing is paid if the server refuses the landing', [refusal('CONFLICT', { code: 'MOVEMENT_REJECTED' })], [600], []],
])('a hired crew that has landed is paid exactly once, unless the server refuses (%s)', async (_, answers, claims, receipts) => {
  const { world, receipts: shown, written } = await fly(answers);
  // The crew lands after one minute, and the other two leave time for a repeated request.
  await minutes(3);
  expect(world.claims).toEqual(claims);
  expect(shown()).toEqual(receipts);
  const books = written().filter((member) => member === 'addTransaction' || member === 'addFlight');
  // The comparison also covers order and number: one ledger entry, then one flight.
  expect(books).toEqual(receipts.length > 0 ? ['addTransaction', 'addFlight'] : []);
});

test('if a leased aircraft is returned immediately after a flight, the flight’s pay is still booked and has a receipt', async () => {
  const { world, receipts, told } = await fly(['paid']);
  world.isTakenBack = true;
  await minutes(3);
  expect(receipts()).toEqual(receipt);
  expect(told().filter(([member]) => member === 'addTransaction' || member === 'addFlight')).toEqual([
    ['addTransaction', expect.objectContaining({ source_key: 'ai:session', amount: 950, description: 'RKPU→RKPC' })],
    ['addFlight', expect.objectContaining({ dep: 'RKPU', arr: 'RKPC', aircraft_id: 'SP002' })],
  ]);
});

test('a crew’s paid mission gets a receipt even if the page missed the payment, but a cancelled mission gets none', async () => {
  const paid = await fly([refusal('NETWORK_ERROR')]);
  paid.pay();
  paid.project();
  await minutes(3);
  // The mission vanished before it landed, so no claim was made and the prepared refusal was never
  // used.
  expect([paid.world.claims, paid.receipts()]).toEqual([[], receipt]);
  end();
  const cancelled = await fly([]);
  // The mission disappears just as after a payment, but `isPaid` stays false and `getDone` returns
  // nothing.
  cancelled.world.missions = [];
  cancelled.project();
  await minutes(3);
  expect([cancelled.world.claims, cancelled.receipts()]).toEqual([[], []]);
});

test('a crew’s mission that was paid while the program was closing is recorded once when the program starts again', async () => {
  // All three starts share this array, which plays the flight log that outlives the program.
  const flights: unknown[] = [];
  const tell = async (aircraft = {}) => {
    const { written } = await fly(['paid before'], aircraft, flights);
    await minutes(1);
    end();
    return written().filter((member) => member === 'addFlight' || member === 'upsertEmployee');
  };
  expect(await tell()).toEqual(['addFlight', 'upsertEmployee']);
  expect(await tell()).toEqual([]);
  // If the aircraft has left the fleet, the mission's pay might be in the ledger although the flight log lacks the flight. So the
  // mission isn't recorded again.
  flights.length = 0;
  // The fleet now holds only aircraft 8, while the paid mission was flown by aircraft 7.
  expect(await tell({ id: 8 })).toEqual([]);
});

test('while the simulator is paused, hired crews make no progress on their flights', async () => {
  const { useSimConnectStore, elapsed, world } = await fly([]);
  useSimConnectStore.setState({ pauseEx1: 1 });
  await minutes(5);
  expect([elapsed(), world.claims]).toEqual([540, []]);
  useSimConnectStore.setState({ pauseEx1: 0 });
  await minutes(0.5);
  // One tick after the pause adds 30 seconds to 540. The five paused minutes aren't made up.
  expect(elapsed()).toBe(570);
});

test.each(['GROUNDED', 'TRANSIT'] as const)(
  'no mail about overdue maintenance is sent for an aircraft in the state %s',
  async (ai_status) => {
    const { written } = await fly(['paid'], { ai_status, hobbs_hours: 50 });
    await minutes(3);
    expect(written()).not.toContain('add');
  },
);

test('the player gets one mail when an aircraft can’t fly on without maintenance', async () => {
  const { written, told } = await fly([], { ai_status: 'AWAITING_APPROVAL', hobbs_hours: 50 });
  await minutes(1.2);
  const mails = told().filter(([member]) => member === 'add');
  expect(mails).toEqual([['add', expect.objectContaining({ type: 'MAINTENANCE', subject: expect.stringContaining('C172') })]]);
  // `told` has emptied the list of calls, so a mail found after these minutes would be a second
  // one.
  await minutes(5);
  expect(written()).not.toContain('add');
});

test.each([
  ['an approved aircraft without a search has to be approved again', null, ['RETURN_TO_IDLE', 'FORCE_AWAITING_APPROVAL']],
  ['an aircraft keeps the search for its next mission', '{}', []],
])(
  'when the player leaves the mission screen, the approval for an aircraft’s next mission is cancelled, unless its crew is already searching for a mission (%s)',
  async (_, ai_search_json, events) => {
    const approved = {
      server_instance_id: 'a7',
      ai_status: 'IDLE',
      dispatch_countdown_until: '2026-01-01T00:00:00Z',
      ai_search_json,
    } as const;
    const { told } = await fly([], approved);
    // Discards the calls made during the start, so that only the intents sent by `end` are
    // compared.
    told();
    end();
    const intents = told().flatMap(([member, intent]) => (member === 'applyLocalAircraftIntent' ? [Object(intent).event] : []));
    expect(intents).toEqual(events);
  },
);
