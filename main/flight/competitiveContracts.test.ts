import { expect, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestGameServerClient } from '../serverLink/testGameServerClient.ts';
import { createCompetitiveContractHandlers } from './competitiveContracts.ts';

const gameServer = await startTestGameServer();

/** Creates a company without missions. Its aircraft is allowed to fly the first contract that can still be claimed. */
const playForContract = async () => {
  const company = await createTestCompany(gameServer);
  const { contracts } = await company.call('GET /v1/competitive-contracts', {});
  const contract = contracts.find(({ status }) => status === 'AVAILABLE');
  const { contract_id = '', reference_aircraft_id = '' } = contract ?? {};
  company.change(({ game }) => Object.assign(game.aircraft[0] ?? {}, { aircraft_type_id: reference_aircraft_id }));
  const pushToWindow = vi.fn();
  const player = createTestGameServerClient({ workerBase: gameServer.address, currentSaveToken: () => company.token });
  player.gameState.exec('INSERT OR IGNORE INTO user_status (id) VALUES (1)');
  const { handlers, retryAbandon } = createCompetitiveContractHandlers({
    ...player,
    clock: player.services.clock,
    pushToWindow,
    applyEconomyMirror: () => true,
  });
  return {
    ...player,
    pushToWindow,
    retryAbandon,
    contract_id,
    linkAircraft: () =>
      player.gameState
        .prepare("INSERT INTO owned_aircraft (id, aircraft_id, server_instance_id) VALUES (1, 'SP002', ?)")
        .run(company.aircraft),
    claim: () => handlers['v1:competitive-contract-claim'](contract_id, 1),
    abandon: () => handlers['v1:competitive-contract-abandon'](contract_id),
    heldClaim: () => handlers['v1:competitive-active-claim'](),
  };
};

test("a claimed contract can be given back even if the server's answer is lost at first", async () => {
  const player = await playForContract();
  const { claim, abandon, contract_id, retryAbandon, gameState, pendingQueue, pushToWindow, signIn } = player;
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
  if (operation) await retryAbandon(operation);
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
