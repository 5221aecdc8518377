import { expect, test } from 'vitest';
import { tallyTests } from './checkCodeAndRunTests.ts';

const file = (status: string, ...tests: string[]) => ({ status, assertionResults: tests.map((one) => ({ status: one })) });

test.each([
  ['passed tests are counted', true, 2, [file('passed', 'passed', 'passed')], { passed: 2, failed: 0 }],
  ['each failed test is counted', false, 1, [file('failed', 'failed', 'passed', 'failed')], { passed: 1, failed: 2 }],
  [
    'a test file that breaks before its tests counts as one failed test',
    false,
    1,
    [file('passed', 'passed'), file('failed')],
    { passed: 1, failed: 1 },
  ],
  ['an error outside all tests counts as one failed test', false, 1, [file('passed', 'passed')], { passed: 1, failed: 1 }],
  ['a run that skips all tests counts as one failed test', true, 0, [file('passed', 'skipped')], { passed: 0, failed: 1 }],
  ['a run that ends without a report counts as one failed test', false, 0, undefined, { passed: 0, failed: 1 }],
])('the passed and failed tests of a run are counted (case: %s)', (_case, isDone, numPassedTests, testResults, tally) => {
  expect(tallyTests(isDone, testResults && { numPassedTests, testResults })).toEqual(tally);
});
