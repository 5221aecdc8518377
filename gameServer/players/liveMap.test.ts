import { once } from 'node:events';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { createReferenceQueries } from '../../reference/referenceQueries.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { LiveServerFrame, LiveUser } from '../../rules/records/messagesAboutOtherPlayers.ts';
import { createRandomNumberGenerator, createServerClock } from '../clockAndRandomNumbers.ts';
import { createEmptyWorldState } from '../sharedWorldState.ts';
import type { Account } from '../store/accounts.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';
import { inventPlayers } from './inventPlayers.ts';
import { createLiveMap } from './liveMap.ts';

const reference = createReferenceQueries('DB');

/** Creates a client that watches the live map. `users` holds the players whom this client would show. */
const watch = (userId: number) => {
  const users = new Map<number, Partial<LiveUser>>();
  let cursor = 0;
  const account = { userId } as Account;
  const send = (sent: object): void => {
    const frame = sent as LiveServerFrame;
    if (frame.kind === 'live_user_removed') {
      expect(frame.revision).toBeGreaterThan(users.get(frame.user_id)?.revision ?? 0);
      users.delete(frame.user_id);
      return;
    }
    expect(frame.cursor).toBeGreaterThanOrEqual(cursor);
    cursor = frame.cursor;
    const [profiles, positions] = frame.kind === 'live_users_snapshot' ? [frame.users, []] : [frame.profiles, frame.positions];
    for (const one of [...profiles, ...positions]) users.set(one.user_id, { ...users.get(one.user_id), ...one });
  };
  return { peer: { account, send }, users };
};

const openMap = (players: number) => {
  const clock = createServerClock(() => 1_800_000_000_000);
  const world = createEmptyWorldState();
  const rng = createRandomNumberGenerator(5).next;
  inventPlayers(world, players, rng);
  const describe = ({ userId }: Account) => ({
    company_name: `Air ${userId}`,
    captain_name: null,
    reputation: 20,
    hub_icao: 'RKSI',
  });
  const map = createLiveMap({ clock, rng, reference, simulatedPlayers: () => world.players, describe });
  return { map, clock };
};

test('simulated players fly their routes at the speed of an aircraft, land, and take off again', () => {
  const { map, clock } = openMap(20);
  const { peer, users } = watch(1);
  map.receive(peer, { kind: 'live_users_subscription', enabled: true });
  map.move();
  expect(users.size).toBe(20);
  const before = new Map(users);
  clock.advance(15_000);
  map.move();
  for (const [id, { latitude: lat = 0, longitude: lon = 0, route }] of users) {
    const { latitude = 0, longitude = 0 } = before.get(id) ?? {};
    const knots = haversineNm(latitude, longitude, lat, lon) * 240;
    expect(knots).toBeGreaterThan(30);
    expect(knots).toBeLessThan(900);
    expect(route?.dep_icao).not.toBe(route?.arr_icao);
  }
  let landed = 0;
  for (let hour = 0; hour < 12; hour += 1) {
    clock.advance(3_600_000);
    map.move();
    landed += 20 - users.size;
  }
  expect(landed).toBeGreaterThan(5);
  expect(users.size).toBeGreaterThan(5);
});

test("players see each other's position and route on the map while they fly", () => {
  const { map } = openMap(0);
  const [ann, ben] = [watch(1), watch(2)];
  const position = {
    kind: 'player_live_position',
    latitude: 37,
    longitude: 127,
    heading: 360,
    altitude: 3000,
    ground_speed: 120,
  };
  map.receive(ben.peer, { kind: 'live_users_subscription', enabled: true });
  map.receive(ann.peer, { ...position, aircraft_name: 'C172', route: { dep_icao: 'RKSI', arr_icao: 'RKSS' }, details: null });
  map.receive(ann.peer, { ...position, latitude: 37.1 });
  const seen = { latitude: 37.1, heading: 0, aircraft_name: 'C172', route: { arr_icao: 'RKSS' }, company_name: 'Air 1' };
  expect(ben.users.get(1)).toMatchObject(seen);
  expect(() => map.receive(ann.peer, { ...position, latitude: 91 })).toThrow('latitude');

  // Ann connects again before the server notices the end of the old connection.
  const annAgain = watch(1);
  map.receive(annAgain.peer, position);
  map.leave(ann.peer);
  expect(ben.users.get(1)).toMatchObject({ latitude: 37 });
  map.receive(annAgain.peer, { kind: 'player_live_end' });
  expect(ben.users.size).toBe(0);
});

test('a client gets the live map over the event socket, and is told when a simulated player claims a contract', async () => {
  const gameServer = await startTestGameServer({ players: 3 });
  const player = createTestPlayer(gameServer);
  const socket = new WebSocket(`${gameServer.address.replace('http', 'ws')}/v1/events`, {
    headers: { authorization: `Bearer ${player.token}` },
  });
  await once(socket, 'open');
  const next = async () => JSON.parse(String((await once(socket, 'message'))[0]));
  const first = next();
  socket.send(JSON.stringify({ kind: 'live_users_subscription', enabled: true }));
  const { user_id } = await player.call('GET /v1/state/ping', {});
  expect(await first).toMatchObject({ kind: 'live_users_snapshot', self_user_id: user_id });

  const types: string[] = [];
  socket.on('message', (data) => types.push(JSON.parse(String(data)).type));
  const { claimed_contract_id } = gameServer.switches.players({ count: 1, near: 'EGLL', claim: true });
  await player.foundCompany();
  const { contracts } = await player.call('GET /v1/competitive-contracts', {});
  const claimed = contracts.find(({ contract_id }) => contract_id === claimed_contract_id);
  expect(claimed).toMatchObject({ status: 'CLAIMED', claimant_nickname: expect.any(String) });
  expect(types).toContain('competitive_contract_claimed');
  socket.terminate();
});
