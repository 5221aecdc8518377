import { expect, test } from 'vitest';
import { tallyTests } from './checks.ts';

const file = (status: string, ...tests: string[]) => ({ status, assertionResults: tests.map((one) => ({ status: one })) });

test.each([
  ['all well', 0, 2, [file('passed', 'passed', 'passed')], { passed: 2, failed: 0 }],
  ['two tests failed', 1, 1, [file('failed', 'failed', 'passed', 'failed')], { passed: 1, failed: 2 }],
  ['a file broke before its tests', 1, 1, [file('passed', 'passed'), file('failed')], { passed: 1, failed: 1 }],
  ['an error outside all tests', 1, 1, [file('passed', 'passed')], { passed: 1, failed: 1 }],
  ['no test ran', 0, 0, [file('passed', 'skipped')], { passed: 0, failed: 1 }],
  ['the runner never reported', 1, 0, undefined, { passed: 0, failed: 1 }],
])('%s', (_case, exitCode, numPassedTests, testResults, tally) => {
  expect(tallyTests(exitCode, testResults && { numPassedTests, testResults })).toEqual(tally);
});
