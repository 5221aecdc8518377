import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startTestProgram } from '../sync/testProgram.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

test('after a restart, a purchase whose answer was lost has added exactly one aircraft', async () => {
  const google_sub = 'pilot-one';
  const game = await startTestProgram({ ...gameServer, haste: 30 });
  onTestFinished(game.machine.remove);
  await game.foundCompany(google_sub, 'RKPU');
  const fleet = (await game.gameStateAPI.getAircraft()).length;

  const buy = ({ v1API }: typeof game, registration: string) =>
    v1API.aircraftPurchase('SP001', { pickupIcao: 'RKPU', registration });
  // The server refuses the first purchase, and the answer to the second one is lost.
  switches.refuse({ path: '/v1/aircraft/purchase', status: 503, code: 'BUSY', retryable: true });
  expect(await buy(game, 'HL1001')).toMatchObject({ ok: false, retryable: true });
  const bought = gameServer.loseAnswers('/v1/aircraft/purchase', () => buy(game, 'HL1002'));
  expect(await bought).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  await game.close();

  const next = await startTestProgram({ ...gameServer, haste: 30 }, game.machine);
  expect(await next.enter(google_sub)).toMatchObject({ phase: 'READY' });
  const marks = async () => (await next.gameStateAPI.getAircraft()).map(({ registration }) => registration);
  expect(await marks()).toHaveLength(fleet + 1);
  // The late answer adds the purchase to the ledger.
  const entry = expect.objectContaining({ type: 'AIRCRAFT_PURCHASE', amount: -25_000 });
  await vi.waitFor(async () => expect(await next.flightLogAPI.getTransactions(10)).toContainEqual(entry));
  expect(await buy(next, 'HL1003')).toMatchObject({ ok: true, replayed: false });
  expect(await marks()).toEqual(expect.arrayContaining(['HL1001', 'HL1003']));
  expect(await marks()).toHaveLength(fleet + 2);

  const leaving = (await next.gameStateAPI.getAircraft()).find(({ registration }) => registration === 'HL1003');
  const sell = () => next.v1API.aircraftSell(leaving?.server_instance_id ?? '');
  expect(await gameServer.loseAnswers('/v1/aircraft/sell', sell)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  await next.v1API.authoritySync();
  expect(await marks()).not.toContain('HL1003');
  const income = expect.objectContaining({ type: 'AIRCRAFT_SELL', amount: 12_500 });
  await vi.waitFor(async () => expect(await next.flightLogAPI.getTransactions(10)).toContainEqual(income));

  const { saved, onServer } = await next.compare(google_sub);
  expect(saved).toEqual(onServer);
  await next.close();
});
