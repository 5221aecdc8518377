/**
 * Draws every picture whose source has changed into `dist/pictures`, where the page finds them.
 *
 * `node --import tsx tools/pictures/build.ts [part of a path] [--cores 3]`
 *
 * With `--drafts` it draws only what isn't there at all, and small: enough for tests.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { album } from './album.ts';
import type { Drawing } from './drawing.ts';
import { takeTurn } from './turn.ts';
import type { Task } from './worker.ts';

const folder = 'dist/pictures';
const { values, positionals } = parseArgs({
  options: { cores: { type: 'string' }, drafts: { type: 'boolean', default: false } },
  allowPositionals: true,
});
const wanted = positionals[0] ?? '';
const draftShare = 0.15;
/** Which source each picture was drawn from. */
const record = path.join(folder, 'drawn.json');

if (!values.drafts) await takeTurn(folder);
const drawn: Record<string, string> = existsSync(record) ? JSON.parse(readFileSync(record, 'utf8')) : {};
const isThere = (name: string): boolean => existsSync(path.join(folder, name));
const chosen = [...album.entries()].filter(
  ([, { paths }]) => paths.some((name) => name.includes(wanted)) && !(values.drafts && paths.every(isThere)),
);

const keepRecord = (): void => {
  mkdirSync(folder, { recursive: true });
  writeFileSync(record, JSON.stringify(drawn, null, 1));
  // The set-up compares times: after drafts, or only a part, the rest is still due.
  if (values.drafts || wanted !== '') utimesSync(record, 0, 0);
};

/** The source that all pictures of a drawing were made from, if they are all there. */
const sourceOf = ({ paths }: Drawing): string | undefined => {
  const [first = ''] = paths;
  return paths.every((name) => drawn[name] === drawn[first] && isThere(name)) ? drawn[first] : undefined;
};

const total = chosen.reduce((sum, [, drawing]) => sum + drawing.paths.length, 0);
let done = 0;
const showProgress = (): void => {
  if (process.stderr.isTTY) process.stderr.write(`\rDrawing the pictures ... ${done} of ${total}`);
};

/** Each worker takes the next drawing when it is done with one, until none is left. */
const queue = chosen.values();
const work = (worker: ChildProcess): Promise<void> =>
  new Promise((resolve, reject) => {
    let current: Drawing | undefined;
    const takeNext = (): void => {
      const next = queue.next().value;
      if (!next) {
        worker.disconnect();
        return;
      }
      current = next[1];
      const task: Task = { place: next[0], source: sourceOf(current), ...(values.drafts && { share: draftShare }) };
      worker.send(task);
    };
    worker.on('message', (source: string) => {
      const paths = current?.paths ?? [];
      done += paths.length;
      showProgress();
      if (!values.drafts && paths.some((name) => drawn[name] !== source)) {
        for (const name of paths) drawn[name] = source;
        keepRecord();
      }
      takeNext();
    });
    worker.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`Not drawn: ${current?.paths.join(', ')}`))));
    takeNext();
  });

/** Forgets what isn't there any more, and removes what no drawing makes any more. */
const tidyUp = (): void => {
  const current = new Set(album.flatMap((drawing) => drawing.paths));
  const old = Object.keys(drawn).filter((name) => !current.has(name) || !isThere(name));
  for (const name of old) {
    if (!current.has(name)) rmSync(path.join(folder, name), { force: true });
    delete drawn[name];
  }
  if (old.length > 0) keepRecord();
};

tidyUp();
showProgress();
const cores = Math.min(Number(values.cores ?? availableParallelism()), chosen.length);
const workers = Array.from({ length: cores }, () => work(fork(path.join(import.meta.dirname, 'worker.ts'), [folder])));
for (const outcome of await Promise.allSettled(workers))
  if (outcome.status === 'rejected') {
    console.error(`\n${outcome.reason}`);
    process.exitCode = 1;
  }
if (values.drafts) writeFileSync(path.join(folder, 'drafted'), '');
else keepRecord();
