import { afterEach, expect, test } from 'vitest';
import { addItems } from '../../gameServer/inventory.ts';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { insertEmail } from '../save/mailbox/insertEmail.ts';
import { createTestGameServerClient } from '../serverLink/testGameServerClient.ts';
import { createMaintenanceOperations } from './maintenanceOperations.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.clock({ reset: true }));

const coupons = { costItemId: 'ITM_MAINT_COST_S', timeItemId: 'ITM_MAINT_TIME_S' };

/** Opens a company whose only aircraft is due for maintenance. */
const openHangar = async () => {
  const company = await createTestCompany(gameServer, (turn) => {
    for (const aircraft of turn.game.aircraft) aircraft.hobbs_hours = 10;
    addItems(turn, Object.values(coupons));
  });
  const server = createTestGameServerClient({ workerBase: gameServer.address, currentSaveToken: () => company.token });
  const { gameState, pendingQueue, pushToWindow } = server;
  gameState
    .prepare("INSERT INTO owned_aircraft (id, aircraft_id, server_instance_id) VALUES (1, 'SP002', ?)")
    .run(company.aircraft);
  const { handlers, retrySenders } = createMaintenanceOperations(server);
  const retry = async () => {
    for (const operation of pendingQueue.all()) {
      await retrySenders[operation.type as keyof typeof retrySenders](operation);
    }
    return pushToWindow.mock.calls.splice(0).map(([, event]) => event);
  };
  const readSessions = async () => (await company.call('GET /v1/state/sync', {})).maintenance;
  return { ...server, handlers, retry, readSessions };
};

test("maintenance starts only once, even if the server's answers are lost", async () => {
  const { handlers, pendingQueue, retry, readSessions } = await openHangar();
  expect(await handlers['v1:maintenance-start'](2)).toMatchObject({ ok: false, code: 'AIRCRAFT_NOT_MIGRATED' });
  const start = () => handlers['v1:maintenance-start'](1);
  expect(await gameServer.loseAnswers('/v1/maintenance/start', start)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  const [{ session_id: sessionId } = { session_id: '' }] = await readSessions();
  expect(await retry()).toMatchObject([{ op: 'START', localId: 1, session: { session_id: sessionId }, quote: { cost: 900 } }]);
  expect(await readSessions()).toHaveLength(1);
  expect(pendingQueue.all()).toEqual([]);

  const cancel = () => handlers['v1:maintenance-cancel'](sessionId);
  expect(await gameServer.loseAnswers('/v1/maintenance/cancel', cancel)).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  expect(await retry()).toMatchObject([{ op: 'CANCEL', localId: 1, sessionId }]);
  // If only one answer is lost, the request is soon repeated, and the caller still gets a result.
  switches.drop({ path: '/v1/maintenance/start' });
  expect(await start()).toMatchObject({ ok: true, replayed: true });
  expect(pendingQueue.all()).toEqual([]);
});

test('completed maintenance is reported to the page again and again until the mail about it is stored', async () => {
  const { handlers, pendingQueue, requestJournal, retry, gameState, signIn } = await openHangar();
  const started = await handlers['v1:maintenance-start'](1, coupons);
  const sessionId = started.ok ? started.data.session.session_id : '';
  const complete = () => handlers['v1:maintenance-complete'](sessionId);
  const acknowledge = async () => handlers['v1:maintenance-complete-local-ack'](sessionId);
  expect(await complete()).toMatchObject({ ok: false });
  expect(await retry()).toEqual([]);
  switches.clock({ advance_sec: 600 });
  const completed = await complete();
  expect(completed).toMatchObject({ ok: true, data: { session: { status: 'COMPLETED' } } });

  // If the program asked the server again, this answer would be lost, and the test would fail.
  switches.drop({ path: '/v1/maintenance/complete' });
  expect(await complete()).toEqual(completed);
  const news = { op: 'COMPLETE', localId: 1, sessionId, result: { session: { session_id: sessionId } } };
  expect([...(await retry()), ...(await retry())]).toMatchObject([news, news]);
  await expect(acknowledge()).rejects.toThrow('MAINTENANCE_MAIL_NOT_SAVED');
  const mail = { type: 'MAINTENANCE', from_name: '', subject: '', body: '', delete_trigger: `MAINTENANCE:${sessionId}` } as const;
  insertEmail(gameState, mail);
  signIn('account:8');
  await expect(acknowledge()).rejects.toThrow('MAINTENANCE_RECEIPT_MISSING');
  signIn('account:7');
  expect(await acknowledge()).toBe(true);
  expect([...pendingQueue.all(), ...requestJournal.pending()]).toEqual([]);
  await expect(acknowledge()).rejects.toThrow('MAINTENANCE_RECEIPT_MISSING');
  switches.calm({});
});

test("completed maintenance isn't reported to the page if the aircraft has been sold since", async () => {
  const { handlers, pendingQueue, requestJournal, retry, gameState } = await openHangar();
  const started = await handlers['v1:maintenance-start'](1);
  const sessionId = started.ok ? started.data.session.session_id : '';
  switches.clock({ advance_sec: 600 });
  expect(await handlers['v1:maintenance-complete'](sessionId)).toMatchObject({ ok: true });
  gameState.exec('DELETE FROM owned_aircraft');
  expect(await retry()).toEqual([]);
  expect([...pendingQueue.all(), ...requestJournal.pending()]).toEqual([]);
});
