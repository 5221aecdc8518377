/** How fast samples of the simulator reach the page, and what they cost the main process. */
import { readFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { createPlayer } from '../../e2e/player.ts';
import { findBackend, startFlight } from '../../simulatedFlight/startFlight.ts';

const measuredMs = 60_000;
const intervalMs = 20;

interface TelemetryTimes {
  readonly received: number;
  readonly lost: number;
  /** Milliseconds from the backend's stamp, which has no fractions, to the page. */
  readonly delays: readonly number[];
  /** Of one core. */
  readonly share: number;
}

/** Runs in the page, and begins once nobody watches it any more. */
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

/** Milliseconds of one core that a process has used so far. */
const readCpuTime = (pid: number): number => {
  // The name of the program may hold blanks; the twelfth and thirteenth value after it count hundredths of a second.
  const values = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? [];
  return (Number(values[11]) + Number(values[12])) * 10;
};

/** One sample every 20 ms for a minute, in the whole program. */
export const timeTelemetry = async (): Promise<TelemetryTimes> => {
  const player = createPlayer();
  try {
    const { page, pid } = await player.open();
    while (!(await page.evaluate(() => window.simAPI.getCurrentStatus()))) await wait(100);
    await startFlight({ from: 'RKSI', to: 'RKPC' }, findBackend(player.home));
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
