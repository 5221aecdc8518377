/** Shares jobs out among worker processes. The number of workers can change at any time, for example when a flight begins. */

/** The part of a child process that `createWorkerPool` uses. */
interface Worker {
  on(event: 'message' | 'exit', listener: (answer: string) => void): unknown;
  send(task: object): unknown;
  kill(): unknown;
  disconnect(): unknown;
}

interface Work<Job> {
  readonly jobs: readonly Job[];
  readonly startWorker: () => Worker;
  /** Returns the message that tells a worker its job. The worker answers with a string. */
  readonly taskOf: (job: Job) => object;
  readonly onDone: (job: Job, answer: string) => void;
  readonly onFailed: (job: Job) => void;
}

export const createWorkerPool = <Job>({ jobs, startWorker, taskOf, onDone, onFailed }: Work<Job>) => {
  const waiting = [...jobs];
  const underWay = new Map<Worker, Job>();
  const { promise: isOver, resolve } = Promise.withResolvers<void>();
  let size = 0;

  const takeNext = (worker: Worker): void => {
    const job = waiting.shift();
    if (job === undefined) {
      worker.disconnect();
      return;
    }
    underWay.set(worker, job);
    worker.send(taskOf(job));
  };

  const startOne = (): void => {
    const worker = startWorker();
    worker.on('message', (answer: string) => {
      const job = underWay.get(worker);
      if (job === undefined) return;
      underWay.delete(worker);
      onDone(job, answer);
      takeNext(worker);
    });
    worker.on('exit', () => {
      const job = underWay.get(worker);
      underWay.delete(worker);
      if (job !== undefined) onFailed(job);
      fillUp();
    });
    takeNext(worker);
  };

  const fillUp = (): void => {
    while (underWay.size < size && waiting.length > 0) startOne();
    if (underWay.size === 0 && waiting.length === 0) resolve();
  };

  return {
    isOver,
    /**
     * Changes the number of workers. Surplus workers are killed in the middle of their jobs, because a job can take minutes.
     * These jobs are started again later.
     */
    resize: (workers: number): void => {
      size = workers;
      for (const [worker, job] of [...underWay].slice(size)) {
        underWay.delete(worker);
        worker.kill();
        waiting.unshift(job);
      }
      fillUp();
    },
  };
};
