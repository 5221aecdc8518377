/**
 * Draws the game's pictures into the folder `dist/pictures`, where the page finds them. Pictures whose source hasn't changed are
 * left as they are.
 *
 * `npm run node -- tools/pictures/build.ts [part of a path] [--cores 3]`
 *
 * - `--first`: draws only what the game needs to open
 * - `--drafts`: draws only small drafts of missing pictures, which are enough for tests
 * - `--beside`: for drawing while the game is running. Each missing picture first gets a small draft, which is ready soon
 */
import { type ChildProcess, fork } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { availableParallelism, constants, setPriority } from 'node:os';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { allDrawings, drawingsGroupedByGameStage } from './allDrawings.ts';
import type { Drawing } from './drawing.ts';
import { takeDrawingLock } from './exclusiveDrawingLock.ts';
import { createWorkerPool } from './workerPool.ts';
import type { Task } from './workerProcess.ts';

const folder = 'dist/pictures';
const { values, positionals } = parseArgs({
  options: {
    cores: { type: 'string' },
    first: { type: 'boolean', default: false },
    drafts: { type: 'boolean', default: false },
    beside: { type: 'boolean', default: false },
  },
  allowPositionals: true,
});
const wanted = positionals[0] ?? '';
const draftShare = 0.15;
/** The file with a digest of each picture's source. Only pictures whose source has changed are drawn again. */
const record = path.join(folder, 'drawn.json');
/** An empty file that exists only when every picture is there and none is a draft. */
const whole = path.join(folder, 'whole');

const workers = new Set<ChildProcess>();
const giveUp = (): void => {
  for (const worker of workers) worker.kill();
  process.exit(1);
};
process.on('SIGTERM', giveUp);
// A killed game can't end this process. Therefore, this process ends itself when its connection to the game is lost.
process.on('disconnect', giveUp);
if (process.connected === false) giveUp();

if (!values.drafts) await takeDrawingLock(folder);
const drawn: Record<string, string> = existsSync(record) ? JSON.parse(readFileSync(record, 'utf8')) : {};
const isThere = (name: string): boolean => existsSync(path.join(folder, name));

interface Job {
  readonly drawing: Drawing;
  readonly isDraft: boolean;
}
const asked = (drawings: readonly Drawing[]): Job[] =>
  drawings.filter(({ paths }) => paths.some((name) => name.includes(wanted))).map((drawing) => ({ drawing, isDraft: false }));
const draftsOf = (jobs: readonly Job[]): Job[] =>
  jobs.filter(({ drawing }) => !drawing.paths.every(isThere)).map(({ drawing }) => ({ drawing, isDraft: true }));

const chosen = asked(values.first ? (drawingsGroupedByGameStage[0] ?? []) : allDrawings);
const besideGame = (): Job[] => drawingsGroupedByGameStage.map(asked).flatMap((stage) => [...draftsOf(stage), ...stage]);
const jobs = values.drafts ? draftsOf(chosen) : values.beside ? besideGame() : chosen;

const keepRecord = (isWhole = false): void => {
  mkdirSync(folder, { recursive: true });
  rmSync(whole, { force: true });
  // The new record is moved into place only when it is complete, because the game can end this process at any moment.
  const unfinished = `${record}.new`;
  writeFileSync(unfinished, JSON.stringify(drawn, null, 1));
  moveFile(unfinished, record);
  if (isWhole) writeFileSync(whole, '');
};

/**
 * Returns the digest of the source from which a drawing's pictures were drawn. Returns undefined when a picture is missing, or
 * when the pictures have different digests.
 */
const sourceOf = ({ paths }: Drawing): string | undefined => {
  const [first = ''] = paths;
  return paths.every((name) => drawn[name] === drawn[first] && isThere(name)) ? drawn[first] : undefined;
};

const total = jobs.reduce((sum, { drawing }) => sum + drawing.paths.length, 0);
let done = 0;
const doing = `Drawing the ${values.first ? 'first ' : ''}pictures ...`;
const showProgress = (): void => {
  if (process.stderr.isTTY && !values.beside) process.stderr.write(`\r${doing} ${done} of ${total}`);
};

/** Deletes pictures that are no longer in `allDrawings`, and removes missing pictures from the record. */
const tidyUp = (): void => {
  const current = new Set(allDrawings.flatMap((drawing) => drawing.paths));
  const old = Object.keys(drawn).filter((name) => !current.has(name) || !isThere(name));
  for (const name of old) {
    if (!current.has(name)) rmSync(path.join(folder, name), { force: true });
    delete drawn[name];
  }
  if (old.length > 0) keepRecord();
};

if (!values.drafts) tidyUp();
showProgress();
/** While the game runs, half of the cores and half of the free memory are left to it. A worker takes up to a gigabyte. */
const countWorkersBesideGame = (): number =>
  Math.min(Math.ceil(availableParallelism() / 2), Math.floor(process.availableMemory() / 2e9)) || 1;
const countWorkers = (): number => Number(values.cores ?? (values.beside ? countWorkersBesideGame() : availableParallelism()));
const priority = values.beside ? constants.priority.PRIORITY_LOW : constants.priority.PRIORITY_BELOW_NORMAL;
// On Linux, a worker can lower the priority of its main thread only. Its other threads inherit the priority of this process.
setPriority(priority);

const pool = createWorkerPool({
  jobs,
  startWorker: () => {
    const worker = fork(path.join(import.meta.dirname, 'workerProcess.ts'), [folder, `${priority}`]);
    workers.add(worker);
    return worker.on('exit', () => workers.delete(worker));
  },
  taskOf: ({ drawing, isDraft }): Task => {
    const place = allDrawings.indexOf(drawing);
    return isDraft ? { place, share: draftShare, isSeen: values.beside } : { place, source: sourceOf(drawing) };
  },
  onDone: ({ drawing: { paths }, isDraft }, source) => {
    done += paths.length;
    showProgress();
    if (isDraft || paths.every((name) => drawn[name] === source)) return;
    for (const name of paths) drawn[name] = source;
    keepRecord();
  },
  onFailed: ({ drawing }) => {
    console.error(`\nNot drawn: ${drawing.paths.join(', ')}`);
    process.exitCode = 1;
  },
});

// After a flight, the simulator still takes its memory, so the workers are counted again.
process.on('message', (isFlying: boolean) => pool.resize(isFlying ? 1 : countWorkers()));
process.channel?.unref();
pool.resize(countWorkers());
await pool.isOver;
if (process.exitCode === undefined) {
  if (values.drafts) writeFileSync(path.join(folder, 'drafted'), '');
  else if (values.first) writeFileSync(path.join(folder, 'opening'), '');
  else keepRecord(wanted === '');
}
