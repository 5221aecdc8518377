import { afterEach, expect, test, vi } from 'vitest';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startSharedProgram } from '../sync/testProgram.ts';
import { createCrewedCompany } from './testCrewedCompany.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const game = await startSharedProgram(gameServer);
afterEach(() => switches.calm({}));

const readMails = async () => (await game.emailsAPI.getAll()).map(({ subject }) => subject);

/** Lets a hired crew fly from one airport to another. `event` is what the player wants the aircraft to do afterwards. */
const flyWithWish = async (departure: string, arrival: string, event: 'RESERVE_HUB_MOVE' | 'WAIT_AFTER_MISSION') => {
  const { id, call } = await createCrewedCompany(gameServer, game, departure);
  expect(await game.v1API.aiStart(id, { ...exampleCrewFlight, departure, arrival })).toMatchObject({ ok: true });
  const wish = { id, event, expectedState: 'ON_MISSION_AI', expectedCountdown: null } as const;
  expect(game.v1API.applyLocalAircraftIntent(wish)).toMatchObject({ ok: true });

  // Another computer collects the pay, so that this game doesn't get the answer.
  switches.clock({ advance_sec: 86_400 });
  const { sessions } = await call('POST /v1/ai-missions/resume', {});
  for (const { session_id, total_sec } of sessions) {
    await call('POST /v1/ai-missions/collect', { session_id, claimed_elapsed_sec: total_sec });
  }
  // Synchronises twice: if the answer to the request for a return to the hub was lost, the second synchronisation repeats the
  // request. If a request changes the company during a synchronisation, that synchronisation fails, and `waitFor` repeats it.
  for (let times = 0; times < 2; times += 1) {
    await vi.waitFor(async () => expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' }));
  }
  return call;
};

test('an aircraft that is to return to the hub flies there when its mission is over', async () => {
  const call = await flyWithWish('RKSI', 'RKPC', 'RESERVE_HUB_MOVE');
  expect(await game.readAircraft()).toMatchObject({
    ai_status: 'TRANSIT',
    transit_to_icao: 'RKSI',
    hub_move_reserved: 0,
    mission_count: 1,
  });
  expect((await call('GET /v1/state/sync', {})).aircraft).toMatchObject([{ transit_to_icao: 'RKSI' }]);
});

test("an aircraft that is to return to the hub isn't moved if its mission has ended at the hub", async () => {
  await flyWithWish('RKPC', 'RKSI', 'RESERVE_HUB_MOVE');
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'AWAITING_APPROVAL', parked_icao: 'RKSI', hub_move_reserved: 0 });
  expect((await readMails()).filter((subject) => /허브 복귀|Hub Return/.test(subject))).toHaveLength(1);
});

test('an aircraft that is to wait after its mission stays where it has landed', async () => {
  await flyWithWish('RKSI', 'RKPC', 'WAIT_AFTER_MISSION');
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'AWAITING_APPROVAL', parked_icao: 'RKPC', wait_after_mission: 0 });
  expect((await readMails()).filter((subject) => /현지공항 대기|Local Standby/.test(subject))).toHaveLength(1);
});

test('if the request to return an aircraft to the hub gets no answer, the same request is sent again', async () => {
  switches.drop({ path: '/v1/operations/relocate' });
  const call = await flyWithWish('RKSI', 'RKPC', 'RESERVE_HUB_MOVE');
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'TRANSIT', transit_to_icao: 'RKSI' });
  expect(await game.v1API.pendingRequests()).toEqual([]);
  expect((await call('GET /v1/state/sync', {})).aircraft).toHaveLength(1);
});
