import { createHash } from 'node:crypto';
import Sqlite from 'better-sqlite3';
import { expect, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createCompanyCallHandlers } from '../company/companyCalls.ts';
import type { AuthData } from '../serverLink/signIn/authStorage.ts';
import { createTestGameServerClient } from '../serverLink/testGameServerClient.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { createStaffTrainingHandlers } from '../staff/staffTraining.ts';
import { createServerHandlers } from './pageCallsToGameServer.ts';

const gameServer = await startTestGameServer();

/** Creates the program's handlers, and connects them with the running test server. `token` is the player's sign-in. */
const play = (token: string) => {
  const server = createTestGameServerClient({ workerBase: gameServer.address, currentSaveToken: () => token });
  const pushToWindow = vi.fn();
  const saveAuthData = vi.fn();
  const record: AuthData = { google_sub: 'tester', email: '', save_token: token };
  const { handlers, retrySenders } = createServerHandlers({
    ...server,
    clock: server.services.clock,
    pushToWindow,
    saveAuthData,
    loadAuthData: () => record,
    applyEconomyMirror: () => true,
    getCloudAuth: () => null,
    getCloudSaveStatus: async () => null,
  });
  return { ...server, handlers, retrySenders, pushToWindow, saveAuthData };
};

const digest = createHash('sha256').update('bug\0It rains').digest('hex');

const createWishes = (v1Caller: Pick<V1Caller, 'get' | 'mutate'>) => {
  const save = { getGameStateDb: () => new Sqlite(':memory:') };
  return {
    ...createCompanyCallHandlers(v1Caller),
    ...createStaffTrainingHandlers({ v1Caller, save, applyEconomyMirror: () => true }),
  };
};

test.each<[(ask: ReturnType<typeof createWishes>) => unknown, string, object, string]>([
  [(ask) => ask['v1:loan-borrow'](250.9), 'loanBorrow', { amount: 250 }, 'borrow:250'],
  [(ask) => ask['v1:loan-repay'](250.9), 'loanRepay', { amount: 250 }, 'repay:250'],
  [(ask) => ask['v1:settle-week']([]), 'settleWeek', { loyalties: [] }, 'settle-week'],
  [
    (ask) => ask['v1:employee-enhance']('uuid', { expected_money_cost: 900, expected_tier: 2 }),
    'enhanceEmployee',
    { instance_id: 'uuid', action: 'PROMOTE_WITH_CARD', expected_money_cost: 900, expected_tier: 2 },
    'enhance:uuid:2:900',
  ],
  [
    (ask) => ask['v1:employee-enhance']('uuid'),
    'enhanceEmployee',
    { instance_id: 'uuid', action: 'PROMOTE_WITH_CARD' },
    'enhance:uuid',
  ],
  [
    (ask) => ask['v1:airport-report'](' rksi ', 'NO_RUNWAY'),
    'airportReport',
    { airport_icao: 'RKSI', reason: 'NO_RUNWAY' },
    'airport-report:RKSI:NO_RUNWAY',
  ],
  [
    (ask) => ask['v1:feedback-submit']('bug', 'It rains'),
    'feedbackSubmit',
    { type: 'bug', content: 'It rains' },
    `feedback:${digest}`,
  ],
])('a call from the page is sent to the server in the form that the server expects (call: %s)', (ask, ...sent) => {
  const mutate = vi.fn();
  ask(createWishes({ get: vi.fn(), mutate: mutate as V1Caller['mutate'] }));
  expect(mutate).toHaveBeenCalledExactlyOnceWith(...sent);
});

test("the answer to a ping sets the signed-in account's id, unless another account has signed in meanwhile", async () => {
  const { token } = await createTestCompany(gameServer);
  const player = play(token);
  const answer = await player.handlers['v1:ping']();
  const account_id = answer.ok && answer.data.user_id;
  expect(player.saveAuthData).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ account_id }));

  player.saveAuthData.mockClear();
  player.airportExclusions.syncOnce = async () => {
    player.signIn('account:8');
    return { version: 0, icaos: [] };
  };
  expect(await player.handlers['v1:ping']()).toMatchObject({ ok: false, code: 'REQUEST_CONTEXT_CHANGED' });
  expect(player.saveAuthData).not.toHaveBeenCalled();
});

test("if the answer to a ping names no account, the stored sign-in doesn't change", async () => {
  const { token } = await createTestCompany(gameServer);
  const player = play(token);
  player.v1Caller.get = async () => ({ ok: true, data: {} as never, replayed: false });
  expect(await player.handlers['v1:ping']()).toMatchObject({ ok: false, code: 'MALFORMED_RESPONSE' });
  expect(player.saveAuthData).not.toHaveBeenCalled();
});

/** Creates a company without missions. Its aircraft is allowed to fly the first contract that can still be claimed. */
const playForContract = async () => {
  const company = await createTestCompany(gameServer);
  const { contracts } = await company.call('GET /v1/competitive-contracts', {});
  const contract = contracts.find(({ status }) => status === 'AVAILABLE');
  const { contract_id = '', reference_aircraft_id = '' } = contract ?? {};
  company.change(({ game }) => Object.assign(game.aircraft[0] ?? {}, { aircraft_type_id: reference_aircraft_id }));
  const player = play(company.token);
  player.gameState.exec('INSERT OR IGNORE INTO user_status (id) VALUES (1)');
  return {
    ...player,
    company,
    contract_id,
    linkAircraft: () =>
      player.gameState
        .prepare("INSERT INTO owned_aircraft (id, aircraft_id, server_instance_id) VALUES (1, 'SP002', ?)")
        .run(company.aircraft),
    claim: () => player.handlers['v1:competitive-contract-claim'](contract_id, 1),
    abandon: () => player.handlers['v1:competitive-contract-abandon'](contract_id),
    heldClaim: () => player.handlers['v1:competitive-active-claim'](),
  };
};

test("a claimed contract can be given back even if the server's answer is lost at first", async () => {
  const player = await playForContract();
  const { claim, abandon, contract_id, retrySenders, gameState, pendingQueue, pushToWindow, signIn } = player;
  expect(await claim()).toMatchObject({ ok: false, code: 'AIRCRAFT_NOT_MIGRATED' });
  player.linkAircraft();
  // The save can still hold a completed mission. That mission must not prevent the player from claiming a contract: the page no
  // longer shows it, so the player couldn't remove it.
  gameState.exec(`UPDATE user_status SET active_mission_json = '{"id":"flown"}', active_mission_phase = 'COMPLETED'`);
  expect(await claim()).toMatchObject({ ok: true, data: { contract: { contract_id } } });
  const mission = JSON.stringify({ competitiveContractId: contract_id });
  gameState.prepare("UPDATE user_status SET active_mission_json = ?, active_mission_phase = 'IDLE'").run(mission);
  expect(await claim()).toMatchObject({ ok: false, code: 'LOCAL_ACTIVE_MISSION' });

  signIn(null);
  expect(await abandon()).toMatchObject({ ok: false, status: 401, code: 'UNAUTHORIZED' });
  signIn('account:7');
  gameServer.switches.drop({ path: `/v1/competitive-contracts/${contract_id}/abandon` });
  expect(await abandon()).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  const [operation] = pendingQueue.all();
  if (operation) await retrySenders.COMPETITIVE_MISSION_ABANDON(operation);
  expect(pendingQueue.all()).toEqual([]);
  expect(gameState.prepare('SELECT active_mission_json FROM user_status').pluck().get()).toBeNull();
  const news = expect.objectContaining({ kind: 'COMPETITIVE_ABANDON', contractId: contract_id });
  expect(pushToWindow).toHaveBeenCalledExactlyOnceWith('v1:durable-gameplay-completed', news);
});

test('if the answer to the claim of a contract is lost, the contract can still be given back and claimed again', async () => {
  const { contract_id, linkAircraft, claim, abandon, heldClaim } = await playForContract();
  linkAircraft();
  const held = { ok: true, data: { claim: { contract: { contract_id } } } };
  const lost = await gameServer.loseAnswers(`/v1/competitive-contracts/${contract_id}/claim`, claim);
  expect(lost).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  expect(await heldClaim()).toMatchObject(held);
  expect(await abandon()).toMatchObject({ ok: true });
  expect(await claim()).toMatchObject({ ok: true });
  expect(await heldClaim()).toMatchObject(held);
});
