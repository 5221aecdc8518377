/** Checks the types and the style of the project, and runs its tests, each in a process of its own. */
import { existsSync, mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { removeFolder } from '../desktop/system/removeFolder.ts';
import { runCommand } from './runCommand.mjs';

interface Tally {
  readonly passed: number;
  readonly failed: number;
}

const compiler = 'node_modules/typescript/bin/tsc';
const checks = {
  'types of the main process': [compiler, '-p', '.'],
  'types of the page': [compiler, '-p', 'renderer/tsconfig.page.json'],
  'types of the rules': [compiler, '-p', 'rules'],
  'types of tests and drivers': [compiler, '-p', 'e2e'],
  style: ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings'],
};

const checkCode = async () => {
  const answers = Object.entries(checks).map(async ([name, command]) => ({ name, ...(await runCommand({ command })) }));
  return (await Promise.all(answers)).filter(({ isDone }) => !isDone);
};

/**
 * Runs all checks, and counts the tests. A check that fails counts as one failed test. If one fails, the quick tests don't run:
 * they take minutes, and the developer needs the report of a check within seconds.
 */
export const checkCodeAndRunTests = async (tests: 'unit' | 'all'): Promise<Tally> => {
  const checking = checkCode();
  const isTested = tests === 'all' || (await checking).length === 0;
  const { passed, failed } = isTested ? await runTests(tests) : { passed: 0, failed: 0 };
  const faults = await checking;
  for (const { name, output } of faults) console.log(`\nFailed: ${name}\n${output}`);
  return { passed, failed: failed + faults.length };
};

const runTests = async (tests: 'unit' | 'all'): Promise<Tally> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'tests-'));
  // All temporary files of the tests go into `folder`. It is deleted at the end, and with it what a killed test has left behind.
  for (const name of ['TMPDIR', 'TMP', 'TEMP']) process.env[name] = folder;
  const report = path.join(folder, 'report.json');
  const projects = tests === 'unit' ? ['--project=unit', '--project=page'] : [];
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  try {
    const command = ['node_modules/vitest/vitest.mjs', 'run', ...projects, ...reporters];
    const { isDone } = await runCommand({ command, isShown: true });
    return tallyTests(isDone, existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : undefined);
  } finally {
    await removeFolder(folder).catch(({ message }: Error) => console.warn(message));
  }
};

interface TestReport {
  readonly numPassedTests: number;
  readonly testResults: readonly { readonly status: string; readonly assertionResults: readonly { readonly status: string }[] }[];
}

/**
 * Counts the tests. A test file that breaks outside its tests counts as one failed test, and so does a run without a single test.
 */
export const tallyTests = (isDone: boolean, report: TestReport | undefined): Tally => {
  const failed = (report?.testResults ?? [])
    .map(({ status, assertionResults }) => {
      const failedTests = assertionResults.filter((test) => test.status === 'failed').length;
      return status === 'failed' ? Math.max(1, failedTests) : failedTests;
    })
    .reduce((sum, count) => sum + count, 0);
  const passed = report?.numPassedTests ?? 0;
  return { passed, failed: failed === 0 && (!isDone || passed === 0) ? 1 : failed };
};
