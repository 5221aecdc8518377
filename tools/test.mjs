/**
 * `npm test`: builds all that is missing, also on a fresh clone, then runs all checks and tests. The last line counts the tests.
 * `npm test main/fleet` only runs the tests of one folder.
 */
import { runBuildSteps } from './buildSteps.mjs';

const runAll = async () => {
  if (!(await runBuildSteps('test'))) return { passed: 0, failed: 1 };
  const { checkCodeAndRunTests } = await import('./checkCodeAndRunTests.ts');
  return checkCodeAndRunTests('all');
};

if (process.argv.length > 2) {
  process.argv.splice(2, 0, 'run');
  await import(new URL('../node_modules/vitest/vitest.mjs', import.meta.url).href);
} else {
  const { passed, failed } = await runAll();
  console.log(`${passed} passed, ${failed} failed`);
  process.exitCode = failed === 0 ? 0 : 1;
}
