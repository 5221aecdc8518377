import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import { createSimulatedComputer, type SimulatedComputer } from '../../desktop/simulated/simulatedDesktop.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { replacePortFile, startTestBackend } from '../simulator/testBackend.ts';
import { startTestProgram } from '../sync/testProgram.ts';
import { copySimulatedComputer, startProxyServer } from '../sync/testProgramKill.ts';
import { createFlyingPlayer } from './testFlyingPlayer.ts';

const gameServer = await startTestGameServer();

test('a flight is paid exactly once, at whatever moment the program is killed', async () => {
  replacePortFile();
  const backend = await startTestBackend();
  const anna = randomUUID();

  let left = Number.POSITIVE_INFINITY;
  let disk: SimulatedComputer | null = null;
  const run = async (machine = createSimulatedComputer()) => {
    const moment = () => {
      left -= 1;
      if (left > 0 || disk) return;
      disk = copySimulatedComputer(machine);
      proxy.cut();
    };
    const proxy = await startProxyServer(gameServer.address, (path) => {
      if (path.startsWith('/v1/missions/')) moment();
    });
    const game = await startTestProgram({ ...gameServer, address: proxy.address }, machine, /start the simulator/);
    onTestFinished(async () => {
      proxy.cut();
      await game.close();
      machine.remove();
    });
    return { game, moment, player: createFlyingPlayer(game, backend) };
  };

  let { game, moment, player } = await run();
  await game.foundCompany(anna);
  gameServer.switches.grant({ google_sub: anna, items: [{ item_id: 'ITM_FUEL_A', quantity: 99 }] });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });

  const playOn = async (): Promise<void> => {
    moment();
    // Without this wait, the loop would leave no time for the server's answers.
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
      const machine: SimulatedComputer = disk;
      disk = null;
      ({ game, moment, player } = await run(machine));
      await game.authAPI.reconcileAccount(anna, {});
      expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
    }
    const { saved, onServer } = await game.compare(anna);
    // Items aren't compared: the page adds those that are found during a flight, but this test runs without a page.
    expect({ ...saved, items: onServer.items }).toEqual(onServer);
    const rewards = (await game.flightLogAPI.getTransactions(999)).filter(({ type }) => type === 'MISSION_REWARD');
    expect(rewards).toHaveLength(flights);
    const coupons = gameServer.switches.log().filter(({ path, replayed }) => path.endsWith('/consume-items') && !replayed);
    expect(coupons).toHaveLength(flights);
  }
});
