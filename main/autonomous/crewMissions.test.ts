import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import type { CrewMissionSearchCommand } from '../../bridge/v1/autonomous.ts';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { aiMissionExists, aiSearchDraw } from '../../rules/autonomous/chanceThatAirportHasMission.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { startSharedProgram, startTestProgram } from '../sync/testProgram.ts';
import { createCrewedCompany } from './testCrewedCompany.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const COLLECT = '/v1/ai-missions/collect';
const minutes = (count: number) => switches.clock({ advance_sec: count * 60 });
switches.pace({ ai_total_sec: 1800 });
const game = await startSharedProgram(gameServer);
afterEach(() => switches.calm({}));

const enterCompany = async () => {
  const company = await createCrewedCompany(gameServer, game);
  const search = (command: CrewMissionSearchCommand) => game.v1API.aiSearch(company.id, command);
  const change = (columns: Partial<OwnedAircraftRow>) => {
    for (const [column, value] of Object.entries(columns)) {
      game.readSave((db) => db.prepare(`UPDATE owned_aircraft SET ${column} = ?`).run(value));
    }
  };
  return { ...company, search, change };
};

const begin = async ({ search }: Awaited<ReturnType<typeof enterCompany>>) => {
  const { plan } = await search({ action: 'begin' });
  if (!plan) throw new Error('NO_PLAN');
  return plan;
};

test('after a pause in the search for a mission, a hired crew begins a new search', async () => {
  const company = await enterCompany();
  const { search } = company;
  const { id: searchId, origin } = await begin(company);
  expect(origin).toBe('RKSI');
  expect((await begin(company)).id).toBe(searchId);
  const hasMission = aiMissionExists('large_airport', () => aiSearchDraw(searchId, 'RKSI'));
  expect(await search({ action: 'roll', searchId, icao: 'rksi' })).toMatchObject({
    ok: true,
    plan: { rolls: { RKSI: hasMission } },
  });
  expect(await search({ action: 'roll', searchId, icao: 'NONE' })).toMatchObject({ code: 'AIRPORT_NOT_FOUND' });
  expect(await search({ action: 'wait', searchId })).toMatchObject({ ok: true, plan: { phase: 'waiting', rolls: {} } });
  expect(await search({ action: 'begin' })).toMatchObject({ code: 'AI_SEARCH_WAITING' });
  minutes(6);
  expect((await begin(company)).id).not.toBe(searchId);
});

test.each<[string, Partial<OwnedAircraftRow>, CrewMissionSearchCommand['action'], string]>([
  ['is worn out', { remaining_life_hours: 0 }, 'check', 'AI_SEARCH_INELIGIBLE'],
  ['is overdue for maintenance', { hobbs_hours: 99 }, 'check', 'AI_SEARCH_INELIGIBLE'],
  ['is overdue for maintenance', { hobbs_hours: 99 }, 'cancel', 'done'],
  ['has moved', { parked_icao: 'RKPC' }, 'check', 'AI_SEARCH_LOCATION_CHANGED'],
  ['has moved', { parked_icao: 'RKPC' }, 'cancel', 'done'],
  ['is on its way', { transit_to_icao: 'RKPC' }, 'wait', 'AIRCRAFT_IN_TRANSIT'],
  ['has been replaced by another type', { aircraft_id: 'SP001' }, 'check', 'AI_SEARCH_STALE'],
])(
  "if a crew's aircraft %s, the crew's search for a mission can at most be cancelled (changed columns: %j, command for the search: %s, answer: %s)",
  async (_, columns, action, expected) => {
    const company = await enterCompany();
    const { id: searchId } = await begin(company);
    company.change(columns);
    const answer = await company.search({ action, searchId } as CrewMissionSearchCommand);
    expect(answer.ok ? 'done' : answer.code).toBe(expected);
    if (action === 'cancel')
      expect(await game.readAircraft()).toMatchObject({ ai_status: 'AWAITING_APPROVAL', ai_search_json: null });
  },
);

/** Repeats the crew's search until it finds a mission from Incheon, and returns the id of the successful search. */
const findMission = async (company: Awaited<ReturnType<typeof enterCompany>>): Promise<string> => {
  const { id: searchId } = await begin(company);
  const selected = await company.search({ action: 'select', searchId, candidate: exampleCrewFlight });
  if (selected.ok) return searchId;
  await company.search({ action: 'wait', searchId });
  minutes(6);
  return findMission(company);
};

test("a hired crew waits after its mission if the player wants that, even if the mission's pay was collected on another computer", async () => {
  const company = await enterCompany();
  const searchId = await findMission(company);
  const started = await game.v1API.aiStart(company.id, exampleCrewFlight, searchId);
  if (!started.ok) throw new Error(started.code);
  const wish = { id: company.id, event: 'WAIT_AFTER_MISSION', expectedState: 'ON_MISSION_AI', expectedCountdown: null } as const;
  expect(game.v1API.applyLocalAircraftIntent(wish)).toMatchObject({ ok: true });
  minutes(30);
  const { session_id } = started.data.session;
  await company.call('POST /v1/ai-missions/collect', { session_id, claimed_elapsed_sec: 1800 });
  expect(await game.v1API.aiReconcile()).toMatchObject({ ok: true, summary: { completed: { length: 1 } } });
  expect(await game.readAircraft()).toMatchObject({ parked_icao: 'RKPC', ai_status: 'AWAITING_APPROVAL' });
  const { saved, onServer } = await game.compare(company.googleSub);
  expect(saved).toEqual(onServer);
  const mails = (await game.emailsAPI.getAll()).filter(({ delete_trigger }) => delete_trigger?.startsWith('AI_LOCAL_WAIT:'));
  expect(mails).toHaveLength(1);
});

test("a crew's mission is paid once, even if the server's answer is lost and the game restarts", async () => {
  const company = await enterCompany();
  const searchId = await findMission(company);
  expect(await game.v1API.aiStart(company.id, exampleCrewFlight)).toMatchObject({ code: 'AI_SEARCH_STALE' });
  const started = await game.v1API.aiStart(company.id, exampleCrewFlight, searchId);
  if (!started.ok) throw new Error(started.code);
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'ON_MISSION_AI', ai_search_json: null });
  const { session_id } = started.data.session;
  expect(await game.v1API.aiCollect(session_id, 900)).toMatchObject({ ok: false, code: 'CONFLICT' });
  minutes(30);
  switches.drop({ path: COLLECT });
  expect(await game.v1API.aiCollect(session_id, 1800)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });

  await game.close();
  const next = await startTestProgram(gameServer, game.machine);
  onTestFinished(next.close);
  expect(await next.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const [done] = await next.aiMissionsAPI.getDone();
  expect(done).toMatchObject({ server_session_id: session_id, status: 'DONE', xpGained: expect.any(Number) });
  await vi.waitFor(async () => {
    const rewards = (await next.flightLogAPI.getTransactions(50)).filter(({ type }) => type === 'AI_MISSION_REWARD');
    expect(rewards.map(({ amount }) => amount)).toEqual([done?.reward]);
    expect(await next.v1API.pendingRequests()).toEqual([]);
  });
  const { saved, onServer } = await next.compare(company.googleSub);
  expect(saved).toEqual(onServer);
  expect(await next.readAircraft()).toMatchObject({ parked_icao: 'RKPC', mission_count: 1, ai_status: 'IDLE' });
});
