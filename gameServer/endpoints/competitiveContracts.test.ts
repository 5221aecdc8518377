import { randomUUID } from 'node:crypto';
import { afterEach, expect, test } from 'vitest';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { createLease } from '../fleet/leases.ts';
import { landFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
// Sets the clock to `minutes` after the contract board got new contracts, which happens every half hour.
const intoSlot = (minutes: number) =>
  switches.clock({ reset: true, advance_sec: 1800 - ((Date.now() / 1000) % 1800) + minutes * 60 });
intoSlot(1);
afterEach(() => intoSlot(1));

const newCompany = async () => {
  const player = createTestPlayer(gameServer, randomUUID());
  const { aircraft_instance_id: aircraft } = await player.foundCompany();
  /**
   * Gives the company the type of aircraft that the contract needs. Unless `isThere` is false, also moves the aircraft and the
   * player to the departure airport.
   */
  const prepareFor = ({ reference_aircraft_id, dep_icao }: CompetitiveContract, isThere = true) =>
    gameServer.change(player.googleSub, ({ game }) => {
      Object.assign(game.aircraft[0] ?? {}, { aircraft_type_id: reference_aircraft_id });
      if (!isThere) return;
      Object.assign(game.aircraft[0] ?? {}, { location_icao: dep_icao });
      game.company.current_airport_icao = dep_icao;
    });
  const claim = ({ contract_id }: CompetitiveContract) =>
    player.ask('POST /v1/competitive-contracts/{contract_id}/claim', { contract_id, aircraft_instance_id: aircraft });
  const start = ({ contract_id }: CompetitiveContract) =>
    player.ask('POST /v1/competitive-contracts/{contract_id}/start', { contract_id });
  const board = () => player.call('GET /v1/competitive-contracts', {});
  const activeClaim = async () => (await player.call('GET /v1/competitive-contracts/active-claim', {})).claim;
  return { ...player, aircraft, prepareFor, claim, start, board, activeClaim };
};

/** Returns the newest open contract, which stays open longest. */
const openContract = (contracts: readonly CompetitiveContract[]): CompetitiveContract => {
  const contract = contracts.find(({ status }) => status === 'AVAILABLE');
  if (!contract) throw new Error('NOTHING_OPEN');
  return contract;
};

test('every half hour the contract board gets new contracts, and the pay of each unclaimed contract rises', async () => {
  const { board } = await newCompany();
  const { contracts, pending_batches } = await board();
  const pay = contracts.map(({ current_base_reward, base_reward }) => (current_base_reward / base_reward).toFixed(1));
  expect(pay).toEqual([1, 1.1, 1.2, 1.3].flatMap((factor) => Array(4).fill(factor.toFixed(1))));
  expect(new Set(contracts.map(({ required_class }) => required_class)).size).toBe(4);
  const [coming] = pending_batches;
  expect(coming?.contracts).toHaveLength(4);

  switches.clock({ advance_sec: 1800 });
  const later = await board();
  expect(later.contracts).toHaveLength(16);
  expect(
    later.contracts
      .slice(0, 4)
      .map(({ contract_id }) => contract_id)
      .sort(),
  ).toEqual(coming?.contracts.map(({ contract_id }) => contract_id).sort());
});

test('only the company that claims a contract first can fly it for the promised pay', async () => {
  const [first, second] = await Promise.all([newCompany(), newCompany()]);
  const { contracts } = await first.board();
  const contract = openContract(contracts);
  expect((await first.claim(contract)).refusal).toBe('AIRCRAFT_INELIGIBLE');
  first.prepareFor(contract, false);
  second.prepareFor(contract);
  const claimed = await first.claim(contract);
  expect(claimed.data).toMatchObject({ base_reward_override: contract.current_base_reward, started_at: null });
  expect((await second.claim(contract)).refusal).toBe('ALREADY_CLAIMED');
  expect((await first.claim(openContract((await first.board()).contracts))).refusal).toBe('MISSION_IN_PROGRESS');

  expect(await first.start(contract)).toMatchObject({ refusal: 'NOT_YET', status: 409 });
  first.prepareFor(contract);
  const started = await first.start(contract);
  const token = started.data?.token ?? '';
  expect(token).not.toBe(claimed.data?.token);
  expect((await second.board()).contracts).not.toContainEqual(expect.objectContaining({ contract_id: contract.contract_id }));

  // The deadline is only for the departure. The flight itself can last longer.
  switches.clock({ advance_sec: 10 * 3600 });
  const { settlement } = await landFlight(first, token, first.aircraft);
  expect(settlement.base_reward).toBe(contract.current_base_reward);
  const paid = await first.call('POST /v1/missions/complete', { offer_token: token });
  expect(paid.economy.balance).toBe(100_000 + settlement.net_earned);
  expect(await first.activeClaim()).toBeNull();
});

test("a company loses a claimed contract if its aircraft doesn't depart within half an hour", async () => {
  const { board, claim, start, prepareFor, activeClaim } = await newCompany();
  const contract = openContract((await board()).contracts);
  prepareFor(contract);
  await claim(contract);
  switches.clock({ advance_sec: 1700 });
  expect(await activeClaim()).toMatchObject({ contract: { contract_id: contract.contract_id, status: 'CLAIMED' } });
  switches.clock({ advance_sec: 100 });
  expect(await activeClaim()).toBeNull();
  expect((await start(contract)).refusal).toBe('DEADLINE_PASSED');
  const again = (await board()).contracts.find(({ contract_id }) => contract_id === contract.contract_id);
  expect(again).toMatchObject({ status: 'AVAILABLE', claimant_company_name: null });
});

test("if the server shuts down before a contract's flight departs, the company isn't paid yet, but keeps the contract", async () => {
  const { board, claim, prepareFor, aircraft, activeClaim, ...player } = await newCompany();
  const contract = openContract((await board()).contracts);
  prepareFor(contract);
  const offer_token = (await claim(contract)).data?.token ?? '';
  const mission = { offer_token, aircraft_instance_id: aircraft, captain_instance_id: null, copilot_instance_id: null };
  expect((await player.ask('POST /v1/missions/prepare-complete', mission)).refusal).toBe('INVALID_OFFER');
  switches.maintenance({});
  const revision = (await player.ask('GET /v1/company', {})).maintenance?.revision ?? 0;
  const settled = await player.call('POST /v1/missions/maintenance-complete', { ...mission, revision, position: null });
  switches.maintenance({ withdraw: true });
  expect(settled.settlement.net_earned).toBe(0);
  expect(await activeClaim()).toMatchObject({ contract: { contract_id: contract.contract_id }, started_at: null });
});

test("if a player gives up a company and founds another, other companies can claim the old company's contract", async () => {
  const { board, claim, start, prepareFor, activeClaim, ...player } = await newCompany();
  const contract = openContract((await board()).contracts);
  prepareFor(contract);
  await claim(contract);
  await start(contract);
  await player.call('POST /v1/account/reset-game', {});
  await player.foundCompany();
  expect(await activeClaim()).toBeNull();
  expect((await board()).contracts).toContainEqual(contract);
});

test("a company that gives back a contract after the flight loses reputation and isn't paid, and its aircraft's lease ends as usual", async () => {
  const { board, claim, start, prepareFor, aircraft, ...player } = await newCompany();
  const contract = openContract((await board()).contracts);
  prepareFor(contract);
  gameServer.change(player.googleSub, ({ game, now }) => {
    for (const one of game.aircraft) one.lease = createLease(now, 1_000_000);
  });
  await claim(contract);
  const token = (await start(contract)).data?.token ?? '';
  await landFlight(player, token, aircraft);
  const giveBack = () =>
    player.call('POST /v1/competitive-contracts/{contract_id}/abandon', { contract_id: contract.contract_id });
  for (let time = 0; time < 2; time += 1) {
    expect(await giveBack()).toMatchObject({ contract: { status: 'AVAILABLE' }, economy: { reputation: 19 } });
  }
  expect((await player.ask('POST /v1/missions/complete', { offer_token: token })).refusal).toBe('NO_SESSION');
  switches.clock({ advance_sec: 11 * 24 * 3600 });
  expect((await player.call('GET /v1/state/sync', {})).aircraft).toEqual([]);
});
