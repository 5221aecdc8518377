import { afterEach, expect, test, vi } from 'vitest';
import { addCaptainToAircraft } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import { aiSearchContext, readAiSearch, writeAiSearch } from '../mirror/missionSearchStateOfCrew.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { createFleetHandlers } from './handlers.ts';

const gameServer = await startTestGameServer();
const { switches, now } = gameServer;
afterEach(() => {
  switches.calm({});
  switches.clock({ reset: true });
});

/** Opens a company whose only aircraft is at `place`, with a captain. */
const openFleet = async (place = 'RKSI') => {
  const company = await openTestCompany(gameServer, (turn) => {
    const [aircraft] = turn.game.aircraft;
    Object.assign(aircraft ?? {}, { location_icao: place });
    addCaptainToAircraft(turn);
  });
  const { gameState: db, pendingQueue, requestJournal } = company;
  const tellLateAnswer = vi.fn();
  db.prepare("UPDATE user_status SET language = 'en'").run();
  const { handlers, retrySenders, retryFerries } = createFleetHandlers({
    ...company,
    gameServer: { ...company.gameServer, tellLateAnswer },
  });
  const aircraft = () => db.prepare<[], OwnedAircraftRow>('SELECT * FROM owned_aircraft').get() as OwnedAircraftRow;
  const { id } = aircraft();
  const retry = async () => {
    for (const operation of pendingQueue.all()) await retrySenders.AIRCRAFT_TRANSIT_ARRIVAL(operation);
  };
  const { v1Caller, takeOver } = company;
  return {
    db,
    handlers,
    aircraft,
    id,
    retry,
    retryFerries,
    tellLateAnswer,
    v1Caller,
    takeOver,
    relocate: (icao: string, kind?: 'FERRY' | 'HUB_MOVE', searchId?: string) =>
      handlers['v1:aircraft-relocate'](id, icao, kind, searchId),
    /** Advances the clock to just after the expected arrival, and reports the arrival as the page does. */
    arrive: () => {
      const { transit_to_icao, transit_eta } = aircraft();
      switches.clock({ advance_sec: (Date.parse(transit_eta ?? '') - now()) / 1000 + 1 });
      return handlers['v1:transit-arrive'](id, transit_to_icao ?? '', transit_eta);
    },
    mails: () => db.prepare<[], string>("SELECT subject FROM emails WHERE type <> 'REWARD' ORDER BY id").pluck().all(),
    balance: async () => (await company.call('GET /v1/state/sync', {})).economy?.balance,
    open: () => [...pendingQueue.all(), ...requestJournal.pending()],
  };
};

const lost = { ok: false, code: 'NETWORK_ERROR' };

test("a ferry flight is carried out and paid for only once, even if the server's answers are lost", async () => {
  const { relocate, arrive, aircraft, retry, mails, balance, open, db } = await openFleet();
  const before = (await balance()) ?? 0;
  switches.drop({ path: '/v1/operations/relocate' });
  expect(await relocate('RKPC')).toMatchObject(lost);
  expect(await relocate('RKPC')).toMatchObject({ ok: true, replayed: true, data: { relocation: { cost: 119 } } });
  expect(await balance()).toBe(before - 119);
  expect(aircraft()).toMatchObject({ status: 'FERRY', ai_status: 'TRANSIT', transit_to_icao: 'RKPC' });
  expect(await relocate('RKSS')).toMatchObject({ ok: false, code: 'AIRCRAFT_NOT_READY' });

  switches.drop({ path: '/v1/operations/transit/arrive' });
  expect(await arrive()).toMatchObject(lost);
  expect(mails()).toEqual([]);
  await retry();
  await retry();
  expect(aircraft()).toMatchObject({ status: '대기중', ai_status: 'AWAITING_APPROVAL', parked_icao: 'RKPC' });
  expect(mails()).toEqual([expect.stringMatching(/^\[Ferry Complete\] \S+ \(.+\)$/)]);
  const body = db.prepare("SELECT body FROM emails WHERE delete_trigger LIKE 'FERRY_COMPLETE:%'").pluck().get();
  expect(body).toMatch(/arrived safely at .+, South Korea\.\n\nOur route was as follows:\nRKSI \(.+\) → RKPC \(.+\)\n/);
  expect(open()).toEqual([]);
});

test.each([
  ["isn't searching for a mission", null],
  ['has paused its search for a mission', 'waiting'],
] as const)("if the answer to a ferry request is lost, the request is repeated (the aircraft's crew %s)", async (_, phase) => {
  const { relocate, retryFerries, tellLateAnswer, aircraft, open, db, id } = await openFleet();
  const plan = { version: 1, id: 'search', origin: 'RKSI', context: '', candidate: null, rolls: {}, retryAfterAt: null } as const;
  if (phase) writeAiSearch(db, id, { ...plan, phase });
  switches.drop({ path: '/v1/operations/relocate' });
  expect(await relocate('RKPC')).toMatchObject(lost);
  expect(await relocate('RKSS')).toMatchObject({ ok: false, code: 'AI_SEARCH_MUTATION_PENDING' });
  expect(aircraft().transit_to_icao).toBeNull();
  await retryFerries();
  expect(aircraft()).toMatchObject({ status: 'FERRY', transit_to_icao: 'RKPC' });
  const ferry = expect.objectContaining({ endpoint: '/v1/operations/relocate' });
  expect(tellLateAnswer).toHaveBeenCalledExactlyOnceWith(ferry, expect.objectContaining({ ok: true }));
  expect(open()).toEqual([]);
});

test("if the mail about an arrival can't be written, it is written later, without another request to the server", async () => {
  const { relocate, arrive, retry, mails, open, db } = await openFleet('RKPC');
  expect(await relocate('RKSI', 'HUB_MOVE')).toMatchObject({ ok: true, data: { relocation: { cost: 0 } } });
  db.exec('ALTER TABLE emails RENAME TO lost_emails');
  expect(await arrive()).toMatchObject({ ok: true });
  expect(open()).not.toEqual([]);
  db.exec('ALTER TABLE lost_emails RENAME TO emails');
  // If the program asked the server again, this answer would be lost, and the test would fail.
  switches.drop({ path: '/v1/operations/transit/arrive' });
  await retry();
  expect(mails()).toEqual([expect.stringContaining('[Hub Return]')]);
  expect(open()).toEqual([]);
});

test('no mail is written about an aircraft that was sold before the server had confirmed its arrival', async () => {
  const { relocate, arrive, retry, mails, open, aircraft, v1Caller, takeOver } = await openFleet('RKPC');
  await relocate('RKSI', 'HUB_MOVE');
  const instance_id = aircraft().server_instance_id ?? '';
  switches.drop({ path: '/v1/operations/transit/arrive' });
  expect(await arrive()).toMatchObject(lost);
  await takeOver();
  expect(await v1Caller.mutate('sellAircraft', { instance_id }, `sell:${instance_id}`)).toMatchObject({ ok: true });
  await retry();
  expect(aircraft()).toBeUndefined();
  expect(mails()).toEqual([]);
  expect(open()).toEqual([]);
});

test("the page's report of an arrival is refused if its destination or time is outdated", async () => {
  const { relocate, handlers, id, aircraft } = await openFleet();
  await relocate('RKPC');
  const { transit_eta } = aircraft();
  const stale = { ok: false, code: 'STALE_TRANSIT_EVENT' };
  expect(await handlers['v1:transit-arrive'](id, 'RKSS', transit_eta)).toMatchObject(stale);
  expect(await handlers['v1:transit-arrive'](id, 'RKPC', '2026-01-01T00:00:00Z')).toMatchObject(stale);
});

test.each<[string, Partial<OwnedAircraftRow>, string, 'FERRY' | 'HUB_MOVE', string]>([
  ["isn't waiting for the player's approval can't be ferried", { ai_status: 'IDLE' }, 'RKSS', 'FERRY', 'AIRCRAFT_NOT_READY'],
  ["is in the workshop can't move", { status: '정비중' }, 'RKSI', 'HUB_MOVE', 'AIRCRAFT_IN_MAINTENANCE'],
  ["is overdue for maintenance can't be ferried", { hobbs_hours: 99 }, 'RKSS', 'FERRY', 'MAINTENANCE_REQUIRED'],
  [
    "is worn out can't even return to the hub",
    { hobbs_hours: 99, remaining_life_hours: 0 },
    'RKSI',
    'HUB_MOVE',
    'MAINTENANCE_REQUIRED',
  ],
  ['is overdue for maintenance can return to the hub', { hobbs_hours: 99 }, 'RKSI', 'HUB_MOVE', 'moves'],
  ["the server doesn't know can't move", { server_instance_id: null }, 'RKSI', 'HUB_MOVE', 'AIRCRAFT_NOT_MIGRATED'],
])('an aircraft can be moved only if its state allows it: an aircraft that %s', async (_, columns, icao, kind, expected) => {
  const { relocate, db } = await openFleet('RKPC');
  for (const [column, value] of Object.entries(columns)) db.prepare(`UPDATE owned_aircraft SET ${column} = ?`).run(value);
  const result = await relocate(icao, kind);
  expect(result.ok ? 'moves' : result.code).toBe(expected);
});

test("a crew's search for a mission pauses while its aircraft is sent to the hub, and continues if the server refuses the move", async () => {
  const { relocate, db, id, v1Caller } = await openFleet('RKPC');
  const plan: AiSearchPlan = {
    version: 1,
    id: 'search',
    origin: 'RKPC',
    context: aiSearchContext(db, id),
    phase: 'searching',
    rolls: {},
    retryAfterAt: null,
  };
  writeAiSearch(db, id, plan);
  db.prepare("UPDATE owned_aircraft SET ai_status = 'IDLE'").run();
  switches.refuse({ path: '/v1/operations/relocate', inner_code: 'AIRCRAFT_NOT_AVAILABLE' });
  expect(await relocate('RKSI', 'HUB_MOVE')).toMatchObject({ ok: false, retryable: false });
  expect(readAiSearch(db, id)?.phase).toBe('waiting');

  // The request for the return waits until the server has answered the loan request. That answer must not change the crew's
  // search.
  switches.drop({ path: '/v1/operations/relocate' });
  const borrowed = v1Caller.mutate('loanBorrow', { amount: 1000 }, 'borrow:1000');
  const asked = relocate('RKSI', 'HUB_MOVE');
  expect(await borrowed).toMatchObject({ ok: true });
  expect(readAiSearch(db, id)?.phase).toBe('hub_move');
  expect(await asked).toMatchObject(lost);
  expect(readAiSearch(db, id)?.phase).toBe('hub_move');
  // Another destination is refused, because the server might already have begun the first move.
  expect(await relocate('RKSS', 'HUB_MOVE')).toMatchObject({ ok: false, code: 'AI_SEARCH_MUTATION_PENDING', retryable: true });
  expect(await relocate('RKSI', 'HUB_MOVE')).toMatchObject({ ok: true, replayed: true });
  expect(readAiSearch(db, id)).toBeNull();
});

test('a hired crew can ferry its aircraft only to the airport where its next mission begins', async () => {
  const { relocate, db, id, arrive, mails } = await openFleet();
  db.prepare("UPDATE owned_aircraft SET ai_status = 'IDLE'").run();
  const candidate = {
    departure: 'RKPC',
    arrival: 'RKSS',
    missionType: 'cargo',
    aircraftCategory: 'Single Piston',
    loadFactor: 1,
    variation: 1,
    durationOffsetMin: 0,
  } as const;
  const plan = { version: 1, id: 'search', origin: 'RKSI', context: aiSearchContext(db, id), phase: 'candidate' } as const;
  writeAiSearch(db, id, { ...plan, candidate, rolls: {}, retryAfterAt: null } as unknown as AiSearchPlan);
  expect(await relocate('RKSS', 'FERRY', 'search')).toMatchObject({ ok: false, code: 'AI_SEARCH_STALE' });
  expect(await relocate('RKPC', 'FERRY', 'other')).toMatchObject({ ok: false, code: 'AI_SEARCH_STALE' });
  expect(await relocate('RKPC', 'FERRY', 'search')).toMatchObject({ ok: true });
  // The same ferry can't be requested twice, but the refusal doesn't cancel the first request.
  expect(await relocate('RKPC', 'FERRY', 'search')).toMatchObject({ ok: false, code: 'AI_SEARCH_STALE' });
  expect(readAiSearch(db, id)?.phase).toBe('ferry');
  expect(await arrive()).toMatchObject({ ok: true });
  expect(readAiSearch(db, id)?.phase).toBe('ready');
  expect(mails()).toEqual([]);
});
