import { expect, test } from 'vitest';
import { tallyTests } from './checks.ts';

const file = (status: string, ...tests: string[]) => ({ status, assertionResults: tests.map((one) => ({ status: one })) });

test.each([
  ['all well', true, 2, [file('passed', 'passed', 'passed')], { passed: 2, failed: 0 }],
  ['two tests failed', false, 1, [file('failed', 'failed', 'passed', 'failed')], { passed: 1, failed: 2 }],
  ['a file broke before its tests', false, 1, [file('passed', 'passed'), file('failed')], { passed: 1, failed: 1 }],
  ['an error outside all tests', false, 1, [file('passed', 'passed')], { passed: 1, failed: 1 }],
  ['no test ran', true, 0, [file('passed', 'skipped')], { passed: 0, failed: 1 }],
  ['the runner never reported', false, 0, undefined, { passed: 0, failed: 1 }],
])('%s', (_case, isDone, numPassedTests, testResults, tally) => {
  expect(tallyTests(isDone, testResults && { numPassedTests, testResults })).toEqual(tally);
});
