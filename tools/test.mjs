/** `npm test`: sets everything up on a fresh clone, then judges it. The last line is the sum of all tests. */
import { setUp } from './steps.mjs';

const runAll = async () => {
  if (!(await setUp('test'))) return { passed: 0, failed: 1 };
  const { runChecks } = await import('./checks.ts');
  return runChecks('all');
};

const { passed, failed } = await runAll();
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = failed === 0 ? 0 : 1;
