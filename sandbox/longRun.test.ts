/*
 * Plays random moves of three players against a real sandbox and checks after each step that the
 * balance equals the sum of the receipts. A wish sends its calls through ask, which breaks
 * connections and repeats requests, and returns the change in money that the replies name. The
 * loop adds that change to the player's expected balance and compares it with what the server
 * reports. Sandbox, switches and the source of chance are shared, so the steps run one after
 * another.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../rules/records/server/calls.ts';
import { createChance } from './clock.ts';
import { acceptOffer, landFlight } from './testFlight.ts';
import { createTestPlayer } from './testPlayer.ts';
import { startTestSandbox } from './testSandbox.ts';

/** `STEPS=20000 npx vitest run sandbox/longRun` for a long run. */
const steps = Number(process.env.STEPS ?? 150);

const sandbox = await startTestSandbox();
const { switches } = sandbox;
/**
 * One source serves every draw in this file, so an additional draw anywhere shifts all that
 * follow.
 */
const chance = createChance(7);
/**
 * With five airports, a draw of 0.5 gives index 2, 'RKPC'. The list must not be empty, or the cast
 * hides an undefined.
 */
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(chance.next() * values.length)] as Value;
const amount = () => Math.floor(chance.next() * 30_000);
const airports = ['RKSI', 'RKSS', 'RKPC', 'RKPU', 'RK13'];

type Answer<Name extends ServerCallName> = ServerReplyData<Name> | null;

/** A player whose connection breaks now and then. Each request is repeated until it is answered. */
const createRestlessPlayer = async () => {
  const player = createTestPlayer(sandbox, randomUUID());
  const { aircraft_instance_id: aircraft } = await player.foundCompany();

  /** Null for a refusal. */
  const ask = async <Name extends ServerCallName>(name: Name, request: ServerRequest<Name>): Promise<Answer<Name>> => {
    // The repeats below carry this same id, by which the server can tell them from a new request.
    // With a new id, a change whose answer was lost could be booked twice, and the balance would
    // no longer match.
    const requestId = randomUUID();
    const path = name.split(' ')[1] ?? '';
    if (chance.next() < 0.2) switches.drop({ path, google_sub: player.googleSub });
    // Only the first attempt may fail. If the second one breaks too, the error ends the test. A
    // refusal is an answer as well, one without data, and isn't repeated.
    const first = await player.ask(name, request, requestId).catch(() => null);
    const answer = first ?? (await player.ask(name, request, requestId));
    // Sometimes the answer came, and the client asks again all the same. The economy is that of the moment.
    if (answer.data && chance.next() < 0.1) {
      const again = await player.ask(name, request, requestId);
      expect({ ...again.data, economy: null }).toEqual({ ...answer.data, economy: null });
    }
    return answer.data;
  };

  /** With the aircraft, so that the two stay together. */
  const travel = async (to_icao: string) => {
    const wish = { from_icao: null, to_icao, aircraft_instance_id: aircraft };
    return -((await ask('POST /v1/operations/travel', wish))?.travel.cost ?? 0);
  };

  /** Each gives the money that its receipts name. */
  const wishes: readonly (() => Promise<number>)[] = [
    async () => (await ask('POST /v1/economy/loan/borrow', { amount: amount() }))?.loan.amount ?? 0,
    async () => -((await ask('POST /v1/economy/loan/repay', { amount: amount() }))?.loan.amount ?? 0),
    () => travel(oneOf(airports)),
    async () => {
      const renamed = await ask('POST /v1/account/rename', { target: 'nickname', name: randomUUID().slice(0, 8) });
      return -(renamed?.change.cost ?? 0);
    },
    async () => {
      // A refusal leaves amount at 0 and is_refund undefined, which gives -0; the loop still
      // counts that as no change.
      const { amount = 0, is_refund } = (await ask('POST /v1/hubs/designate', { icao: oneOf(airports) }))?.transfer ?? {};
      return is_refund ? amount : -amount;
    },
    async () => -((await ask('POST /v1/office/upgrade', {}))?.upgrade.cost ?? 0),
    async () => {
      const week = await ask('POST /v1/economy/settle-week', { loyalties: [] });
      return week?.settled ? -week.settlement.total : 0;
    },
    async () => {
      // The flight starts at RKSI, so the aircraft is brought there first. The cost is negative
      // already and is therefore added to the earnings.
      const cost = await travel('RKSI');
      const token = await acceptOffer(player, aircraft, { mission_type: oneOf(['PAX', 'VIP', 'Cargo']) });
      await landFlight(player, token, aircraft);
      return cost + ((await ask('POST /v1/missions/complete', { offer_token: token }))?.settlement.net_earned ?? 0);
    },
  ];
  // The expected balance starts at 100,000, which is what startGame books for a hub that isn't a
  // small airport.
  return { ...player, wish: () => oneOf(wishes)(), expected: 100_000, version: 0 };
};

// The time allowed grows with the steps: 150 of them get 20,000 + 7,500 = 27,500 ms.
test('whatever players do, the receipts add up to the balance', { timeout: 20_000 + steps * 50 }, async () => {
  switches.pace({ seed: 7 });
  const players = await Promise.all([createRestlessPlayer(), createRestlessPlayer(), createRestlessPlayer()]);
  let moves = 0;
  for (let step = 0; step < steps; step += 1) {
    // About one step in fifty jumps three days ahead, which is longer than the day of rest after a
    // hub transfer.
    if (chance.next() < 0.02) switches.clock({ advance_sec: 3 * 86_400 });
    const player = oneOf(players);
    // A poor player would mostly meet refusals. The grant replaces the balance, so the expected
    // one is replaced too, not increased.
    if (player.expected < 10_000) {
      player.expected = 500_000;
      switches.grant({ google_sub: player.googleSub, economy: { balance: player.expected } });
    }
    const change = await player.wish();
    player.expected += change;
    moves += change === 0 ? 0 : 1;
    const { economy } = await player.call('GET /v1/state/sync', {});
    expect(economy?.balance).toBe(player.expected);
    expect(economy?.version).toBeGreaterThanOrEqual(player.version);
    player.version = economy?.version ?? 0;
  }
  // Refusals change nothing and would let the test pass without testing much. Of 150 steps, at
  // least 76 must move money.
  expect(moves).toBeGreaterThan(steps / 2);
});
