import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { createRandomNumberGenerator } from '../../gameServer/clockAndRandomNumbers.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer, type TestPlayer } from '../../gameServer/testPlayer.ts';
import { createRandomlyActingPlayer } from '../../gameServer/testRandomlyActingPlayer.ts';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import { applyInventoryMirror } from '../mirror/itemsAndVisitedAirports.ts';
import { readEmployeeLocalIds } from '../mirror/localIdsOfAircraftAndStaff.ts';
import { type MutationBody, type MutationName, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { createTestSaveWithServer } from './testSaveWithServer.ts';

/** For a long run: `STEPS=5000 SEED=3 npx vitest run main/sync/lostReplies --testTimeout=0`. */
const steps = Number(process.env.STEPS ?? 80);
const seed = Number(process.env.SEED);

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const nameOfCall = new Map(Object.entries(V1_MUTATIONS).map(([name, path]) => [`POST ${path}`, name as MutationName]));

test("whatever the player does, and however late the server's answers come, the save agrees with the server in the end", async () => {
  const { next } = createRandomNumberGenerator(seed);
  switches.pace({ seed, ai_total_sec: 1800 });
  const direct = createTestPlayer(gameServer, randomUUID());
  const { googleSub: google_sub, token } = direct;
  const client = createTestSaveWithServer({ address: gameServer.address, token, now: gameServer.now });
  const { gameState: db } = client;

  /** The functions that repeat the unanswered changes, by request id. */
  const open = new Map<string, () => Promise<unknown>>();
  const seen = { answers: 0, late: 0, faults: [] as string[] };
  const change = async <Name extends MutationName>(name: Name, body: MutationBody<Name>, id: string) => {
    const result = await client.v1Caller.mutate(name, body, id);
    switches.calm({});
    if (result.ok) {
      seen.answers += 1;
      if (open.delete(id)) seen.late += 1;
      // After these two replies, the page fetches money and items itself. The test does the same.
      if (name === 'settleWeek') await client.updateMoney();
      if (name === 'missionComplete') applyInventoryMirror(db, (await client.readServer()).state.inventory, '');
    } else if (result.code === 'NETWORK_ERROR') {
      open.set(id, () => change(name, body, id));
    } else {
      // A crew change whose answer got lost can't be repeated once the crew has taken off. So the test fetches the staff list, to
      // learn who is on board, and the server's state, to learn what the change has cost.
      const hasLeft = result.code.startsWith('CREW_') && open.has(id);
      open.delete(id);
      if (hasLeft) await Promise.all([client.updateStaff(), client.updateMoney()]);
      else if (/^(LOCAL|MALFORMED)/.test(result.code)) seen.faults.push(`${name}: ${result.code} ${result.message}`);
    }
    return result;
  };

  const ask: TestPlayer['ask'] = async (call, request, id = randomUUID()) => {
    const name = nameOfCall.get(call);
    if (!name || name === 'newGame') return direct.ask(call, request, id);
    const result = await change(name, request as never, id);
    if (open.has(id) && next() < 0.5) throw new Error('ASK_AGAIN');
    const outcome = result.ok ? { data: result.data as never, refusal: null } : { data: null, refusal: result.code };
    return { status: 0, headers: new Headers(), maintenance: undefined, ...outcome };
  };
  // An answer that gets lost is lost again each time the program repeats the request.
  const drop: typeof switches.drop = (order) => switches.drop({ ...order, count: 1000 });
  // The save gets this money at once. If the server refuses all that the player does next, no answer brings the new balance.
  const grant: typeof switches.grant = (wish) => {
    db.prepare('UPDATE user_status SET balance = ?').run(wish.economy?.balance);
    return switches.grant(wish);
  };
  const player = await createRandomlyActingPlayer({ ...gameServer, switches: { ...switches, drop, grant } }, next, {
    ...direct,
    ask,
    call: async (...wish) => {
      const { data, refusal } = await ask(...wish);
      if (!data) throw new Error(refusal ?? 'NO_DATA');
      return data;
    },
  });
  await client.takeOver();

  /** Returns only those aircraft and employees that the save shows as well, since the player can have no wishes about others. */
  const asTheSaveShows = (state: CompanyStateOnServer): CompanyStateOnServer => {
    const transits = 'SELECT server_instance_id, transit_to_icao FROM owned_aircraft';
    const fleet = new Map(db.prepare<[], [string, string | null]>(transits).raw().all());
    const staff = readEmployeeLocalIds(db);
    return {
      ...state,
      aircraft: state.aircraft.filter(({ instance_id, transit_to_icao }) => fleet.get(instance_id) === transit_to_icao),
      employees: state.employees.filter(
        ({ instance_id, contract_status }) => contract_status === 'PENDING' || staff.has(instance_id),
      ),
    };
  };
  let leases = '';
  for (let step = 0; step < steps; step += 1) {
    if (open.size === 0 && next() < 0.2) {
      switches.clock({ advance_sec: Math.floor(next() * 86_400) });
      switches.grant({ google_sub, economy: { balance: 1_000_000, special_currency: 50, level: 12 } });
      await client.takeOver();
    }
    const { state } = await client.readServer();
    const wish = await player.act(asTheSaveShows(state)).then(({ name }) => name, String);
    if (open.size > 0 && next() < 0.7) continue;
    for (const askAgain of [...open.values()]) await askAgain();
    // The server renews and ends leases by itself. Only a synchronisation brings that into the save.
    const { lease_renewals, lease_return_events } = (await client.readServer()).state;
    const hasActed = JSON.stringify([lease_renewals, lease_return_events]) !== leases;
    if (hasActed) await client.takeOver();
    leases = JSON.stringify([lease_renewals, lease_return_events]);
    const { saved, onServer } = await client.compare();
    expect(saved, `${step} ${wish}`).toEqual(onServer);
  }
  expect(seen.faults).toEqual([]);
  expect(seen.late).toBeGreaterThan(0);
});
