import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startTestProgram } from '../sync/testProgram.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

test('if the answer to a recruitment is lost, the player pays once, and can still hire the new staff after a restart', async () => {
  const google_sub = 'pilot-one';
  const game = await startTestProgram({ ...gameServer, haste: 30 });
  onTestFinished(game.machine.remove);
  await game.foundCompany(google_sub, 'RKPU');
  switches.grant({ google_sub, economy: { balance: 10_000_000, special_currency: 12 } });

  // The game sends the request again after each lost answer, so that the player doesn't notice the loss.
  switches.drop({ path: '/v1/gacha/roll', count: 3 });
  const first = await game.v1API.gachaRoll('HR', 1);
  expect(first).toMatchObject({ ok: true, data: { economy: { special_currency: 11 } } });
  for (const { result_type, instance_id } of first.ok ? first.data.rolls : []) {
    if (result_type === 'NEW') await game.v1API.employeeHireContract(instance_id ?? '');
  }
  const drawing = gameServer.loseAnswers('/v1/gacha/roll', () => game.v1API.gachaRoll('PILOT', 5));
  expect(await drawing).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  await game.close();

  const next = await startTestProgram(gameServer, game.machine);
  expect(await next.enter(google_sub)).toMatchObject({ phase: 'READY' });
  const readMiles = () => next.readSave((db) => db.prepare('SELECT special_currency, gacha_pity_count FROM user_status').get());
  await vi.waitFor(async () => expect(await next.v1API.pendingRequests()).toEqual([]));
  expect(readMiles()).toMatchObject({ special_currency: 6, gacha_pity_count: expect.stringContaining('PILOT') });
  const waiting = await next.v1API.employeePendingContracts();
  const drawn = waiting.ok ? waiting.data.pending.map(({ employee }) => employee.instance_id) : [];
  expect(drawn.length).toBeGreaterThan(0);
  const isHired = () => next.readSave((db) => db.prepare('SELECT server_instance_id FROM hired_employees').pluck().all());
  expect(isHired()).not.toContain(drawn[0]);

  switches.drop({ path: '/v1/employees/hire-contract' });
  for (const instanceId of drawn) expect(await next.v1API.employeeHireContract(instanceId)).toMatchObject({ ok: true });
  expect(isHired()).toEqual(expect.arrayContaining(drawn));
  expect(await next.v1API.employeePendingContracts()).toMatchObject({ ok: true, data: { pending: [] } });
  const { saved, onServer } = await next.compare(google_sub);
  expect(saved).toEqual(onServer);
  await next.close();
});
