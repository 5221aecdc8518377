/** Measures how fast the simulator's samples reach the page, and how much of the processor they take in the main process. */
import { readFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { createPlayer } from '../../e2e/player.ts';
import { findBackendAddress, startFlight } from '../../simulatedFlight/startFlight.ts';

const measuredMs = 60_000;
const intervalMs = 20;

interface TelemetryTimes {
  readonly received: number;
  readonly lost: number;
  /** How many milliseconds each sample takes from the backend to the page. The backend's clock is exact only to 1 ms. */
  readonly delays: readonly number[];
  /** How much of one core the main process uses: 0.05 is 5 %. */
  readonly share: number;
}

/**
 * Runs in the page: records which samples arrive, and how late. Waits two seconds first, until Playwright has disconnected,
 * because Playwright would slow the page down.
 */
const record = ([ms, interval]: readonly [number, number]) => {
  const numbers: number[] = [];
  const delays: number[] = [];
  window.simAPI.setPollRate(interval);
  setTimeout(() => {
    const stop = window.simAPI.onFlightData(({ backend_seq = 0, backend_received_at = 0 }) => {
      numbers.push(backend_seq);
      delays.push(performance.timeOrigin + performance.now() - backend_received_at);
    });
    setTimeout(() => {
      stop();
      sessionStorage.setItem('telemetry', JSON.stringify({ numbers, delays }));
    }, ms);
  }, 2000);
};

/** Returns the processor time that a process has used so far, in milliseconds. */
const readCpuTime = (pid: number): number => {
  // The program's name can contain spaces, so the values after it are counted: the 12th and 13th are processor time in 0.01 s.
  const values = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? [];
  return (Number(values[11]) + Number(values[12])) * 10;
};

/**
 * Sends a sample through the whole program every 20 ms for a minute, and measures losses, delays and the use of the processor.
 */
export const timeTelemetry = async (): Promise<TelemetryTimes> => {
  const player = createPlayer();
  try {
    const { page, pid } = await player.open();
    while (!(await page.evaluate(() => window.simAPI.getCurrentStatus()))) await wait(100);
    await startFlight({ from: 'RKSI', to: 'RKPC' }, findBackendAddress(player.home));
    await page.evaluate(record, [measuredMs, intervalMs] as const);
    await page.context().browser()?.close();

    await wait(2000);
    const before = readCpuTime(pid);
    await wait(measuredMs);
    const share = (readCpuTime(pid) - before) / measuredMs;
    const measured = await (await player.attach()).waitForFunction(() => sessionStorage.getItem('telemetry'));
    const { numbers, delays }: { numbers: number[]; delays: number[] } = JSON.parse((await measured.jsonValue()) ?? '');
    const sent = (numbers.at(-1) ?? 0) - (numbers[0] ?? 0) + 1;
    return { received: numbers.length, lost: sent - new Set(numbers).size, delays, share };
  } finally {
    await player.leave();
  }
};
