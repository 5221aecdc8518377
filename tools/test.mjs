/**
 * `npm test`: builds all that is missing, also on a fresh clone, then runs all checks and tests. The last line counts the tests.
 * `npm test main/fleet` only runs the tests of one folder.
 */
import { setUp } from './steps.mjs';

const runAll = async () => {
  if (!(await setUp('test'))) return { passed: 0, failed: 1 };
  const { runChecks } = await import('./checks.ts');
  return runChecks('all');
};

if (process.argv.length > 2) {
  process.argv.splice(2, 0, 'run');
  await import(new URL('../node_modules/vitest/vitest.mjs', import.meta.url).href);
} else {
  const { passed, failed } = await runAll();
  console.log(`${passed} passed, ${failed} failed`);
  process.exitCode = failed === 0 ? 0 : 1;
}
