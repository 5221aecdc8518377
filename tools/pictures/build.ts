/**
 * Draws every picture whose source has changed into `dist/pictures`, where the page finds them.
 *
 * `node --import tsx tools/pictures/build.ts [part of a path] [--cores 3]`
 */
import { type ChildProcess, fork } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { album } from './album.ts';
import type { Drawing } from './drawing.ts';

const folder = 'dist/pictures';
/** Which source each picture was drawn from. */
const record = path.join(folder, 'drawn.json');

const { values, positionals } = parseArgs({ options: { cores: { type: 'string' } }, allowPositionals: true });
const wanted = positionals[0] ?? '';

const hash = (text: string): string => createHash('sha256').update(text).digest('base64url');
// The programs that turn a source into pixels.
const painters = ['files', 'light'].map((name) => path.join(import.meta.dirname, name)).filter((name) => existsSync(name));
const painterHash = hash(
  painters.flatMap((name) => readdirSync(name).map((file) => readFileSync(path.join(name, file), 'utf8'))).join(),
);

const drawn: Record<string, string> = existsSync(record) ? JSON.parse(readFileSync(record, 'utf8')) : {};
const sources = new Map(album.map((drawing) => [drawing, hash(painterHash + drawing.source())]));
const due = [...album.entries()].filter(
  ([, drawing]) =>
    drawing.paths.some((name) => name.includes(wanted)) &&
    drawing.paths.some((name) => drawn[name] !== sources.get(drawing) || !existsSync(path.join(folder, name))),
);

const keepRecord = (): void => {
  mkdirSync(folder, { recursive: true });
  writeFileSync(record, JSON.stringify(drawn, null, 1));
  // The set-up compares times: after only a part was drawn, the rest is still due.
  if (wanted !== '') utimesSync(record, 0, 0);
};

const showProgress = (done: number): void => {
  const total = due.reduce((sum, [, drawing]) => sum + drawing.paths.length, 0);
  if (process.stderr.isTTY) process.stderr.write(`\rDrawing the pictures ... ${done} of ${total}`);
};

/** Draws until nothing is left. Each worker takes the next drawing when it is done with one. */
const drawAll = async (): Promise<void> => {
  const queue = due.values();
  let done = 0;
  const work = (worker: ChildProcess) =>
    new Promise<void>((resolve, reject) => {
      let current: Drawing | undefined;
      const takeNext = () => {
        const next = queue.next().value;
        if (!next) return worker.disconnect();
        current = next[1];
        worker.send(next[0]);
      };
      worker.on('message', () => {
        for (const name of current?.paths ?? []) drawn[name] = sources.get(current as Drawing) ?? '';
        done += current?.paths.length ?? 0;
        keepRecord();
        showProgress(done);
        takeNext();
      });
      worker.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`Not drawn: ${current?.paths.join(', ')}`))));
      takeNext();
    });
  const cores = Math.min(Number(values.cores ?? availableParallelism()), due.length);
  const outcomes = await Promise.allSettled(
    Array.from({ length: cores }, () => work(fork(path.join(import.meta.dirname, 'worker.ts'), [folder]))),
  );
  for (const outcome of outcomes)
    if (outcome.status === 'rejected') {
      console.error(`\n${outcome.reason}`);
      process.exitCode = 1;
    }
};

/** What no drawing makes any more. */
const removeOld = (): void => {
  const current = new Set(album.flatMap((drawing) => drawing.paths));
  for (const name of Object.keys(drawn))
    if (!current.has(name)) {
      rmSync(path.join(folder, name), { force: true });
      delete drawn[name];
    }
};

removeOld();
if (due.length > 0) await drawAll();
keepRecord();
