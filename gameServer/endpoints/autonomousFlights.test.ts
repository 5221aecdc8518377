import { randomUUID } from 'node:crypto';
import { afterEach, expect, test } from 'vitest';
import type { AiMissionCandidate } from '../../rules/records/autonomousMissions.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { createLease } from '../fleet/leases.ts';
import type { Employee } from '../playerGameState.ts';
import { employ } from '../testCompany.ts';
import { exampleCrewFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.clock({ reset: true }));

/** Creates a company with a pilot in the captain's seat of its first aircraft. */
const newCompany = async (change: (pilot: Employee, context: EndpointContext) => void = () => undefined) => {
  const player = createTestPlayer(gameServer, randomUUID());
  const { aircraft_instance_id: aircraft } = await player.foundCompany();
  const captain = gameServer.change(player.googleSub, (context) => {
    const [hr] = context.game.employees;
    if (!hr) throw new Error('NOBODY_HIRED');
    const pilot: Employee = {
      ...hr,
      instance_id: randomUUID(),
      local_id: null,
      employee_type_id: 'PLT001',
      role: 'PILOT',
      current_rating: 'Single',
      assigned_icao: null,
      assigned_aircraft_instance_id: aircraft,
      pilot_slot: 'CAPTAIN',
    };
    context.game.employees.push(pilot);
    context.game.economy.level = 10;
    change(pilot, context);
    return pilot.instance_id;
  });
  const start = (changes: Partial<AiMissionCandidate> = {}) =>
    player.ask('POST /v1/ai-missions/start', { aircraft_instance_id: aircraft, candidate: { ...exampleCrewFlight, ...changes } });
  return { ...player, aircraft, captain, start };
};

const takeOff = async (change?: Parameters<typeof newCompany>[0], mission?: Partial<AiMissionCandidate>) => {
  const company = await newCompany(change);
  const { data } = await company.start(mission);
  if (!data) throw new Error('NOT_STARTED');
  return {
    ...company,
    session: data.session,
    claim: { session_id: data.session.session_id, claimed_elapsed_sec: data.session.total_sec },
  };
};

test("a hired crew's flight takes as long as a real flight, and is paid only after the landing", async () => {
  const { call, ask, session, claim, aircraft, captain } = await takeOff();
  expect(session).toMatchObject({ distance_nm: 238, total_sec: Math.round((238 / 122) * 3600), pilot_instance_id: captain });
  const early = { ...claim, claimed_elapsed_sec: session.total_sec - 1 };
  expect((await ask('POST /v1/ai-missions/collect', early)).refusal).toBe('NOT_READY');
  expect((await ask('POST /v1/ai-missions/collect', claim)).refusal).toBe('PROGRESS_REJECTED');

  switches.clock({ advance_sec: session.total_sec });
  const paid = await call('POST /v1/ai-missions/collect', claim);
  const { net_earned, captain_xp, lighting_fee, ...lines } = paid.settlement;
  expect(net_earned).toBeGreaterThan(0);
  expect(captain_xp).toBeGreaterThanOrEqual(Math.round(12 + 10 * (238 / 122)));
  expect(paid).toMatchObject({
    // The player gains no experience: only the crew does.
    economy: { balance: 100_000 + net_earned, xp: 0 },
    aircraft: {
      instance_id: aircraft,
      location_icao: 'RKPC',
      hobbs_hours: session.total_sec / 3600,
      remaining_life_hours: 248.05,
    },
    employees: [{ instance_id: captain, location_icao: 'RKPC', mission_count: 1 }],
    movement: { user: null, employees: [{ instance_id: captain, location_icao: 'RKPC' }] },
    ai_missions_done: 1,
  });
  expect(lines.base_reward).toBe(Math.round(238 * 2.5 * 3));

  const { sessions } = await call('GET /v1/ai-missions', {});
  expect(sessions).toMatchObject([{ status: 'COMPLETED', completion_receipt: { ...lines, net_earned, captain_xp } }]);
  expect((await ask('POST /v1/ai-missions/collect', claim)).refusal).toBe('SESSION_NOT_ACTIVE');
  switches.clock({ advance_sec: 31 * 86_400 });
  expect((await call('GET /v1/ai-missions', {})).sessions).toEqual([]);
  const week = await call('POST /v1/economy/settle-week', { loyalties: [] });
  expect(week).toMatchObject({ settlement: { costs: { landing_fee: 143, lighting_fee } } });
});

test("a hired crew's skill reduces the aircraft's wear", async () => {
  const savesAircraft = (pilot: Employee) => Object.assign(pilot, { employee_type_id: 'PLT022', grade: 'SSR' });
  const { call, session, claim } = await takeOff(savesAircraft);
  switches.clock({ advance_sec: session.total_sec });
  const { aircraft } = await call('POST /v1/ai-missions/collect', claim);
  expect(aircraft?.remaining_life_hours).toBe(248.28);
});

test.each([
  // Any pilot of grade R adds 3 % to the fare. This pilot's skill adds another 5 % for VIPs.
  ['PAX', 238 * 2.5 * 3, 0.03],
  ['VIP', 238 * 2.5 * 3, 0.08],
  ['Cargo', 238 * 0.027 * 90, 0.03],
] as const)("a pilot's skill for VIPs raises only the pay of VIP missions (type: %s)", async (missionType, fare, skill) => {
  const knowsVips = (pilot: Employee) => Object.assign(pilot, { employee_type_id: 'PLT010', grade: 'R' });
  const { call, session, claim } = await takeOff(knowsVips, { missionType });
  switches.clock({ advance_sec: session.total_sec });
  const { settlement } = await call('POST /v1/ai-missions/collect', claim);
  expect(settlement).toMatchObject({ base_reward: Math.round(fare), pilot_skill_bonus: Math.round(fare * skill) });
});

test("a hired crew's flight is shorter if its pilot and the dispatcher have skills that save time", async () => {
  const { session } = await takeOff((pilot, context) => {
    // The pilot and the dispatcher each have a skill that shortens a flight by 5 %.
    Object.assign(pilot, { employee_type_id: 'PLT012', grade: 'R' });
    employ(context, 'DSP010', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
  });
  expect(session.total_sec).toBe(Math.round((238 / 122) * 3600 * 0.95 * 0.95));
});

test.each<[string, Partial<AiMissionCandidate>, (pilot: Employee, context: EndpointContext) => void, string]>([
  ['without a captain', {}, (pilot) => Object.assign(pilot, { pilot_slot: 'COPILOT' }), 'CREW_INVALID'],
  ['when its captain is at another airport', {}, (pilot) => Object.assign(pilot, { location_icao: 'RKSS' }), 'CREW_INVALID'],
  [
    'when its captain has no rating for the aircraft',
    {},
    (pilot) => Object.assign(pilot, { current_rating: null }),
    'CREW_INVALID',
  ],
  ["from an airport where its aircraft isn't", { departure: 'RKSS' }, () => undefined, 'AIRCRAFT_NOT_AVAILABLE'],
  ["to an airport that its aircraft can't reach", { arrival: 'EGLL' }, () => undefined, 'AIRCRAFT_INELIGIBLE'],
  [
    'with an aircraft at the end of its life',
    {},
    (_, { game }) => Object.assign(game.aircraft[0] ?? {}, { remaining_life_hours: 0 }),
    'AIRCRAFT_NOT_AVAILABLE',
  ],
])("a hired crew can't take off %s", async (_, changes, change, refusal) => {
  const { start } = await newCompany(change);
  expect((await start(changes)).refusal).toBe(refusal);
});

test("the client can't claim that a hired crew has flown much longer than the time since its take-off", async () => {
  const { call, start, session } = await takeOff();
  const commit = async (claimed_elapsed_sec: number) => {
    const { results } = await call('POST /v1/ai-missions/commit-progress', {
      sessions: [{ session_id: session.session_id, claimed_elapsed_sec }],
    });
    return results[0]?.ok ? results[0].anchor_elapsed_sec : results[0]?.failure.code;
  };
  switches.clock({ advance_sec: 600 });
  expect(await commit(700)).toBe('PROGRESS_REJECTED');
  expect(await commit(650)).toBe(650);
  expect(await commit(400)).toBe(650);
  expect(await commit(800)).toBe('PROGRESS_REJECTED');
  expect((await call('POST /v1/ai-missions/resume', {})).sessions).toMatchObject([{ anchor_elapsed_sec: 650 }]);
  expect(await start()).toMatchObject({ refusal: 'AIRCRAFT_BUSY', status: 409 });
});

test("an aircraft whose lease runs out during a hired crew's flight goes back to its owner after the landing", async () => {
  const { call, claim, aircraft, captain } = await takeOff((_, { game, now }) => {
    for (const one of game.aircraft) one.lease = createLease(now, 1_000_000);
  });
  switches.clock({ advance_sec: 11 * 86_400 });
  expect(await call('POST /v1/ai-missions/collect', claim)).toMatchObject({
    lease_returned: true,
    lease_returned_instance_id: aircraft,
    lease_return_required_fee: 1_000_000,
    aircraft: { instance_id: aircraft, status: 'SOLD' },
    employees: [{ instance_id: captain, status: 'UNASSIGNED', location_icao: 'RKPC' }],
    movement: { aircraft: [], employees: [{ instance_id: captain }] },
  });
});

test("a hired crew that is called back flies to the hub from its present position, and its mission isn't paid", async () => {
  const { call, ask, session, claim, aircraft } = await takeOff();
  const halfway = Math.round(session.total_sec / 2);
  switches.clock({ advance_sec: halfway });
  const home = await call('POST /v1/ai-missions/return-hub', { ...claim, to_icao: 'RKSI', claimed_elapsed_sec: halfway });
  expect(home.transit.origin_lat).toBeCloseTo((37.469 + 33.511) / 2, 1);
  expect(home.aircraft).toMatchObject({
    instance_id: aircraft,
    transit_to_icao: 'RKSI',
    transit_arrives_at: home.transit.arrives_at,
    transit_cause: 'AI_RETURN_HUB',
  });
  expect(await ask('POST /v1/ai-missions/cancel', { session_id: session.session_id })).toMatchObject({
    refusal: 'SESSION_NOT_ACTIVE',
  });
  expect((await call('GET /v1/state/sync', {})).economy?.balance).toBe(100_000);
});
