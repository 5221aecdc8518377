import { randomUUID } from 'node:crypto';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { createFlyingPlayer } from '../flight/testFlyingPlayer.ts';
import { replacePortFile, startTestBackend } from '../simulator/testBackend.ts';
import { startTestProgram } from '../sync/testProgram.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

const startCompany = async () => {
  replacePortFile();
  const backend = await startTestBackend();
  const googleSub = randomUUID();
  const first = await startTestProgram(gameServer, undefined, /start the simulator/);
  const { machine } = first;
  const running = { game: first };
  onTestFinished(async () => {
    switches.maintenance({ withdraw: true });
    switches.calm({});
    await running.game.end();
  });
  await first.foundCompany(googleSub);
  const state = () => running.game.appAPI.getMaintenanceState();
  const logged = (table: string) => {
    const db = new Sqlite(path.join(machine.folders.userData, 'save', 'flight_log.db'), { readonly: true });
    try {
      return db.prepare(`SELECT * FROM ${table} WHERE source_key IS NOT NULL`).all() as readonly Record<string, unknown>[];
    } finally {
      db.close();
    }
  };
  const ask = () => running.game.v1API.ping();
  const restart = async () => {
    await running.game.close();
    running.game = await startTestProgram(gameServer, machine, /start the simulator/);
    return running.game;
  };
  return { ...first, game: first, player: createFlyingPlayer(first, backend), googleSub, state, logged, ask, restart };
};

test('a player who is in the air before a shutdown is paid exactly once, for the distance flown so far', async () => {
  const { game, player, state, logged, googleSub, ask, v1API, gameStateAPI } = await startCompany();
  await player.accept(await player.signOffer());
  while (player.readFlight()?.phase !== 'IN_FLIGHT') await player.flyOn();
  const flight = player.readFlight();
  if (!flight) throw new Error('NO_FLIGHT');
  const halfWay = { lat: 37.51, lon: 126.615 };
  const flightValidation = { ...flight.progress.flightValidation, lastNormalPosition: halfWay };
  const xpTiming = { started: true, elapsedSec: 900.4, settledSec: null };
  await player.save({ ...flight, progress: { ...flight.progress, flightValidation, rewardTiming: { xpTiming } } });
  const { balance } = player.readUser();

  switches.drop({ path: '/v1/missions/maintenance-complete', google_sub: googleSub });
  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ phase: 'failed', error: 'NETWORK_ERROR' }));
  expect(await v1API.getPendingSettlementCount()).toBe(1);
  // Once the settlement has begun, the flight can't be changed any more.
  expect(await player.save({ ...flight, phase: 'APPROACHING_ARRIVAL' })).toBe(false);
  expect(await gameStateAPI.clearActiveMission()).toBe(false);

  await game.appAPI.retryMaintenanceSettlement();
  const { phase, result } = await state();
  expect([phase, result]).toEqual(['complete', expect.objectContaining({ kind: 'mission', offerToken: flight.mission.token })]);
  expect(result?.progressRatio).toBeCloseTo(0.5, 1);
  expect(player.readUser().balance - balance).toBe(result?.cash);
  expect(player.readFlight()).toBeNull();
  expect(await v1API.getPendingSettlementCount()).toBe(0);
  expect(logged('flight_log')).toMatchObject([{ dep: 'RKSI', arr: 'RKSS', flight_time_min: 15, net_earned: result?.cash }]);
  // The key is the server's own id of the payment: a later report of the same payment must not add a second row.
  const source_key = expect.stringMatching(/^txn:/);
  expect(logged('transaction_log')).toMatchObject([{ type: 'MISSION_REWARD', amount: result?.cash, source_key }]);
  expect(await player.save(flight)).toBe(false);

  switches.maintenance({ withdraw: true });
  await ask();
  expect(await state()).toMatchObject({ phase: 'complete', cancelled: true, notice: null });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test('if the answer to the settlement of a flight got lost, the settlement is completed when the program starts again', async () => {
  const { player, state, googleSub, ask, restart, logged } = await startCompany();
  await player.accept(await player.signOffer());
  switches.drop({ path: '/v1/missions/maintenance-complete', google_sub: googleSub });
  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ phase: 'failed' }));
  switches.maintenance({ in_minutes: 60 });
  const game = await restart();
  await game.enter(googleSub);
  await vi.waitFor(async () => expect(await state()).toMatchObject({ result: { kind: 'mission' } }));
  expect(game.gameStateAPI.loadSync()?.user?.active_mission_json).toBeNull();
  expect(logged('flight_log')).toHaveLength(1);
});

test('if the server refuses to pay a flight before a shutdown, the player can try again', async () => {
  const { player, state, googleSub, ask, v1API, appAPI } = await startCompany();
  await player.accept(await player.signOffer());
  switches.refuse({ path: '/v1/missions/maintenance-complete', google_sub: googleSub, inner_code: 'CREW_INVALID' });
  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ phase: 'failed', error: 'CONFLICT' }));
  expect(await v1API.getPendingSettlementCount()).toBe(0);
  await appAPI.retryMaintenanceSettlement();
  expect(await state()).toMatchObject({ phase: 'complete', result: { kind: 'mission' } });
});

test("if the player has no mission, the shutdown doesn't wait for the page, which might still be loading", async () => {
  const { state, ask, appAPI } = await startCompany();
  appAPI.onMissionCheckpointRequested(() => {
    throw new Error('LOADING');
  });
  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ phase: 'complete', result: { kind: 'none' } }));
});

test('a shutdown ends a check ride without asking the server, unless the shutdown is called off', async () => {
  const { player, state, ask, v1API, gameStateAPI, appAPI } = await startCompany();
  const log = () => switches.log().filter(({ path: asked }) => asked === '/v1/missions/maintenance-complete').length;
  switches.grant({ economy: { balance: 1_000_000, level: 12 } });
  await v1API.checkRidePay(1);
  const answer = await v1API.checkRideOffer(1);
  if (!answer.ok) throw new Error(answer.code);
  const { token, offer_id: id, dep, arr } = answer.data.offer;
  const shown = { title: '', description: '', reward: 0, aircraftCategory: 'Single', missionType: 'Training' } as const;
  await gameStateAPI.startCheckRide({ status: 'ACTIVE', mission: { offerToken: token } } as CheckRideStatus);
  await player.accept({ ...shown, id, token, departure: dep.icao, arrival: arr.icao, isCheckRide: true });

  const asked = log();
  let isPageStuck = true;
  appAPI.onMissionCheckpointRequested(() => {
    if (isPageStuck) throw new Error('STUCK');
  });
  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ error: 'MAINTENANCE_CHECKPOINT_FAILED' }));
  isPageStuck = false;
  switches.maintenance({ withdraw: true });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ phase: 'complete', result: { kind: 'cancelled' } }));
  expect(player.readUser().check_ride_status).not.toBeNull();

  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ result: { kind: 'checkride', offerToken: token } }));
  expect(player.readUser()).toMatchObject({ check_ride_status: null, active_mission_json: null });
  expect(log()).toBe(asked);
});

test("before a shutdown, a competitive contract is not settled if its flight hasn't departed", async () => {
  const { player, state, ask, flightLogAPI } = await startCompany();
  const mission = { ...(await player.signOffer()), isCompetitive: true, competitiveContractId: randomUUID() };
  const claimed = { mission, phase: 'IDLE', progress: {} } as const;
  expect(await player.save(claimed)).toBe(true);
  switches.maintenance({ in_minutes: 4 });
  await ask();
  await vi.waitFor(async () => expect(await state()).toMatchObject({ phase: 'complete', result: { kind: 'none' } }));
  switches.maintenance({ withdraw: true });
  await ask();
  expect(await player.save(claimed)).toBe(true);
  expect(player.readFlight()?.mission.token).toBe(mission.token);
  expect(await flightLogAPI.getRecentFlights(-1)).toEqual([]);
});
