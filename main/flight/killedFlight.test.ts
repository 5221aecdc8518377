import { randomUUID } from 'node:crypto';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import { createMemoryMachine, type MemoryMachine } from '../../desktop/memory/memoryDesktop.ts';
import { startTestSandbox } from '../../sandbox/testSandbox.ts';
import { startTestProgram } from '../authority/testProgram.ts';
import { startTestBackend, usePortFile } from '../simulator/testBackend.ts';
import { copyFolder } from '../testCopyFolder.ts';
import { createFlyingPlayer } from './testFlyingPlayer.ts';

const sandbox = await startTestSandbox();

/** Stands between the program and the game server, and tells of each call about a mission before and after it is answered. */
const startLine = async (onMoment: () => void) => {
  const server = createServer(async (request, response) => {
    const { method = 'GET', url = '', headers } = request;
    const body = await buffer(request);
    const isOfMission = url.startsWith('/v1/missions/');
    if (isOfMission) onMoment();
    const answer = await fetch(sandbox.address + url, {
      ...{ method, redirect: 'manual' },
      headers: Object.entries(headers).filter(
        (one): one is [string, string] => !/^(host|connection|content-length)$/.test(one[0]),
      ),
      ...(method === 'POST' && { body: new Uint8Array(body) }),
    });
    const bytes = new Uint8Array(await answer.arrayBuffer());
    if (isOfMission) onMoment();
    const passed = [...answer.headers].filter(
      ([name]) => !/^(content-encoding|content-length|transfer-encoding|connection)$/.test(name),
    );
    response.writeHead(answer.status, Object.fromEntries(passed)).end(bytes);
  });
  // No flight depends on the news of other players.
  server.on('upgrade', (_, socket) => socket.destroy());
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const cut = () => {
    server.close();
    server.closeAllConnections();
  };
  onTestFinished(cut);
  return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, cut };
};

test('a program killed at any moment of a flight is paid for it, once', async () => {
  usePortFile();
  const backend = await startTestBackend();
  const anna = randomUUID();

  /** What is on the disk at a moment: all that a killed program leaves. */
  const copyDisk = (from: MemoryMachine): MemoryMachine => {
    const copy = createMemoryMachine();
    copyFolder(from.folders.userData, copy.folders.userData);
    return { ...copy, credentialStore: from.credentialStore };
  };
  let left = Number.POSITIVE_INFINITY;
  let disk: MemoryMachine | null = null;
  const run = async (machine = createMemoryMachine()) => {
    const moment = () => {
      left -= 1;
      if (left > 0 || disk) return;
      disk = copyDisk(machine);
      line.cut();
    };
    const line = await startLine(moment);
    const game = await startTestProgram({ ...sandbox, address: line.address }, machine, /start the simulator/);
    onTestFinished(async () => {
      line.cut();
      await game.close();
      machine.remove();
    });
    return { game, moment, player: createFlyingPlayer(game, backend) };
  };

  let { game, moment, player } = await run();
  await game.foundCompany(anna);
  sandbox.switches.grant({ google_sub: anna, items: [{ item_id: 'ITM_FUEL_A', quantity: 99 }] });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });

  const playOn = async (): Promise<void> => {
    moment();
    // The server's answers need a moment of their own.
    await wait(1);
    if ((await player.flyOn()) !== null || (await game.v1API.missionAcceptanceStatus()).state === 'PENDING') return;
    await player.accept(await player.signOffer(), 'ITM_FUEL_A');
  };
  let wasKilled = true;
  for (let flights = 1; wasKilled; flights += 1) {
    left = flights;
    wasKilled = false;
    while (player.readUser().total_flights < flights || player.readFlight()) {
      await playOn().catch((error) => {
        if (!disk) throw error;
      });
      if (!disk) continue;
      wasKilled = true;
      left = Number.POSITIVE_INFINITY;
      const machine: MemoryMachine = disk;
      disk = null;
      ({ game, moment, player } = await run(machine));
      await game.authAPI.reconcileAccount(anna, {});
      expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
    }
    const { saved, onServer } = await game.compare(anna);
    // The page adds what the crew has found on the way.
    expect({ ...saved, items: onServer.items }).toEqual(onServer);
    const rewards = (await game.flightLogAPI.getTransactions(999)).filter(({ type }) => type === 'MISSION_REWARD');
    expect(rewards).toHaveLength(flights);
    const coupons = sandbox.switches.log().filter(({ path, replayed }) => path.endsWith('/consume-items') && !replayed);
    expect(coupons).toHaveLength(flights);
  }
});
