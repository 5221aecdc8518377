/**
 * Runs with each test file of the test project `unit`: afterwards, restores the functions, globals and clocks that its tests have
 * replaced.
 */
import { afterAll, vi } from 'vitest';

afterAll(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.useRealTimers();
});
