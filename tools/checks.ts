/** Judges the project: types, style, tests. All of it runs at once, each check as a process of its own. */
import { existsSync, mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { removeFolder } from '../desktop/system/removeFolder.ts';
import { run } from './runStep.mjs';

interface Tally {
  readonly passed: number;
  readonly failed: number;
}

const compiler = 'node_modules/typescript/bin/tsc';
const checks = {
  'types of the main process': [compiler, '-p', '.'],
  'types of the page': [compiler, '-p', 'renderer'],
  'types of the rules': [compiler, '-p', 'rules'],
  'types of tests and drivers': [compiler, '-p', 'e2e'],
  style: ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings'],
};

/** Counts the tests; a check that fails counts as one failed test. */
export const runChecks = async (tests: 'unit' | 'all'): Promise<Tally> => {
  const [{ passed, failed }, ...answers] = await Promise.all([
    runTests(tests),
    ...Object.entries(checks).map(async ([name, command]) => ({ name, ...(await run({ command })) })),
  ]);
  const faults = answers.filter(({ isDone }) => !isDone);
  for (const { name, output } of faults) console.log(`\nFailed: ${name}\n${output}`);
  return { passed, failed: failed + faults.length };
};

const runTests = async (tests: 'unit' | 'all'): Promise<Tally> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'tests-'));
  // What a test that was ended leaves behind goes with this folder.
  for (const name of ['TMPDIR', 'TMP', 'TEMP']) process.env[name] = folder;
  const report = path.join(folder, 'report.json');
  const projects = tests === 'unit' ? ['--project=unit', '--project=page'] : [];
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  try {
    const command = ['node_modules/vitest/vitest.mjs', 'run', ...projects, ...reporters];
    const { isDone } = await run({ command, isShown: true });
    return tallyTests(isDone, existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : undefined);
  } finally {
    await removeFolder(folder).catch(({ message }: Error) => console.warn(message));
  }
};

interface TestReport {
  readonly numPassedTests: number;
  readonly testResults: readonly { readonly status: string; readonly assertionResults: readonly { readonly status: string }[] }[];
}

/** A test file that breaks outside its tests counts as one failed test, and so does a run without any. */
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
