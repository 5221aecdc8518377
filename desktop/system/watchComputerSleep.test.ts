import { ChildProcess } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { hasComputerSlept, watchComputerSleep } from './watchComputerSleep.ts';

const onLinux = false;
const onWindows = true;

test.each([
  ['the computer was awake between two ticks of the timer', onLinux, { uptime: 5010, monotonic: 5000 }, false],
  ['the computer was awake while the program was busy for a minute', onLinux, { uptime: 65_000, monotonic: 65_000 }, false],
  ['the computer slept for a minute', onLinux, { uptime: 65_000, monotonic: 5000 }, true],
  ['the computer slept for a short time', onLinux, { uptime: 7500, monotonic: 5000 }, true],
  ['the computer was awake between two ticks of the timer', onWindows, { uptime: 5010, monotonic: 5000 }, false],
  ['the computer was awake while work delayed the timer', onWindows, { uptime: 20_000, monotonic: 20_000 }, false],
  ['the computer slept for a minute', onWindows, { uptime: 65_000, monotonic: 65_000 }, true],
])(
  'the program compares two clocks to find out whether the computer has slept (case: %s, monotonic clock runs during sleep: %s)',
  (_name, monotonicCountsSleep, after, slept) => {
    expect(hasComputerSlept({ uptime: 0, monotonic: 0 }, after, monotonicCountsSleep)).toBe(slept);
  },
);

/** Creates a shell script that is found on `PATH` before any other program of this name. */
const installProgram = (name: string, script: string): void => {
  const folder = mkdtempSync(path.join(tmpdir(), 'power-'));
  writeFileSync(path.join(folder, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });
};

test("if the system doesn't announce that the computer will sleep, the sleep is reported after waking", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const clocks = { uptime: 0, monotonic: 0 };
  const events: string[] = [];
  const stop = watchComputerSleep(
    (event) => events.push(event),
    () => ({ ...clocks }),
  );
  const tickAfter = (passed: { uptime: number; monotonic: number }): void => {
    clocks.uptime += passed.uptime;
    clocks.monotonic += passed.monotonic;
    vi.advanceTimersByTime(5000);
  };
  const sleep = { uptime: 3_600_000, monotonic: process.platform === 'linux' ? 5000 : 3_600_000 };
  tickAfter({ uptime: 5000, monotonic: 5000 });
  expect(events).toEqual([]);
  tickAfter(sleep);
  tickAfter({ uptime: 5000, monotonic: 5000 });
  expect(events).toEqual(['suspend', 'resume']);
  stop();
  tickAfter(sleep);
  expect(events).toHaveLength(2);
});

test.runIf(process.platform === 'linux')('computer sleep that the login manager announces is reported only once', async () => {
  installProgram(
    'gdbus',
    `echo "The name org.freedesktop.login1 is owned by :1.4"
     echo "/org/freedesktop/login1: org.freedesktop.login1.Manager.SessionNew ('4', objectpath '/s/_34')"
     echo "/org/freedesktop/login1: org.freedesktop.login1.Manager.PrepareForSleep (true,)"
     echo "/org/freedesktop/login1: org.freedesktop.login1.Manager.PrepareForSleep (false,)"
     exec sleep 60`,
  );
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const clocks = { uptime: 0, monotonic: 0 };
  const events: string[] = [];
  const stop = watchComputerSleep(
    (event) => events.push(event),
    () => ({ ...clocks }),
  );
  onTestFinished(stop);
  await vi.waitFor(() => expect(events).toEqual(['suspend', 'resume']));
  clocks.uptime += 60_000;
  vi.advanceTimersByTime(5000);
  expect(events).toHaveLength(2);
});

test("if `gdbus` could not be started, removing the power listener doesn't try to kill it", () => {
  vi.stubEnv('PATH', '/nowhere');
  const kill = vi.spyOn(ChildProcess.prototype, 'kill').mockReturnValue(false);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    kill.mockRestore();
  });
  watchComputerSleep(() => undefined)();
  expect(kill).not.toHaveBeenCalled();
});
