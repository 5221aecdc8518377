import { expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startTestProgram } from '../sync/testProgram.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

test("if the server's answer to a new aircraft's arrival is lost, the player still gets the arrival mail after a restart", async () => {
  const before = await startTestProgram(gameServer);
  await before.foundCompany('buyer');
  switches.grant({ google_sub: 'buyer', economy: { balance: 1e7 } });
  const bought = await before.v1API.aircraftPurchase('SP001', { pickupIcao: 'RKPC', registration: 'HL1000' });
  expect(bought).toMatchObject({ ok: true, data: { aircraft: { transit_to_icao: 'RKSI' } } });
  const { aircraft } = await before.v1API.getMovementProjectionAsync();
  const { id = 0, transit_eta = null } = aircraft.find(({ registration }) => registration === 'HL1000') ?? {};

  switches.clock({ advance_sec: 86_400 });
  switches.drop({ path: '/v1/operations/transit/arrive' });
  expect(await before.v1API.transitArrive(id, 'RKSI', transit_eta)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  await before.close();

  const after = await startTestProgram(gameServer, before.machine);
  expect(await after.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const acquired = async () => (await after.emailsAPI.getAll()).filter(({ type }) => type === 'AIRCRAFT_ACQUIRED');
  await vi.waitFor(async () => expect(await acquired()).toHaveLength(1));
  await vi.waitFor(async () => expect(await after.v1API.pendingRequests()).toEqual([]));
  await after.end();
});
