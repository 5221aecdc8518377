import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readFileSync, rmdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createInterface } from 'node:readline';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { removeFolder } from './removeFolder.ts';
import { createSingleInstanceLock } from './singleInstance.ts';

const program = `
  import { createSingleInstanceLock } from ${JSON.stringify(new URL('singleInstance.ts', import.meta.url))};
  console.log('ready');
  await new Promise((resolve) => process.stdin.once('data', resolve));
  const first = await createSingleInstanceLock(process.argv.at(-1)).take(() => console.log('told'));
  globalThis.gc();
  console.log(first ? 'first' : 'second');
  if (first) setInterval(() => undefined, 1000);
`;

interface Start {
  readonly process: ChildProcess;
  readonly lines: string[];
}

let folder: string;
let starts: Start[];

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'single-instance-'));
  starts = [];
});

afterEach(async () => {
  for (const start of starts) start.process.kill('SIGKILL');
  // Windows can delete a program's files only after the program has ended.
  await removeFolder(folder);
});

const prepareProgram = (): Start => {
  const options = ['--expose-gc', '--input-type=module', '--eval', program, folder];
  const child = spawn(process.execPath, options, { stdio: ['pipe', 'pipe', 'inherit'] });
  const lines: string[] = [];
  createInterface({ input: child.stdout }).on('line', (line) => lines.push(line));
  const start = { process: child, lines };
  starts.push(start);
  return start;
};

/** Lets all programs ask for the lock at the same moment. Returns "first" or "second" for each. */
const startTogether = async (programs: readonly Start[]): Promise<string[]> => {
  await vi.waitFor(() => expect(programs.map(({ lines }) => lines)).toEqual(programs.map(() => ['ready'])));
  for (const { process } of programs) process.stdin?.end('go');
  return vi.waitFor(() => {
    const answers = programs.flatMap(({ lines }) => lines.filter((line) => line === 'first' || line === 'second'));
    expect(answers).toHaveLength(programs.length);
    return answers;
  });
};

test('when the program is started several times at the same moment, only one copy keeps running, and is told of the other starts', async () => {
  for (let round = 0; round < 2; round += 1) {
    const together = Array.from({ length: 6 }, prepareProgram);
    const answers = await startTogether(together);
    expect(answers.toSorted()).toEqual(['first', ...Array(5).fill('second')]);

    const holder = together[answers.indexOf('first')];
    await vi.waitFor(() => expect(holder?.lines.filter((line) => line === 'told')).toHaveLength(5));
    // The killed program leaves two files behind for the next round: its lock, and its port and secret.
    holder?.process.kill('SIGKILL');
    if (holder) await once(holder.process, 'exit');
  }
});

test("the next program gets the lock, even if the last one couldn't delete its contact file", async () => {
  const lock = createSingleInstanceLock(folder);
  expect(await lock.take(() => undefined)).toBe(true);
  const contact = path.join(folder, 'instance.contact');
  rmSync(contact);
  // `rmSync` refuses to delete a folder, as it refuses on Windows to delete a file that another program has open.
  mkdirSync(contact);
  lock.release();
  rmdirSync(contact);
  expect(await startTogether([prepareProgram()])).toEqual(['first']);
});

test('a program gets the lock even if its files were copied back from a read-only backup', async () => {
  for (const name of ['instance.lock', 'instance.contact']) writeFileSync(path.join(folder, name), '', { mode: 0o400 });
  const lock = createSingleInstanceLock(folder);
  expect(await lock.take(() => undefined)).toBe(true);
  lock.release();
});

test("the running program ignores requests that don't contain its secret", async () => {
  const onSecondStart = vi.fn();
  const lock = createSingleInstanceLock(folder);
  await lock.take(onSecondStart);
  const contact = path.join(folder, 'instance.contact');
  const [port] = readFileSync(contact, 'utf8').split(' ');
  expect((await fetch(`http://127.0.0.1:${port}/`, { headers: { authorization: 'guess' } })).status).toBe(403);
  expect(onSecondStart).not.toHaveBeenCalled();
  if (process.platform !== 'win32') expect(statSync(contact).mode & 0o077).toBe(0);
  lock.release();
});

test.skipIf(process.platform === 'win32')("other users of the computer can't read the player's data folder", async () => {
  const userData = path.join(folder, 'config', 'game');
  const lock = createSingleInstanceLock(userData);
  await lock.take(() => undefined);
  expect(statSync(userData).mode & 0o077).toBe(0);
  lock.release();
});

test("if the lock file can't be written, the error contains its path", async () => {
  const file = path.join(folder, 'instance.lock');
  mkdirSync(file);
  const refused = { message: 'USER_DATA_NOT_WRITABLE', path: file };
  await expect(createSingleInstanceLock(folder).take(() => undefined)).rejects.toMatchObject(refused);
});
