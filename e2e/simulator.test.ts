import { expect, onTestFinished, test, vi } from 'vitest';
import { findBackend, startFlight } from '../simulatedFlight/startFlight.ts';
import { createPlayer } from './player.ts';
import { findProcesses } from './processes.ts';

/** The process id of the simulator backend that this program has started. */
const findBackendProcess = (program: number): number =>
  Number(findProcesses('simulatedFlight').find(({ parent }) => parent === program)?.pid);

test('a backend that is killed in flight comes back with the flight, and the page hears of both', async () => {
  const player = createPlayer();
  onTestFinished(player.leave);
  const { page, pid } = await player.open();
  await page.evaluate(() => {
    const { simAPI } = window;
    const note = (news: string) => sessionStorage.setItem('heard', `${sessionStorage.getItem('heard') ?? ''}${news} `);
    simAPI.onBridgeConnected(() => note('connected'));
    simAPI.onBridgeDisconnected(() => note('disconnected'));
    simAPI.onFlightData(({ title }) => title && note('sample'));
  });
  const heard = () => page.evaluate(() => sessionStorage.getItem('heard') ?? '');

  // On a busy machine the page may have been told of the connection before it listened here.
  await vi.waitFor(() => startFlight({ from: 'RKSI', to: 'RKPC' }, findBackend(player.home)), { interval: 300 });
  await expect.poll(heard).toMatch(/sample $/);

  const killed = findBackendProcess(pid);
  process.kill(killed, 'SIGKILL');
  await expect.poll(heard).toMatch(/sample disconnected .*\bconnected sample /);
  expect(findBackendProcess(pid)).not.toBe(killed);
});
