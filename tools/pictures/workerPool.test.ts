import { EventEmitter } from 'node:events';
import { expect, test } from 'vitest';
import { createWorkerPool } from './workerPool.ts';

/** A worker that finishes its job when the test emits `message`. */
class Worker extends EventEmitter {
  job: unknown;
  send = (job: object) => {
    this.job = job;
    return true;
  };
  end = () => {
    this.job = undefined;
    return this.emit('exit');
  };
  kill = this.end;
  disconnect = this.end;
}

test('each job is done or reported as failed exactly once, even when workers are stopped or crash', async () => {
  const workers: Worker[] = [];
  const done: number[] = [];
  const failed: number[] = [];
  const pool = createWorkerPool({
    jobs: [0, 1, 2, 3, 4, 5, 6],
    startWorker: () => {
      const worker = new Worker();
      workers.push(worker);
      return worker;
    },
    taskOf: (job) => ({ job }),
    onDone: (job) => done.push(job),
    onFailed: (job) => failed.push(job),
  });
  const busy = () => workers.filter(({ job }) => job);
  const finishOne = () => busy()[0]?.emit('message', 'drawn');

  pool.resize(3);
  expect(busy()).toHaveLength(3);
  finishOne();
  pool.resize(1);
  expect(busy()).toHaveLength(1);
  finishOne();
  expect(busy()).toHaveLength(1);
  pool.resize(3);
  expect(busy()).toHaveLength(3);
  // One worker crashes, and others take over the rest of the jobs.
  busy()[0]?.end();
  while (busy().length > 0) finishOne();
  await pool.isOver;
  expect(failed).toHaveLength(1);
  expect([...done, ...failed].sort()).toEqual([0, 1, 2, 3, 4, 5, 6]);
});
