import { expect, onTestFinished, test, vi } from 'vitest';
import { findBackendAddress, startFlight } from '../simulatedFlight/startFlight.ts';
import { createPlayer } from './player.ts';
import { findProcesses } from './processes.ts';

/** Returns the process id of the simulator backend that this program has started. */
const findBackendProcess = (program: number): number =>
  Number(findProcesses('simulatedFlight').find(({ parent }) => parent === program)?.pid);

test('a simulator backend that is killed during a flight is started again, and the page is told of the restart', async () => {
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

  // Waits only for a sample, and not for "connected": on a busy computer, the backend might connect before the page listens.
  await vi.waitFor(() => startFlight({ from: 'RKSI', to: 'RKPC' }, findBackendAddress(player.home)), { interval: 300 });
  await expect.poll(heard).toMatch(/sample $/);

  const killed = findBackendProcess(pid);
  process.kill(killed, 'SIGKILL');
  await expect.poll(heard).toMatch(/sample disconnected .*\bconnected sample /);
  expect(findBackendProcess(pid)).not.toBe(killed);
});
