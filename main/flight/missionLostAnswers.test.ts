import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { replacePortFile, startTestBackend } from '../simulator/testBackend.ts';
import { startTestProgram } from '../sync/testProgram.ts';
import { createFlyingPlayer } from './testFlyingPlayer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

/** Starts the program with an experienced player, whose company at Incheon has money. */
const startCompany = async () => {
  replacePortFile();
  const backend = await startTestBackend();
  const googleSub = randomUUID();
  const game = await startTestProgram(gameServer, undefined, /start the simulator/);
  onTestFinished(async () => {
    switches.calm({});
    await game.end();
  });
  await game.foundCompany(googleSub);
  switches.grant({
    google_sub: googleSub,
    economy: { balance: 1_000_000, level: 12 },
    items: [{ item_id: 'ITM_FUEL_A', quantity: 1 }],
  });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const player = createFlyingPlayer(game, backend);
  const takeOff = async () => {
    while (player.readFlight()?.phase !== 'IN_FLIGHT') await player.flyOn();
  };
  return { ...game, game, player, backend, googleSub, takeOff };
};

type Company = Awaited<ReturnType<typeof startCompany>>;

test("a crash costs reputation only once, even if the server's answer is lost", async () => {
  const { v1API, player, backend, googleSub, takeOff, game } = await startCompany();
  const news = vi.fn();
  v1API.onDurableGameplayCompleted(news);
  const mission = await player.signOffer();
  await player.accept(mission);
  await takeOff();
  const before = player.readUser().reputation;
  const report = () => v1API.missionCrash(mission.token, 1, { cause: 'SIMULATOR', gForce: 9 });
  expect(await report()).toMatchObject({ status: 409, code: 'CRASH_MISSION_CHANGED' });

  backend.say(
    { type: 'simSessionStarted', data: { sessionId: 's' } },
    { type: 'simCrash', data: { id: 'c', source: 'CRASHED', sessionId: 's', occurredAt: gameServer.now() } },
  );
  await vi.waitFor(() => expect(player.readFlight()?.progress.landingDetection?.crashDetected).toBe(true));
  // Neither the page nor the server can undo the crash.
  const flight = player.readFlight();
  if (flight) await player.save({ ...flight, phase: 'APPROACHING_ARRIVAL', progress: {} });
  expect(
    await v1API.missionPrepareComplete({ offerToken: mission.token, aircraftLocalId: 1, copilotHiredId: null }),
  ).toMatchObject({ code: 'FLIGHT_CRASHED' });

  switches.drop({ path: '/v1/missions/fail', google_sub: googleSub });
  expect(await report()).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(player.readFlight()).not.toBeNull();
  await v1API.authoritySync();
  await vi.waitFor(() => expect(player.readFlight()).toBeNull());
  expect(player.readUser().reputation).toBe(before - 7);
  const notice = { offerToken: mission.token, evidence: { cause: 'SIMULATOR', gForce: 9 }, reputationDelta: -7 };
  expect(news.mock.calls).toEqual([
    [expect.objectContaining({ kind: 'MISSION_CRASH', notice: expect.objectContaining(notice) })],
  ]);
  expect(await v1API.missionCrashNotice()).toMatchObject(notice);
  await v1API.acknowledgeMissionCrash(mission.token);
  expect(await v1API.missionCrashNotice()).toBeNull();
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test("a mission with a leased aircraft can be accepted and given up, even if the server's answers are lost", async () => {
  const { v1API, player, googleSub, game } = await startCompany();
  const direct = createTestPlayer(gameServer, googleSub);
  const wish = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL7777' };
  await direct.call('POST /v1/aircraft/lease', wish);
  await v1API.authoritySync();
  const leased = game.gameStateAPI.loadSync()?.aircraft.find(({ lease_due_at }) => lease_due_at)?.id ?? 0;
  const mission = await player.signOffer(leased);
  expect(await game.gameStateAPI.saveActiveMission(JSON.stringify(mission), 'IDLE', '{}')).toBe(false);

  switches.drop({ path: '/v1/missions/lease-bind', google_sub: googleSub });
  expect(await player.accept(mission, 'ITM_FUEL_A')).toMatchObject({ state: 'PENDING', missionId: mission.id });
  expect(await v1API.missionAcceptanceStatus()).toMatchObject({ state: 'PENDING' });
  const other = await player.signOffer();
  expect(await player.accept(other)).toMatchObject({ state: 'FAILED', code: 'MISSION_ACCEPTANCE_IN_FLIGHT' });
  const [first, second] = await Promise.all([player.accept(mission, 'ITM_FUEL_A'), player.accept(mission, 'ITM_FUEL_A')]);
  expect(first).toMatchObject({ state: 'ACCEPTED', missionJson: expect.stringContaining('"leaseAcceptance"') });
  expect(second).toEqual(first);
  expect(await player.flyOn()).toBe('IDLE');
  expect(player.readFlight()?.phase).toBe('AT_DEPARTURE');

  switches.drop({ path: '/v1/missions/lease-abandon', google_sub: googleSub });
  const abandon = () => v1API.missionLeaseAbandon(mission.token, leased);
  const { reputation } = player.readUser();
  expect(await abandon()).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await abandon()).toMatchObject({ ok: true, data: { returned: true } });
  expect(player.readFlight()).toBeNull();
  expect(player.readUser().reputation).toBe(reputation - 1);
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test("a passed check ride raises the player's rating, even if the server's answer is lost", async () => {
  const { v1API, gameStateAPI, player, googleSub, game } = await startCompany();
  const granted = vi.fn();
  v1API.onCheckRideGrantCompleted(granted);
  expect(await v1API.checkRideOffer(1)).toMatchObject({ ok: false });
  expect(await v1API.checkRidePay(1)).toMatchObject({ ok: true, data: { check_ride: { already_paid: false } } });
  const answer = await v1API.checkRideOffer(1);
  if (!answer.ok) throw new Error(answer.code);
  const { token, offer_id: id, dep, arr } = answer.data.offer;
  const route = { departure: dep.icao, arrival: arr.icao, missionType: 'Training' } as const;
  const shown = { title: '', description: '', reward: 0, aircraftCategory: 'Single' } as const;
  const ride = { id, token, ...route, ...shown, isCheckRide: true, selectedAircraftId: 1 };
  expect(await player.accept(ride)).toMatchObject({ state: 'FAILED', code: 'CHECK_RIDE_CHANGED' });
  await gameStateAPI.startCheckRide({ status: 'ACTIVE', mission: { offerToken: token } } as CheckRideStatus);
  expect(await player.accept(ride)).toMatchObject({ state: 'ACCEPTED' });
  expect(player.readFlight()?.mission).not.toHaveProperty('selectedAircraftId');

  switches.drop({ path: '/v1/operations/check-ride/grant', google_sub: googleSub });
  expect(await v1API.checkRideGrant(token, 7200)).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await v1API.getPendingSettlementCount()).toBe(1);
  await v1API.authoritySync();
  await vi.waitFor(() => expect(granted).toHaveBeenCalledOnce());
  expect(granted.mock.calls).toEqual([[expect.objectContaining({ offerToken: token, projection: expect.anything() })]]);
  expect(player.readUser()).toMatchObject({ pilot_rating_index: 1, check_ride_status: null, active_mission_json: null });
  expect(await v1API.getPendingSettlementCount()).toBe(0);
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test('if the server is offline when a flight lands, the flight is paid later, and only once', async () => {
  const { v1API, player, googleSub, game, takeOff } = await startCompany();
  const ready = vi.fn();
  v1API.onMissionPrepareReady(ready);
  await player.accept(await player.signOffer());
  await takeOff();
  switches.offline({ on: true });
  await player.flyOn();
  await player.flyOn();
  expect(player.readFlight()).toMatchObject({ phase: 'APPROACHING_ARRIVAL', progress: { settlementPrep: { ready: false } } });
  expect(await v1API.missionAcceptanceStatus()).toMatchObject({ state: 'ACCEPTED' });

  switches.offline({ on: false });
  await v1API.authoritySync();
  await vi.waitFor(() => expect(ready).toHaveBeenCalledOnce());
  const flight = player.readFlight();
  expect(flight?.progress.settlementPrep).toMatchObject({ ready: true, settlement: { landing_grade: 'Good' } });
  if (!flight) return;

  switches.offline({ on: true });
  expect(await player.complete(flight)).toMatchObject({ code: 'NETWORK_ERROR' });
  expect(await v1API.getPendingSettlementCount()).toBe(1);
  switches.offline({ on: false });
  await v1API.authoritySync();
  await vi.waitFor(async () => expect(await v1API.getPendingSettlementCount()).toBe(0));
  const { balance } = player.readUser();
  expect(balance).toBeGreaterThan(1_000_000);
  const clicks = await Promise.all([player.complete(flight), player.complete(flight)]);
  expect(clicks).toMatchObject([{ ok: true, data: { settlement: { flight_time_sec: 600 } } }, { ok: true }]);
  expect(player.readUser()).toMatchObject({ balance, total_flights: 1, active_mission_json: null });
  await v1API.authoritySync();
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test.each([
  ['is given up', ({ game }: Company) => game.gameStateAPI.clearActiveMission()],
  [
    'crashes',
    async ({ player, v1API }: Company) => {
      const flight = player.readFlight();
      if (!flight) return;
      await player.save({ ...flight, progress: { ...flight.progress, landingDetection: { crashDetected: true } } });
      await v1API.missionCrash(flight.mission.token ?? '', 1, { cause: 'IMPACT' });
    },
  ],
])(
  'if the player gives up or crashes a flight before the server has priced it, the aircraft can still fly the next mission (a flight that %s)',
  async (_, end) => {
    const company = await startCompany();
    const { v1API, player, googleSub, takeOff } = company;
    await player.accept(await player.signOffer());
    await takeOff();
    switches.offline({ on: true });
    await player.flyOn();
    await player.flyOn();
    await end(company);
    switches.offline({ on: false });
    await v1API.authoritySync();
    await vi.waitFor(() => expect(player.readFlight()).toBeNull());
    const next = await player.signOffer();
    expect(await player.accept(next)).toMatchObject({ state: 'ACCEPTED' });
    await takeOff();
    await player.flyOn();
    await player.flyOn();
    const priced = switches
      .log()
      .filter(({ google_sub, path }) => google_sub === googleSub && path.endsWith('/prepare-complete'));
    expect(priced).toHaveLength(1);
  },
);

test('if the server refuses to price a flight, the page is told why', async () => {
  const { v1API, player, googleSub, takeOff } = await startCompany();
  const blocked = vi.fn();
  v1API.onMissionPrepareBlocked(blocked);
  const mission = await player.signOffer();
  await player.accept(mission);
  await takeOff();
  await player.flyOn();
  switches.refuse({ path: '/v1/missions/prepare-complete', google_sub: googleSub, inner_code: 'CREW_INVALID' });
  await player.flyOn();
  expect(blocked.mock.calls).toEqual([[{ offerToken: mission.token, code: 'CREW_INVALID' }]]);
  const flight = player.readFlight();
  if (flight) await player.save({ ...flight, progress: { settlementPrep: { requested: true, blockedCode: 'CREW_INVALID' } } });
  const input = { offerToken: mission.token, aircraftLocalId: 1, copilotHiredId: null };
  expect(await v1API.missionPrepareStatus(input)).toMatchObject({ state: 'BLOCKED', code: 'CREW_INVALID' });
  expect(await v1API.missionPrepareComplete(input)).toMatchObject({ code: 'CREW_SNAPSHOT_RECOVERY_REQUIRED', retryable: false });
});

test('if the server refuses to pay a mission, a later attempt can still succeed', async () => {
  const { v1API, player, googleSub, takeOff } = await startCompany();
  const mission = await player.signOffer();
  await player.accept(mission);
  await takeOff();
  await player.flyOn();
  await player.flyOn();
  const ready = player.readFlight();
  expect(ready?.progress.settlementPrep?.ready).toBe(true);
  if (!ready) return;

  switches.refuse({ path: '/v1/missions/complete', google_sub: googleSub, inner_code: 'NO_SESSION' });
  expect(await player.complete(ready)).toMatchObject({ code: 'CONFLICT', retryable: false });
  await player.save(ready);
  expect(player.readFlight()?.progress.settlementPrep).toMatchObject({ ready: false, blockedCode: 'NO_SESSION' });
  const input = { offerToken: mission.token, aircraftLocalId: 1, copilotHiredId: null };
  expect(await v1API.missionPrepareStatus(input)).toMatchObject({ state: 'READY' });
  expect(player.readFlight()?.progress.settlementPrep).toMatchObject({ ready: true, blockedCode: null });
  expect(await player.complete(ready)).toMatchObject({ ok: true });
});
