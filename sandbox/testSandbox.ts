/** For tests: `const sandbox = await startTestSandbox()` at the top of a file, or in a test. It is gone after the last test, or after this one. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, onTestFinished, TestRunner } from 'vitest';
import { parseServerTimeMs, type ServerMs } from '../rules/times.ts';
import { type Sandbox, type SandboxOptions, startSandbox } from './sandbox.ts';

export interface TestSandbox extends Sandbox {
  /** The server's time. */
  readonly now: () => ServerMs;
}

export const startTestSandbox = async (options: Partial<SandboxOptions> = {}): Promise<TestSandbox> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'sandbox-'));
  const sandbox = await startSandbox({ folder, survivesPowerCut: false, ...options });
  const atTheEnd = TestRunner.getCurrentTest() ? onTestFinished : afterAll;
  atTheEnd(async () => {
    await sandbox.close();
    rmSync(folder, { recursive: true });
  });
  return { ...sandbox, now: () => parseServerTimeMs(sandbox.switches.clock({}).now) };
};
