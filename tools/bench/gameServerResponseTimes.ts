/** Measures how long a client waits for the local game server. */
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { type GameServer, startGameServer } from '../../gameServer/startGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';

const timeCalls = async (rounds: number, call: () => Promise<unknown>): Promise<number[]> => {
  const times: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    const startedAt = performance.now();
    await call();
    times.push(performance.now() - startedAt);
  }
  return times;
};

/** Gives the company 200 aircraft and 300 employees. */
export const growCompany = (gameServer: GameServer, googleSub: string): void =>
  gameServer.change(googleSub, ({ game }) => {
    const [aircraft] = game.aircraft;
    const [employee] = game.employees;
    if (!aircraft || !employee) throw new Error('NO_COMPANY');
    while (game.aircraft.length < 200) game.aircraft.push({ ...aircraft, instance_id: randomUUID(), local_id: null });
    while (game.employees.length < 300) game.employees.push({ ...employee, instance_id: randomUUID(), local_id: null });
  });

/** Returns the milliseconds of each request for the whole state of a large company, and of each change to it. */
export const timeGameServer = async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'bench-sandbox-'));
  const gameServer = await startGameServer({ folder, survivesPowerCut: false });
  const player = createTestPlayer(gameServer);
  const { aircraft_instance_id } = await player.foundCompany();
  growCompany(gameServer, player.googleSub);
  const states = await timeCalls(50, () => player.call('GET /v1/state/sync', {}));
  const journey = (to_icao: string) => ({ from_icao: null, to_icao, aircraft_instance_id });
  const changes = await timeCalls(300, async () => {
    await player.call('POST /v1/operations/travel', journey('RKSS'));
    await player.call('POST /v1/operations/travel', journey('RKSI'));
  });
  await gameServer.close();
  rmSync(folder, { recursive: true });
  return { states, changes: changes.map((time) => time / 2) };
};
